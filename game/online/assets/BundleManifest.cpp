#include "game/online/assets/BundleManifest.h"

#include "engine/types/TypeDescription.h"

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
