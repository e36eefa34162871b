#include "game/core/scene/AssetUtil.h"

#include "engine/base/Log.h"
#include "engine/scene/Resources.h"

Promise<> AssetUtil::cleanupAssets(const std::string& location, bool unloadUnusedAssets) {
    if (!unloadUnusedAssets) return Promise<>::resolved();
    logInfo("Unused assets are unloaded for " + location);
    return resources().unloadUnused();
}
