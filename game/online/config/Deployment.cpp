/*
 * Works out the addresses of the game server and the storages and keeps them for the run.
 * `findServerBy` must come before `locate`, which throws without a finder. `locate` asks the
 * finder, derives the other addresses and replaces the whole record that `deployment()` hands out.
 */
#include "game/online/config/Deployment.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/device/Device.h"
#include "game/online/models/ImageCdn.h"
#include "game/online/net/ConnectionService.h"

namespace {
PerRun<Deployment> current;
PerRun<std::function<std::string()>> serverFinder;

std::string withoutClosingSlash(std::string address) {
    while (address.ends_with('/')) address.pop_back();
    return address;
}
}  // namespace

const Deployment& deployment() { return *current; }

void Deployment::findServerBy(std::function<std::string()> findServer) { *serverFinder = std::move(findServer); }

void Deployment::locate() {
    if (!*serverFinder) throw Exception("Nobody has said where the server is");
    const std::string server = withoutClosingSlash((*serverFinder)());
    // The comparison has to come before `current` is replaced below, or a moved server would go
    // unnoticed and the old one's boot-time config would stay.
    if (server != current->gameServerURL) ConnectionService::forgetBootTimeConfig();
    const Settings& settings = device().settings;
    // An empty setting gives the server's address plus the path; a filled one is taken without its
    // closing slashes. The callers then add exactly one slash where the field wants it.
    const auto address = [&](const std::string& set, const char* below) {
        return set.empty() ? server + below : withoutClosingSlash(set);
    };
    *current = {.gameServerURL = server,
                .runtimeConfigUrlBase = address(settings.runtimeConfigUrl, "/conf"),
                .assetUrlBase = address(settings.downloadsUrl, "/bundles") + "/",
                .assetUrlManifestBase = address(settings.manifestsUrl, "/released") + "/",
                .imageUrlBase = address(settings.picturesUrl, "/images") + "/",
                .uploadedPictureUrlBase = address(settings.uploadedPicturesUrl, "/pictures") + "/"};
    ImageCdn::setBaseUrl(current->imageUrlBase);
}
