// Builds the HTTP exchange of a request and takes the result out of the server's envelope.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/net/RequestServiceApi.h"

class RequestService : public FeatureService, public RequestServiceApi {
public:
    void send(const Request& request, std::shared_ptr<PendingResult> result) override;
};
