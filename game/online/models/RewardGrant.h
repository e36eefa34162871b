// A reward that waits for the player to claim it. Its class tells of the event that earned it.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/cup/api/TrophyStats.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardItem.h"

// A family of grants shares one base with the id, time, reason and catalogue item, and the derived
// structs add what is known of the event. Each derived struct registers a variant name under
// RewardGrant in Rewards.cpp, which ties JSON objects to classes. Rewards holds the mixed list as
// base pointers, so users cast down to reach the details. CheckpointChallenge needs only this
// declaration, as a shared pointer may be declared to an incomplete type.
struct CheckpointChallenge;

// Reason and class are separate: watchAndEarn, for one, has no struct of its own below. A new
// reason also needs its text in describe, where the names are listed by hand.
enum class GrantReason {
    levelUp,
    legacyLevelUp,
    unlockAchieved,
    referralBonus,
    sentReferralBonus,
    acceptedReferralBonus,
    extraLifeCreditExceeded,
    mysteryBox,
    h2hMatch,
    leagueComplete,
    tournamentComplete,
    tournamentStageComplete,
    battleComplete,
    adminGrant,
    corvaneCupComplete,
    campaign,
    campaignUnlock,
    campaignPotOfGold,
    watchAndEarn,
    cueSchoolTierComplete,
    checkpointChallengeComplete,
    h2hChallengeComplete,
    guildSeasonComplete,
    guildGrandSlamComplete,
    guildChampionshipComplete
};
// No friend is needed here, since the enum stands at namespace scope and lookup finds the overload
// there.
void describe(EnumDescription<GrantReason>& type);

struct RewardGrant {
    static void describe(TypeDescription<RewardGrant>& type);
    // Needed because grants are held and cast through base pointers.
    virtual ~RewardGrant() = default;

    std::int64_t grantId = 0;
    // Empty when no time is known, which stays distinct from any real instant.
    std::optional<Instant> grantTime;
    GrantReason reason{};
    RewardItem rewardItem;
};

struct Rewards {
    static void describe(TypeDescription<Rewards>& type);
    // Pointers, because a vector of plain RewardGrant values would slice off what the derived
    // grants add.
    std::vector<std::shared_ptr<RewardGrant>> rewardsToClaim;

private:
    // Private, as only the JSON reading should run it; describe is a member and so may pass its
    // address on.
    void afterRead();
};

struct LevelUpRewardGrant : RewardGrant {
    static void describe(TypeDescription<LevelUpRewardGrant>& type);
    int newLevel = 0;
};

// Adds no data; the type itself, with its variant name, is all that sets it apart from the base.
struct DefaultRewardGrant : RewardGrant {
    static void describe(TypeDescription<DefaultRewardGrant>& type);
};

struct ReferralRewardGrant : RewardGrant {
    static void describe(TypeDescription<ReferralRewardGrant>& type);
    std::string userId;
};

struct SentReferralRewardGrant : RewardGrant {
    static void describe(TypeDescription<SentReferralRewardGrant>& type);
    std::string userId;
    int levelReached = 0;
};

struct AcceptedReferralRewardGrant : RewardGrant {
    static void describe(TypeDescription<AcceptedReferralRewardGrant>& type);
    std::string referrerUserId;
};

struct ExtraLifeCreditsMetRewardGrant : RewardGrant {
    static void describe(TypeDescription<ExtraLifeCreditsMetRewardGrant>& type);
};

struct MysteryBoxRewardGrant : RewardGrant {
    static void describe(TypeDescription<MysteryBoxRewardGrant>& type);
    int numberOfRewards = 0;
};

// The field shares its name with its type, so the leading :: is needed to reach the global struct.
struct H2HMatchRewardGrant : RewardGrant {
    static void describe(TypeDescription<H2HMatchRewardGrant>& type);
    ::h2HRewardsDefn h2HRewardsDefn;
};

struct LeagueRewardGrant : RewardGrant {
    static void describe(TypeDescription<LeagueRewardGrant>& type);
    LeagueRewardDefn leagueRewardDefn;
};

struct TournamentRewardGrant : RewardGrant {
    static void describe(TypeDescription<TournamentRewardGrant>& type);
    TournamentRewardDefn tournamentRewardDefn;
    // Empty when the tournament came without cup points, so test it before reading the score.
    std::optional<CorvaneCupStats> corvaneCupStats;
};

struct TournamentStageRewardGrant : RewardGrant {
    static void describe(TypeDescription<TournamentStageRewardGrant>& type);
    std::string tournamentId;
    int stageIndex = 0;
    std::optional<CorvaneCupStats> corvaneCupStats;
};

struct BattleRewardGrant : RewardGrant {
    static void describe(TypeDescription<BattleRewardGrant>& type);
    BattleRewardDefn battleRewardDefn;
    std::optional<CorvaneCupStats> corvaneCupStats;
};

struct AdminRewardGrant : RewardGrant {
    static void describe(TypeDescription<AdminRewardGrant>& type);
    std::string messageBody;
};

struct CampaignRewardGrant : RewardGrant {
    static void describe(TypeDescription<CampaignRewardGrant>& type);
    // Points to the base so that it can hold a challenge or a progression record whole. It is null
    // until one is set.
    std::shared_ptr<CampaignRewardDefn> campaignRewardDefn;
};

struct CorvaneCupRewardGrant : RewardGrant {
    static void describe(TypeDescription<CorvaneCupRewardGrant>& type);
    CorvaneCupRewardDefn corvaneCupRewardDefn;
};

// Derives from the cup grant, so a cast to CorvaneCupRewardGrant also succeeds for this one and
// the battle grant. Code that tells them apart must test the derived types first.
struct CorvaneCupTournamentRewardGrant : CorvaneCupRewardGrant {
    static void describe(TypeDescription<CorvaneCupTournamentRewardGrant>& type);
    TournamentTrophyStats tournamentTrophyStats;
};

struct CorvaneCupBattleRewardGrant : CorvaneCupRewardGrant {
    static void describe(TypeDescription<CorvaneCupBattleRewardGrant>& type);
    BattleTrophyStats battleTrophyStats;
};

struct CueSchoolRewardGrant : RewardGrant {
    static void describe(TypeDescription<CueSchoolRewardGrant>& type);
    CueSchoolRewardDefn cueSchoolRewardDefn;
};

struct CheckpointChallengeRewardGrant : RewardGrant {
    static void describe(TypeDescription<CheckpointChallengeRewardGrant>& type);
    std::shared_ptr<CheckpointChallenge> checkpointChallenge;
    std::string checkpointChallengeCohortId, checkpointChallengeStageId;
    std::vector<RewardInstance> rewardInstances;
};

struct H2HChallengeRewardGrant : RewardGrant {
    static void describe(TypeDescription<H2HChallengeRewardGrant>& type);
    std::vector<RewardInstance> rewardInstances;
};

struct GuildSeasonRewardGrant : RewardGrant {
    static void describe(TypeDescription<GuildSeasonRewardGrant>& type);
    GuildSeasonRewardDefn guildSeasonRewardDefn;
};

struct GuildGrandSlamRewardGrant : RewardGrant {
    static void describe(TypeDescription<GuildGrandSlamRewardGrant>& type);
    // A list despite the singular name: one grant can carry several records, while a season grant
    // carries exactly one.
    std::vector<GuildGrandSlamRewardDefn> guildGrandSlamRewardDefn;
};

struct GuildChampionshipRewardGrant : RewardGrant {
    static void describe(TypeDescription<GuildChampionshipRewardGrant>& type);
    std::vector<GuildChampionshipRewardDefn> guildChampionshipRewardDefn;
};
