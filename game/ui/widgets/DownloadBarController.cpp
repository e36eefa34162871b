/*
 * Runs a download of asset bundles as a screen of its own and reports the outcome through the
 * opener's promise. Once loaded, the screen starts `downloadAndDismiss`, which finds the bundles,
 * hands them to `download`, settles the promise and closes the screen. Progress callbacks go
 * through `fillTo`, whose tween feeds `showShare`, so slider and labels move together. The
 * coroutines can outlive the view, so they ask `isAlive` after waiting and before they touch it.
 */
#include "game/ui/widgets/DownloadBarController.h"

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/online/assets/AssetManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"

namespace {

constexpr const char* DOWNLOAD_BAR_LOCK = "DOWNLOAD_BAR_LOCK";
constexpr float fillSeconds = 0.2f;
// 1048576 bytes, so 5242880 bytes count as 5.
constexpr double megabyte = 1 << 20;

}  // namespace

void DownloadBarController::describe(TypeDescription<DownloadBarController>& type) {
    using C = DownloadBarController;
    type.name("DownloadBarController")
        .base<UIScreen>()
        .field("slider", &C::slider, required)
        .field("percentLabel", &C::percentLabel, required)
        .field("sizeLabel", &C::sizeLabel, required)
        .field("downloadStartAudio", &C::downloadStartAudio)
        .field("downloadCompleteAudio", &C::downloadCompleteAudio);
}

void DownloadBarController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // The flag is inverted: `showAsHidden` turns "on" off. It is set before the base class begins
    // its part of the loading.
    if (animator()) animator()->setBool("on", !loadData<LoadData>().showAsHidden);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void DownloadBarController::afterLoad() {
    UIScreen::afterLoad();
    downloadAndDismiss(loadData<LoadData>()).forget();
}

// Takes the load data by value, so the coroutine keeps its own promise and asset list across the
// waits.
Task<> DownloadBarController::downloadAndDismiss(LoadData data) {
    const auto bundles = AssetManager::instance()->getBundlesToDownload(data.assets);
    // With nothing to download, the right side isn't evaluated: no lock, no sound, and the promise
    // resolves at once.
    if (bundles.empty() || co_await download(bundles)) {
        data.downloadDonePromise.resolve();
    } else {
        // The opener hears of the failure only after this wait, so its own reaction doesn't come
        // before the message.
        co_await showErrorModal();
        data.downloadDonePromise.reject(std::make_exception_ptr(NonFatalException("Failed to download asset bundles")));
    }
    co_await nextFrame();  // a view that is still loading can't be dismissed
    if (isAlive()) dismiss();
}

Task<bool> DownloadBarController::download(std::vector<std::string> bundles) {
    // Held by the coroutine until it returns, on success and on failure alike. The error popup is
    // opened by the caller afterwards, when this lock is gone and the player can answer.
    const InputLock lock = lockInput(DOWNLOAD_BAR_LOCK, LockVisual::none);
    // Must come before the first `showShare`, which computes both sizes from the total.
    totalBytesToDownload = AssetManager::instance()->getSizesOfBundles(bundles);
    showShare(0);
    if (downloadStartAudio) downloadStartAudio->playClip();
    try {
        // The callback holds a `Ref` and tests it, as progress can still arrive when the view has
        // been destroyed.
        co_await AssetManager::instance()->downloadBundles(bundles, [self = Ref(this)](const auto& progress) {
            if (self) self->downloadProgress(progress);
        });
    } catch (const BundleDownloadException&) {
        co_return false;
    }
    // The bundles have arrived even if the view is gone, so this still counts as success; only the
    // closing animation and sound are skipped.
    if (!isAlive()) co_return true;
    // Runs the bar to its end whatever the last progress report said, and waits for that before
    // the closing sound.
    fillTo(1);
    co_await orCancelled(filling.finished().toTask());
    if (downloadCompleteAudio) downloadCompleteAudio->playClip();
    co_return true;
}

Task<> DownloadBarController::showErrorModal() {
    if (!isAlive() || UIManager::instanceInvalid()) co_return;
    co_await UIManager::instance()->openGenericPopup(localized("common.alert"), localized("system.fatal-dlc-message"),
                                                     true, GenericModalData::EntryMood::Neutral, true);
}

// The bar never runs back, though the share of a resumed download does.
void DownloadBarController::downloadProgress(const BundleDownloadProgressInfo& progressInfo) {
    // Compares bytes and not shares, so a report that brings no new bytes is dropped too.
    if (progressInfo.bytesDownloaded <= bytesDownloaded) return;
    bytesDownloaded = progressInfo.bytesDownloaded;
    fillTo(std::min(progressInfo.progress, 1.0f));
}

// Ends the running tween first, or two would drive the bar at once. The new one starts at the
// slider's present value, so frequent reports bend the motion without a jump.
void DownloadBarController::fillTo(float share) {
    filling.kill();
    filling = tweenFrom(*this, slider->value(), share, fillSeconds, &DownloadBarController::showShare);
}

// Derives the loaded size from the share, not from `bytesDownloaded`, so the label follows the
// tween. A share of 0.5 of 10485760 bytes reads "5.0 / 10.0 MB".
void DownloadBarController::showShare(float share) {
    const double total = static_cast<double>(totalBytesToDownload) / megabyte;
    slider->setValue(share);
    percentLabel->setText(formatNumber(share, "P0"));
    sizeLabel->setText(formatText("{0:N1} / {1:N1} MB", share * total, total));
}
