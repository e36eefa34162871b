#include "game/online/config/Deployment.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "game/online/models/ImageCdn.h"
#include "game/online/net/ConnectionService.h"

namespace {
PerRun<Deployment> current;
PerRun<std::function<std::string()>> serverFinder;
}  // namespace

const Deployment& deployment() { return *current; }

void Deployment::findServerBy(std::function<std::string()> findServer) { *serverFinder = std::move(findServer); }

void Deployment::locate() {
    if (!*serverFinder) throw Exception("Nobody has said where the server is");
    std::string server = (*serverFinder)();
    while (server.ends_with('/')) server.pop_back();
    if (server != current->gameServerURL) ConnectionService::forgetBootTimeConfig();
    *current = {.gameServerURL = server,
                .runtimeConfigUrlBase = server + "/conf",
                .assetUrlBase = server + "/bundles/",
                .assetUrlManifestBase = server + "/released/",
                .imageUrlBase = server + "/images/"};
    ImageCdn::setBaseUrl(current->imageUrlBase);
}
