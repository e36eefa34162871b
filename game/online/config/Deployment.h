// Where this client finds its server and its storages. They lie below one address, unless the settings say otherwise.
#pragma once
#include <functional>
#include <string>

struct Deployment {
    std::string gameServerURL, runtimeConfigUrlBase;               // without a closing slash
    std::string assetUrlBase, assetUrlManifestBase, imageUrlBase;  // with one
    std::string uploadedPictureUrlBase;                            // too

    // The function is asked at every boot: the local server may have to be started, or have moved.
    static void findServerBy(std::function<std::string()> findServer);
    static void locate();  // for the boot
};

const Deployment& deployment();
