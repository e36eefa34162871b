// What is asked of the game server over HTTP, before the session or beside it. With parameters it is a POST, else a
// GET:
//
//     struct UpgradeTokenRequest : ServiceRequest<UpgradeTokenResult, UpgradeTokenParams> {
//         static constexpr const char* path = "/api/auth/upgradeToken";
//         using ServiceRequest::ServiceRequest;
//     };
#pragma once
#include <optional>
#include <string>

#include "game/online/net/ClientCommand.h"

struct RequestIdentity {
    std::string networkUserId, networkId, token;
};

template<class T, class P = Empty>
struct ServiceRequest {
    using Result = T;
    using Params = P;
    static constexpr bool isPost = !std::is_same_v<P, Empty>;

    ServiceRequest() = default;
    explicit ServiceRequest(P requestPayload) : requestPayload(std::move(requestPayload)) {}

    P requestPayload{};
    std::optional<RequestIdentity> identity;  // most requests carry none
};
