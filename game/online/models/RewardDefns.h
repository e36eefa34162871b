// The outcomes of matches and events that grants pay for.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardInstance.h"

// Plain records say what a match, battle, tournament, cup, league, guild season, school tier or
// campaign step brought the player. The grants in RewardGrant.h hold them, by value, in a vector
// or, for the campaign family, through a pointer to the base. A static describe lists the fields
// for JSON, with its body in Rewards.cpp, so a new field needs a line in both places. Where a bag
// may be missing, an optional bag type says so.
struct h2HRewardsDefn {
    static void describe(TypeDescription<h2HRewardsDefn>& type);
    enum class PlacementType { WON, LOST, TIED };
    // A friend, because the enum is nested: argument-dependent lookup then finds this overload
    // through the struct, although its body stands at namespace scope.
    friend void describe(EnumDescription<PlacementType>& type);
    enum class MysteryBagAwardType { AWARDED, NONE_MAXED_OUT };
    friend void describe(EnumDescription<MysteryBagAwardType>& type);
    enum class PinAwardType { NONE, AWARDED, NONE_MAXED_OUT };
    friend void describe(EnumDescription<PinAwardType>& type);

    std::int64_t id = 0;
    std::string matchId;
    std::vector<std::string> rewardIds;
    // Value-initialised to the first enumerator, so a fresh record says WON until a value is read.
    PlacementType placementType{};
    int place = 0;
    int purse = 0;  // the coins won
    MysteryBagAwardType mysteryBagAwardType{};
    BagType mysteryBagType{};
    int tour = 0;
    TourType tourType{};
    int pins = 0;
    PinAwardType pinAwardType{};
    int possibleTrophiesEarned = 0;
    bool wasAwayTooLong = false;  // he has lost by it; after a tie both were, and the match was called off
};

struct BattleRewardDefn {
    static void describe(TypeDescription<BattleRewardDefn>& type);
    std::int64_t id = 0;
    std::string battleId, winnerUserId;
    int place = 0;
    bool isFinalStage = false;
    std::optional<BagType> cueBagType;

    // Tests presence and not the value, so a bag type whose underlying number is 0 still counts as
    // a bag.
    bool hasMysteryBagToClaim() const { return cueBagType.has_value(); }
};

struct TournamentRewardDefn {
    static void describe(TypeDescription<TournamentRewardDefn>& type);
    std::int64_t id = 0;
    std::string tournamentId, imageURL;
    int place = 0;
    std::optional<BagType> cueBagType;

    bool hasMysteryBagToClaim() const { return cueBagType.has_value(); }
};

struct CorvaneCupRewardDefn {
    static void describe(TypeDescription<CorvaneCupRewardDefn>& type);
    std::int64_t id = 0;
    std::string corvaneCupId;
    int place = 0;
    std::optional<BagType> clubBagType;

    bool hasMysteryBagToClaim() const { return clubBagType.has_value(); }
};

// The cup points that a tournament or battle brought, and the player's ranks before it.
struct CorvaneCupStats {
    static void describe(TypeDescription<CorvaneCupStats>& type);
    int score = 0;
    // Empty means that no earlier rank is known, which a plain 0 could not tell apart from a
    // number that was sent.
    std::optional<int> prevRankMode, prevRankCorvaneCup;
};

struct LeagueRewardDefn {
    static void describe(TypeDescription<LeagueRewardDefn>& type);
    std::int64_t id = 0;
    std::string leagueId;
    std::vector<std::string> rewardIds;
    LeagueProgression progression{};
};

struct GuildSeasonRewardDefn {
    static void describe(TypeDescription<GuildSeasonRewardDefn>& type);
    std::string guildLeagueSeasonId;
    int division = 0, place = 0;
    std::optional<RewardInstance> reward;
    // A single id here, whereas the grand slam and championship records keep a list of them.
    std::string rewardId;
};

struct GuildGrandSlamRewardDefn {
    static void describe(TypeDescription<GuildGrandSlamRewardDefn>& type);
    std::string guildLeagueSeasonId;
    int division = 0;
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;
};

struct GuildChampionshipRewardDefn {
    static void describe(TypeDescription<GuildChampionshipRewardDefn>& type);
    std::string guildLeagueSeasonId;
    int place = 0;
    std::optional<RewardInstance> reward;
    std::vector<std::string> rewardIds;
};

struct CueSchoolRewardDefn {
    static void describe(TypeDescription<CueSchoolRewardDefn>& type);
    std::int64_t id = 0;
    std::string itemId;
    int virtualCurrency = 0;  // "virtual" in JSON
    // Not optional, unlike the bag of a battle or tournament, so this record cannot say that there
    // was no bag.
    BagType cueBagType{};
    int cueTier = 0;
    std::vector<BagRewardPreview::CueBallDefn::Amount> cueBalls;
};

struct CampaignRewardDefn {
    static void describe(TypeDescription<CampaignRewardDefn>& type);
    // Makes the family polymorphic: a holder of a base pointer can find the real kind with
    // dynamic_cast, and deleting through the base is well defined.
    virtual ~CampaignRewardDefn() = default;

    std::int64_t id = 0;
    std::string itemId;  // of a challenge, level or sub-level
    std::vector<std::string> rewardIds;

    // Worked out from itemId on each call, so there is no stored level to keep in step.
    int getLevel() const;
};

struct CampaignChallengeRewardDefn : CampaignRewardDefn {
    static void describe(TypeDescription<CampaignChallengeRewardDefn>& type);
    enum class AwardType { WON, LOST, REPLAY_WON, REPLAY_LOST };
    friend void describe(EnumDescription<AwardType>& type);
    AwardType awardType{};
    int starsEarned = 0;
    std::string instanceId;
};

struct CampaignProgressionRewardDefn : CampaignRewardDefn {
    static void describe(TypeDescription<CampaignProgressionRewardDefn>& type);
    enum class AwardType { COMPLETED, DEFEATED, UNLOCKED, POT_OF_GOLD };
    friend void describe(EnumDescription<AwardType>& type);
    AwardType awardType{};
};
