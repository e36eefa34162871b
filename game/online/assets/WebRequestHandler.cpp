/*
 * Runs a download as a loop of attempts until one succeeds or fails for good. send sorts the
 * failures and decides on another try, attempt chooses between going on with the file and starting
 * it anew, and exchange carries out a single request and exposes it to abort. The retry count, the
 * bytes stored so far and the server's answer about ranges outlive an attempt, so a handler serves
 * one download only.
 */
#include "game/online/assets/WebRequestHandler.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "game/online/assets/DownloadInfo.h"

namespace {

constexpr int noConnection = 0, partialContent = 206, forbidden = 403, rangeNotSatisfiable = 416;
// A failure with one of these codes ends send at once, even with retries left. Codes not listed,
// such as 0 or 502, may be tried again.
constexpr int nonTransientErrorCodes[] = {400, 401, 403, 404, 409, 412, 413, 500, 503};
constexpr float retryDelay = 1;     // seconds
constexpr int longestSilence = 10;  // too: a player may sit behind the bar, or before a match that won't wait for him

// Takes a body on the transfer's thread. The text of a refusal is no part of the file.
class FileTarget {
public:
    FileTarget(const std::string& path, std::uint64_t offset, std::uint64_t largest)
        : isContinued(offset > 0), size(offset), largest(largest) {
        // This error is dropped on purpose of the next check: if the folder is missing, opening
        // the file fails and reports it.
        std::error_code foundWhenOpening;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path(), foundWhenOpening);
        stream.open(path, std::ios::binary | (isContinued ? std::ios::app : std::ios::trunc));
        if (!stream) throw Exception("Can't write " + path + ": " + std::strerror(errno));
    }

    void write(const HttpResponse& head, std::string_view piece) {
        // A continued file takes only status 206. The body of a 200 starts at byte zero and would
        // be appended behind the bytes already there.
        if (isContinued ? head.status != partialContent : !head.isSuccess()) return;
        // size includes the bytes of earlier attempts, so the limit holds for the whole file: with
        // 900 stored and a limit of 1000, a piece of 101 is refused. The default limit of 0
        // refuses the first byte, so a request with a file must set one.
        if (size + piece.size() > largest)
            problem = "The download is larger than " + std::to_string(largest) + " bytes";
        else if (!stream.write(piece.data(), std::ssize(piece)).flush())
            problem = std::string("The download can't be stored: ") + std::strerror(errno);
        if (!problem.empty()) throw Exception(problem);
        size += piece.size();
    }

    const bool isContinued;
    std::uint64_t size;
    std::string problem;  // another try wouldn't help

private:
    const std::uint64_t largest;
    std::ofstream stream;
};

HttpResponse successful(HttpResponse response) {
    if (!response.isSuccess()) throw WebRequestException(response);
    return response;
}

}  // namespace

WebRequestException::WebRequestException(const HttpResponse& response)
    : Exception(response.error.empty() ? "HTTP " + std::to_string(response.status) : response.error),
      responseCode(response.status) {}

bool WebRequestException::isTransient() const { return !std::ranges::count(nonTransientErrorCodes, responseCode); }

Task<HttpResponse> WebRequestHandler::send() {
    for (;;) {
        // Kept outside the try block because co_await isn't allowed in a catch handler; the wait
        // happens below.
        bool wasAborted = false;  // by a pause, which may be over by now
        try {
            co_return co_await attempt();
        } catch (const WebRequestException& failure) {
            wasAborted = failure.message() == HttpTransfer::abortedError;
            const bool canRetry = params.retryPolicy != RetryPolicy::None && retryCount < params.maxRetries;
            if (!canRetry && failure.responseCode == noConnection)
                throw CannotConnectException(failure.message(), std::current_exception());
            if (!canRetry || !failure.isTransient()) throw;
        }
        // An aborted or paused request goes round without a delay and without using up a retry.
        // The next attempt waits for the end of the pause itself.
        if (!wasAborted && !isPaused()) co_await delayBeforeNextRetry();
    }
}

void WebRequestHandler::abort() {
    if (currentWebRequest) currentWebRequest->abort();
}

void WebRequestHandler::throwIfCancelled() const {
    if (params.cancellationToken.isCancelled()) throw getCancellationException();
}

Task<HttpResponse> WebRequestHandler::attempt() {
    throwIfCancelled();
    if (isPaused()) co_await waitUntilResumingDownload();
    if (params.file.empty()) co_return successful(co_await exchange({.url = params.url}, true));

    // Without range support the count goes back to zero, which makes FileTarget empty the file.
    if (bytesDownloaded > 0 && !co_await isRangeRequestSupported()) bytesDownloaded = 0;
    const bool isRanged = bytesDownloaded > 0;
    const HttpResponse response = co_await fetchIntoFile();
    const bool gotWholeFile = response.isSuccess() && response.status != partialContent;
    // A ranged request starts over when the server sent the whole file, which FileTarget ignored,
    // or called the range impossible (416). Other answers pass through successful, which throws
    // for a refusal.
    if (!isRanged || !(gotWholeFile || response.status == rangeNotSatisfiable)) co_return successful(response);
    bytesDownloaded = 0;
    // With zero bytes the next attempt isn't ranged, so this goes only one level deep.
    co_return co_await attempt();
}

Task<HttpResponse> WebRequestHandler::fetchIntoFile() {
    const auto target = std::make_shared<FileTarget>(params.file, bytesDownloaded, params.largestFile);
    HttpRequest request{.url = params.url};
    // Asks for the body uncompressed, so that offsets in the file and in the Range header count
    // the same bytes.
    if (params.isResumable) request.headers.set("Accept-Encoding", "identity");
    if (target->isContinued) request.headers.set("Range", "bytes=" + std::to_string(bytesDownloaded) + '-');
    request.bodySink = [target](const HttpResponse& head, std::string_view piece) { target->write(head, piece); };

    const HttpResponse response = co_await exchange(std::move(request), true);
    // A storage problem becomes a plain Exception, which send doesn't catch, so it isn't retried.
    if (!target->problem.empty()) throw Exception(target->problem);
    // Taken over before anybody checks the status, so a transfer that broke off still counts what
    // it stored.
    bytesDownloaded = target->size;
    co_return response;
}

Task<HttpResponse> WebRequestHandler::exchange(HttpRequest request, bool reportsProgress) {
    request.longestSilence = longestSilence;
    const auto transfer = currentWebRequest = sendHttp(std::move(request), *this, params.cancellationToken);
    while (reportsProgress && params.progressCallback && transfer->response().isPending()) {
        params.progressCallback(transfer->progress());
        co_await nextFrame();
    }
    const HttpResponse response = co_await transfer->response();
    currentWebRequest = nullptr;
    // Turns the end of a cancelled transfer into the cancellation exception; as an ordinary
    // failure it could be retried.
    throwIfCancelled();
    co_return response;
}

Task<bool> WebRequestHandler::isRangeRequestSupported() {
    // Asked at most once per handler, by a HEAD request that leaves the progress alone. A missing
    // Accept-Ranges header counts as "none".
    if (params.isResumable && !supportsRangeRequests) {
        const HttpResponse answer = successful(co_await exchange({.method = "HEAD", .url = params.url}, false));
        supportsRangeRequests = answer.headers.find("Accept-Ranges").value_or("none") != "none";
    }
    co_return supportsRangeRequests.value_or(false);
}

Task<> WebRequestHandler::waitUntilResumingDownload() {
    if (co_await orCancelled(Task<>(until([this] { return !isPaused(); }, params.cancellationToken))))
        throw NonFatalException("Download operation was cancelled while waiting to resume the download");
}

Task<> WebRequestHandler::delayBeforeNextRetry() {
    ++retryCount;
    if (params.retryPolicy == RetryPolicy::Immediate) co_return;
    // The count has already gone up, so exponential backoff waits 1 second, then 2, then 4 if that
    // many retries are allowed; Retry_After_Delay stays at 1. A cancellation during the wait is
    // noticed at the start of the next attempt.
    const int doublings = params.retryPolicy == RetryPolicy::Exponential_Backoff ? retryCount - 1 : 0;
    co_await orCancelled(
        Task<>(seconds(std::ldexp(retryDelay, doublings), TimeKind::unscaled, params.cancellationToken)));
}

void logFilteredException(const std::exception_ptr& failure, const std::string& url) {
    if (failureAs<NonFatalException>(failure) || failureAs<CancelledException>(failure)) return;
    const auto* const refusal = failureAs<WebRequestException>(failure);
    if (!refusal)
        logError("A download failed. Url: " + url + ", Exception: " + describeFailure(failure));
    else if (refusal->responseCode == forbidden)
        logWarning(url + " likely does not exist; RequestResult: ProtocolError; ErrorMsg: " + refusal->message());
    else
        logError("A web request could not be completed. RequestUrl: " + url +
                 "; responseCode: " + std::to_string(refusal->responseCode) + "; Error: " + refusal->message());
}
