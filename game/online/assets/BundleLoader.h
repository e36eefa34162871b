// Turns asset paths into assets: it knows which bundles are on the device, has the missing ones downloaded, opens each
// once, and throws away one that is damaged.
#pragma once
#include <map>
#include <set>

#include "engine/async/Task.h"
#include "game/online/assets/BundleManifest.h"

class Bundle;
class TypeInfo;

class BundleLoader : public Owner {
public:
    using Names = std::vector<std::string>;

    const std::shared_ptr<const BundleManifest>& loadedManifest() const { return manifest; }
    const std::set<std::string>& getDownloadedBundles() const { return bundlesOnDiskRegistry; }
    bool isRequiredToDownloadBundle(const std::string& name) const { return !bundlesOnDiskRegistry.contains(name); }
    Names getCorrespondingBundlesToDownload(const Names& requestedAssets) const;
    void forgetDownloadedBundles() { bundlesOnDiskRegistry.clear(); }

    // The progress runs from 0 to 1.
    virtual Task<> downloadBundles(Names bundles, std::function<void(float)> progress) = 0;

    // Opens the asset's bundle and those that it needs. False when one is damaged even after a second download.
    Task<bool> loadBundleAsync(std::string assetPath);
    // Both answer none when the bundle lacks the asset. The second one throws when a bundle isn't on the device.
    Task<std::shared_ptr<void>> loadAssetAsync(const TypeInfo* type, std::string assetPath);
    std::shared_ptr<void> loadAssetSync(const TypeInfo& type, const std::string& assetPath);

    Task<> deleteBundles(const Names& names);
    void unloadAllAssetBundles() { loadedAssetBundles.clear(); }

protected:
    explicit BundleLoader(CancellationToken destruction) : destruction(std::move(destruction)) {}
    // Deletes the files that the manifest doesn't list with their size, but none of `beingDownloaded`.
    Task<> initializeRegistry(std::shared_ptr<const BundleManifest> newManifest, bool saveManifestFile,
                              std::set<std::string> beingDownloaded);
    void deleteBundleSync(const std::string& name);

    const CancellationToken destruction;
    std::set<std::string> bundlesOnDiskRegistry;

private:
    Names bundlesFor(const std::string& assetPath) const;
    Task<bool> downloadAndOpen(Names required);
    Task<bool> open(const std::string& name);
    Task<bool> openOnWorker(std::string name);
    bool keep(const std::string& name, const std::shared_ptr<Bundle>& bundle);
    Task<> deleteBundleAsync(std::string name);

    std::shared_ptr<const BundleManifest> manifest;
    std::map<std::string, std::shared_ptr<Bundle>> loadedAssetBundles;
    std::map<std::string, Task<bool>> pendingBundleLoads;
};
