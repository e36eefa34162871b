// Frees memory between screens.
#pragma once
#include <cstdint>
#include <string>

#include "engine/async/Promise.h"
#include "engine/data/Instant.h"

class AssetUtil {
public:
    // What a clean-up has done. Sizes are bytes of the heap in use.
    struct MemoryStats {
        std::string location;
        bool resourcesUnloaded = false;
        Instant startTime = {}, endTime = {};
        std::int64_t memBefore = 0, memAfter = 0;

        std::int64_t memReleased() const { return memBefore - memAfter; }  // less than 0 when it has grown
        std::string ToString() const;
        static std::string getSizeString(std::int64_t bytes);  // 512B, 1.50KB, -3.00MB
    };

    // Lets go of pictures, sounds and templates that nothing uses any more; resolves when it is done. `location` names
    // the caller in the log.
    static Promise<MemoryStats> cleanupAssets(std::string location, bool unloadUnusedAssets = true);

    static std::int64_t memoryInUse();
};
