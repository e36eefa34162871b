/*
 * Fills in the asset manager's settings for this build, gives it the manifest to use at start-up,
 * and downloads tables ahead of need. onWake writes the addresses and version data, and
 * startupInitializer adds the manifest from the cached runtime config before the base class starts
 * up. Failures go two ways: those handed to handleDLCException bring up the fatal message unless
 * they are non-fatal, while failed table downloads are at most logged.
 */
#include "game/flow/GameAssetManager.h"

#include "engine/base/Log.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/flow/FatalMessageManager.h"
#include "game/online/Current.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/Deployment.h"
#include "game/online/config/RuntimeConfigServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/render/loading/TableDownloads.h"

void GameAssetManager::onWake() {
    AssetManager::onWake();
    // A reference, so the assignments below change the manager's own configuration and not a copy.
    Configuration& build = configuration();
    build.assetUrlBase = deployment().assetUrlBase;
    build.assetUrlManifestBase = deployment().assetUrlManifestBase;
    build.buildNumber = ClientVersion::buildNumber;
    build.bundleName = ClientVersion::bundleName;
    build.generatedVersionString = ClientVersion::forPaths();
    build.gitHash = ClientVersion::gitHash();
}

void GameAssetManager::addInitializer() {
    // Tied to ServiceLocator because startupInitializer asks for a service in its first line.
    StartupInitializerManager::instance()->addInitializer<ServiceLocator>(*this, &GameAssetManager::startupInitializer);
}

Routine GameAssetManager::startupInitializer() {
    const auto runtimeConfig = service<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    // Set before the base initializer runs, so that it is in place by then. The manifest is
    // captured by itself and doesn't need runtimeConfig to live on.
    configuration().initCallback = [manifest = runtimeConfig->manifest](AssetManager& assets) {
        assets.setManifestOverride(manifest);
    };
    co_yield AssetManager::startupInitializer();
    CrashManager::setAssetManifestID(getManifestId());
}

bool GameAssetManager::throwFailIfManifestInvalid() {
    // A build that doesn't run from DLC passes without a look at the manifest.
    if (!configuration().runningFromDLC || isManifestValid()) return false;
    handleDLCException(std::make_exception_ptr(Exception("Aborting because we never loaded the manifest")));
    return true;
}

void GameAssetManager::handleDLCException(const std::exception_ptr& exception) {
    if (failureAs<NonFatalException>(exception)) return;
    if (FatalMessageManager* const fatal = FatalMessageManager::instance())
        fatal->showFatalDLCMessage(exception);
    else
        CrashManager::leaveBreadcrumb("Not able to bring up showFatalDLCMessage");
}

Promise<> GameAssetManager::downloadTablesIfNeeded(const Names& tableIds) {
    const auto logFailure = [](const std::exception_ptr& failure) {
        const auto* const download = failureAs<BundleDownloadException>(failure);
        // Only a download failure that calls itself non-fatal stays out of the log; any other kind
        // of exception is logged.
        if (!download || !download->isNonFatal())
            logError("error trying to pre download table asset " + describeFailure(failure));
    };
    std::vector<Promise<>> downloads;
    for (const std::string& id : tableIds) {
        const auto table = getOrDefault(currentGameData()->tables, id);
        if (!table) {
            logError("error trying to pre download table asset " + id + ": there is no such table");
            // An unknown id is skipped, so the remaining tables are still downloaded.
            continue;
        }
        const Names bundles = getBundlesToDownload(requiredResourcesForTable(*table));
        // Each table handles its own failure, so one failed download doesn't reject the whole. Of
        // three ids, one unknown and one with nothing to download, a single promise is left to
        // wait for.
        if (!bundles.empty()) downloads.push_back(all(downloadBundles(bundles)).fail(*this, logFailure));
    }
    return all(downloads);
}
