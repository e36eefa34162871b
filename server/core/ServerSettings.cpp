/*
 * Supplies a server's defaults: a steady clock read as the time since that clock's own epoch, and
 * settings with folders derived from the content and program folders.
 */
#include "server/core/ServerSettings.h"

#include <chrono>

#include "engine/data/Folders.h"
#include "engine/data/Secrets.h"

namespace server {

Duration timeSinceBoot() {
    const std::chrono::nanoseconds time = std::chrono::steady_clock::now().time_since_epoch();
    return Duration::fromNanoseconds(time.count());
}

ServerSettings standardSettings() {
    return {.contentFolder = contentFolder() + "/server",
            .bundleFolder = programFolder() + "/../bundles",
            .signingKey = keptSecret("")};
}

}  // namespace server
