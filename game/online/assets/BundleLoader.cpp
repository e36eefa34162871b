/*
 * Leads an asset path through the manifest to bundle names, and from there to files, open bundles
 * and at last the asset. Three members carry the state: `bundlesOnDiskRegistry` for files that are
 * there, `pendingBundleLoads` for those being opened, `loadedAssetBundles` for open ones. Pool
 * jobs do the file work of the async methods on copies and touch no member; the state changes
 * after the wait. `initializeRegistry` has to come first, because `bundlesFor` throws without a
 * manifest.
 */
#include "game/online/assets/BundleLoader.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/scene/Bundle.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/DownloadPaths.h"

namespace fs = std::filesystem;

namespace {

const std::string deletionFailed = "Exception while trying to delete a bundle on disk: ";

// Gives the names of the valid files. Only lengths are compared, so that a start costs one walk through the folder.
std::set<std::string> initAndPruneDiskBundleRegistry(const BundleManifest& manifest, const std::string& folder,
                                                     const std::set<std::string>& spared) {
    std::set<std::string> valid;
    fs::create_directories(folder);
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder)) {
        const std::string name = file.path().lexically_relative(folder).generic_string();
        // Spared files are neither deleted nor reported as valid, since a download may still be
        // writing them; the caller settles them.
        if (file.is_directory() || file.path().filename() == AssetManager::assetBundleFilename || spared.contains(name))
            continue;
        std::error_code ignored;
        const BundleEntry* const entry = manifest.getDeployedBundleEntry(name);
        // A length that can't be read comes back as the largest unsigned number, which `cmp_equal`
        // matches with no signed size, so that file goes too. A bundle listed with 1000 bytes but
        // cut off at 600 is removed.
        if (entry && std::cmp_equal(entry->size, file.file_size(ignored)))
            valid.insert(name);
        else
            fs::remove(file, ignored);
    }
    return valid;
}

}  // namespace

Task<> BundleLoader::initializeRegistry(std::shared_ptr<const BundleManifest> newManifest, bool saveManifestFile,
                                        std::set<std::string> beingDownloaded) {
    manifest = newManifest;
    const std::string file = Utils::getLocalManifestFilePath(), folder = Utils::getLocalBundleFolder();
    const auto prune = [=] {
        if (saveManifestFile) newManifest->saveManifest(file);
        return initAndPruneDiskBundleRegistry(*newManifest, folder, beingDownloaded);
    };
    std::set<std::string> valid = co_await runOnPool(prune, destruction);
    // The job skipped these names, so the replacement below would drop a bundle that was finished
    // during the wait.
    for (const std::string& name : beingDownloaded)
        if (bundlesOnDiskRegistry.contains(name)) valid.insert(name);  // it has arrived meanwhile
    bundlesOnDiskRegistry = std::move(valid);
}

BundleLoader::Names BundleLoader::bundlesFor(const std::string& assetPath) const {
    if (!manifest) throw Exception("No manifest is loaded");
    return manifest->getDependenciesForAssetPath(assetPath);
}

BundleLoader::Names BundleLoader::getCorrespondingBundlesToDownload(const Names& requestedAssets) const {
    if (!AssetManager::configuration().runningFromDLC || !manifest) return {};
    try {
        // Shared bundles are named once: an asset in a that needs c, and one in b that needs c,
        // give a, c, b when none is on the device.
        Names missing;
        for (const std::string& asset : requestedAssets)
            for (const std::string& name : bundlesFor(asset))
                if (isRequiredToDownloadBundle(name) && !std::ranges::count(missing, name)) missing.push_back(name);
        return missing;
    } catch (const Exception& failure) {
        logError("Exception while trying to retrieve the bundles corresponding to assets: " + failure.message());
        return {};
    }
}

// ---- opening ----

Task<bool> BundleLoader::loadBundleAsync(std::string assetPath) {
    // For an asset that the manifest doesn't know the list is empty, and the load succeeds without
    // opening anything.
    const Names required = bundlesFor(assetPath);
    // `keep` strikes a damaged file from the registry, so the second pass finds it missing and
    // downloads it; bundles that the first pass opened are skipped.
    if (co_await downloadAndOpen(required)) co_return true;
    co_return co_await downloadAndOpen(required);  // the damaged files are gone
}

Task<bool> BundleLoader::downloadAndOpen(Names required) {
    std::erase_if(required, [this](const std::string& name) { return loadedAssetBundles.contains(name); });
    Names missing = required;
    std::erase_if(missing, [this](const std::string& name) { return !isRequiredToDownloadBundle(name); });
    if (!missing.empty()) co_await downloadBundles(missing, {});
    bool areOpen = true;
    // Asks again whether it is open, as another load may have opened it during a wait. The loop
    // goes on after a damaged one, so that a single second pass can replace them all.
    for (const std::string& name : required)
        if (!loadedAssetBundles.contains(name) && !co_await open(name)) areOpen = false;
    co_return areOpen;
}

Task<bool> BundleLoader::open(const std::string& name) {
    if (const auto running = pendingBundleLoads.find(name); running != pendingBundleLoads.end()) return running->second;
    const Task<bool> opening = openOnWorker(name);
    // `openOnWorker` removes its own entry when it ends. Adding a task that has already ended
    // would leave an entry behind, and later calls would get its old answer.
    if (opening.isRunning()) pendingBundleLoads.emplace(name, opening);
    return opening;
}

Task<bool> BundleLoader::openOnWorker(std::string name) {
    const std::string file = Utils::getLocalFilePathForDownloadedBundle(name);
    // `orCancelled` makes cancellation a value instead of an exception, so the entry is erased
    // before the throw below.
    const auto opened = co_await orCancelled(runOnPool([file] { return Bundle::open(file); }, destruction));
    pendingBundleLoads.erase(name);
    if (opened.isCancelled()) throw NonFatalException("AssetBundle Load operation is cancelled");
    co_return keep(name, *opened.value);
}

// Null stands for a file that can't be opened. `emplace` adds nothing when `loadAssetSync` opened
// the same bundle while a worker did; the newcomer is then dropped unmounted, and the answer is
// still true.
bool BundleLoader::keep(const std::string& name, const std::shared_ptr<Bundle>& bundle) {
    if (!bundle)
        deleteBundleSync(name);
    else if (loadedAssetBundles.emplace(name, bundle).second)
        Bundle::mount(bundle);
    return bundle != nullptr;
}

Task<std::shared_ptr<void>> BundleLoader::loadAssetAsync(const TypeInfo* type, std::string assetPath) {
    if (!co_await loadBundleAsync(assetPath)) co_return nullptr;
    const auto asset = co_await resources().loadAsync(*type, Utils::resourcePathOf(assetPath));
    // An open bundle without its asset counts as damaged and loses its file. After a cancellation
    // the missing asset says nothing about the file, so it stays.
    if (!asset && !destruction.isCancelled()) co_await deleteBundleAsync(manifest->getBundlePath(assetPath));
    co_return asset;
}

std::shared_ptr<void> BundleLoader::loadAssetSync(const TypeInfo& type, const std::string& assetPath) {
    for (const std::string& name : bundlesFor(assetPath)) {
        if (loadedAssetBundles.contains(name)) continue;
        if (isRequiredToDownloadBundle(name))
            throw Exception(
                "Should not synchronously download a bundle. Please use async version for loading the asset: " +
                manifest->getBundlePath(assetPath));
        // There is no second download here, but `keep` has removed the damaged file, so a later
        // async load fetches it anew.
        if (!keep(name, Bundle::open(Utils::getLocalFilePathForDownloadedBundle(name)))) return nullptr;
    }
    const auto asset = resources().load(type, Utils::resourcePathOf(assetPath));
    if (!asset) deleteBundleSync(manifest->getBundlePath(assetPath));
    return asset;
}

// ---- deleting ----

Task<> BundleLoader::deleteBundles(const Names& names) {
    std::vector<Task<>> deletions;
    for (const std::string& name : names) deletions.push_back(deleteBundleAsync(name));
    return whenAll(deletions);
}

Task<> BundleLoader::deleteBundleAsync(std::string name) {
    try {
        if (pendingBundleLoads.contains(name))
            throw Exception("Trying to delete a bundle: " + name + " that is currently being loaded.");
        const std::string file = Utils::getLocalFilePathForDownloadedBundle(name);
        co_await orCancelled(runOnPool([file] { return fs::remove(file); }, destruction));
        // Reached also when there was no file, as `remove` then returns false without throwing. A
        // real failure skips it, and the name stays registered.
        bundlesOnDiskRegistry.erase(name);
    } catch (const std::exception& failure) {
        logError(deletionFailed + failure.what());
    }
}

void BundleLoader::deleteBundleSync(const std::string& name) {
    std::error_code problem;
    fs::remove(Utils::getLocalFilePathForDownloadedBundle(name), problem);
    if (problem) logError(deletionFailed + problem.message());
    // Struck off even if the removal failed, so that the bundle counts as missing.
    bundlesOnDiskRegistry.erase(name);
}
