// What the game is told about downloads of bundles: progress, outcome, failure, and the events of the hub.
#pragma once
#include "engine/data/Instant.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventHubChannel.h"

// The server has released a newer manifest; `AssetManager::ensureCorrectManifest` fetches it.
struct DLCManifestUpdatedEvent : EventHubEvent {};

struct BundleDownloadStatusUpdatedEvent : EventHubEvent {
    bool downloading = false;
};

struct BundleDownloadProgressInfo {
    using Callback = std::function<void(const BundleDownloadProgressInfo&)>;

    std::int64_t bytesDownloaded = 0, totalBytesToDownload = 0;
    int numBundlesToDownload = 0;
    Instant startTime = {};
    float progress = 0;  // the mean of the bundles' shares, whatever their sizes; the bytes follow from it
};

struct AssetDownloadInfo {
    static constexpr const char* SUCCESS = "All Done";

    explicit AssetDownloadInfo(const BundleDownloadProgressInfo& progress, std::string result = SUCCESS);
    explicit AssetDownloadInfo(std::string message);  // nothing was downloaded

    int numberOfBundlesDownloaded = 0;
    std::int64_t totalBytesDownloaded = 0;
    Instant downloadStartTime, downloadCompleteTime;
    double secondsRequiredToDownload = 0;
    std::string resultString;
};

// A request got no answer at all, also when it was tried again.
class CannotConnectException : public NonFatalException {
public:
    using NonFatalException::NonFatalException;
};

class BundleDownloadException : public Exception {
public:
    BundleDownloadException(const std::exception_ptr& inner, AssetDownloadInfo downloadInfo);
    // True for a cancelled download; a server that is silent or refuses is fatal.
    bool isNonFatal() const;

    AssetDownloadInfo downloadInfo;
};
