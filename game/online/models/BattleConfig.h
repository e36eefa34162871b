// A battle as the server describes it: stages against the clock, each with racks that follow one another.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/StreakPoints.h"

class SixBallManiaStageConfig;
class TargetChallengeStageConfig;

// What a stage is about is its class; all three take points for fouls.
class PoolBattleStageConfig {
public:
    static void describe(TypeDescription<PoolBattleStageConfig>& type);
    virtual ~PoolBattleStageConfig() = default;

    int cutLine = 0;  // so many ranks go on
    int meterSpeed = 0;
    std::vector<std::string> ballGroups;  // the layouts, in turn
    int pointsLostForScratch = 0, pointsLostForExplosion = 0;

    virtual bool isSixBallConfig() const { return false; }
    virtual const SixBallManiaStageConfig* sixBallManiaConfig() const { return nullptr; }
    virtual const TargetChallengeStageConfig* targetRingConfig() const { return nullptr; }
};

// A point for each ball.
class SixBallChallengeStageConfig : public PoolBattleStageConfig {
public:
    static void describe(TypeDescription<SixBallChallengeStageConfig>& type);
    bool isSixBallConfig() const override { return true; }
};

// More points the longer the run.
class SixBallManiaStageConfig : public PoolBattleStageConfig, public StreakPoints {
public:
    static void describe(TypeDescription<SixBallManiaStageConfig>& type);
    const SixBallManiaStageConfig* sixBallManiaConfig() const override { return this; }
};

// Points for balls that come to rest on a target.
class TargetChallengeStageConfig : public PoolBattleStageConfig {
public:
    static void describe(TypeDescription<TargetChallengeStageConfig>& type);
    OrderedMap<int, int> ringPoints;  // by ring, from the innermost
    int shotsPerGroup = 0;
    int safeShotsPerGroup() const { return shotsPerGroup > 1 ? shotsPerGroup : 1; }
    const TargetChallengeStageConfig* targetRingConfig() const override { return this; }
};

struct GameLayoutInfo {
    static void describe(TypeDescription<GameLayoutInfo>& type);
    GameLayout layout;
};

struct BattleConfig {
    static void describe(TypeDescription<BattleConfig>& type);

    struct DivisionConfig {
        static void describe(TypeDescription<DivisionConfig>& type);
        std::vector<std::shared_ptr<PoolBattleStageConfig>> stages;
    };

    std::string id;  // not in JSON: the battle's service sets it
    std::string name;
    std::vector<std::shared_ptr<DivisionConfig>> divisions;
    OrderedMap<std::string, GameLayoutInfo> gameLayouts;
};
