// The remote configuration: switches, numbers and small documents by key, which the server may change at any time.
#pragma once
#include <map>
#include <vector>

#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ServiceRequest.h"

// One of the values counts; the reader of the key knows which.
struct VantelConfig {
    static void describe(TypeDescription<VantelConfig>& type);

    std::string key = "";
    bool boolVal = false;
    std::string stringVal = "";  // often JSON
    float floatVal = 0;
    int intVal = 0;
    std::vector<std::string> channels = {};     // the groups of clients that it is meant for
    std::vector<VantelConfig> subConfigs = {};  // variants for such groups
};

using VantelConfigs = std::map<std::string, VantelConfig>;

struct BannerData {
    static void describe(TypeDescription<BannerData>& type);
    std::string imageUrl, linkUrl;
};

struct BannerConfig {
    static void describe(TypeDescription<BannerConfig>& type);
    std::map<int, BannerData> divisions;
};

struct VantelConfigRequest : ServiceRequest<VantelConfigs> {
    static constexpr const char* path = "/api/vantel/config";
};

// On the topic "vantel"; it replaces all entries.
struct VantelConfigUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<VantelConfigUpdatedMessage>& type);
    VantelConfigs vantelConfigs;
};
