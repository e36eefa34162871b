/*
 * Collects the components under an object that may be switched, then turns that list off or on as
 * a whole. A populate call has to come first, since switching touches nothing but the list.
 * Disabling goes through a routine that waits a frame, while enabling stops that routine and acts
 * at once. `areOff` remembers the last switch, so that collecting again while the view is hidden
 * keeps what was switched off. The messenger passes its two calls on to a disabler elsewhere.
 */
#include "game/ui/toolkit/UIComponentDisabler.h"

#include "engine/async/Routine.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Role.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"

void UIComponentDisabler::describe(TypeDescription<UIComponentDisabler>& type) {
    type.name("UIComponentDisabler")
        .base<Component>()
        .field("allowPopulationOnlyOnce", &UIComponentDisabler::allowPopulationOnlyOnce)
        .operation("populateComponents", &UIComponentDisabler::populateComponents)
        .operation("populateComponentOnce", &UIComponentDisabler::populateComponentOnce)
        .operation("disableComponentsRoutine", &UIComponentDisabler::disableComponentsRoutine)
        .operation("enableComponents", &UIComponentDisabler::enableComponents);
}

bool UIComponentDisabler::isNativeTypeToDisable(Component& component) {
    return roleOf<Graphic>(component) || roleOf<RectMask>(component) || roleOf<Slider>(component) ||
           roleOf<Toggle>(component) || roleOf<Button>(component) || roleOf<ScrollView>(component);
}

void UIComponentDisabler::populateComponents() {
    // Components that it has switched off itself stay in the list, or nothing would switch them on again.
    std::erase_if(components, [&](const Ref<Component>& known) { return !areOff || !known || known->enabled(); });
    // Only enabled components are added, while those kept above are disabled, so none gets in
    // twice. What is added while the rest is off stays on until the next disabling.
    for (Component* const component : object().getComponentsInChildren<Component>()) {
        const bool fits = roleOf<IDisableUIWhenInvisible>(*component) || isNativeTypeToDisable(*component);
        if (fits && component->enabled() && component->object().tag != "ExcludeFromUCD")
            components.emplace_back(component);
    }
}

void UIComponentDisabler::populateComponentOnce() {
    // The exchange comes first so that the flag is set on every call. The first call always
    // collects; later ones do so only while `allowPopulationOnlyOnce` is false.
    if (!std::exchange(hasPopulated, true) || !allowPopulationOnlyOnce) populateComponents();
}

Routine UIComponentDisabler::disableComponents() {
    co_yield nextFrame();
    switchComponents(false);
}

void UIComponentDisabler::disableComponentsRoutine() {
    // Stopping first leaves at most one disabling waiting, however often this is called. On an
    // inactive object none is started, and the components stay as they are.
    stopAllRoutines();
    if (object().isActive()) startRoutine(disableComponents());
}

void UIComponentDisabler::enableComponents() {
    // Without this, a disabling asked for just before would still run in the next frame and undo
    // the enabling.
    stopAllRoutines();
    switchComponents(true);
}

void UIComponentDisabler::switchComponents(bool on) {
    areOff = !on;
    // Walks over a copy, because setEnabled() may run code that collects again and changes
    // `components` during the loop.
    for (const Ref<Component>& component : std::vector(components))
        if (component) component->setEnabled(on);
}

void UIComponentDisablerMessenger::describe(TypeDescription<UIComponentDisablerMessenger>& type) {
    type.name("UIComponentDisablerMessenger")
        .base<Component>()
        .field("uiComponentDisabler", &UIComponentDisablerMessenger::uiComponentDisabler)
        .operation("OnEnableComponents", &UIComponentDisablerMessenger::OnEnableComponents)
        .operation("OnDisableComponents", &UIComponentDisablerMessenger::OnDisableComponents);
}

void UIComponentDisablerMessenger::OnEnableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->enableComponents();
}

void UIComponentDisablerMessenger::OnDisableComponents() {
    if (uiComponentDisabler) uiComponentDisabler->disableComponentsRoutine();
}

void UIComponentDisablerIgnore::describe(TypeDescription<UIComponentDisablerIgnore>& type) {
    type.name("UIComponentDisablerIgnore")
        .base<Component>()
        .field("includeChildren", &UIComponentDisablerIgnore::includeChildren);
}
