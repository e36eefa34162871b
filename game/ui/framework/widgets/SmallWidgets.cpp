/*
 * Small components that pass values between callers, controls and template events.
 * OnOffToggleController keeps a state and announces its changes. SliderWithInput leaves the value
 * with the slider and has the input field mirror it; the others hand a text to a label or turn a
 * call into an event.
 */
#include "game/ui/framework/widgets/SmallWidgets.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"

void OnOffToggleController::describe(TypeDescription<OnOffToggleController>& type) {
    type.name("OnOffToggleController")
        .base<Component>()
        .field("onToggleOn", &OnOffToggleController::onToggleOn)
        .field("onToggleOff", &OnOffToggleController::onToggleOff)
        .operation("toggle", &OnOffToggleController::toggle);
}

void OnOffToggleController::setState(bool on, bool withoutNotify) {
    // Setting the state it already has announces nothing. The new state is stored before anyone is
    // told, so isOn is right inside the callback and the events.
    if (std::exchange(state, on) != on) fireToggleAction(withoutNotify);
}

void OnOffToggleController::fireToggleAction(bool withoutNotify) {
    // withoutNotify silences only the callback; the look still has to follow the state.
    if (!withoutNotify && onToggleAction) onToggleAction(state);
    (state ? onToggleOn : onToggleOff).raise();
}

void SliderWithInput::describe(TypeDescription<SliderWithInput>& type) {
    type.name("SliderWithInput").base<Component>().operation("setValue", &SliderWithInput::setValue);
}

Slider& SliderWithInput::slider() const { return *Ref(getComponentInChildren<Slider>(true)); }
float SliderWithInput::value() const { return slider().value(); }
void SliderWithInput::setValue(float value) { slider().setValue(value); }

void SliderWithInput::onWake() {
    // Must be found before the first showValue, which writes to it.
    input = getComponentInChildren<InputField>(true);
    slider().onValueChanged.add(*this, [this](float) { showValue(); });
    input->onEndEdit.add(*this, [this](const std::string& text) {
        // Text that is no number leaves the slider as it was.
        if (float typed = 0; parseNumber(text, typed)) setValue(typed);
        // Needed even after setValue: rejected text has to give way to the real value, and a
        // number equal to the current one may change nothing on the slider.
        showValue();
    });
    showValue();
}

// Written without notice, so that showing the value isn't taken for an edit by the player.
void SliderWithInput::showValue() { input->setTextWithoutNotify(toText(value())); }

void BulletPointUIElement::describe(TypeDescription<BulletPointUIElement>& type) {
    type.name("BulletPointUIElement").base<Component>().field("textLabel", &BulletPointUIElement::textLabel, required);
}

void BulletPointUIElement::SetText(std::string text) { textLabel->setText(std::move(text)); }

void LabelValueCell::describe(TypeDescription<LabelValueCell>& type) {
    type.name("LabelValueCell")
        .base<Component>()
        .field("labelField", &LabelValueCell::labelField, required)
        .field("valueField", &LabelValueCell::valueField, required);
}

void LabelValueCell::setLabel(std::string label) { labelField->setText(std::move(label)); }
void LabelValueCell::setValue(std::string value) { valueField->setText(std::move(value)); }

void ActionRelay::describe(TypeDescription<ActionRelay>& type) {
    type.name("ActionRelay")
        .base<Component>()
        .field("onMessage", &ActionRelay::onMessage)
        .operation("relayMessage", &ActionRelay::relayMessage);
}
