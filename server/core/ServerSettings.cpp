#include "server/core/ServerSettings.h"

#include "engine/data/Folders.h"

namespace server {

ServerSettings standardSettings() { return {contentFolder() + "/server", programFolder() + "/../bundles"}; }

}  // namespace server
