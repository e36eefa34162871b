// One release of the downloadable content: its bundles, and which asset lies in which.
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/types/Described.h"

struct BundleEntry {
    static void describe(TypeDescription<BundleEntry>& type);

    std::string entryName;                  // its path below the bundle folder, on the server and on the device
    std::int64_t size = 0;                  // in bytes
    std::vector<std::string> assets;        // paths in lower case
    std::vector<std::string> dependencies;  // entry names, the indirect ones too
};

struct BundleManifest {
    static void describe(TypeDescription<BundleManifest>& type);

    // None for an empty text or null. Throws for a damaged one, and for one with a name that isn't safe.
    static std::shared_ptr<BundleManifest> parse(std::string_view json, std::string_view source);
    // The default manifest when there is no such file; throws when it holds none. Both work on any thread.
    static std::shared_ptr<BundleManifest> loadFile(const std::string& filePath);
    void saveManifest(const std::string& file) const;

    // Entry names become paths on the device: these throw for one that could lead out of the bundle folder.
    static void requireSafeName(const std::string& entryName);
    void requireSafeNames() const;

    // Paths and names count in any letter case.
    bool hasBundleFor(const std::string& assetPath) const { return !getBundlePath(assetPath).empty(); }
    std::string getBundlePath(const std::string& assetPath) const;
    // The asset's bundle first; none for an unknown asset. Throws when its bundle isn't deployed.
    std::vector<std::string> getDependenciesForAssetPath(const std::string& assetPath) const;
    const BundleEntry* getDeployedBundleEntry(const std::string& entryName) const;
    std::int64_t getBundleSize(const std::string& entryName) const;
    std::vector<std::string> bundleNames() const;
    std::vector<std::string> itemsNotPresentInMyBundles(const BundleManifest& newList) const;

    int manifestId = 0;
    std::string gitHash = "NONE";
    std::map<std::string, BundleEntry> deployedBundles;   // by entry name
    std::map<std::string, std::string> assetToBundleMap;  // from a path in lower case to an entry name
};
