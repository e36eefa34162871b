// HTTP on libcurl. Each transfer has a thread of its own, so a slow file or a stream that waits holds up no other.
#include <algorithm>
#include <cstdlib>
#include <curl/curl.h>
#include <list>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/net/Http.h"
#include "engine/net/SocketClients.h"

namespace {

constexpr int abortCheckMilliseconds = 20;
constexpr long longestIdleSeconds = 8;  // of a connection that is used again: an older one may be dead, and nobody told

// Beside this machine, what the player has excepted from his proxy: curl reads that only when it is told nothing else.
std::string hostsWithoutProxy() {
    const std::string thisMachine = "localhost,127.0.0.1,::1";
    const char* const lower = std::getenv("no_proxy");
    const char* const own = lower ? lower : std::getenv("NO_PROXY");
    if (!own) return thisMachine;
    return own == std::string_view("*") ? own : thisMachine + "," + own;
}

// What the exchanges run in, each in its own. It stays open for the next one: to connect anew costs the time of several
// ways to the server and back. Any thread may ask.
class Lines {
public:
    ~Lines() { std::ranges::for_each(idle, curl_multi_cleanup); }

    CURLM* take() {
        const std::lock_guard guard(lock);
        if (idle.empty()) return curl_multi_init();
        CURLM* const line = idle.back();
        idle.pop_back();
        return line;
    }
    void giveBack(CURLM* line) {
        const std::lock_guard guard(lock);
        if (idle.size() == mostIdle) return void(curl_multi_cleanup(line));
        idle.push_back(line);
    }

private:
    static constexpr std::size_t mostIdle = 6;
    std::mutex lock;
    std::vector<CURLM*> idle;
};

class Exchange {
public:
    Exchange(HttpTransfer& transfer, Lines& lines) : transfer(transfer), lines(lines) {
        describeRequest(transfer.request);
        setLimits(transfer.request);
        set(CURLOPT_ERRORBUFFER, errorText);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &Exchange::receive);
        set(CURLOPT_HEADERDATA, this);
        set(CURLOPT_HEADERFUNCTION, &Exchange::noteHeaderLine);
        curl_multi_add_handle(multi, easy);
    }
    ~Exchange() {
        curl_multi_remove_handle(multi, easy);
        curl_easy_cleanup(easy);
        lines.giveBack(multi);
        curl_slist_free_all(headerLines);
    }
    Exchange(const Exchange&) = delete;

    // Gives the error, if there was one.
    std::string run() {
        int running = 1;
        while (!transfer.isAborted() && curl_multi_perform(multi, &running) == CURLM_OK && running) {
            if (isHeadWhole) tellHead();
            curl_multi_poll(multi, nullptr, 0, abortCheckMilliseconds, nullptr);
        }
        tellHead();
        int left = 0;
        const CURLMsg* const end = curl_multi_info_read(multi, &left);
        if (!end) return "The transfer was broken off";
        if (end->data.result == CURLE_OK) return "";
        return *errorText ? errorText : curl_easy_strerror(end->data.result);
    }

private:
    template<class V>
    void set(CURLoption option, V value) {
        curl_easy_setopt(easy, option, value);
    }

    void describeRequest(const HttpRequest& request) {
        set(CURLOPT_URL, request.url.c_str());
        for (const auto& [name, value] : request.headers)
            headerLines = curl_slist_append(headerLines, (name + (value.empty() ? ";" : ": " + value)).c_str());
        headerLines = curl_slist_append(headerLines, "Expect:");  // spares large bodies a round trip
        set(CURLOPT_HTTPHEADER, headerLines);
        if (!request.bodySink) set(CURLOPT_ACCEPT_ENCODING, "gzip");  // a file is kept, and continued, as it is sent
        // A redirection would hand the player's identity to whoever it names.
        set(CURLOPT_FOLLOWLOCATION, request.headers.find("authorization") ? 0L : 1L);
        if (request.method == "HEAD") return set(CURLOPT_NOBODY, 1L);
        if (request.method == "GET") return;
        if (request.method != "POST") set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        set(CURLOPT_POSTFIELDS, request.body.data());
    }

    void setLimits(const HttpRequest& request) {
        const long silence = request.longestSilence;
        set(CURLOPT_PROTOCOLS_STR, "http,https");  // addresses come from the server: no file, no mail
        set(CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
        set(CURLOPT_MAXREDIRS, 8L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // leaves a look-up behind that no name server answers, instead of waiting for it
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout.wholeMilliseconds()));
        set(CURLOPT_CONNECTTIMEOUT, silence);
        set(CURLOPT_MAXAGE_CONN, longestIdleSeconds);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, silence);
    }

    void tellHead() {
        if (std::exchange(isHeadTold, true)) return;
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        HttpHeaders headers;
        for (curl_header* line = nullptr; (line = curl_easy_nextheader(easy, CURLH_HEADER, -1, line));) {
            const bool isOneLine = (std::string(line->name) + line->value).find_first_of("\r\n") == std::string::npos;
            if (isOneLine) headers.set(line->name, line->value);
        }
        transfer.receiveHead(static_cast<int>(status), std::move(headers));
    }

    // Notes the head of an answer whose body may be long in coming. A redirected or refused one has another head, or a
    // short body.
    static std::size_t noteHeaderLine(char* line, std::size_t, std::size_t size, void* self) {
        Exchange& exchange = *static_cast<Exchange*>(self);
        long status = 0;
        curl_easy_getinfo(exchange.easy, CURLINFO_RESPONSE_CODE, &status);
        exchange.isHeadWhole |= std::string_view(line, size) == "\r\n" && status >= 200 && status < 300;
        return size;
    }

    static std::size_t receive(char* data, std::size_t, std::size_t size, void* self) {
        Exchange& exchange = *static_cast<Exchange*>(self);
        exchange.tellHead();
        return exchange.transfer.receiveBody({data, size}) ? size : CURL_WRITEFUNC_ERROR;
    }

    HttpTransfer& transfer;
    CURL* const easy = curl_easy_init();
    Lines& lines;
    CURLM* const multi = lines.take();
    curl_slist* headerLines = nullptr;
    char errorText[CURL_ERROR_SIZE] = "";
    bool isHeadWhole = false, isHeadTold = false;
};

class CurlClient final : public HttpClient {
public:
    CurlClient() { [[maybe_unused]] static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT); }
    ~CurlClient() override {
        for (const Running& each : running) each.transfer->abort();
    }

    void start(std::shared_ptr<HttpTransfer> transfer) override {
        running.remove_if([](const Running& each) { return !each.transfer->response().isPending(); });
        HttpTransfer& started = *transfer;
        running.push_back({std::move(transfer), std::jthread([&started, this] {
                               std::string error = Exchange(started, lines).run();
                               started.finish(std::move(error));
                           })});
    }

private:
    struct Running {
        std::shared_ptr<HttpTransfer> transfer;  // outlives the thread, and so dies on the main one
        std::jthread thread;
    };
    Lines lines;
    std::list<Running> running;
};

}  // namespace

std::shared_ptr<HttpClient> makeCurlClient() { return std::make_shared<CurlClient>(); }
