// One choice of several. A tap opens their list over everything else; a tap beside it or Escape closes it.
#pragma once
#include <string>
#include <vector>

#include "engine/canvas/Selectable.h"
#include "engine/scene/RectTransform.h"

class Text;

class Dropdown : public Selectable, public PointerClickHandler {
public:
    static void describe(TypeDescription<Dropdown>& type);

    Ref<Text> captionText;
    // Inactive, with a `ScrollView`, as high as the list may get. Its content's first child is the row of an option: a
    // `Toggle` with a `Text`.
    Ref<RectTransform> listTemplate;
    Event<int> onValueChanged;  // also for a value set by code, when it is another one

    const std::vector<std::string>& options() const { return names; }
    void setOptions(std::vector<std::string> options);
    void addOption(std::string option);
    void clearOptions() { setOptions({}); }

    int value() const { return chosen; }
    void setValue(int index);  // clamped to the options
    void setValueWithoutNotify(int index);

    bool isOpen() const { return static_cast<bool>(blocker); }
    void show();
    void hide();
    static Dropdown* opened();  // the one whose list is open, or none

    void onPointerClick(PointerEvent& event) override;

protected:
    void onEnabled() override;
    void onDisabled() override;

private:
    void fill(RectTransform& list);
    void placeBeside(RectTransform& list, const RectTransform& screen) const;

    std::vector<std::string> names;
    int chosen = 0;
    Ref<Object> blocker;  // covers the canvas and holds the list
};
