#include "server/core/ServerSettings.h"

#include "engine/data/Folders.h"
#include "engine/data/Secrets.h"

namespace server {

ServerSettings standardSettings() {
    return {.contentFolder = contentFolder() + "/server",
            .bundleFolder = programFolder() + "/../bundles",
            .signingKey = keptSecret("")};
}

}  // namespace server
