/*
 * Decides which assets the chosen download type needs, fetches their bundles and keeps the
 * progress and analytics up to date. The boot calls it directly; after that an updated manifest
 * can start it again, through a check that first brings the manifest up to date. Success and
 * harmless failures both resolve, so that callers simply go on, while a fatal failure is dealt
 * with here and reaches them as a cancellation.
 */
#include "engine/base/Log.h"
#include "game/core/events/EventHub.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/flow/GameAssetManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/ui/widgets/ItemLoaders.h"

static AssetManager::Names baseAssets(FlowManager::AssetDownloadType type) {
    using Type = FlowManager::AssetDownloadType;
    if (type == Type::ALL) return AssetManager::instance()->allManifestAssets();
    AssetManager::Names assets;
    const auto gameData = currentGameData();
    // `TABLES` takes every table, any other type that gets here only the one in the selected bag.
    // With tables 1, 2 and 3 and 2 selected, `CUEBALLS` gives the resources of table 2 and then
    // all the cue balls.
    for (const auto& [id, table] : gameData->tables)
        if (type == Type::TABLES || id == currentUser()->inventory->selectedBag().selectedTableId)
            std::ranges::copy(requiredResourcesForTable(*table), std::back_inserter(assets));
    if (type == Type::CUEBALLS)
        for (const auto& [id, cueBall] : gameData->cueBallProgressionConfig)
            assets.push_back(PoolUIUtil::getResourcePathForCueBall(id, PoolUIUtil::CUE_BALL_ASSET_SUFFIX,
                                                                   PoolUIUtil::CUE_BALL_TEMPLATE_EXTENSION));
    return assets;
}

static void reportDownload(const char* outcome, const AssetDownloadInfo& info) {
    postAnalytics(AnalyticsName::DLC, {{AnalyticsKey::WHAT, outcome},
                                       {AnalyticsKey::TIME, info.secondsRequiredToDownload},
                                       {AnalyticsKey::NUM_ITEMS, info.numberOfBundlesDownloaded},
                                       {AnalyticsKey::NUM_BYTES, info.totalBytesDownloaded}});
}

Promise<> FlowManager::downloadAllAssets() {
    AssetManager& assets = *AssetManager::instance();
    const AssetManager::Names wanted = baseAssets(assetDownloadType);
    // With nothing to fetch, neither the flag nor the analytics are touched, so repeated calls
    // cost little.
    if (!assets.downloadRequiredForAssets(wanted)) return doNothing();

    downloadingAssets = true;
    postAnalytics(AnalyticsName::DLC, {{AnalyticsKey::WHAT, AnalyticsWord::START}});
    // Holds a `Ref` and tests it, because this callback, unlike the handlers below, isn't tied to
    // the manager's lifetime.
    const auto onProgress = [flow = Ref<FlowManager>(this)](const BundleDownloadProgressInfo& info) {
        if (flow) flow->baseAssetDownloadProgress = {info.bytesDownloaded, info.totalBytesToDownload};
    };
    // `finally` comes first, so `downloadingAssets` is already false when either outcome is
    // handled.
    return assets.downloadBundlesForAssets(wanted, onProgress)
        .finally(*this, [this] { downloadingAssets = false; })
        .then(
            *this,
            [this](const AssetDownloadInfo& info) {
                reportDownload("success", info);
                // Never lowers the figure: 0 becomes 50, but a download that ends behind the first
                // screen leaves 100 as it is.
                loadingPercent = std::max(loadingPercent, 50.f);
                return doNothing();
            },
            [this](const std::exception_ptr& failure) { return afterFailedDownload(failure); });
}

Promise<> FlowManager::afterFailedDownload(const std::exception_ptr& failure) {
    const auto* const download = failureAs<BundleDownloadException>(failure);
    // Any other type of exception is only logged. It then resolves like a non-fatal one, and the
    // caller carries on without the bundles.
    if (!download)
        logAssertion("Caught Unexpected exception type after calling downloadBundlesForAssets: " +
                     describeFailure(failure));
    if (!download || download->isNonFatal()) return doNothing();
    reportDownload("failure", download->downloadInfo);
    GameAssetManager::handleDLCException(failure);
    // Stops a waiting boot, while `giveUpIfItFails` ignores a cancellation and so adds no popup of
    // its own.
    return Promise<>::rejected(cancelledFailure());
}

void FlowManager::followManifest() {
    EventHub::instance()->subscribe<DLCManifestUpdatedEvent>(*this, [this](const DLCManifestUpdatedEvent&) {
        receivedDLCManifestUpdatedEvent = true;
        // During a game mode the event only leaves its flag set, and no download starts under a
        // running match.
        if (!GameModeManager::getCurrentGameMode()) ensureCorrectDLCManifest();
    });
}

void FlowManager::ensureCorrectDLCManifest() {
    if (GameAssetManager::throwFailIfManifestInvalid()) return;
    // Cleared before the request goes out, so that an update arriving meanwhile sets it again and
    // isn't lost.
    receivedDLCManifestUpdatedEvent = false;
    AssetManager::instance()->ensureCorrectManifest().done(
        *this, [this](bool isNew) { return isNew ? downloadAllAssets() : doNothing(); });
}
