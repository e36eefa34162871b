// A tournament as the server describes it: stages in time, and in each division a row of challenges for each stage,
// scored in one of two styles.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/StreakPoints.h"

enum class TournamentChallengeStyle { standard, blockerBalls, deadPockets, mineFields, eliminator, explodingBalls };
void describe(EnumDescription<TournamentChallengeStyle>& type);

struct TournamentChallengeConfig;
struct TournamentChallengePocketPointsConfig;

struct TiebreakerPoints {
    static void describe(TypeDescription<TiebreakerPoints>& type);
    int targetBall = 0;
    int twoBallsSameShot = 0, threePlusBallsSameShot = 0;
    int kickShot = 0, bankShot = 0, comboShot = 0, caromShot = 0;

    int pointsForPocketingMultipleBalls(int numBallsPocketed) const;
};

struct TournamentConfigItem : std::enable_shared_from_this<TournamentConfigItem> {
    static void describe(TypeDescription<TournamentConfigItem>& type);
    TournamentConfigItem() = default;
    static constexpr int ACTIVE_STAGE = -1;

    using TiebreakerPoints = ::TiebreakerPoints;
    struct BaseStageConfig {
        static void describe(TypeDescription<BaseStageConfig>& type);
        Instant startTime, endTime;
    };
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        bool ignoreToaster = false, featured = false;
        std::string rewardTableTournamentId;  // the tournament whose rewards this one shows
        bool displayWhenIneligible = false;
    };

    // Who may enter; the server judges them.
    struct EntryRequirement {
        static void describe(TypeDescription<EntryRequirement>& type);
        virtual ~EntryRequirement() = 0;
    };
    struct UserListRule : EntryRequirement {
        static void describe(TypeDescription<UserListRule>& type);
    };
    struct CorvanePassRule : EntryRequirement {
        static void describe(TypeDescription<CorvanePassRule>& type);
        std::vector<std::string> rewardSeasonIds;
    };
    struct TournamentFinishesRule : EntryRequirement {
        static void describe(TypeDescription<TournamentFinishesRule>& type);
        int quantity = 0, maxFinalRank = 0;
        Instant startTime, endTime;
        std::vector<std::string> tournamentIds;
    };
    struct CorvaneCupFinishesRule : EntryRequirement {
        static void describe(TypeDescription<CorvaneCupFinishesRule>& type);
        int quantity = 0, maxFinalRank = 0;
        std::vector<std::string> corvaneCupIds;
    };
    struct RealMoneyPurchaseRule : EntryRequirement {
        static void describe(TypeDescription<RealMoneyPurchaseRule>& type);
    };
    struct PromoCodeRule : EntryRequirement {
        static void describe(TypeDescription<PromoCodeRule>& type);
    };
    struct ExpressionRule : EntryRequirement {
        static void describe(TypeDescription<ExpressionRule>& type);
    };

    // How the prizes grow for cohorts from a tier on.
    struct RewardTierConfig {
        static void describe(TypeDescription<RewardTierConfig>& type);
        int minTier = 0;
        int virtualRewardPercentAdjust = 0;
        std::vector<int> ballRewardPercentAdjusts;
        int guildPointsPercentAdjust = 0;
    };

    struct DivisionStageConfig {
        static void describe(TypeDescription<DivisionStageConfig>& type);
        int cutLine = 0;  // so many ranks go on
        std::vector<std::shared_ptr<TournamentChallengeConfig>> challengeInfo;
        std::optional<CurrencyPrice> rebuyPrice;

        int numChallenges() const { return static_cast<int>(challengeInfo.size()); }
        std::string getChallengeStyleName() const;
        bool areChallengeStylesDifferent() const;
        bool areAnyChallengesStandardConfiguration() const;
    };

    struct DivisionConfig {
        static void describe(TypeDescription<DivisionConfig>& type);
        static constexpr int TOURNAMENT_CHALLENGE_SCALING_INCREMENT = 6;

        DivisionType divisionType{};
        int maxParticipants = 0;
        std::optional<CurrencyPrice> sponsorshipCost, cost;
        std::optional<CurrencyPrice> unqualifiedCost;  // for who ranked too low in the qualifying tournament
        std::optional<CurrencyPrice> jumpInCost;       // for who didn't play it
        std::optional<CurrencyPrice> replayCost;
        int maxReplays = 0;
        BagRewardPreview rewardPreview;
        std::vector<RewardTierConfig> rewardTiers;
        std::optional<int> maxDivisionsOver;  // how far above his own a player may enter
        std::vector<std::shared_ptr<DivisionStageConfig>> stages;
        bool useAccuracyMeter = false;
        TableSize tableSize = TableSize::Table9ft;

        // Not in JSON.
        BagRewardPreview scaledRewardPreview;  // for the player's cohort; the tournament's service sets it
        std::weak_ptr<TournamentConfigItem> tournamentConfig;  // who keeps a division keeps its tournament too

        DivisionType getDivisionType() const { return divisionType; }
        std::string getName() const;
        const std::optional<CurrencyPrice>& getEntryCost(TournamentQualification qualification) const;
        const RewardTierConfig* getRewardForCohortTier(int cohortTier) const;
        float guildMultiplier() const { return getGuildMultiplier(stages); }
        static float getGuildMultiplier(const std::vector<std::shared_ptr<DivisionStageConfig>>& stages);
        bool areAnyStageChallengesStandardConfiguration() const;
    };

    std::string name;
    Period openDuration, closeDuration;  // how long it is shown before its first stage and after its last
    std::string displayName;
    bool crvcPointsEnabled = false, guildPointsEnabled = false, guildBonusEnabled = false;
    float guildBonusMultiplier = 0;
    std::vector<std::shared_ptr<DivisionConfig>> divisions;
    std::string rules, imageUrl;
    std::shared_ptr<TiebreakerPoints> tiebreakerPoints;
    std::string rewardTableHash;
    std::vector<BaseStageConfig> stages;
    bool resetStageScores = false;
    std::string lockedCueId, requiredCueId;  // locked: all play with it; required: he must own it
    int cueLevel = 0;
    std::string lockedCueBallId, lockedTableId, requiredTableId;
    bool useAccuracyMeter = false;
    MetaData metadata;
    std::vector<std::shared_ptr<EntryRequirement>> entryRequirements;
    std::string id;  // not in JSON: that of its TournamentInfo

    std::string getName() const;
    std::string localizedRules() const;
    bool featured() const { return metadata.featured; }
    bool ignoreToaster() const { return metadata.ignoreToaster; }
    bool isCueRequired() const { return !requiredCueId.empty(); }
    bool isCueLocked() const { return !lockedCueId.empty(); }
    bool isTableRequired() const { return !requiredTableId.empty(); }
    bool isTableLocked() const { return !lockedTableId.empty(); }
    bool isCueBallLocked() const { return !lockedCueBallId.empty(); }

    // Without stages it starts and ends now.
    Instant getStartTime(Instant now) const { return stages.empty() ? now : stages.front().startTime; }
    Instant getEndTime(Instant now) const { return stages.empty() ? now : stages.back().endTime; }
    // A stage that doesn't exist lasts as long as the tournament.
    Instant getStageStartTime(int stage, Instant now) const { return timesOf(stage, now).startTime; }
    Instant getStageEndTime(int stage, Instant now) const { return timesOf(stage, now).endTime; }
    // The stage that runs, else the last one that has run, else the first.
    int getActiveStageIndex(Instant now) const;
    BaseStageConfig getActiveStageBaseConfig(Instant now) const { return timesOf(ACTIVE_STAGE, now); }
    bool hasStarted(Instant now) const { return getStartTime(now) <= now; }
    bool hasEnded(Instant now) const { return now > getEndTime(now); }
    bool hasStageStarted(int stage, Instant now) const { return getStageStartTime(stage, now) <= now; }
    bool hasStageEnded(int stage, Instant now) const { return now > getStageEndTime(stage, now); }
    bool isPlayable(int stage, Instant now) const {
        return hasStageStarted(stage, now) && getStageEndTime(stage, now) > now;
    }
    bool isAccessible(Instant now) const;

    bool isMultiStage() const { return stages.size() > 1; }
    // Whether it belongs to a chain of qualifiers. The tournament's service knows whether it unlocks others.
    bool isDaisyChained(bool unlocksOthers) const;
    bool isMultiStageOrDaisyChainedTournament(bool unlocksOthers) const {
        return isMultiStage() || isDaisyChained(unlocksOthers);
    }
    const TournamentFinishesRule* getTournamentFinishesRule() const;
    std::optional<CurrencyPrice> getAnyUnqualifiedCost() const { return anyCost(&DivisionConfig::unqualifiedCost); }
    std::optional<CurrencyPrice> getAnyJumpInCost() const { return anyCost(&DivisionConfig::jumpInCost); }
    bool hasRewardsDefined() const { return !divisions.empty() && !divisions.front()->rewardPreview.rewards.empty(); }

private:
    void afterRead();
    BaseStageConfig timesOf(int stage, Instant now) const;
    std::optional<CurrencyPrice> anyCost(std::optional<CurrencyPrice> DivisionConfig::* cost) const;
};

// Positive points are good in one style and bad in the other, so ask the functions, not the fields.
struct TournamentChallengeConfig {
    static void describe(TypeDescription<TournamentChallengeConfig>& type);
    virtual ~TournamentChallengeConfig() = default;

    std::string layoutId;
    std::vector<TournamentChallengeStyle> styles;
    int pointsLostForScratch = 0, pointsLostForHittingCueballOutOfTable = 0, pointsLostForExplosion = 0;
    int meterSpeed = 0;  // percent
    int pointsLostForSinkingInDeadPocket = 0, pointsLostForHittingObstacleBall = 0;

    // Not in JSON.
    int index = 0;  // within the stage
    std::weak_ptr<TournamentConfigItem::DivisionConfig> divisionConfig;
    std::shared_ptr<const TiebreakerPoints> tiebreakerPoints;  // of the tournament

    float meterSpeed01() const { return static_cast<float>(meterSpeed) * 0.01f; }
    bool hasStyle(TournamentChallengeStyle style) const;
    bool areStylesDifferent() const;
    std::string getStyleName() const;
    bool isStandardConfig() const { return !pocketPointsConfig(); }
    bool isPocketPointsConfig() const { return pocketPointsConfig(); }
    virtual const TournamentChallengePocketPointsConfig* pocketPointsConfig() const { return nullptr; }
    const char* getScoreLabel() const { return isStandardConfig() ? "Strokes" : "Score"; }

    // What the event adds to the score.
    int getPocketPoints(int pocketId, int streak, bool scratched = false) const {
        return scratched ? getScratchPoints() : pointsForPot(pocketId, streak);
    }
    int getScratchPoints() const { return penalty(pointsLostForScratch); }
    int getDeadPocketPoints() const { return penalty(pointsLostForSinkingInDeadPocket); }
    int getObstacleBallHitPoints() const { return penalty(pointsLostForHittingObstacleBall); }
    int getExplodingBallHitPoints() const { return penalty(pointsLostForExplosion); }
    int getPointsLostForHittingCueballOutOfTable() const { return penalty(pointsLostForHittingCueballOutOfTable); }

protected:
    virtual int pointsForPot(int pocketId, int streak) const = 0;
    virtual int penalty(int points) const = 0;
};

// "Strokes": every shot is one, fouls add more, and the fewest win.
struct TournamentChallengeStandardConfig : TournamentChallengeConfig {
    static void describe(TypeDescription<TournamentChallengeStandardConfig>& type);
    static constexpr int POINTS_FOR_TAKING_A_SHOT = 1;

protected:
    int pointsForPot(int /*pocketId*/, int /*streak*/) const override { return 0; }
    int penalty(int points) const override { return points; }
};

// "Score": pots bring points, fouls cost some, and the most win.
struct TournamentChallengePocketPointsConfig : TournamentChallengeConfig, StreakPoints {
    static void describe(TypeDescription<TournamentChallengePocketPointsConfig>& type);
    int lostPointsForMissedShot = 0;

    const TournamentChallengePocketPointsConfig* pocketPointsConfig() const override { return this; }

protected:
    int pointsForPot(int pocketId, int streak) const override { return pointsAt(pocketId, streak); }
    int penalty(int points) const override { return -points; }
};
