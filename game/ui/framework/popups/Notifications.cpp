/*
 * Shows views that leave after a set time, and keeps a toast clear of what lies on the screen.
 * NotificationController starts a timer once it is shown and resolves its promise once hidden; the
 * timer's handle is also the sign that it may be dismissed. AutoDismissNotification uses a delayed
 * call instead, and ToastPlace derives a position from the current views of the layers.
 */
#include "game/ui/framework/popups/Notifications.h"

#include <algorithm>

#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/ViewParts.h"

void NotificationController::describe(TypeDescription<NotificationController>& type) {
    type.name("NotificationController")
        .base<UIScreen>()
        .field("titleText", &NotificationController::titleText)
        .field("messageText", &NotificationController::messageText);
}

void NotificationController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Without data of this type the texts stay as the template has them.
    if (const auto* const given = data.as<LoadData>()) {
        showOrHide(titleText, given->title);
        showOrHide(messageText, given->message);
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NotificationController::didShow() {
    UIScreen::didShow();
    // A timer left from an earlier showing would end the new one too soon.
    cleanup();
    const auto* const data = optionalLoadData<LoadData>();
    showForRoutine = startRoutine(showFor(data ? data->showForSeconds : LoadData().showForSeconds));
}

Routine NotificationController::showFor(float duration) {
    co_yield seconds(duration);
    // This call stops the very routine that it runs in, so nothing that must happen may be put
    // after it.
    dismiss();
}

void NotificationController::dismiss() {
    // There is a handle only from didShow to the first dismissal, so an earlier or a second call
    // does nothing.
    if (!showForRoutine) return;
    cleanup();
    UIScreen::dismiss();
}

void NotificationController::didHide() {
    UIScreen::didHide();
    if (const auto* const data = optionalLoadData<LoadData>()) data->hidePromise.resolve();
}

void NotificationController::afterUnload() {
    cleanup();
    UIScreen::afterUnload();
}

void NotificationController::cleanup() {
    // The handle is emptied before the routine is stopped, which lets several callers clean up in
    // any order.
    if (const auto running = std::exchange(showForRoutine, std::nullopt)) stopRoutine(*running);
}

void AutoDismissNotification::describe(TypeDescription<AutoDismissNotification>& type) {
    type.name("AutoDismissNotification")
        .base<UIScreen>()
        .field("textLabel", &AutoDismissNotification::textLabel, required)
        .field("showForSeconds", &AutoDismissNotification::showForSeconds);
}

void AutoDismissNotification::afterLoad() {
    textLabel->setText(loadData<LoadData>().text);
    UIScreen::afterLoad();
}

void AutoDismissNotification::didShow() {
    UIScreen::didShow();
    delayedCall(whileLoaded(), showForSeconds, [this] { dismiss(); });
}

void ToastPlace::describe(TypeDescription<ToastPlace>& type) {
    type.name("ToastPlace")
        .base<Component>()
        .field("toast", &ToastPlace::toast, required)
        .operation("choose", &ToastPlace::choose);
}

// Each choice starts from this position, so shifts don't add up from one toast to the next.
void ToastPlace::onWake() { usual = toast->anchoredPosition(); }

static const UIView* shownBy(LayerType layer) { return layerOf(layer).getCurrentView(); }

void ToastPlace::choose() {
    constexpr float gap = 16, underReferee = -332;
    const bool isAtTable = shownBy(LayerType::Gameplay) && !shownBy(LayerType::Screen);
    // Up is positive, so the smaller value is the lower place: a usual y of -100 becomes -332 at
    // the table, while -400 stays.
    toast->setAnchoredPosition({usual.x, isAtTable ? std::min(usual.y, underReferee) : usual.y});
    const UIView* const popup = shownBy(LayerType::Popups);
    const Object* const title = popup ? popup->object().findChild("Frame/Title") : nullptr;
    if (!title || !title->isActive()) return;
    // Both rectangles are measured in the space of the toast's parent, where their heights can be
    // compared and added to its anchored position.
    const auto height = [this](Vec3 corner) { return parentRectOf(toast->object())->toLocalPoint(corner).y; };
    const auto own = toast->worldCorners(), covered = rectOf(*title)->worldCorners();  // from the lower left one
    // Corner 0 is the lower left and corner 1 the upper left. With a toast from -110 to -50 and a
    // title from -140 to -80, -80 is above -110, so the toast moves by -140 - 16 + 50 = -106 and
    // its top lands at -156, the gap below the title.
    if (height(covered[1]) > height(own[0]))
        toast->setAnchoredPosition({usual.x, toast->anchoredPosition().y + height(covered[0]) - gap - height(own[1])});
}
