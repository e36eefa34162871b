/*
 * Measures the heap, frees what is unused if asked to, measures again, then logs and returns both
 * readings with the time taken. cleanupAssets turns the coroutine cleanUp into a promise. Each
 * step is awaited before the next, so the second reading comes after the memory has been given
 * back.
 */
#include "game/core/scene/AssetUtil.h"

#include <cmath>
#include <malloc.h>

#include "engine/async/Task.h"
#include "engine/base/Log.h"
#include "engine/canvas/PictureAtlas.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Passes.h"
#include "engine/scene/Resources.h"
#include "game/core/time/TimeUtil.h"

std::int64_t AssetUtil::memoryInUse() {
    const struct mallinfo2 heap = mallinfo2();
    // uordblks counts what malloc has handed out from its arenas, hblkhd the large blocks it has
    // mapped on their own; neither includes the other.
    return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd);
}

std::string AssetUtil::MemoryStats::getSizeString(std::int64_t bytes) {
    constexpr float kilobyte = 1 << 10, megabyte = 1 << 20;
    const auto size = static_cast<float>(bytes);
    // The absolute value gives a heap that has grown the same units: -3145728 becomes -3.00MB,
    // 1536 becomes 1.50KB, and 512 stays 512B.
    if (std::abs(size) >= megabyte) return formatText("{0:F2}MB", size / megabyte);
    return std::abs(size) >= kilobyte ? formatText("{0:F2}KB", size / kilobyte) : formatText("{0}B", bytes);
}

std::string AssetUtil::MemoryStats::ToString() const {
    return formatText("MemoryStats for ({0}):{1}(memBefore={2})(memAfter={3})(memReleased={4})(timeRequired={5}ms)",
                      location, resourcesUnloaded ? "(resources unloaded)" : "", getSizeString(memBefore),
                      getSizeString(memAfter), getSizeString(memReleased()), (endTime - startTime).totalMilliseconds());
}

// All but what the next screen needs: the system takes its time to clear new memory.
static void giveMemoryBack() {
    constexpr std::size_t spare = 24 << 20;
    // With 20 MB free nothing happens; with 30 MB free the trim runs.
    if (mallinfo2().fordblks > spare) malloc_trim(0);
}

// The location is taken by value, since the coroutine can outlive the call that starts it.
static Task<AssetUtil::MemoryStats> cleanUp(std::string location, bool unloadUnusedAssets) {
    AssetUtil::MemoryStats stats{.location = std::move(location),
                                 .resourcesUnloaded = unloadUnusedAssets,
                                 .startTime = TimeUtil::now(),
                                 .memBefore = AssetUtil::memoryInUse()};
    if (unloadUnusedAssets) {
        dropSpareTargets();
        leaveFullPages();
        co_await resources().unloadUnused();
        // Whose drawing frees what the graphics driver has of them.
        co_await nextFrame();
        co_await runOnPool(giveMemoryBack);  // may take longer than a frame
    }
    stats.endTime = TimeUtil::now();
    stats.memAfter = AssetUtil::memoryInUse();
    logInfo(stats.ToString());
    co_return stats;
}

Promise<AssetUtil::MemoryStats> AssetUtil::cleanupAssets(std::string location, bool unloadUnusedAssets) {
    return cleanUp(std::move(location), unloadUnusedAssets).toPromise();
}
