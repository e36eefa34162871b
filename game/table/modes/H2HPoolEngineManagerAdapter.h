// The table of a match between two players: at the start of a turn it has a person's cue aimed or a computer's shot
// played, and it ends shot timers.
#pragma once
#include "game/table/driver/PoolEngineManager.h"

class AudioClip;
class CalcQuery;
struct ShotInfo;

class H2HPoolEngineManagerAdapter : public PoolEngineManager {
public:
    static void describe(TypeDescription<H2HPoolEngineManagerAdapter>& type);

    std::shared_ptr<AudioClip> SFX_Pocket_8BallWin, SFX_Pocket_8BallLose;  // at the end of the match
    void playMatchEndAudio(bool isWon) const;

    void calculatePlayerShot(const Player& player) override;
    void cancelCalculatePlayerShot(const Player& player) override;
    void clearCalcQuery(const Player& player);
    void onStartShot(const Player& player) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) override;
    void onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) override;

protected:
    // Red, where only some pockets count.
    void markClosedPockets(const ChallengeMetaInfo::SerializableData& rules);
    // The balls that the player may play glow until he shoots.
    virtual void highlightBalls(const Player& /*player*/) {}
    virtual void clearHighlightedBalls(const Player& /*player*/) {}
    virtual void onCalculatingShot(const std::shared_ptr<ShotInfo>& /*shot*/, const Player& /*player*/,
                                   bool /*allowTimerToExpire*/) {}

private:
    Task<> useCalculatedShot(std::shared_ptr<CalcQuery> query);
};
