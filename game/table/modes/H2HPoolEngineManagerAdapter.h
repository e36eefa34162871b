// The table of a match between two players: at the start of a turn it has a person's cue aimed or a computer's shot
// played, lights the table's bonuses, and it ends shot timers.
#pragma once
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/bonuses/TableBonusesManager.h"

class AudioClip;
class CalcQuery;
struct ShotInfo;

class H2HPoolEngineManagerAdapter : public PoolEngineManager {
public:
    static void describe(TypeDescription<H2HPoolEngineManagerAdapter>& type);

    std::shared_ptr<AudioClip> SFX_Pocket_8BallWin, SFX_Pocket_8BallLose;
    void playMatchEndAudio(bool isWon) const;  // when the room's music has faded out

    void calculatePlayerShot(const Player& player) override;
    void cancelCalculatePlayerShot(const Player& player) override;
    void clearCalcQuery(const Player& player);
    void onStartShot(const Player& player) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;

    void turnOffFeltBonus(const Player& player, bool triggerSFX) override;
    virtual TargetRingController* getFeltBonusController(const RuzuDuzuPlayer& /*player*/) const {
        return feltBonusController.get();
    }

protected:
    using BonusState = TableBonusesManager::BonusState;

    Task<> configureTableBonuses(TableBonusConfig config);
    virtual Task<> configureFeltBonuses(int level);
    Task<TargetRingController*> createFeltBonusController(int level, Ref<PoolBall> ballToTrack);
    virtual void configurePocketBonuses(int level);
    virtual BonusState* getBonusState(RuzuDuzuPlayer& /*player*/) { return nullptr; }  // null: a table without any
    virtual int getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const;
    virtual std::optional<Vec3> tryGetFeltBonusPosition(const Player& player);
    virtual void turnOnSelectPocketTextAnimations(const Player& player, const BonusState& state, bool playSFX);
    std::vector<int> getPocketTextPattern(const BonusState& state) const;  // the pockets that are lit now
    bool hasTableBonuses(const Player& player);
    void resetTableBonuses(const Player& player);  // at the start of his turn

    // Red, where only some pockets count.
    void markClosedPockets(const ChallengeMetaInfo::SerializableData& rules);
    // The balls that the player may play glow until he shoots.
    virtual void highlightBalls(const Player& /*player*/) {}
    virtual void clearHighlightedBalls(const Player& /*player*/) {}
    virtual void alterShotIfNeeded(const Player& /*player*/, ShotInfo& /*shot*/) {}
    virtual void onCalculatingShot(const std::shared_ptr<ShotInfo>& /*shot*/, const Player& /*player*/,
                                   bool /*allowTimerToExpire*/) {}

private:
    Task<> useCalculatedShot(std::shared_ptr<CalcQuery> query);
    void resetFeltBonuses(const Player& player, BonusState& state, int turn);
    void resetPocketBonuses(const Player& player, BonusState& state, int turn);

    Ref<TargetRingController> feltBonusController;
};
