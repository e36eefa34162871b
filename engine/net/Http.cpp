/*
 * Starts HTTP exchanges and gathers what a client reports into one `HttpResponse`. `sendHttp`
 * hands a transfer to the client of this run, which then calls `receiveHead`, `receiveBody` and
 * `finish`. The answer has no lock: it belongs to the client's thread until `finish` posts it to
 * the main thread, where the promise resolves. Only the flags and counters are atomic, so they can
 * be read meanwhile.
 */
#include "engine/net/Http.h"

#include "engine/async/MainQueue.h"
#include "engine/base/Cancellation.h"
#include "engine/base/PerRun.h"
#include "engine/data/NumberText.h"
#include "engine/net/SocketClients.h"

namespace {
PerRun<std::shared_ptr<HttpClient>> client;
// Weak, so that the list, which `abortAllHttp` walks, keeps no finished transfer alive.
PerRun<std::vector<std::weak_ptr<HttpTransfer>>> transfers;
}  // namespace

float HttpTransfer::progress() const {
    // More bytes than announced, say 150 of 100, still give 1.
    return expected ? std::min(1.f, static_cast<float>(received) / static_cast<float>(expected)) : 0;
}

void HttpTransfer::receiveHead(int status, HttpHeaders headers) {
    std::int64_t length = 0;
    if (parseNumber(headers.find("Content-Length").value_or(""), length) && length > 0) expected = length;
    answer.status = status;
    answer.headers = std::move(headers);
    headCame = true;
}

bool HttpTransfer::receiveBody(std::string_view piece) {
    if (aborted || !answer.error.empty()) return false;
    try {
        if (request.bodySink) {
            request.bodySink(answer, piece);
        } else {
            // Checked before the piece is added, so the body can't outgrow the limit: with 90 of
            // 100 bytes kept, a piece of 10 fits and one of 11 fails.
            if (received + piece.size() > request.largestBody) throw Exception("The answer is too large");
            answer.body += piece;
        }
    } catch (...) {
        answer.error = describeFailure(std::current_exception());
        return false;
    }
    received += piece.size();
    return true;
}

void HttpTransfer::finish(std::string error) {
    // An error from `receiveBody` came first and names the cause, so the client's own doesn't
    // replace it.
    if (answer.error.empty()) answer.error = std::move(error);
    postToMain([self = shared_from_this()] {
        // Looked at only here, on the main thread, so an abort counts even after the last byte has
        // come.
        if (self->aborted) self->answer.error = abortedError;
        self->promise.resolve(std::move(self->answer));
    });
}

std::shared_ptr<HttpTransfer> sendHttp(HttpRequest request) {
    if (!*client) *client = makeCurlClient();
    const auto transfer = std::make_shared<HttpTransfer>(std::move(request));
    // Without this the list would grow with each request of the run.
    std::erase_if(*transfers, [](const auto& earlier) { return earlier.expired(); });
    transfers->push_back(transfer);
    (*client)->start(transfer);
    return transfer;
}

std::shared_ptr<HttpTransfer> sendHttp(HttpRequest request, Owner& owner, const CancellationToken& token) {
    const auto transfer = sendHttp(std::move(request));
    token.onCancel(owner, [weak = std::weak_ptr(transfer)] {
        if (const auto running = weak.lock()) running->abort();
    });
    return transfer;
}

void abortAllHttp() {
    for (const auto& weak : *transfers)
        if (const auto transfer = weak.lock()) transfer->abort();
}

void setHttpClient(std::shared_ptr<HttpClient> given) { *client = std::move(given); }
