// Fetches the server's table of texts, and hands on those that it pushes later.
#pragma once
#include "game/core/text/LocManager.h"
#include "game/online/FeatureService.h"

struct LocalizationTopic : GameServerTopic {
    explicit LocalizationTopic(ServerProxy& proxy) : GameServerTopic(proxy, "localization") {}
};

struct LocDataUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<LocDataUpdatedMessage>& type);
    std::optional<LocFileData> updatedLocData;
};

class LocalizationServiceApi {
public:
    virtual ~LocalizationServiceApi() = default;
    // None when the client's table, of that version, is current.
    virtual Promise<std::optional<LocFileData>> startLocDataSubscription(std::string language,
                                                                         std::int64_t userLocState) = 0;
};

class LocalizationService : public FeatureService, public LocalizationServiceApi {
public:
    LocalizationService();
    Promise<std::optional<LocFileData>> startLocDataSubscription(std::string language,
                                                                 std::int64_t userLocState) override;
};
