// The HUD of a battle's stage: the round, the points with their last change, the clock, his place in the field, and in
// a mania the streak.
#pragma once
#include "engine/motion/Tween.h"
#include "game/table/hud/SoloGameUIController.h"
#include "game/table/modes/IBattleGameUI.h"

class AnimationAudioPlayer;
class Looks;
class PlacementMeter;
class StreakBar;

class BattlePoolGameUIController : public SoloGameUIController, public IBattleGameUI {
public:
    static void describe(TypeDescription<BattlePoolGameUIController>& type);
    Ref<PlacementMeter> placementMeter;

    void init(PoolEngineManager& engine) { bindToTable(engine); }
    void startStage(const std::string& round, const std::string& division);
    void showActiveBalls();
    void showSecondsLeft(int seconds);  // the last ones tick
    void showTimesUp();

    void show() override { SoloGameUIController::show(); }
    void setStreakVisible(bool isVisible) override;
    void setBeastModeStreak(int streak) override;
    void setStreak(int streak, bool instant) override;
    void setPointsLabel(const std::string& text) override;
    void setPointsValue(int points, bool instant) override;
    void setTimerField(const std::string& text) override;
    void onBallSunk(PoolBall&) override { showActiveBalls(); }

private:
    void updatePointsValue();

    Ref<Looks> looks;  // streak, loss, urgent
    Ref<Text> roundField, timeField, pointsField, pointsDiffField, pointsLabel;
    Ref<StreakBar> streakBar;
    Ref<AnimationAudioPlayer> timerExpired;
    Event<> onPointsChanging, onPointsChanged, onCountdown;

    int targetPointsValue = 0, secondsShown = 0;
    Tween pointsChange;
};
