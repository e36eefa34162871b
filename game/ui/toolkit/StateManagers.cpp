/*
 * Applies the look that belongs to a state index. A switch passes `enter`, which turns down
 * repeats and records the index, then the state's calls are raised, and then its items change.
 * Objects, canvases and messengers share `switchItems`, which goes through a managed list and
 * turns each item on or off. Colours and pictures have no such list: just the items named by the
 * new state are written, and others keep what an earlier state gave them.
 */
#include "game/ui/toolkit/StateManagers.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/ActionsType.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/toolkit/Messengers.h"
#include "game/ui/toolkit/ToolkitUtil.h"

namespace {

template<class T>
using Refs = std::vector<Ref<T>>;

// Makes the calls of the state, then tells `set` for each managed item whether it is on.
template<class State, class T, class Set>
void switchItems(const StateManager& manager, const std::vector<State>& states, Refs<T> State::* own,
                 const Refs<T>& common, const Refs<T>& managed, Set set) {
    // Kept for the comparison after the calls. If a call of state 1 goes to state 2, that one has
    // been applied by then, and carrying on with 1 would overwrite it.
    const int index = manager.activeState();
    const State* const state = index >= 0 && index < std::ssize(states) ? &states[index] : nullptr;
    if (state) state->onStateActive.raise();
    if (manager.activeState() != index) return;  // the calls have gone on to another one
    const auto holds = [](const Refs<T>& items, const Ref<T>& item) {
        return std::ranges::find(items, item) != items.end();
    };
    // With 3 states, index 5 has no state of its own, so only the common items are on; at -1 not
    // even those are. An item that a state lists but `managed` doesn't is left alone.
    for (const Ref<T>& item : managed)
        if (item) set(*item, (state && holds(state->*own, item)) || (index >= 0 && holds(common, item)));
}

}  // namespace

void StateManager::describe(TypeDescription<StateManager>& type) {
    // The field sets `current` but not `previousIndex`, so a state preset this way still counts as
    // not applied.
    type.base<Component>()
        .field("activeState", &StateManager::current)
        .operation("GoToState", &StateManager::GoToState)
        .operation("GoToNextState", &StateManager::GoToNextState)
        .operation("GoToPreviousState", &StateManager::GoToPreviousState)
        .operation("GoToRandomState", &StateManager::GoToRandomState);
}

void StateManager::GoToRandomState() { GoToState(randomOtherThan(current, 0, stateCount())); }

bool StateManager::enter(int index, bool allowsRefresh) {
    // Compares with the state applied last, not with `current`, which may have been preset without
    // being shown.
    if (index == previousIndex && !allowsRefresh) return false;
    // Both are set before the caller raises any calls, so those calls already see the new state
    // through `activeState`.
    current = previousIndex = index;
    return true;
}

void ViewState::describe(TypeDescription<ViewState>& type) {
    type.field("stateName", &ViewState::stateName)
        .field("allowRefresh", &ViewState::allowRefresh)
        .field("onStateActive", &ViewState::onStateActive);
}

// ---- objects, canvases, messengers ----

void SceneObjectState::describe(TypeDescription<SceneObjectState>& type) {
    type.base<ViewState>().field("enableObjects", &SceneObjectState::enableObjects);
}

void SceneObjectStateManager::describe(TypeDescription<SceneObjectStateManager>& type) {
    type.name("SceneObjectStateManager")
        .base<StateManager>()
        .field("states", &SceneObjectStateManager::states)
        .field("objectsInAllStates", &SceneObjectStateManager::objectsInAllStates)
        .field("allSceneObjects", &SceneObjectStateManager::allSceneObjects);
}

void SceneObjectStateManager::onTemplateLoaded() {
    // A list given by the template wins. Otherwise the direct children are taken, and deeper
    // objects follow their parents.
    if (!allSceneObjects.empty()) return;
    for (int i = 0; i < object().childCount(); ++i) allSceneObjects.emplace_back(object().child(i));
}

void SceneObjectStateManager::GoToState(int index) {
    // `isState` comes first to guard the lookup. An index outside the list can't allow a refresh,
    // but it is still entered once and switches the items.
    if (!enter(index, isState(index) && states[index].allowRefresh)) return;
    switchItems(*this, states, &SceneObjectState::enableObjects, objectsInAllStates, allSceneObjects,
                [](Object& managed, bool on) { managed.setActive(on); });
}

void CanvasState::describe(TypeDescription<CanvasState>& type) {
    type.base<ViewState>().field("enableCanvases", &CanvasState::enableCanvases);
}

void CanvasStateManager::describe(TypeDescription<CanvasStateManager>& type) {
    type.name("CanvasStateManager")
        .base<StateManager>()
        .field("states", &CanvasStateManager::states)
        .field("canvasesInAllStates", &CanvasStateManager::canvasesInAllStates)
        .field("canvases", &CanvasStateManager::canvases);
}

void CanvasStateManager::onTemplateLoaded() {
    if (!canvases.empty()) return;
    for (Canvas* const canvas : GetComponentsInDirectChildren<Canvas>(object())) canvases.emplace_back(canvas);
}

void CanvasStateManager::GoToState(int index) {
    if (!enter(index, isState(index) && states[index].allowRefresh)) return;
    // Switches the canvas itself, not its object, which stays active.
    switchItems(*this, states, &CanvasState::enableCanvases, canvasesInAllStates, canvases,
                [](Canvas& managed, bool on) { managed.setEnabled(on); });
}

void BooleanEventState::describe(TypeDescription<BooleanEventState>& type) {
    type.base<ViewState>().field("BooleanEventMessengers", &BooleanEventState::BooleanEventMessengers);
}

void BooleanEventStateManager::describe(TypeDescription<BooleanEventStateManager>& type) {
    type.name("BooleanEventStateManager")
        .base<StateManager>()
        .field("states", &BooleanEventStateManager::states)
        .field("messengersInAllStates", &BooleanEventStateManager::messengersInAllStates)
        .field("allMessengers", &BooleanEventStateManager::allMessengers)
        .operation("GoToActiveState", &BooleanEventStateManager::GoToActiveState);
}

void BooleanEventStateManager::GoToState(int index) {
    // Here the comparison is with `current`, whatever was applied last. Indices below -1 count as
    // -1, so going from -1 to -5 does nothing.
    previousIndex = std::max(current, -1);
    if (enter(std::max(index, -1), isState(index) && states[index].allowRefresh)) GoToActiveState();
}

// Goes around `enter`, so the state's own calls are raised again as well, not just the messengers.
void BooleanEventStateManager::GoToActiveState() {
    switchItems(*this, states, &BooleanEventState::BooleanEventMessengers, messengersInAllStates, allMessengers,
                [](BooleanEventMessenger& managed, bool on) { managed.InvokeEvents(on); });
}

// Asks for the state it is in already, so the messengers are sent their values here only if that
// state allows a refresh.
void BooleanEventStateManager::onEnabled() { GoToState(current); }

// ---- colours and pictures ----

void ColorStateItem::describe(TypeDescription<ColorStateItem>& type) {
    type.field("graphic", &ColorStateItem::graphic)
        .field("color", &ColorStateItem::color)
        .field("material", &ColorStateItem::material)
        .field("tweenDelay", &ColorStateItem::tweenDelay)
        .field("tweenDuration", &ColorStateItem::tweenDuration);
}

void ColorState::describe(TypeDescription<ColorState>& type) {
    type.field("stateName", &ColorState::stateName)
        .field("graphics", &ColorState::graphics)
        .field("onStateEnter", &ColorState::onStateEnter);
}

void ColorStateManager::describe(TypeDescription<ColorStateManager>& type) {
    // The next, previous and random operations lead to the base's methods. They tween because
    // those end in `GoToState`, which this class turns into `TweenToState`.
    type.name("ColorStateManager")
        .base<StateManager>()
        .field("states", &ColorStateManager::states)
        .operation("TweenToState", &ColorStateManager::TweenToState)
        .operation("SnapToState", &ColorStateManager::SnapToState)
        .operation("TweenToNextState", &ColorStateManager::GoToNextState)
        .operation("TweenToPreviousState", &ColorStateManager::GoToPreviousState)
        .operation("TweenToRandomState", &ColorStateManager::GoToRandomState)
        .operation("SnapToNextState", &ColorStateManager::SnapToNextState)
        .operation("SnapToPreviousState", &ColorStateManager::SnapToPreviousState)
        .operation("KillTweens", &ColorStateManager::KillTweens);
}

// Reaches the colour tweens because `show` names this manager as their second owner.
void ColorStateManager::KillTweens() { killTweensOf(*this); }

void ColorStateManager::onEnabled() {
    // Disabling kills the tweens and can leave colours halfway. Unless the last index is
    // forgotten, `enter` would turn the same state down and they would stay so.
    previousIndex = -1;
    SnapToState(current);
}

void ColorStateManager::show(int index, bool instant) {
    // An index below 0 has to be stopped before `enter`, which would store it as the current
    // state.
    if (index < 0 || !enter(index)) return;
    // Comes before the new tweens start, since it would kill those too. An index above the last
    // state also gets this far: it stops running tweens and becomes current, but the colours stay
    // where they are.
    KillTweens();
    if (!isState(index)) return;
    states[index].onStateEnter.raise();
    for (const ColorStateItem& item : states[index].graphics) {
        if (!item.graphic) continue;
        // The material changes at once, even when the colour waits for its delay and then fades.
        item.graphic->setMaterial(item.material);
        // Without a duration the delay is dropped too: a delay of 0.5 with a duration of 0 sets
        // the colour right away.
        if (instant || item.tweenDuration <= 0)
            item.graphic->setColor(item.color);
        else
            tween(*item.graphic, &Graphic::color, &Graphic::setColor, item.color, item.tweenDuration,
                  {.delay = item.tweenDelay, .alsoOwnedBy = this});
    }
}

void ImageStateItem::describe(TypeDescription<ImageStateItem>& type) {
    type.field("image", &ImageStateItem::image).field("sprite", &ImageStateItem::sprite);
}

void ImageState::describe(TypeDescription<ImageState>& type) {
    type.field("stateName", &ImageState::stateName)
        .field("images", &ImageState::images)
        .field("onStateEnter", &ImageState::onStateEnter);
}

void ImageStateManager::describe(TypeDescription<ImageStateManager>& type) {
    // In spite of the operation's name nothing is tweened here; the sprites are swapped at once.
    type.name("ImageStateManager")
        .base<StateManager>()
        .field("states", &ImageStateManager::states)
        .operation("TweenToState", &ImageStateManager::GoToState);
}

void ImageStateManager::onEnabled() {
    // Makes the current state count as not applied, so its calls and sprites come again at each
    // enabling.
    previousIndex = -1;
    GoToState(current);
}

void ImageStateManager::GoToState(int index) {
    // The order matters: an index below 0 leaves `current` alone, while one above the last state
    // is stored, though no picture changes.
    if (index < 0 || !enter(index) || !isState(index)) return;
    states[index].onStateEnter.raise();
    for (const ImageStateItem& item : states[index].images)
        if (item.image) item.image->setSprite(item.sprite);
}
