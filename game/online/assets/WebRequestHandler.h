// Carries one download from its first request to its end: it tries again, goes on from the last byte where the server
// allows it, and stands still while it is paused.
#pragma once
#include "engine/async/Task.h"
#include "engine/net/Http.h"
#include "game/core/errors/NonFatalException.h"

enum class RetryPolicy { None, Immediate, Retry_After_Delay, Exponential_Backoff };

// A request that was refused or broke off. The code is 0 when no answer came.
class WebRequestException : public Exception {
public:
    explicit WebRequestException(const HttpResponse& response);
    bool isTransient() const;

    int responseCode;
};

struct RequestParams {
    std::string url;
    CancellationToken cancellationToken;
    RetryPolicy retryPolicy = RetryPolicy::None;
    int maxRetries = 2;

    std::string file = "";  // gets the body; without one it stays in the answer
    std::uint64_t largestFile = 0;
    bool isResumable = false;
    std::function<bool()> isPaused = {};
    std::function<void(float)> progressCallback = {};  // of the request that runs, once a frame
};

class WebRequestHandler : public Owner {
public:
    explicit WebRequestHandler(RequestParams params) : params(std::move(params)) {}
    static NonFatalException getCancellationException() { return NonFatalException("Request was cancelled."); }

    // Once. Fails with the cancellation exception, a `CannotConnectException` or a `WebRequestException`.
    Task<HttpResponse> send();
    // Stops the request that runs; the next one follows when the pause is over, and counts as no retry.
    void abort();
    std::uint64_t bytesInFile() const { return bytesDownloaded; }

private:
    Task<HttpResponse> attempt();
    Task<HttpResponse> fetchIntoFile();
    Task<HttpResponse> exchange(HttpRequest request, bool reportsProgress);
    Task<bool> isRangeRequestSupported();
    Task<> waitUntilResumingDownload();
    Task<> delayBeforeNextRetry();
    bool isPaused() const { return params.isPaused && params.isPaused(); }
    void throwIfCancelled() const;

    const RequestParams params;
    int retryCount = 0;
    std::uint64_t bytesDownloaded = 0;
    std::shared_ptr<HttpTransfer> currentWebRequest;
    std::optional<bool> supportsRangeRequests;
};

// For a download that answers none: says why in the log, unless it was cancelled or the device is off line.
void logFilteredException(const std::exception_ptr& failure, const std::string& url);
