// One release of the downloadable content: its bundles, and which asset lies in which.
#pragma once
#include <cstdint>
#include <map>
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

    int manifestId = 0;
    std::string gitHash = "NONE";
    std::map<std::string, BundleEntry> deployedBundles;   // by entry name
    std::map<std::string, std::string> assetToBundleMap;  // from a path in lower case to an entry name
};
