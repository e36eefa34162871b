/*
 * Builds addresses and paths from the configuration, the data folder and the platform's name, and
 * clears cached texts after a change of build. Two preferences remember the build whose texts are
 * kept; `deleteObsoleteCachedLocFiles` writes them after a clearance has succeeded, so they also
 * tell whether one is due.
 */
#include "game/online/assets/DownloadPaths.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/Culture.h"
#include "engine/data/Digest.h"
#include "engine/preferences/Preferences.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/BundleManifest.h"
#include "game/online/config/ClientVersion.h"

namespace Utils {

namespace {

constexpr const char *versionKey = "ASSET_VERSION", *gitHashKey = "GIT_HASH";

bool areCachedLocFilesOfThisBuild() {
    const auto& build = AssetManager::configuration();
    return preferences().getString(versionKey) == build.generatedVersionString &&
           preferences().getString(gitHashKey) == build.gitHash;
}

void deleteCachedLocFiles(const std::string& folder) {
    if (!std::filesystem::exists(folder)) return;
    // Subfolders and what is in them stay.
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (!entry.is_directory()) std::filesystem::remove(entry);
}

}  // namespace

std::string getBundleUrl(const std::string& bundleFilePath) {
    return AssetManager::configuration().assetUrlBase + ClientVersion::clientOs + '/' + bundleFilePath;
}

std::string getManifestUrl() {
    const auto& configuration = AssetManager::configuration();
    return configuration.assetUrlManifestBase + ClientVersion::clientOs + '/' + configuration.bundleName;
}

std::string getDownloadedBundlesFolder() { return AssetManager::assetDataPath() + "/DownloadedBundles"; }
std::string getLocalBundleFolder() { return getDownloadedBundlesFolder() + '/' + ClientVersion::clientOs; }
std::string getLocalManifestFilePath() { return getLocalBundleFolder() + '/' + AssetManager::assetBundleFilename; }

std::string getLocalFilePathForDownloadedBundle(const std::string& entryName) {
    BundleManifest::requireSafeName(entryName);
    return getLocalBundleFolder() + '/' + entryName;
}

// The same address gives the same text, without the slashes that would make a file name into a
// path. `TextureDownloader` uses it as its registry key too.
std::string computeGuidHashFor(const std::string& input) { return guidText(md5(bytesOf(input))); }

std::string getLocalDiskFilePath(const std::string& webUrl) {
    return AssetManager::assetDataPath() + '/' + computeGuidHashFor(webUrl);
}

std::string resourcePathOf(const std::string& assetPath) {
    const std::string root(AssetManager::rootSrcDlcAssetPath);
    if (!toLower(assetPath).starts_with(toLower(root))) return assetPath;
    const std::string path = assetPath.substr(root.size());
    // The root matches in any letter case, but the rest keeps its own: the root followed by
    // `ui/Icon.png` gives `ui/Icon`. Without a dot `rfind` gives `npos`, and the path stays whole.
    return path.substr(0, path.rfind('.'));
}

void deleteCachedLocFilesOfOtherBuilds() {
    try {
        // The preferences aren't updated, so `deleteObsoleteCachedLocFiles` still sees a new build
        // and can report it.
        if (!areCachedLocFilesOfThisBuild()) deleteCachedLocFiles(AssetManager::persistentLocFilesPath());
    } catch (const std::exception& failure) {
        logWarning(std::string("The texts of an earlier build stay: ") + failure.what());
    }
}

Task<bool> deleteObsoleteCachedLocFiles(CancellationToken token) {
    if (areCachedLocFilesOfThisBuild()) co_return false;
    try {
        // The folder is looked up before the job starts, because the path functions belong to the
        // main thread.
        co_await runOnPool([folder = AssetManager::persistentLocFilesPath()] { deleteCachedLocFiles(folder); }, token);
        // Comes after the deletion: an exception or cancellation skips it, so the next start finds
        // the old build's values and tries again.
        preferences().setString(versionKey, AssetManager::configuration().generatedVersionString);
        preferences().setString(gitHashKey, AssetManager::configuration().gitHash);
        preferences().save();
        co_return true;
    } catch (const std::exception&) {
        co_return false;
    }
}

}  // namespace Utils
