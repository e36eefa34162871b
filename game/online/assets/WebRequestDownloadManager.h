// The asset manager's machinery: it fetches the released manifest, and holds the downloaders of bundles and pictures.
#pragma once
#include "game/online/assets/BundleDownloader.h"
#include "game/online/assets/TextureDownloader.h"

class WebRequestDownloadManager : public Owner {
public:
    using Manifest = std::shared_ptr<const BundleManifest>;

    // The token ends all requests and all work on files.
    explicit WebRequestDownloadManager(CancellationToken destruction);

    // Takes the override, or else the manifest of that id or the released one, and brings the device in line with it.
    Task<> initializeDLCComponents(Manifest runtimeManifestOverride, Manifest manifestFileOnDisk,
                                   std::optional<int> manifestIdToFetch);
    // True when a manifest of another id is loaded afterwards; false also for a failure. Callers share one fetch.
    Task<bool> updateManifestAndReInitializeDLCIfRequired(bool force = false, std::optional<int> manifestId = {});
    void onReceivingManifestUpdatedEvent() { updatedManifestAvailableOnRemoteServer = true; }

    const std::shared_ptr<BundleDownloader> bundles;
    const std::shared_ptr<TextureDownloader> textures;

private:
    Task<bool> updateManifest(std::optional<int> manifestId);
    Task<Manifest> downloadManifest(Manifest manifestFileOnDisk, std::optional<int> manifestIdToFetch);
    Task<int> getManifestId();
    Task<HttpResponse> fetch(std::string url, RetryPolicy retryPolicy);

    const CancellationToken destruction;
    bool updatedManifestAvailableOnRemoteServer = false;
    std::optional<Task<bool>> fetchingUpdatedManifestTask;
};
