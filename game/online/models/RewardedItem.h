// What a claim has given the player, and the answers that bring it.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "engine/types/JsonValue.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/ModelEnums.h"

// Gathers amounts and drawn packs in one bundle, which the answer records below wrap with what
// their own request needs: the grant's id, the next claim time or the referrer. The bundle can
// count the kinds of things it holds. The bag and ad context records at the end stand apart from
// it.
struct RewardedItem {
    static void describe(TypeDescription<RewardedItem>& type);
    std::string id;
    int virtualCoins = 0;  // "virtual" in JSON
    int premium = 0, tickets = 0, ticketCapacity = 0, ticketsH2H = 0, ticketsBattle = 0, ticketsTournament = 0;
    int rewardSeasonPoints = 0, checkpointChallengeToken = 0, luckyShots = 0;
    std::vector<CueCardPack> cueCardPacks;
    std::vector<CueBallCardPack> cueBallCardPacks;
    std::vector<TablePack> tablePacks;
    // Open to any key, whereas RewardInstance reads its attributes into a struct with a bag type.
    OrderedMap<std::string, JsonValue> attributes;
    std::string mysteryRewardId;
    std::optional<Period> skipTime;
    int guildPoints = 0;
    // A pointer, since a struct cannot contain a value of its own type.
    std::shared_ptr<RewardedItem> watchAndEarnReward;  // not in JSON: what an ad has added

    // How many different things it holds.
    int getNumberOfRewards() const;
};

struct ClaimedRewardGrant {
    static void describe(TypeDescription<ClaimedRewardGrant>& type);
    std::int64_t grantId = 0;
    RewardedItem rewardedItem;
};

struct TimedReward {
    static void describe(TypeDescription<TimedReward>& type);
    std::optional<Instant> nextClaimTime;
    std::vector<RewardedItem> rewardedItems;
};

struct ReferralCodeResult {
    static void describe(TypeDescription<ReferralCodeResult>& type);
    std::string referrerUserId;
    // Empty when the answer names a referrer but brings no reward.
    std::optional<RewardedItem> rewardedItem;
};

struct BagReward {
    static void describe(TypeDescription<BagReward>& type);
    BagType bagType{};
    int tier = 0, numCueCards = 0;
};

// What an ad was watched for.
struct RewardContext {
    static void describe(TypeDescription<RewardContext>& type);
    std::string checkpointChallengeId, mysteryRewardId, adLocation;
};
