/*
 * Settles which manifest the device should follow and passes it to the bundle downloader. An
 * update calls initializeDLCComponents without an override and with the loaded manifest as the old
 * one; this finds the wanted id, downloads the manifest if the id differs, checks its names and
 * sets up the bundle registry. The running update is kept as a task, so later callers wait for it
 * instead of starting their own.
 */
#include "game/online/assets/WebRequestDownloadManager.h"

#include <sstream>

#include "engine/base/Log.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/DownloadPaths.h"

namespace {
const std::string logPrefix = "AssetManager.WebRequestDownloadManager: ";
}

WebRequestDownloadManager::WebRequestDownloadManager(CancellationToken destruction)
    : bundles(makeOwner<BundleDownloader>(destruction)),
      textures(makeOwner<TextureDownloader>(destruction)),
      destruction(destruction) {}

Task<> WebRequestDownloadManager::initializeDLCComponents(Manifest runtimeManifestOverride, Manifest manifestFileOnDisk,
                                                          std::optional<int> manifestIdToFetch) {
    try {
        Manifest manifest = runtimeManifestOverride;
        // A requested id outweighs the override, which is used as it is only when no id was given.
        if (!manifest || manifestIdToFetch) manifest = co_await downloadManifest(manifestFileOnDisk, manifestIdToFetch);
        // Comes before the registry is set up, so a manifest that fails this check never reaches
        // the bundle downloader.
        manifest->requireSafeNames();
        // This compares pointers, not contents. It is false when downloadManifest found the same
        // id and handed back the very object it was given.
        co_await bundles->initBundleRegistry(manifest, manifest != manifestFileOnDisk);
    } catch (const std::exception& failure) {
        if (!destruction.isCancelled())
            logError(logPrefix + "Exception while trying to download manifest bundle: " + failure.what());
        throw;
    }
}

Task<bool> WebRequestDownloadManager::updateManifestAndReInitializeDLCIfRequired(bool force,
                                                                                 std::optional<int> manifestId) {
    const bool isDue = AssetManager::configuration().runningFromDLC && updatedManifestAvailableOnRemoteServer;
    if (!force && !isDue) co_return false;
    // A caller who joins a running fetch gets that fetch's result, whatever id it passed itself.
    if (!fetchingUpdatedManifestTask || !fetchingUpdatedManifestTask->isRunning())
        fetchingUpdatedManifestTask = updateManifest(manifestId);
    co_return co_await *fetchingUpdatedManifestTask;
}

Task<bool> WebRequestDownloadManager::updateManifest(std::optional<int> manifestId) {
    // With nothing loaded yet, an empty manifest stands in, so that its id can be read and
    // compared below.
    const Manifest old = bundles->loadedManifest() ? bundles->loadedManifest() : std::make_shared<BundleManifest>();
    bool isNew = false;
    try {
        co_await initializeDLCComponents(nullptr, old, manifestId);
        isNew = bundles->loadedManifest()->manifestId != old->manifestId;
    } catch (const std::exception& failure) {
        if (!destruction.isCancelled())
            logError(logPrefix + "Exception while trying to updateManifestAndReInitializeDLC: " + failure.what());
    }
    // Lowered after a failure too, so an unforced call fetches again only after the next update
    // event.
    updatedManifestAvailableOnRemoteServer = false;
    co_return isNew;
}

Task<WebRequestDownloadManager::Manifest> WebRequestDownloadManager::downloadManifest(
    Manifest manifestFileOnDisk, std::optional<int> manifestIdToFetch) {
    const int id = manifestIdToFetch ? *manifestIdToFetch : co_await getManifestId();
    if (id == manifestFileOnDisk->manifestId) co_return manifestFileOnDisk;
    logInfo("ManifestDownloader: released manifest Id is " + std::to_string(id) +
            " and my version(manifestFileOnDisk) is " + std::to_string(manifestFileOnDisk->manifestId));
    const std::string url = Utils::getBundleUrl("manifest_" + std::to_string(id) + ".json");
    const HttpResponse answer = co_await fetch(url, RetryPolicy::Exponential_Backoff);
    const Manifest manifest = BundleManifest::parse(answer.body, url);
    if (!manifest) throw Exception("Could not download bundle manifest file.");
    co_return manifest;
}

Task<int> WebRequestDownloadManager::getManifestId() {
    const HttpResponse answer = co_await fetch(Utils::getManifestUrl(), RetryPolicy::Retry_After_Delay);
    std::istringstream text(answer.body);
    int id = 0;
    // The number must stand alone: "42" with a line break gives 42, while "42 x", "4.2" and an
    // empty body throw.
    if (std::string rest; text >> id && !(text >> rest)) co_return id;
    throw Exception(
        "WebRequestDownloadManager: BundleManifest: Failed to parse a number for the released bundle manifest. "
        "status code " +
        std::to_string(answer.status));
}

// No file is named, so the body stays in the answer. The default of two retries allows three
// requests.
Task<HttpResponse> WebRequestDownloadManager::fetch(std::string url, RetryPolicy retryPolicy) {
    return makeOwner<WebRequestHandler>(RequestParams{std::move(url), destruction, retryPolicy})->send();
}
