// Joining battles, following their matches, and asking for their prizes and leaders.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/battles/api/BattleLeaderboardEntry.h"
#include "game/features/leaderboards/api/LeaderboardSpan.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/net/ClientCommand.h"

// Shared by the commands that need nothing but the battle: cancelling, its info, its rewards and
// the grant.
struct BattleIdParams {
    static void describe(TypeDescription<BattleIdParams>& type);
    std::string battleId;
};

// The answer of commands that return no data: joining, cancelling, subscribing and unsubscribing.
struct BattleRefusal {
    static void describe(TypeDescription<BattleRefusal>& type);
    std::optional<ServiceException> exception;  // none: it was done
};

// Both enums start at their zero value and nothing marks them as unset, so whoever joins has to
// fill in the division and the currency.
struct JoinBattleParams {
    static void describe(TypeDescription<JoinBattleParams>& type);
    std::string battleId;
    DivisionType division{};
    CurrencyType currencyType{};
};
// Unlike cancelling, joining keeps the default kind of ClientCommand and isn't marked concurrent.
struct JoinBattleCommand : ClientCommand<JoinBattleParams, BattleRefusal> {
    using ClientCommand::ClientCommand;
};

struct CancelBattleCommand : ClientCommand<BattleIdParams, BattleRefusal, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// There is no exception field here, so a null battleInfo is the only sign within the result that
// nothing came back.
struct GetBattleInfoResult {
    static void describe(TypeDescription<GetBattleInfoResult>& type);
    std::shared_ptr<BattleInfo> battleInfo;
};
struct GetBattleInfoCommand : ClientCommand<BattleIdParams, GetBattleInfoResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// The prizes come as a whole BattleConfig, not as a list of their own.
struct GetBattleRewardsResult {
    static void describe(TypeDescription<GetBattleRewardsResult>& type);
    std::shared_ptr<BattleConfig> battleConfig;
};
// It takes the same parameters as GetBattleInfoCommand but isn't concurrent.
struct GetBattleRewardsCommand : ClientCommand<BattleIdParams, GetBattleRewardsResult> {
    using ClientCommand::ClientCommand;
};

// Holds the grant that is to be claimed; the pointer is null until a result has filled it.
struct GenerateBattleRewardGrantResult {
    static void describe(TypeDescription<GenerateBattleRewardGrantResult>& type);
    std::shared_ptr<BattleRewardGrant> rewardToClaim;
};
struct GenerateBattleRewardGrantCommand : ClientCommand<BattleIdParams, GenerateBattleRewardGrantResult> {
    using ClientCommand::ClientCommand;
};

struct GetBattleLeaderboardParams {
    static void describe(TypeDescription<GetBattleLeaderboardParams>& type);
    LeaderboardSpan leaderboardSpan{};
};
// Look at the exception before the lists: after a refusal both may be empty, which otherwise reads
// like a board without players.
struct GetBattleLeaderboardResult {
    static void describe(TypeDescription<GetBattleLeaderboardResult>& type);
    std::vector<BattleLeaderboardEntry> topPlayers;
    std::vector<BattleLeaderboardEntry> userLocalPlayers;
    std::optional<ServiceException> exception;
};
// The request names a span and no user, though the result has a list around the player as well as
// the top.
struct GetBattleLeaderboardCommand
    : ClientCommand<GetBattleLeaderboardParams, GetBattleLeaderboardResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

// It goes by the id of the match, not of the battle, unlike the commands above that take
// BattleIdParams.
struct SubscribeBattleEventsCommand : ClientCommand<MatchIdParams, BattleRefusal, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
    // Overridden in this command and in its counterpart below; the other battle commands keep the
    // answer of ClientCommand.
    bool isOfMatch() const override { return true; }
};

struct UnsubscribeBattleEventsCommand : ClientCommand<MatchIdParams, BattleRefusal, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
    bool isOfMatch() const override { return true; }
};
