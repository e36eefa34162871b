/*
 * Finds, loads and downloads the game's content, choosing by path between built-in resources and
 * bundles. Waking creates the download manager that bundles and textures go through, then
 * registers the start-up step, which reads the manifest file and, in DLC mode, hands it to that
 * manager. From then on the loaded manifest decides whether an asset is taken from a bundle;
 * without one, loads turn to the built-in resources. The download calls gather bundle names and
 * meet in one task that reports progress and wraps failures.
 */
#include "game/online/assets/AssetManager.h"

#include <algorithm>
#include <filesystem>

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/assets/DownloadPaths.h"
#include "game/online/assets/WebRequestDownloadManager.h"

namespace {

// An empty text counts as blank too, because the search then finds nothing and returns `npos`.
bool isBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

// Having nothing to do is a success: the promise is resolved, with the reason as text, so callers
// need no error path for it.
Promise<AssetDownloadInfo> nothingDownloaded(std::string why) {
    return Promise<AssetDownloadInfo>::resolved(AssetDownloadInfo(std::move(why)));
}

}  // namespace

// ---- life and start-up ----

AssetManager::Configuration& AssetManager::configuration() {
    // Callers get a reference to this one object, so a setting changed later takes effect at the
    // next read.
    static PerRun<Configuration> ofThisRun;
    return *ofThisRun;
}

std::string AssetManager::persistentDataPath() { return application().settings.dataFolder; }

// The download manager has to exist before the initializer is added, since the start-up step uses
// it without a null check.
void AssetManager::onWake() {
    ComponentSingleton::onWake();
    downloadManager = makeOwner<WebRequestDownloadManager>(lifeToken());
    downloadManager->bundles->publishStatusOnHub();
    addInitializer();
}

// The manager is missing if the object never woke, hence the check. The bundles are shut down
// before the base class ends the component.
void AssetManager::onDestroy() {
    if (downloadManager) downloadManager->bundles->destroy();
    ComponentSingleton::onDestroy();
}

// Acts on the way into the pause and does nothing on the way back. The unloading isn't waited for.
void AssetManager::onPause(bool paused) {
    if (paused) resources().unloadUnused().forget();
}

// The table by itself has no start-up, and plays with what is built in.
void AssetManager::addInitializer() {
    if (auto* const startup = StartupInitializerManager::instance())
        startup->addInitializer(*this, &AssetManager::startupInitializer);
}

// Yields the whole of `init` as a single step, so the start-up flow waits for the manifest work to
// end.
Routine AssetManager::startupInitializer() { co_yield init(); }

// A failure in here doesn't leave the task: it's stored in `manifestException`, and the start-up
// goes on without a valid manifest.
Task<> AssetManager::init() {
    try {
        // Kept in a variable because it's awaited twice: beside the two other jobs, then again for
        // its result.
        const auto manifestFileOnDisk = loadManifestFileAsync();
        co_await whenAll(Utils::deleteObsoleteCachedLocFiles(lifeToken()),
                         downloadManager->textures->initTextureRegistry(), manifestFileOnDisk);
        // The component may have been destroyed during the wait, so no member may be touched
        // before this check.
        if (!isAlive()) co_return;
        // Runs before the overrides are read in `initializeDLCComponents`, so the callback can
        // still set them.
        if (configuration().initCallback) configuration().initCallback(*this);
        if (configuration().runningFromDLC) co_await initializeDLCComponents(co_await manifestFileOnDisk);
    } catch (...) {
        handleManifestException(std::current_exception());
    }
}

Task<std::shared_ptr<const BundleManifest>> AssetManager::loadManifestFileAsync() {
    // The path is worked out here and copied into the lambda, so the work on the pool doesn't
    // reach back into this object.
    const std::string file = Utils::getLocalManifestFilePath();
    try {
        co_return co_await runOnPool([file] { return BundleManifest::loadFile(file); });
    } catch (const Exception& failure) {
        logError("AssetManager: BundleManifest: Failed to load a manifest file at " + file +
                 "; Ex: " + failure.message());
        // A damaged or unreadable file is noted but doesn't stop the start-up;
        // `initializeDLCComponents` clears the note once it succeeds.
        handleManifestException(std::current_exception());
    }
    // An empty manifest stands in for the unreadable one, so the next step gets an object and not
    // a null pointer.
    co_return std::make_shared<const BundleManifest>();
}

Task<> AssetManager::initializeDLCComponents(std::shared_ptr<const BundleManifest> manifestFileOnDisk) {
    // If this throws, the lines below are skipped: the exception reaches `init`, which stores it,
    // and no update event is subscribed to.
    co_await downloadManager->initializeDLCComponents(runtimeManifestOverride, manifestFileOnDisk,
                                                      manifestIdToFetchOverride);
    if (!isAlive()) co_return;
    manifestException = nullptr;  // a damaged file on the device has been replaced
    // Subscribed after the first initialization, so an announced update can't start a second one
    // in the middle of it.
    EventHub::instance()->subscribe<DLCManifestUpdatedEvent>(
        *this, [this](const auto&) { downloadManager->onReceivingManifestUpdatedEvent(); });
}

// ---- the manifest ----

std::shared_ptr<const BundleManifest> AssetManager::loadedBundleManifest() const {
    return downloadManager->bundles->loadedManifest();
}

// Can be called before the component exists: no instance and no loaded manifest both give -1.
int AssetManager::getManifestId() {
    const auto manifest = instance() ? instance()->loadedBundleManifest() : nullptr;
    return manifest ? manifest->manifestId : -1;
}

// The order matters: an id above 0 proves there is an instance, so the second half may use it
// unchecked. Ids of 0 and -1 both count as invalid.
bool AssetManager::isManifestValid() { return getManifestId() > 0 && !instance()->manifestException; }

AssetManager::Names AssetManager::allManifestAssets() const {
    Names assets;
    // The local pointer keeps the manifest alive during the loop, even if another one gets loaded.
    if (const auto manifest = loadedBundleManifest())
        for (const auto& [asset, bundle] : manifest->assetToBundleMap) assets.push_back(asset);
    return assets;
}

Promise<bool> AssetManager::ensureCorrectManifest() {
    return downloadManager->updateManifestAndReInitializeDLCIfRequired();
}

// Nobody waits for the outcome; use `ensureCorrectManifest` where the caller must know whether the
// manifest changed.
void AssetManager::downloadManifest(bool force, std::optional<int> manifestId) {
    downloadManager->updateManifestAndReInitializeDLCIfRequired(force, manifestId).forget();
}

// ---- assets ----

std::string AssetManager::constructAssetPath(bool bypassAssetBundles, const std::string& burntInPath,
                                             std::string_view ext) {
    // Three cases leave the path as given, without prefix or extension: content set as burnt in, a
    // caller that bypasses bundles, and no usable instance to ask.
    if (configuration().assetsBurntIn || bypassAssetBundles || instanceInvalid()) return burntInPath;
    // "PoolTables/Neon/UI/Neon_table" with ".png" becomes
    // "Assets/PostLaunchResources/OnDemand/_Resources/PoolTables/Neon/UI/Neon_table.png". This
    // full form is what the manifest is asked for, so a missing extension or dot would miss the
    // entry.
    const std::string bundlePath = std::string(rootSrcDlcAssetPath).append(burntInPath).append(ext);
    if (configuration().runningFromDLC) return instance()->hasBundleFor(bundlePath) ? bundlePath : burntInPath;
    // Outside DLC mode no manifest is consulted: the bundle path is returned unchecked, except for
    // theme templates, which keep their built-in path.
    return burntInPath.starts_with(templateThemePrefix) ? burntInPath : bundlePath;
}

// False without a manifest, which sends loads to the built-in resources.
bool AssetManager::hasBundleFor(const std::string& assetPath) const {
    const auto manifest = loadedBundleManifest();
    return manifest && manifest->hasBundleFor(assetPath);
}

// The editor switch affects loading alone: bundles can still be downloaded while assets are read
// from the resources.
bool AssetManager::shouldPullFromBundles(const std::string& assetPath) const {
    return configuration().runningFromDLC && !configuration().runningFromDLCButLoadInEditor && hasBundleFor(assetPath);
}

// The pointer has lost its type, and the public template casts it back without a check, so `type`
// must be that of the template's T.
std::shared_ptr<void> AssetManager::load(const TypeInfo& type, const std::string& assetPath) {
    try {
        if (shouldPullFromBundles(assetPath)) return downloadManager->bundles->loadAssetSync(type, assetPath);
        return resources().load(type, Utils::resourcePathOf(assetPath));
    } catch (const Exception&) {
        // A caller can't tell a missing asset from a broken one here; use the throwing variant
        // when the reason matters.
        return nullptr;
    }
}

// Not a coroutine itself: it picks the source at the time of the call and passes on that source's
// task, so the references aren't kept in a frame of its own.
Task<std::shared_ptr<void>> AssetManager::loadOrThrow(const TypeInfo& type, const std::string& assetPath,
                                                      bool bypassBundles) {
    if (!bypassBundles && shouldPullFromBundles(assetPath))
        return downloadManager->bundles->loadAssetAsync(&type, assetPath);
    return resources().loadAsync(type, Utils::resourcePathOf(assetPath));
}

// Takes the path by value and the type by pointer because a coroutine outlives the call: a
// reference to a temporary path could dangle after the first wait.
Task<std::shared_ptr<void>> AssetManager::loadOrNone(const TypeInfo* type, std::string assetPath, bool bypassBundles) {
    try {
        co_return co_await loadOrThrow(*type, assetPath, bypassBundles);
    } catch (const CancelledException&) {
        // Cancellation isn't reported as a missing asset; it travels on, so the awaiting code
        // stops too.
        throw;
    } catch (const Exception&) {
        co_return nullptr;
    }
}

// Loads synchronously, so a template whose bundle isn't on the device yet gives null and starts no
// download.
Object* AssetManager::instantiateTemplate(const std::string& path) {
    const auto source = load<Template>(path);
    return source ? instantiate(source) : nullptr;
}

Task<Object*> AssetManager::instantiateTemplateAsync(std::string path) {
    const auto source = co_await loadAssetAsyncOrThrow<Template>(path);
    // The load may end after this component is gone; nothing is instantiated then, and the caller
    // sees a cancellation.
    if (!isAlive()) throw CancelledException();
    if (!source) throw Exception("There is no template " + path);
    co_return instantiate(source);
}

// The scene name is looked up in the manifest as if it were an asset path; a scene that isn't in a
// bundle needs no work.
Task<> AssetManager::loadBundleForScene(const std::string& sceneName) {
    return shouldPullFromBundles(sceneName) ? loadBundleAsync(sceneName) : Task<>();
}

// Failures end here: non-fatal ones silently, other exceptions in the log. The caller goes on
// either way and finds out when it loads the asset.
Task<> AssetManager::loadBundleAsync(std::string assetPath) {
    try {
        co_await downloadManager->bundles->loadBundleAsync(assetPath);
    } catch (const NonFatalException&) {
    } catch (const Exception& failure) {
        logError("Exception while trying to load bundle for asset: " + assetPath + "\nException: " + failure.message());
    }
}

// ---- pictures by address ----

Task<std::shared_ptr<Texture>> AssetManager::loadTexture(std::string url) {
    if (isBlank(url)) co_return nullptr;
    if (url.starts_with("http")) co_return co_await downloadManager->textures->loadTexture(url);
    const auto sprite = co_await loadAssetAsync<Sprite>(url);
    co_return sprite ? sprite->texture : nullptr;
}

bool AssetManager::isTextureCachedOnDisk(const std::string& url) const {
    return downloadManager->textures->isTextureCached(url);
}

// A picture already on disk isn't loaded into memory; otherwise the normal load runs and its
// result is dropped, leaving the file in the cache.
void AssetManager::prefetchTextureIfNeeded(const std::string& url) {
    if (!isTextureCachedOnDisk(url)) loadTexture(url).forget();
}

Task<std::shared_ptr<Texture>> AssetManager::LoadPNG(std::string filePath) {
    try {
        co_return co_await TextureDownloader::loadUncompressedTextureFromDisk(filePath, {});
    } catch (const Exception& failure) {
        logError("TextureDownloader: Failed to read texture/png at (" + filePath +
                 ") with exception: " + failure.message());
        co_return nullptr;
    }
}

void AssetManager::deleteDownloadedAssets() { downloadManager->textures->deleteDownloadedTextures(); }
void AssetManager::deleteAllCachedStreamedAssets() { downloadManager->textures->pruneDownloadedTextures().forget(); }

// ---- bundles ----

AssetManager::Names AssetManager::getBundlesToDownload(const Names& requestedAssets) const {
    return downloadManager->bundles->getCorrespondingBundlesToDownload(requestedAssets);
}

bool AssetManager::isRequiredToDownloadBundle(const std::string& bundleEntryName) const {
    return downloadManager->bundles->isRequiredToDownloadBundle(bundleEntryName);
}

// Sums in 64 bits, as several bundles can pass the range of an int. A name listed twice counts
// twice, and without a manifest the sum is 0.
std::int64_t AssetManager::getSizesOfBundles(const Names& bundles) const {
    std::int64_t size = 0;
    if (const auto manifest = loadedBundleManifest())
        for (const std::string& name : bundles) size += manifest->getBundleSize(name);
    return size;
}

bool AssetManager::downloadsActive() const { return downloadManager->bundles->isAnyBundleBeingDownloaded(); }

const std::set<std::string>& AssetManager::getDownloadedBundleNames() const {
    return downloadManager->bundles->getDownloadedBundles();
}

// Turns asset paths into the bundles still needed. Outside DLC mode, or with nothing left to
// fetch, it resolves at once and the progress callback isn't called.
Promise<AssetDownloadInfo> AssetManager::downloadBundlesForAssets(const Names& assetPaths, Progress progressCallback) {
    if (!configuration().runningFromDLC) return nothingDownloaded("Nothing to download as we arent configured for DLC");
    Names bundles = getBundlesToDownload(assetPaths);
    if (bundles.empty()) return nothingDownloaded("Nothing to download as we already have all requested");
    return downloadBundles(std::move(bundles), std::move(progressCallback));
}

Promise<AssetDownloadInfo> AssetManager::downloadBundlesForAsset(const std::string& assetPath,
                                                                 Progress progressCallback) {
    return downloadBundlesForAssets({assetPath}, std::move(progressCallback));
}

Promise<AssetDownloadInfo> AssetManager::downloadBundles(Names bundles, Progress progressCallback) {
    return downloadBundlesTask(std::move(bundles), std::move(progressCallback));
}

// With the prefix "table_", a missing "table_neon" stays, while "cue_gold" and a "table_neon"
// already on the device are dropped. An empty prefix list matches nothing, so nothing is
// downloaded; an empty string as prefix matches each name.
Promise<AssetDownloadInfo> AssetManager::downloadLatestBundles(const Names& bundlePrefixes, Progress progressCallback) {
    Names bundles = loadedBundleManifest() ? loadedBundleManifest()->bundleNames() : Names();
    std::erase_if(bundles, [&](const std::string& name) {
        const auto begins = [&](const std::string& prefix) { return name.starts_with(prefix); };
        return std::ranges::none_of(bundlePrefixes, begins) || !isRequiredToDownloadBundle(name);
    });
    if (bundles.empty()) return nothingDownloaded("None to download.");
    return downloadBundles(std::move(bundles), std::move(progressCallback));
}

// Passes the full list of names; the downloader itself skips bundles that are already there.
Promise<AssetDownloadInfo> AssetManager::downloadAllBundlesForNewManifest() {
    return downloadBundles(loadedBundleManifest() ? loadedBundleManifest()->bundleNames() : Names());
}

Task<AssetDownloadInfo> AssetManager::downloadBundlesTask(Names bundles, Progress progressCallback) {
    // Shared because `report` keeps a copy of the pointer, and so callback and final outcome see
    // the same numbers.
    const auto info = std::make_shared<BundleDownloadProgressInfo>();
    info->totalBytesToDownload = getSizesOfBundles(bundles);
    info->numBundlesToDownload = static_cast<int>(bundles.size());
    info->startTime = TimeUtil::now();
    const auto report = [info, progressCallback](float progress) {
        info->progress = progress;
        // The bytes are derived from the overall share, not counted: 0.25 of 8000 bytes shows as
        // 2000. The product is a double, which is more exact than float for large totals.
        info->bytesDownloaded = static_cast<std::int64_t>(progress * static_cast<double>(info->totalBytesToDownload));
        if (progressCallback) progressCallback(*info);
    };
    // Gives the callback the totals and the start time before the first byte arrives.
    report(0);
    try {
        co_await downloadManager->bundles->downloadBundles(bundles, report);
    } catch (const Exception& failure) {
        // The subclass hook runs before the exception leaves, so it can react even if the caller
        // ignores the promise.
        handleDownloadBundlesFailed(bundles, std::current_exception());
        const AssetDownloadInfo outcome(*info, "Exception when downloading bundles: " + failure.message());
        // Carries both the original exception and the progress reached, so the caller can still
        // see how far the download came.
        throw BundleDownloadException(std::current_exception(), outcome);
    }
    co_return AssetDownloadInfo(*info);
}

void AssetManager::pauseAllDownloads() { downloadManager->bundles->pauseBundleDownloads(); }
void AssetManager::resumeAllDownloads() { downloadManager->bundles->resumeBundleDownloads(); }
void AssetManager::cancelBundleDownloads() { downloadManager->bundles->cancelBundleDownloads(); }

Task<> AssetManager::deleteBundles(const Names& bundleEntryNames) {
    return downloadManager->bundles->deleteBundles(bundleEntryNames);
}

void AssetManager::deleteAssetBundles() {
    std::error_code problem;
    // With an error code this call reports a file system failure without throwing, so the registry
    // below is cleared in either case.
    std::filesystem::remove_all(Utils::getDownloadedBundlesFolder(), problem);
    downloadManager->bundles->forgetDownloadedBundles();
    // Raised last and as non-fatal: the problem is reported through a rejected promise, and the
    // caller of this method gets no exception.
    if (problem) Promise<>::rejected(std::make_exception_ptr(NonFatalException(problem.message()))).done();
}
