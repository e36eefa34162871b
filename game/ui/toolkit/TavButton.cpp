/*
 * Two buttons that drop unwanted clicks: TavButton filters by mouse button and finger before it
 * plays its sound and clicks, SingleTouchButton by a flag that its late step clears.
 */
#include "game/ui/toolkit/TavButton.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/AudioStateManager.h"

void TavButton::describe(TypeDescription<TavButton>& type) { type.name("TavButton").base<PressableControl<Button>>(); }

bool TavButton::isMultiTouchDisabled(const PointerEvent& event) {
    const auto touches = gameInput().touches();
    // With fingers 5 and 7 down, 5 passes and 7 is refused. The size test also keeps front() off
    // an empty list.
    return touches.size() > 1 && event.pointerId != touches.front().fingerId;
}

bool TavButton::isIgnored(const PointerEvent& event) const {
    return PressableControl::isIgnored(event) || isMultiTouchDisabled(event);
}

void TavButton::onPointerClick(PointerEvent& event) {
    if (event.button != PointerButton::Left || isIgnored(event)) return;
    if (audioStateManager) audioStateManager->PlayRelease();
    click();
}

void SingleTouchButton::describe(TypeDescription<SingleTouchButton>& type) {
    type.name("SingleTouchButton").base<Button>();
}

void SingleTouchButton::onPointerClick(PointerEvent& event) {
    // The flag is set before the base runs, so a click raised from within the handler is dropped
    // too.
    if (!std::exchange(hasBeenCalled, true)) Button::onPointerClick(event);
}
