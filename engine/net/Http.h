// Requests over HTTP and HTTPS. They run beside the frame and end on the main thread:
//
//     const HttpResponse response = co_await sendHttp({.url = address})->response();
#pragma once
#include <atomic>
#include <functional>

#include "engine/async/Promise.h"
#include "engine/data/Duration.h"
#include "engine/net/HttpHeaders.h"

struct HttpResponse {
    bool isSuccess() const { return error.empty() && status >= 200 && status < 300; }

    int status = 0;  // 0: no answer came
    HttpHeaders headers = {};
    std::string body = "";
    std::string error = "";  // why the transfer didn't reach its end; a status such as 404 is no error here
};

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    HttpHeaders headers = {};  // "Range" too
    std::string body = "";
    Duration timeout = {};               // of the whole exchange; zero: as long as bytes keep coming
    int longestSilence = 30;             // in seconds, until an answer or the next byte
    std::size_t largestBody = 64 << 20;  // of an answer that is kept in memory
    // For files and endless streams: gets the body piece by piece in place of `HttpResponse::body`, whatever the status
    // in `head`. It runs on the transfer's own thread; what it throws becomes the transfer's error.
    std::function<void(const HttpResponse& head, std::string_view piece)> bodySink = {};
};

// One exchange. It goes on when nobody holds it.
class HttpTransfer : public std::enable_shared_from_this<HttpTransfer> {
public:
    static constexpr const char* abortedError = "User Aborted";

    explicit HttpTransfer(HttpRequest request) : request(std::move(request)) {}
    const HttpRequest request;

    // Never rejected. Once it has resolved, `bodySink` isn't called again.
    const Promise<HttpResponse>& response() const { return promise; }
    // Ends the exchange soon, with `abortedError` and what has come so far.
    void abort() { aborted = true; }
    bool isAborted() const { return aborted; }
    bool hasHead() const { return headCame; }  // the server has answered, though perhaps without a byte of the body
    float progress() const;  // 0 to 1; 0 while the length isn't known

    // The side of the `HttpClient`: in this order, from any one thread.
    void receiveHead(int status, HttpHeaders headers);
    bool receiveBody(std::string_view piece);  // false: no more is wanted, `finish` is due
    void finish(std::string error = "");

private:
    Promise<HttpResponse> promise;
    HttpResponse answer;
    std::atomic<bool> aborted = false, headCame = false;
    std::atomic<std::uint64_t> received = 0, expected = 0;
};

// Carries transfers: over real sockets, or in a test straight to a server.
class HttpClient {
public:
    virtual ~HttpClient() = default;
    // Calls `finish` once, whatever happens: also after the time-out and when the transfer was aborted.
    virtual void start(std::shared_ptr<HttpTransfer> transfer) = 0;
};

// Main thread only. The token aborts the transfer.
std::shared_ptr<HttpTransfer> sendHttp(HttpRequest request);
std::shared_ptr<HttpTransfer> sendHttp(HttpRequest request, Owner& owner, const CancellationToken& token);
void abortAllHttp();
// For the rest of this run; null goes back to the real network.
void setHttpClient(std::shared_ptr<HttpClient> client);
