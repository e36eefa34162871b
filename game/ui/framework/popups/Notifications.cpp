#include "game/ui/framework/popups/Notifications.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/views/ViewParts.h"

void NotificationController::describe(TypeDescription<NotificationController>& type) {
    type.name("NotificationController")
        .base<UIScreen>()
        .field("titleText", &NotificationController::titleText)
        .field("messageText", &NotificationController::messageText);
}

void NotificationController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    if (const auto* const given = data.as<LoadData>()) {
        showOrHide(titleText, given->title);
        showOrHide(messageText, given->message);
    }
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void NotificationController::didShow() {
    UIScreen::didShow();
    cleanup();
    const auto* const data = optionalLoadData<LoadData>();
    showForRoutine = startRoutine(showFor(data ? data->showForSeconds : LoadData().showForSeconds));
}

Routine NotificationController::showFor(float duration) {
    co_yield seconds(duration);
    dismiss();
}

void NotificationController::dismiss() {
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
