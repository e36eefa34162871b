// Brings bundles to the device, three at a time. Who asks for one that is on its way shares that download; one failure
// ends its whole batch.
#pragma once
#include "engine/async/AsyncSemaphore.h"
#include "game/online/assets/BundleLoader.h"
#include "game/online/assets/DownloadInfo.h"
#include "game/online/assets/WebRequestHandler.h"

// Couples the bookkeeping of `BundleLoader` with network transfers and reports on the hub whether
// a download is on. Entries in `pendingBundleDownloads` are keyed by bundle name; each holds its
// batch, a completion to wait on and, once its turn has come, its request. The base class calls
// `downloadBundles` for what it finds missing, so opening an asset can start transfers here.
class BundleDownloader final : public BundleLoader, public EventHubPublisher<BundleDownloadStatusUpdatedEvent> {
public:
    explicit BundleDownloader(CancellationToken destruction) : BundleLoader(std::move(destruction)) {}
    void publishStatusOnHub();
    void destroy();

    Task<> initBundleRegistry(std::shared_ptr<const BundleManifest> manifest, bool saveManifestFile);
    Task<> downloadBundles(Names bundles, std::function<void(float)> progress) override;
    // Counts downloads that still wait for a turn too, since an entry without a handler is in the
    // map as well.
    bool isAnyBundleBeingDownloaded() const { return !pendingBundleDownloads.empty(); }

    void pauseBundleDownloads();
    // Clears the flag and does nothing else, so whatever is held back by it has to look at it
    // again.
    void resumeBundleDownloads() { pausedBundleDownloads = false; }
    void cancelBundleDownloads();

    Events generateInitialStateEvents(const BundleDownloadStatusUpdatedEvent*) override;

private:
    static constexpr int MAX_CONCURRENT_BUNDLE_DOWNLOADS = 3, MAX_RETRIES_WHEN_USING_EXPONENTIAL_BACK_OFF_POLICY = 3;

    struct Batch;
    struct Download {
        std::shared_ptr<Batch> batch;
        CompletionSource<> end = {};
        Ref<WebRequestHandler> handler = {};  // none while it waits for its turn
    };

    Task<> downloadBundle(std::string name, std::shared_ptr<Batch> batch, std::size_t index);
    Task<> registerAndTransfer(std::string name, std::shared_ptr<Batch> batch, std::size_t index);
    Task<> transfer(std::string name, std::shared_ptr<Batch> batch, std::size_t index);
    void setDownloading(bool isDownloading);

    std::map<std::string, Download> pendingBundleDownloads;
    AsyncSemaphore limiter{MAX_CONCURRENT_BUNDLE_DOWNLOADS};
    bool pausedBundleDownloads = false, isPruning = false;
    // Empty until the first publication, which differs from a published false.
    std::optional<bool> downloading;  // as last published
    std::shared_ptr<EventHubChannel<BundleDownloadStatusUpdatedEvent>> statusChannel;
};
