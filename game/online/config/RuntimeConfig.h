// The file "conf.json": what the client must know before it knows its server.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"

struct BundleManifest;

struct RuntimeConfig {
    static void describe(TypeDescription<RuntimeConfig>& type);

    std::string gameServerURL;
    std::shared_ptr<BundleManifest> manifest = nullptr;  // in place of the released one
    bool inMaintenanceMode = false;
};
