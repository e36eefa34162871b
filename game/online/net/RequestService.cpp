/*
 * Sends one request over HTTP and settles its `PendingResult`. `build` makes the request from the
 * cached runtime config, `checkExchange` judges the transfer, and `readEnvelope` opens the body on
 * a worker and hands the inner result on. These steps report trouble by throwing, and `send` leads
 * what they throw to `fail`, so callers learn of it through the promise alone.
 */
#include "game/online/net/RequestService.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/net/Http.h"
#include "engine/net/Url.h"
#include "engine/types/EnumName.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/RuntimeConfigServiceApi.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/RequestException.h"

namespace {

constexpr const char* json = "application/json";
constexpr int timeoutSeconds = 30;
constexpr int notModified = 304;

HttpRequest build(const RequestServiceApi::Request& request, const std::shared_ptr<const RuntimeConfig>& config) {
    // Until the config is there the server's address is unknown. The throw ends in the `catch` of
    // `send` and rejects the result.
    if (!config) throw Exception("Runtime config is null!");
    HttpRequest http{.url = resolveUrl(config->gameServerURL, request.path),
                     .headers = {{"Accept", json},
                                 {"client-version", ClientVersion::forHeaders()},
                                 {"client-os", ClientVersion::clientOs}},
                     .timeout = Duration::fromSeconds(timeoutSeconds)};
    // The payload's type decides: without one, the request has no body and keeps the default
    // method.
    if (request.payload.type) {
        http.method = "POST";
        http.body = writeJson(*request.payload.type, request.payload.value, JsonSettings::standard);
        http.headers.set("Content-Type", json);
    }
    if (request.identity) {
        http.headers.set("network-user-id", request.identity->networkUserId);
        http.headers.set("network-id", request.identity->networkId);
        http.headers.set("authorization", request.identity->token);
    }
    return http;
}

// The transport's error is checked first, since status and body mean little without a finished
// exchange. It is a plain `Exception`, which `fail` logs and wraps; the other two are
// `RequestException`s and reach the caller unchanged. All three end with the code `UNKNOWN_ERROR`.
void checkExchange(const HttpResponse& response, const std::string& url) {
    if (!response.error.empty())
        throw Exception("RequestService:- Failed ConnectionError " + response.error + ' ' + url);
    if (!response.isSuccess() && response.status != notModified)
        throw RequestException(formatText("Unexpected HTTP status code {0}; Result: ProtocolError", response.status));
    if (response.body.empty())
        throw RequestException(
            formatText("No response received: responseCode = {0}; result = Success; Uri is {1}", response.status, url));
}

void readEnvelope(std::string_view text, PendingResult& result) {
    const auto envelope = fromJson<std::optional<ServiceResponse>>(text, JsonSettings::standard, "response");
    // The optional lets a body of `null` be read without a value, which is refused here.
    if (!envelope) throw Exception("The response has no envelope");
    // Before the check of `oosCode`, because the exception says more: it keeps its own error code,
    // while a bad `oosCode` gives only a message.
    if (envelope->exception) std::rethrow_exception(RequestException::createFromServiceException(envelope->exception));
    if (envelope->oosCode != OOSCode::NONE) throw RequestException("Invalid oosCode " + enumName(envelope->oosCode));
    // A missing result is no error here, unlike in the answer to a command. Nothing is read then,
    // and the caller gets a default value.
    if (!envelope->result.text.empty()) result.read(envelope->result.text);
}

void fail(PendingResult& result, const std::exception_ptr& failure) {
    // Passed on as it is, so that a code such as `MAINTENANCE_MODE` survives. Everything else is
    // logged and becomes `UNKNOWN_ERROR` with the failure as its cause.
    if (failureAs<RequestException>(failure)) return result.reject(failure);
    logError(describeFailure(failure));
    result.reject(unknownRequestError(failure));
}

// The body is read on a worker: it may be the whole global game data.
Task<> receive(HttpResponse response, std::string url, std::shared_ptr<PendingResult> result) {
    // Must come before the body is moved out below. Response and address are the coroutine's own
    // copies, as the callback's reference may be gone while the worker reads.
    checkExchange(response, url);
    co_await runOnPool([body = std::move(response.body), result] { readEnvelope(body, *result); });
}

}  // namespace

// Does not throw for a request that can't be built or sent: that failure takes the same way as one
// that comes later.
void RequestService::send(const Request& request, std::shared_ptr<PendingResult> result) {
    try {
        const auto transfer =
            sendHttp(build(request, service<RuntimeConfigServiceApi>().getCachedRuntimeConfig()), *this, lifeToken());
        transfer->response()
            .then(*this,
                  [result, url = transfer->request.url, start = TimeUtil::now()](const HttpResponse& response) {
                      // Logged before the response is checked, so refused requests appear too. The
                      // time covers the transfer, not the reading of the body.
                      logInfo(formatText("RequestService request {0} finished in {1} ms", url,
                                         (TimeUtil::now() - start).wholeMilliseconds()));
                      return receive(response, url, result);
                  })
            .done(
                *this, [result] { result->resolve(); },
                [result](std::exception_ptr failure) { fail(*result, failure); });
    } catch (...) {
        fail(*result, std::current_exception());
    }
}
