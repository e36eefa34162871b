/*
 * Keeps a set of tabs in step with the player's choice, slides a list in and out of its viewport,
 * and opens a view in a layer. A click, or a toggle switching on, goes through the group's
 * `handleClick`, which selects the tab, lets the others go unless several may be selected, and
 * then raises `onTabSelected`. A selection made by code enters at `setSelected` and doesn't raise
 * that event. The selectables hold the selected state and show it, by a fade and colours or
 * through a toggle. The dropdown collects changes to its rows and lays them out together, on the
 * next frame or just before it slides.
 */
#include "game/ui/framework/lists/Tabs.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/UIManager.h"

void UISelectable::describe(TypeDescription<UISelectable>& type) {
    type.name("UISelectable")
        .base<Component>()
        .field("defaultGroup", &UISelectable::defaultGroup)
        .field("selectedGroup", &UISelectable::selectedGroup)
        .field("selectedGroupFadeLength", &UISelectable::selectedGroupFadeLength)
        .field("text", &UISelectable::text)
        .field("defaultColor", &UISelectable::defaultColor)
        .field("selectedColor", &UISelectable::selectedColor)
        .field("defaultTextShadowColor", &UISelectable::defaultTextShadowColor)
        .field("selectedTextShadowColor", &UISelectable::selectedTextShadowColor)
        .operation("setSelected", &UISelectable::setSelected)
        .operation("updateUI", &UISelectable::updateUI);
}

void UISelectable::setSelected(bool isSelected) {
    // The look is updated only on a change, so a group that sets the same state again doesn't
    // restart the fade.
    if (std::exchange(selected, isSelected) != isSelected) updateUI();
}

void UISelectable::show(float seconds) {
    if (text) updateTextColor(*text);
    if (!selectedGroup) return;
    // Ends a fade that is still running, or two tweens would write the same alpha when the state
    // changes quickly.
    fade.kill();
    if (auto* const group = selectedGroup->getComponent<CanvasGroup>())
        fade = tween(*group, &CanvasGroup::alpha, selected ? 1 : 0, seconds);
    else if (auto* const graphic = selectedGroup->getComponent<Graphic>())
        fade = tween(*graphic, &Graphic::alpha, &Graphic::setAlpha, selected ? 1 : 0, seconds);
    if (auto* const label = selectedGroup->getComponentInChildren<Text>()) updateTextColor(*label);
}

void UISelectable::updateTextColor(Text& label) const {
    label.setColor(selected ? selectedColor : defaultColor);
    TextEffects effects = label.effects();
    // A label with neither drop nor softness has no visible shadow to recolour, so its effects
    // stay as they are.
    if (effects.shadowDrop == 0 && effects.shadowSoftness == 0) return;
    effects.shadowColor = selected ? selectedTextShadowColor : defaultTextShadowColor;
    label.setEffects(effects);
}

void UIToggleSelectable::describe(TypeDescription<UIToggleSelectable>& type) {
    type.name("UIToggleSelectable").base<Component>().operation("setSelected", &UIToggleSelectable::setSelected);
}

void UIToggleSelectable::onWake() {
    // Takes over the state the toggle starts with. `addChildren` then leaves a tab that is already
    // on alone.
    if (const auto* const toggle = getComponent<Toggle>()) selected = toggle->isOn();
}

void UIToggleSelectable::setSelected(bool isSelected) {
    // Stored before the toggle changes, because the group listens to `onValueChanged` and takes a
    // toggle that is on beside an unselected selectable for a tap. In the other order, a selection
    // by code would be handled as a click.
    selected = isSelected;
    if (auto* const toggle = getComponent<Toggle>()) toggle->setIsOn(isSelected);
}

// ---- the group ----

void UITabGroup::describe(TypeDescription<UITabGroup>& type) {
    type.name("UITabGroup")
        .base<Component>()
        .field("defaultSelection", &UITabGroup::defaultSelection)
        .field("allowMultipleSelections", &UITabGroup::allowMultipleSelections)
        .field("disableSelectedTab", &UITabGroup::disableSelectedTab)
        .operation("setSelected", taking<int>(&UITabGroup::setSelected));
}

// Also before the first frame, for a screen that chooses a tab while it loads.
void UITabGroup::addChildren() {
    // Marked before the loop, so the children are collected once, whether `setSelected` or the
    // first frame comes first.
    if (std::exchange(hasChildren, true)) return;
    for (UISelectableBase* const button : object().getComponentsInChildren<UISelectableBase>()) {
        addButton(*button);
        // Set on the tabs themselves, so the default raises no `onTabSelected`. Without a default,
        // the tabs keep the state they have.
        if (defaultSelection && !button->getIsSelected()) button->setSelected(defaultSelection == button);
    }
}

std::vector<UISelectableBase*> UITabGroup::getButtons() const {
    std::vector<UISelectableBase*> buttons;
    // Empty references are skipped, so an index counts the tabs that still exist: with A, a
    // destroyed B and C, C has index 1.
    for (const auto& button : tabButtons)
        if (button) buttons.push_back(button.get());
    return buttons;
}

void UITabGroup::addButton(UISelectableBase& selectable) {
    const Ref<UISelectableBase> added(&selectable);
    if (std::ranges::find(tabButtons, added) == tabButtons.end()) tabButtons.push_back(added);
    // `heard` keeps a tab that `removeButton` has taken off the list. When such a tab is added
    // again it is listed once more but gets no second listener, which would handle each click
    // twice.
    if (std::ranges::find(heard, added) != heard.end()) return;
    heard.push_back(added);
    if (auto* const button = selectable.getComponent<Button>())
        button->onClick.add(*this, [this, &selectable] { handleClick(selectable); });
    if (auto* const toggle = selectable.getComponent<Toggle>()) {
        toggle->onValueChanged.add(*this, [this, &selectable](bool isOn) {
            // Switching off is ignored, and so is a toggle that follows a selection by code, as
            // its selectable is already selected by then.
            if (isOn && !selectable.getIsSelected()) handleClick(selectable);
        });
    }
}

UISelectableBase* UITabGroup::removeButton(int index) {
    const std::vector<UISelectableBase*> buttons = getButtons();
    return index >= 0 && index < std::ssize(buttons) ? removeButton(*buttons[index]) : nullptr;
}

UISelectableBase* UITabGroup::removeButton(UISelectableBase& selectable) {
    return std::erase(tabButtons, Ref(&selectable)) > 0 ? &selectable : nullptr;
}

void UITabGroup::handleClick(UISelectableBase& button) {
    // The listeners of a removed tab stay connected, so its clicks are dropped here.
    const bool isListed = std::ranges::find(tabButtons, Ref(&button)) != tabButtons.end();
    // The selection is complete before the event is raised, so a handler that asks for
    // `currentSelection` gets the new tab.
    if (isListed && !(button.getIsSelected() && disableSelectedTab)) onTabSelected.raise(setSelected(&button), button);
}

int UITabGroup::setSelected(UISelectableBase* selectedButton) {
    // The children and their default come first. Otherwise the first frame would apply the default
    // after this choice.
    addChildren();
    current = selectedButton;
    const std::vector<UISelectableBase*> buttons = getButtons();
    const auto chosen = std::ranges::find(buttons, selectedButton);
    if (chosen != buttons.end()) selectedButton->setSelected(true);  // first: a toggle group lets none be off before
    for (UISelectableBase* const tab : buttons) {
        if (tab != selectedButton && !allowMultipleSelections) tab->setSelected(false);
        // Done after the tab's state is settled: the selected tab stops taking clicks, and one
        // that has lost the selection takes them again.
        if (auto* const button = tab->getComponent<Button>(); button && disableSelectedTab)
            button->setInteractable(!tab->getIsSelected());
    }
    return chosen == buttons.end() ? 0 : static_cast<int>(chosen - buttons.begin());
}

UISelectableBase* UITabGroup::setSelected(int index) {
    addChildren();
    const std::vector<UISelectableBase*> buttons = getButtons();
    // An index outside gives null, which matches no tab, so all are deselected unless several may
    // be selected.
    UISelectableBase* const button = index >= 0 && index < std::ssize(buttons) ? buttons[index] : nullptr;
    setSelected(button);
    return button;
}

// ---- the panel that slides ----

void UIDropdown::describe(TypeDescription<UIDropdown>& type) {
    type.name("UIDropdown")
        .base<Component>()
        .field("onDropDownToggled", &UIDropdown::onDropDownToggled)
        .field("trigger", &UIDropdown::trigger)
        .field("listItem", &UIDropdown::listItem)
        .field("viewport", &UIDropdown::viewport, required)
        .field("content", &UIDropdown::content, required)
        .field("viewportPadding", &UIDropdown::viewportPadding)
        .field("animationLength", &UIDropdown::animationLength)
        .field("reverseAnimation", &UIDropdown::reverseAnimation)
        .operation("toggleDropDown", &UIDropdown::toggleDropDown);
}

Vec2 UIDropdown::contentPosition() const {
    // With a viewport 300 high, the closed content sits at 300, or at -300 when reversed, just out
    // of view. Open, it sits at 0.
    return {0, isOpened ? 0 : viewport->rect().height * (reverseAnimation ? -1 : 1)};
}

void UIDropdown::onFrame() {
    if (!std::exchange(isListDirty, false)) return;
    forceLayout();
    // The layout must be up to date before the content is measured, and the viewport sized before
    // `contentPosition` reads its height. Content of 280 with a padding of 20 gives 300.
    viewport->setSize(Axis::vertical, content->rect().height + viewportPadding);
    if (!slide.isActive()) content->setAnchoredPosition(contentPosition());  // a closed list stays hidden as it grows
}

void UIDropdown::toggleDropDown() {
    // Applies waiting row changes first, since the slide's target depends on the viewport's
    // height.
    onFrame();
    isOpened = !isOpened;
    slide.kill();
    slide = tweenAnchoredPosition(*content, contentPosition(), animationLength);
    if (trigger) trigger->setSelected(isOpened);
    onDropDownToggled.raise(isOpened);
}

Object& UIDropdown::addSceneObject() {
    Object& row = *instantiate(*listItem, &content->object());
    row.transform().reset();
    // The row shows even if `listItem` itself is kept inactive as a template.
    row.setActive(true);
    // The layout waits for the next frame, so adding ten rows in a row costs one pass.
    isListDirty = true;
    return row;
}

void UIDropdown::removeSceneObject(Object& row) {
    destroy(&row);
    isListDirty = true;
}

// ---- views ----

void TabButton::describe(TypeDescription<TabButton>& type) {
    type.name("TabButton").base<Component>().field("viewToLoad", &TabButton::viewToLoad);
}

void LoadViewTabButton::describe(TypeDescription<LoadViewTabButton>& type) {
    type.name("LoadViewTabButton").base<TabButton>();
}

void LoadViewIntoLayer::describe(TypeDescription<LoadViewIntoLayer>& type) {
    type.name("LoadViewIntoLayer")
        .base<Component>()
        .field("path", &LoadViewIntoLayer::path)
        .field("layerType", &LoadViewIntoLayer::layerType)
        .operation("Show", &LoadViewIntoLayer::Show);
}

void LoadViewIntoLayer::Show() { UIManager::instance()->loadViewIntoLayer(path, layerType).done(); }
