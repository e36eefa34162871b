// A battle as the server describes it: stages against the clock, each with racks that follow one another.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/StreakPoints.h"

struct SixBallManiaStageConfig;
struct TargetChallengeStageConfig;

// What a stage is about is its class; all three take points for fouls.
struct PoolBattleStageConfig {
    static void describe(TypeDescription<PoolBattleStageConfig>& type);
    virtual ~PoolBattleStageConfig() = default;

    int cutLine = 0;                      // so many ranks go on
    int meterSpeed = 0;                   // percent
    std::vector<std::string> ballGroups;  // the layouts, in turn
    int pointsLostForScratch = 0, pointsLostForExplosion = 0;
    std::string titleLoc, rulesLoc, scoringLoc;  // empty: the usual texts of its kind

    float meterSpeed01() const { return static_cast<float>(meterSpeed) * 0.01f; }
    virtual std::string titleLocId() const { return locId(titleLoc, "title"); }
    std::string rulesLocId() const { return locId(rulesLoc, "rules"); }
    std::string scoringLocId() const { return locId(scoringLoc, "scoring"); }

    virtual bool isSixBallConfig() const { return false; }
    bool isSixBallManiaConfig() const { return sixBallManiaConfig(); }
    bool isTargetRingConfig() const { return targetRingConfig(); }
    virtual const SixBallManiaStageConfig* sixBallManiaConfig() const { return nullptr; }
    virtual const TargetChallengeStageConfig* targetRingConfig() const { return nullptr; }

protected:
    virtual const char* modeInTexts() const = 0;

private:
    std::string locId(const std::string& configured, const std::string& subject) const;
};

// A point for each ball.
struct SixBallChallengeStageConfig : PoolBattleStageConfig {
    static void describe(TypeDescription<SixBallChallengeStageConfig>& type);
    bool isSixBallConfig() const override { return true; }

protected:
    const char* modeInTexts() const override { return "sixBallChallenge"; }
};

// More points the longer the run.
struct SixBallManiaStageConfig : PoolBattleStageConfig, StreakPoints {
    static void describe(TypeDescription<SixBallManiaStageConfig>& type);
    std::string titleLocId() const override {
        return titleLoc.empty() ? "intro-section-title-mode-sixBallManiaChallenge" : titleLoc;
    }
    const SixBallManiaStageConfig* sixBallManiaConfig() const override { return this; }

protected:
    const char* modeInTexts() const override { return "sixBallMania"; }
};

// Points for balls that come to rest on a target.
struct TargetChallengeStageConfig : PoolBattleStageConfig {
    static void describe(TypeDescription<TargetChallengeStageConfig>& type);
    OrderedMap<int, int> ringPoints;  // by ring, from the innermost
    int shotsPerGroup = 0;

    int safeShotsPerGroup() const { return shotsPerGroup > 1 ? shotsPerGroup : 1; }
    const TargetChallengeStageConfig* targetRingConfig() const override { return this; }

protected:
    const char* modeInTexts() const override { return "targetChallenge"; }
};

struct GameLayoutInfo {
    static void describe(TypeDescription<GameLayoutInfo>& type);
    GameLayout layout;
    std::string shaHash;
};

struct BattleConfig : std::enable_shared_from_this<BattleConfig> {
    static void describe(TypeDescription<BattleConfig>& type);
    BattleConfig() = default;

    struct DivisionConfig {
        static void describe(TypeDescription<DivisionConfig>& type);
        using StageConfig = PoolBattleStageConfig;

        DivisionType divisionType{};
        int maxParticipants = 0;
        int cost = 0;  // in coins
        std::vector<std::shared_ptr<StageConfig>> stages;
        BagRewardPreview rewardPreview;
        std::weak_ptr<BattleConfig> battleConfig;  // not in JSON; who keeps a division keeps its battle too

        DivisionType getDivisionType() const { return divisionType; }
        std::string getName() const;
    };
    struct StageSettings {
        static void describe(TypeDescription<StageSettings>& type);
        int stage = 0, secondsPerRound = 0;
    };

    std::string name;
    Instant startTime;
    Period openDuration, closeDuration, joinDuration;
    bool crvcPointsEnabled = false;
    std::vector<std::shared_ptr<DivisionConfig>> divisions;
    std::vector<StageSettings> stages;
    OrderedMap<std::string, GameLayoutInfo> gameLayouts;
    std::string rules, rewardTableHash;
    bool chatEnabled = false;

    // Not in JSON: the battle's service takes them from its BattleInfo.
    std::string id;
    BattleState state{};
    std::string chatChannelId;

    std::string getName() const;
    bool isPending() const { return state == BattleState::PENDING; }
    bool isOpenJoinable() const { return state == BattleState::FILLING; }
    bool isCohorting() const { return state == BattleState::CREATING_GROUPS; }
    bool isActive() const { return state == BattleState::ACTIVE || state == BattleState::PROCESSING_RESULTS; }
    bool isComplete() const { return state == BattleState::COMPLETED; }
    bool hasRewardsDefined() const { return !divisions.empty() && !divisions.front()->rewardPreview.rewards.empty(); }

private:
    void afterRead();
};
