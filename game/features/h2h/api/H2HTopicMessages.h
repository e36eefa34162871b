// The messages of the topic "h2h", by which matches are made.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/net/ApplicationMessage.h"

struct H2HTopicMessage : ApplicationMessage {
    static void describe(TypeDescription<H2HTopicMessage>& type);
};

// For a match in a tour, a friend's lobby or a rematch: it names one of the three.
struct JoinH2HMatchRequest : H2HTopicMessage {
    static void describe(TypeDescription<JoinH2HMatchRequest>& type);
    std::optional<std::string> matchConfigId;
    bool allowBot = false;
    std::optional<std::string> matchIdForRematch, userLobbyId;
    CurrencyType currencyType{};  // of the fee
    std::optional<std::string> checkpointChallengeId;
};

struct JoinH2HMatchResponse : H2HTopicMessage {
    static void describe(TypeDescription<JoinH2HMatchResponse>& type);
    std::string requestId;
    std::shared_ptr<MatchInfo> matchInfo;
    std::optional<ServiceException> exception;  // why there is no match
};

// The server answers the join that waits.
struct CancelH2HMatchRequest : H2HTopicMessage {
    static void describe(TypeDescription<CancelH2HMatchRequest>& type);
};

struct RejectH2HRematchMatchRequest : H2HTopicMessage {
    static void describe(TypeDescription<RejectH2HRematchMatchRequest>& type);
    std::string matchId;
};

struct H2HOpponentRematchStatusMessage : H2HTopicMessage {
    static void describe(TypeDescription<H2HOpponentRematchStatusMessage>& type);
    enum class Status { ACCEPTED, REJECTED };
    friend void describe(EnumDescription<Status>& type);
    std::string matchId, userId;
    Status status{};
};
