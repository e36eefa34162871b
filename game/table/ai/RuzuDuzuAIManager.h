// Answers the table's question at the start of each turn: where a person's cue is to point, or which shot a computer
// plays. Each game has its own kind, in players/; the searches are in search/.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/table/ai/CalcQuery.h"
#include "game/table/ai/ShotInfo.h"

class AICalcContext;
class PoolAICalculator;
class PoolEngineManager;
class ShotContext;
struct MatchBotConfig;

struct CalculatedShot {
    ShotPtr shot;
    std::optional<bool> cannotTarget;  // it means no ball that the player may aim at; empty for a mere aim
};

class RuzuDuzuAIManager : public Component {
public:
    static void describe(TypeDescription<RuzuDuzuAIManager>& type);
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Query = std::shared_ptr<CalcQuery>;
    using Context = std::shared_ptr<AICalcContext>;

    Ref<PoolEngineManager> poolEngineManager;
    bool aimAssist = false;  // the local player's cue is aimed at the shot that a computer would play

    // A person gets the default aim at once. A computer's shot comes when its cue is drawn back, ready to strike.
    Promise<CalculatedShot> calculatePlayerShot(const Query& calcQuery);
    Task<CalculatedShot> calculateShot(Query calcQuery, bool useSimpleAimShot);
    ShotPtr getDefaultAimShot(const Player& player);

    // For games that play themselves, in any mode: the easiest pot that the mode's own rules accept in a trial; without
    // one a legal hit, and at the worst any shot.
    Task<ShotPtr> easiestPot(Player player);

    // For one calculation.
    Context makeContext(const Query& calcQuery) { return getAICalcContext(getShotContext(calcQuery)); }
    virtual const PoolAICalculator& aiCalculator() const = 0;

protected:
    virtual bool cannotTarget(const PoolBall& ball, bool includeAnyValidNonFoulBall,
                              bool includeBallsThatCanOnlyBeTargetedInDirectly) const = 0;
    virtual std::vector<Ref<PoolBall>> poolBalls(const RuzuDuzuPlayer& player) const;
    virtual ShotPtr getDefaultAimShot(const AICalcContext& context, bool doNotAimAtBall) const;
    virtual std::shared_ptr<ShotContext> getShotContext(const Query& calcQuery);
    virtual Context getAICalcContext(std::shared_ptr<ShotContext> shotContext);
    virtual Task<ShotPtr> calculateComputersShot(Context context) = 0;

    static MatchBotConfig botConfigOf(const RuzuDuzuPlayer& player);  // a person trusts geometry
    Task<> showDefaultCueStickAim(Context context, bool animate);
};
