/*
 * Downloads bundles in batches, sharing a transfer when several callers want the same name. Each
 * name goes through `downloadBundle`, which waits for a running transfer, starts one, or finds the
 * file already there. The map of pending downloads ties it together: duplicates, the status event,
 * pausing and cancelling all go by it. Within a batch the first failure cancels the rest, and a
 * bundle enters the registry after its size has been checked.
 */
#include "game/online/assets/BundleDownloader.h"

#include <numeric>

#include "game/core/events/EventHub.h"
#include "game/online/assets/DownloadPaths.h"

// Shared by the downloads of one `downloadBundles` call; `shares` has one slot for each requested
// name.
struct BundleDownloader::Batch {
    // The total is a plain average, not weighted by size: shares of 1, 0.5, 0 and 0 give 0.375.
    // After a cancel the slot is still written, but the callback stays quiet.
    void report(std::size_t index, float share) {
        shares[index] = share;
        if (!progress || source.isCancelled()) return;
        progress(std::accumulate(shares.begin(), shares.end(), 0.0f) / static_cast<float>(shares.size()));
    }
    // Stores the failure before cancelling, because the cancel can make other downloads fail in
    // turn and their errors must not take its place.
    void fail(const std::exception_ptr& failure) {
        if (!firstFailure) firstFailure = failure;
        source.cancel();
    }

    CancellationSource source;
    std::vector<float> shares;
    std::function<void(float)> progress;
    std::exception_ptr firstFailure = {};  // the others are only cancelled
};

void BundleDownloader::publishStatusOnHub() {
    if (auto* const hub = EventHub::instance())
        statusChannel = hub->registerPublisher<BundleDownloadStatusUpdatedEvent>(*this);
}

// The channel is cleared as it's handed over, so a second call doesn't unregister twice.
void BundleDownloader::destroy() {
    unloadAllAssetBundles();
    if (statusChannel) std::exchange(statusChannel, nullptr)->unregisterPublisher(*this);
}

// Before the first status is set there is nothing to tell a new subscriber, so it gets no event.
BundleDownloader::Events BundleDownloader::generateInitialStateEvents(const BundleDownloadStatusUpdatedEvent*) {
    return downloading ? Events{{{}, *downloading}} : Events();
}

// The field starts without a value, which equals neither true nor false, so the first call
// publishes even a false. Repeats are dropped.
void BundleDownloader::setDownloading(bool isDownloading) {
    if (downloading == isDownloading) return;
    downloading = isDownloading;
    if (statusChannel) statusChannel->publishEvent(BundleDownloadStatusUpdatedEvent{{}, isDownloading});
}

Task<> BundleDownloader::initBundleRegistry(std::shared_ptr<const BundleManifest> manifest, bool saveManifestFile) {
    std::set<std::string> beingDownloaded;
    // Names still in transfer are passed along, so the registry work can tell their partial files
    // from leftovers.
    for (const auto& [name, download] : pendingBundleDownloads) beingDownloaded.insert(name);
    isPruning = true;
    // Resets the flag after a failure as well; left set, it would hold transfers paused.
    co_await initializeRegistry(manifest, saveManifestFile, beingDownloaded).toPromise().finally(*this, [this] {
        isPruning = false;
    });
}

Task<> BundleDownloader::downloadBundles(Names bundles, std::function<void(float)> progress) {
    setDownloading(true);
    // Linked to `destruction`, so the end of the downloader cancels the batch too.
    const auto batch = std::make_shared<Batch>(
        Batch{CancellationSource::linked({destruction}), std::vector<float>(bundles.size()), std::move(progress)});
    std::vector<Task<>> downloads;
    for (std::size_t index = 0; index < bundles.size(); ++index)
        downloads.push_back(downloadBundle(bundles[index], batch, index));
    // If no transfer was registered, as with an empty list or files already present, none will
    // switch the status off later, so it happens here.
    if (pendingBundleDownloads.empty()) setDownloading(false);
    co_await whenAll(downloads);
}

Task<> BundleDownloader::downloadBundle(std::string name, std::shared_ptr<Batch> batch, std::size_t index) {
    try {
        // Joins a transfer that another batch, or a repeated name in this one, has started. Its
        // failure then fails this batch as well.
        if (const auto running = pendingBundleDownloads.find(name); running != pendingBundleDownloads.end())
            co_await running->second.end.task();
        else if (isRequiredToDownloadBundle(name))
            co_await registerAndTransfer(name, batch, index);
        batch->report(index, 1);
    } catch (...) {
        batch->fail(std::current_exception());
        // Throws the batch's first failure and not its own, so the caller sees the cause and not a
        // resulting cancellation.
        std::rethrow_exception(batch->firstFailure);
    }
}

Task<> BundleDownloader::registerAndTransfer(std::string name, std::shared_ptr<Batch> batch, std::size_t index) {
    // Registered before the wait for a permit, so a later request finds it. `end` is a copy
    // because the map entry is erased before it's signalled.
    const CompletionSource<> end = pendingBundleDownloads.emplace(name, Download{batch}).first->second.end;
    const auto permit = co_await limiter.enter();
    std::exception_ptr failure;
    try {
        co_await transfer(name, batch, index);
    } catch (...) {
        failure = std::current_exception();
        batch->fail(failure);  // before the slot goes to the next one of the batch
    }
    // Erased before the waiting callers are told, so one that retries at once doesn't join a
    // finished transfer.
    pendingBundleDownloads.erase(name);
    if (pendingBundleDownloads.empty()) setDownloading(false);
    failure ? end.tryFail(failure) : end.trySet();
    co_await end.task();
}

Task<> BundleDownloader::transfer(std::string name, std::shared_ptr<Batch> batch, std::size_t index) {
    const BundleEntry* const entry = loadedManifest() ? loadedManifest()->getDeployedBundleEntry(name) : nullptr;
    if (!entry) throw Exception("The manifest lacks the bundle " + name);
    // Copied before the wait, as the manifest that owns the entry may be replaced meanwhile.
    const auto size = static_cast<std::uint64_t>(entry->size);
    const auto handler = makeOwner<WebRequestHandler>(RequestParams{
        .url = Utils::getBundleUrl(name),
        .cancellationToken = batch->source.token(),
        .retryPolicy = RetryPolicy::Exponential_Backoff,
        .maxRetries = MAX_RETRIES_WHEN_USING_EXPONENTIAL_BACK_OFF_POLICY,
        .file = Utils::getLocalFilePathForDownloadedBundle(name),
        .largestFile = size,
        .isResumable = true,
        .isPaused = [this] { return pausedBundleDownloads || isPruning; },  // the prune would take a new file
        .progressCallback = [batch, index](float share) { batch->report(index, share); }});
    // A plain pointer for pausing; the entry is erased right after `transfer` ends, so it doesn't
    // outlast the handler for long.
    pendingBundleDownloads.at(name).handler = handler.get();
    co_await handler->send();
    // A file of the wrong size is deleted, so a later attempt can't resume from it.
    if (handler->bytesInFile() != size) {
        deleteBundleSync(name);
        throw Exception("The bundle " + name + " came with " + std::to_string(handler->bytesInFile()) +
                        " bytes in place of " + std::to_string(size));
    }
    bundlesOnDiskRegistry.insert(name);
}

void BundleDownloader::pauseBundleDownloads() {
    // Set before the aborts, so handlers that check `isPaused` see the pause. Downloads still
    // waiting for a permit have no handler yet.
    pausedBundleDownloads = true;
    for (const auto& [name, download] : pendingBundleDownloads)
        if (download.handler) download.handler->abort();
}

void BundleDownloader::cancelBundleDownloads() {
    pausedBundleDownloads = false;
    // Walks a copy, since a cancelled transfer can erase its entry during the loop.
    for (const auto& [name, download] : std::map(pendingBundleDownloads)) download.batch->source.cancel();
}
