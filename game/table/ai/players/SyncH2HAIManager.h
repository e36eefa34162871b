// The computer opponent of the games in turns. It also carries the cue ball when it has it in hand, shows its spin on
// the panel, and calls its pocket.
#pragma once
#include "game/table/ai/players/H2HAIManager.h"

class SyncH2HPoolEngineManagerAdapter;
class SyncH2HRuzuDuzuGameState;

class SyncH2HAIManager : public H2HAIManager {
public:
    static void describe(TypeDescription<SyncH2HAIManager>& type);

protected:
    ShotContextPtr getShotContext(const Query& calcQuery) override;
    Context getAICalcContext(ShotContextPtr shotContext) override;
    Task<ShotPtr> calculateComputersShot(Context context) override;
    bool dontConfirmCalculatedShots(const ShotContext& shotContext) const override;
    bool canLetTimerExpire(const ShotContext& shotContext) const override;
    Task<> addAnyInitialDelay(ShotContextPtr shotContext) override;
    Task<> openSpinModal(ShotContextPtr shotContext) override;
    Task<> beforePullingShotSlider(ShotContextPtr shotContext) override;

    virtual AICalcContext::Pockets getValidPockets(AICalcContext::Pockets all) const { return all; }
    const SyncH2HRuzuDuzuGameState& syncH2HRuzuDuzuGameState() const;

private:
    SyncH2HPoolEngineManagerAdapter& table() const;
    static bool isAIPlaying();  // else it only suggests a shot

    void enableBallInHand(bool enable) const;
    Task<> placeCueBall(Context context);
    Task<> moveCueBall(ShotContextPtr shotContext, Vec3 newPosition);
    void setCueBallPosition(Vec3 position, RuzuDuzuPlayer& player) const;
    Task<> animateShotPointInSpinModal(ShotContextPtr shotContext, float spinAngle);
};
