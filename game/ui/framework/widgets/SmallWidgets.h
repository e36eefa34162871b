// Small parts that many templates share.
#pragma once
#include <functional>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class InputField;
class Slider;
class Text;

// A switch whose look its template wires to the two events. They are raised also when the callback isn't.
class OnOffToggleController : public Component {
public:
    static void describe(TypeDescription<OnOffToggleController>& type);

    Event<> onToggleOn, onToggleOff;

    bool isOn() const { return state; }
    void create(std::function<void(bool)> onToggle) { onToggleAction = std::move(onToggle); }
    void toggle() { setState(!state); }
    void setState(bool on, bool withoutNotify = false);
    void fireToggleAction(bool withoutNotify);

private:
    bool state = false;
    std::function<void(bool)> onToggleAction;
};

// Couples the first slider below it with the first input field. What is typed counts when the edit ends.
class SliderWithInput : public Component {
public:
    static void describe(TypeDescription<SliderWithInput>& type);

    Slider& slider() const;  // has the value, its limits and its event
    float value() const;
    void setValue(float value);

protected:
    void onWake() override;

private:
    void showValue();

    Ref<InputField> input;
};

class BulletPointUIElement : public Component {
public:
    static void describe(TypeDescription<BulletPointUIElement>& type);
    void SetText(std::string text);

private:
    Ref<Text> textLabel;
};

class LabelValueCell : public Component {
public:
    static void describe(TypeDescription<LabelValueCell>& type);
    void setLabel(std::string label);
    void setValue(std::string value);

private:
    Ref<Text> labelField, valueField;
};

// Turns a call into an event; templates wire both ends.
class ActionRelay : public Component {
public:
    static void describe(TypeDescription<ActionRelay>& type);
    Event<> onMessage;
    void relayMessage() { onMessage.raise(); }
};
