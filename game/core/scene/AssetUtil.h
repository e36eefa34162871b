// Frees memory between screens.
#pragma once
#include <string>

#include "engine/async/Promise.h"

class AssetUtil {
public:
    // Lets go of pictures, sounds and templates that nothing uses any more; resolves when it is done. `location` names
    // the caller in the log.
    static Promise<> cleanupAssets(const std::string& location, bool unloadUnusedAssets = true);
};
