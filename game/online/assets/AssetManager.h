// The one way to the game's content: what is built in, what comes in bundles, and pictures by their address.
//
//     const std::string path = AssetManager::constructAssetPath(false, "PoolTables/Neon/UI/Neon_table", ".png");
//     const auto picture = co_await AssetManager::instance()->loadAssetAsync<Sprite>(path);  // downloads if it must
#pragma once
#include <set>

#include "engine/async/Routine.h"
#include "engine/scene/Resources.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/online/assets/DownloadInfo.h"

struct BundleManifest;
class Texture;
class WebRequestDownloadManager;

class AssetManager : public ComponentSingleton<AssetManager> {
public:
    using Names = std::vector<std::string>;
    using Progress = BundleDownloadProgressInfo::Callback;

    static constexpr const char* assetBundleFilename = "manifest.json";
    static constexpr std::string_view rootSrcDlcAssetPath = "Assets/PostLaunchResources/OnDemand/_Resources/";
    static constexpr std::string_view templateThemePrefix = "Prefabs/ThemeAssets/";
    static constexpr const char *templateExtension = ".prefab", *pictureExtension = ".png";

    // The game's subclass fills it when it wakes.
    struct Configuration {
        std::string assetUrlBase, assetUrlManifestBase;  // with a closing slash
        std::string bundleName, generatedVersionString, gitHash;
        int buildNumber = 0;
        bool runningFromDLC = true;
        bool assetsBurntIn = false;  // paths are used as they are given
        bool runningFromDLCButLoadInEditor =
            false;  // bundles are downloaded, but all is loaded from the content folder
        std::function<void(AssetManager&)> initCallback;  // during the start-up step, before the manifest is fetched
        Duration streamedAssetCacheLifetime = Duration::fromDays(14);
    };
    static Configuration& configuration();
    static std::string persistentDataPath();
    static std::string assetDataPath() { return persistentDataPath() + "/DownloadedAssets"; }
    static std::string persistentLocFilesPath() { return persistentDataPath() + "/Localization"; }

    // ---- the manifest ----

    static int getManifestId();  // -1 without one
    static bool isManifestValid();
    std::shared_ptr<const BundleManifest> loadedBundleManifest() const;
    Names allManifestAssets() const;
    // Both count only before the start-up step fetches the manifest.
    void setManifestOverride(std::shared_ptr<const BundleManifest> manifest) { runtimeManifestOverride = manifest; }
    void setManifestFetchOverride(int manifestId) { manifestIdToFetchOverride = manifestId; }
    // Fetches the manifest if a newer one was announced. True when another one is loaded now; never rejected.
    Promise<bool> ensureCorrectManifest();
    void downloadManifest(bool force, std::optional<int> manifestId = {});
    void handleManifestException(std::exception_ptr exception) { manifestException = std::move(exception); }

    std::exception_ptr manifestException;  // why the start-up step has no manifest

    // ---- assets ----

    // The bundle path of what the manifest lists, else `burntInPath`. `ext` carries its dot.
    static std::string constructAssetPath(bool bypassAssetBundles, const std::string& burntInPath,
                                          std::string_view ext);
    bool hasBundleFor(const std::string& assetPath) const;
    bool shouldPullFromBundles(const std::string& assetPath) const;

    // None when it is missing or broken, or its bundle isn't on the device yet.
    template<class T>
    std::shared_ptr<T> load(const std::string& assetPath) {
        return std::static_pointer_cast<T>(load(typeOf<T>(), assetPath));
    }
    // None when it is missing; fails with its download.
    template<class T>
    Task<std::shared_ptr<T>> loadAssetAsyncOrThrow(std::string assetPath, bool bypassBundles = false) {
        co_return std::static_pointer_cast<T>(co_await loadOrThrow(typeOf<T>(), assetPath, bypassBundles));
    }
    // None for any failure.
    template<class T>
    Task<std::shared_ptr<T>> loadAssetAsync(std::string assetPath, bool bypassBundles = false) {
        co_return std::static_pointer_cast<T>(co_await loadOrNone(&typeOf<T>(), assetPath, bypassBundles));
    }
    Object* instantiateTemplate(const std::string& path);      // null when there is none
    Task<Object*> instantiateTemplateAsync(std::string path);  // fails when there is none
    // Before a scene is loaded by its name. Neither fails.
    Task<> loadBundleForScene(const std::string& sceneName);
    Task<> loadBundleAsync(std::string assetPath);

    // ---- pictures by address ----

    // What begins with "http" comes through the cache on disk; anything else is the path of a sprite. None for a blank
    // address or a failed download, a grey texture for a file that is no picture.
    Task<std::shared_ptr<Texture>> loadTexture(std::string url);
    bool isTextureCachedOnDisk(const std::string& url) const;
    void prefetchTextureIfNeeded(const std::string& url);
    static Task<std::shared_ptr<Texture>> LoadPNG(std::string filePath);  // none when it can't be read
    Promise<> unloadUnusedStreamedAssetCache() { return resources().unloadUnused(); }
    void deleteDownloadedAssets();  // the pictures, not the bundles
    void deleteAllCachedStreamedAssets();

    // ---- bundles ----

    Names getBundlesToDownload(const Names& requestedAssets) const;
    bool downloadRequiredForAssets(const Names& assets) const { return !getBundlesToDownload(assets).empty(); }
    bool isRequiredToDownloadBundle(const std::string& bundleEntryName) const;
    std::int64_t getSizesOfBundles(const Names& bundles) const;
    bool downloadsActive() const;
    const std::set<std::string>& getDownloadedBundleNames() const;

    // All are rejected with a `BundleDownloadException`.
    Promise<AssetDownloadInfo> downloadBundlesForAssets(const Names& assetPaths, Progress progressCallback = {});
    Promise<AssetDownloadInfo> downloadBundlesForAsset(const std::string& assetPath, Progress progressCallback = {});
    Promise<AssetDownloadInfo> downloadBundles(Names bundles, Progress progressCallback = {});
    Promise<AssetDownloadInfo> downloadLatestBundles(const Names& bundlePrefixes, Progress progressCallback = {});
    Promise<AssetDownloadInfo> downloadAllBundlesForNewManifest();

    void pauseAllDownloads();
    void resumeAllDownloads();
    void cancelBundleDownloads();
    Task<> deleteBundles(const Names& bundleEntryNames);
    void deleteAssetBundles();  // with their manifest

protected:
    void onWake() override;
    void onDestroy() override;
    void onPause(bool paused) override;

    virtual void addInitializer();
    // Ends also when there is no manifest: the flow asks `isManifestValid`.
    virtual Routine startupInitializer();
    virtual void handleDownloadBundlesFailed(const Names& /*bundles*/, const std::exception_ptr& /*failure*/) {}

private:
    Task<> init();
    Task<std::shared_ptr<const BundleManifest>> loadManifestFileAsync();
    Task<> initializeDLCComponents(std::shared_ptr<const BundleManifest> manifestFileOnDisk);

    std::shared_ptr<void> load(const TypeInfo& type, const std::string& assetPath);
    Task<std::shared_ptr<void>> loadOrThrow(const TypeInfo& type, const std::string& assetPath, bool bypassBundles);
    Task<std::shared_ptr<void>> loadOrNone(const TypeInfo* type, std::string assetPath, bool bypassBundles);
    Task<AssetDownloadInfo> downloadBundlesTask(Names bundles, Progress progressCallback);

    std::shared_ptr<WebRequestDownloadManager> downloadManager;
    std::shared_ptr<const BundleManifest> runtimeManifestOverride;
    std::optional<int> manifestIdToFetchOverride;
};
