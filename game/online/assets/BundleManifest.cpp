/*
 * Reads, checks, writes and queries a manifest. `loadFile` goes through `parse`, which checks all
 * names before it hands the manifest out, so that paths can be built from them later. A query goes
 * from an asset to a bundle name in `assetToBundleMap`, then to its entry in `deployedBundles`.
 * Queries lower the case of the path or name they are given but not of the keys, so keys need
 * lower case to be found.
 */
#include "game/online/assets/BundleManifest.h"

#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/types/Json.h"

void BundleEntry::describe(TypeDescription<BundleEntry>& type) {
    type.field("entryName", &BundleEntry::entryName)
        .field("size", &BundleEntry::size)
        .field("assets", &BundleEntry::assets)
        .field("dependencies", &BundleEntry::dependencies);
}

void BundleManifest::describe(TypeDescription<BundleManifest>& type) {
    type.field("manifestId", &BundleManifest::manifestId)
        .field("gitHash", &BundleManifest::gitHash)
        .field("deployedBundles", &BundleManifest::deployedBundles)
        .field("assetToBundleMap", &BundleManifest::assetToBundleMap);
}

std::shared_ptr<BundleManifest> BundleManifest::parse(std::string_view json, std::string_view source) {
    if (json.find_first_not_of(" \t\r\n") == json.npos) return nullptr;
    const auto manifest = fromJson<std::shared_ptr<BundleManifest>>(json, JsonSettings::standard, source);
    // The JSON text `null` gives no object, hence the test.
    if (manifest) manifest->requireSafeNames();
    return manifest;
}

std::shared_ptr<BundleManifest> BundleManifest::loadFile(const std::string& filePath) {
    const std::optional<std::string> text = readFileIfPresent(filePath);
    // The default has id 0, the hash NONE and no bundles, so every asset is unknown to it.
    if (!text) return std::make_shared<BundleManifest>();
    if (const auto manifest = parse(*text, filePath)) return manifest;
    throw Exception(
        "AssetManager: BundleManifest: Failed to load/de-serialize bundle-manifest file without an exception");
}

void BundleManifest::saveManifest(const std::string& file) const {
    writeFile(file, toJson(*this, {.writeNulls = true, .indent = 2}));
}

void BundleManifest::requireSafeName(const std::string& name) {
    // Two dots are refused anywhere, so `a..b` fails along with `a/../b`.
    const bool leadsOut = name.starts_with('/') || name.find("..") != name.npos;
    const bool hasOddCharacter = name.find('\\') != name.npos || name.find('\0') != name.npos;
    // With the slash in front, `manifest.json` and `ui/Manifest.JSON` both match, while
    // `mymanifest.json` doesn't.
    const bool isManifest = toLower('/' + name).ends_with("/manifest.json");
    if (name.empty() || leadsOut || hasOddCharacter || isManifest)
        throw Exception("A bundle can't have the name \"" + name + '"');
}

void BundleManifest::requireSafeNames() const {
    for (const auto& [name, entry] : deployedBundles) {
        requireSafeName(name);
        requireSafeName(entry.entryName);
        for (const std::string& needed : entry.dependencies) requireSafeName(needed);
    }
    // These names leave through `getBundlePath` without a look at `deployedBundles`, so they are
    // checked by themselves.
    for (const auto& [asset, name] : assetToBundleMap) requireSafeName(name);
}

std::string BundleManifest::getBundlePath(const std::string& assetPath) const {
    const auto found = assetToBundleMap.find(toLower(assetPath));
    return found == assetToBundleMap.end() ? "" : found->second;
}

std::vector<std::string> BundleManifest::getDependenciesForAssetPath(const std::string& assetPath) const {
    const std::string name = getBundlePath(assetPath);
    if (name.empty()) return {};
    const auto found = deployedBundles.find(name);
    if (found == deployedBundles.end()) throw Exception("The manifest lacks the bundle " + name);
    // A copy, so that the insertion leaves the manifest as it is. An entry already lists its
    // indirect dependencies, so no recursion is needed: bundle b with c and d gives b, c, d.
    std::vector<std::string> names = found->second.dependencies;
    names.insert(names.begin(), name);
    return names;
}

// The pointer leads into this manifest's map and is good only as long as the manifest lives.
const BundleEntry* BundleManifest::getDeployedBundleEntry(const std::string& entryName) const {
    const auto found = deployedBundles.find(toLower(entryName));
    return found == deployedBundles.end() ? nullptr : &found->second;
}

std::int64_t BundleManifest::getBundleSize(const std::string& entryName) const {
    const BundleEntry* const entry = getDeployedBundleEntry(entryName);
    return entry ? entry->size : 0;
}

std::vector<std::string> BundleManifest::bundleNames() const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : deployedBundles) names.push_back(name);
    return names;
}

std::vector<std::string> BundleManifest::itemsNotPresentInMyBundles(const BundleManifest& newList) const {
    std::vector<std::string> names = newList.bundleNames();
    // Compares names alone: with a and b here and b and c in `newList` the answer is c, and a b of
    // another size isn't reported.
    std::erase_if(names, [this](const std::string& name) { return deployedBundles.contains(name); });
    return names;
}
