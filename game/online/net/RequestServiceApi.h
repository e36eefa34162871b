// Sends requests to the game server's HTTP side: each one exchange, without queue or second try.
#pragma once
#include "game/online/net/PendingResult.h"
#include "game/online/net/ServiceRequest.h"

class RequestServiceApi {
public:
    virtual ~RequestServiceApi() = default;

    // Every failure rejects with a `RequestException`. An answer without a result gives an empty one.
    template<class R>
    Promise<typename R::Result> sendRequest(const R& request) {
        const auto result = std::make_shared<PendingResultOf<typename R::Result>>();
        const Argument payload{&valueType<typename R::Params>(), &request.requestPayload};
        send({R::path, R::isPost ? payload : Argument(), request.identity}, result);
        return result->promise;
    }

    struct Request {
        std::string_view path;
        Argument payload;  // lives as long as the call; none for a GET
        std::optional<RequestIdentity> identity;
    };
    virtual void send(const Request& request, std::shared_ptr<PendingResult> result) = 0;
};
