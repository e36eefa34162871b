// The small parts of fast break's HUD and results.
#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class Animator;
class BallPipController;
class PoolBall;
class RawImage;
class SimultaneousH2HPoolPlayer;
class Template;
class Text;

// The target balls that a player has left. The hollow of one that has gone stays.
class BallPipsUIWidget : public Component {
public:
    static void describe(TypeDescription<BallPipsUIWidget>& type);

    void setData(const std::vector<Ref<PoolBall>>& targetPoolBalls);
    void addBallPip(const PoolBall& ball);  // or shows it again
    void removeBallPip(const PoolBall& ball);

private:
    std::shared_ptr<Template> ballPipControllerTemplate;
    float pipSize = 46, longestRow = 340;            // they shrink to fit
    std::map<int, Ref<BallPipController>> ballpips;  // by ball
};

// How far a player's cue ball is from his target, while the tie-break is played.
class BallDistanceFromTargetUIWidget : public Component {
public:
    static void describe(TypeDescription<BallDistanceFromTargetUIWidget>& type);
    static constexpr float UNIT_TO_INCHES = 36;
    static std::string inInches(float distance);

    void setData(std::shared_ptr<SimultaneousH2HPoolPlayer> player);

protected:
    void onFrame() override;

private:
    Ref<Text> textField;
    std::weak_ptr<SimultaneousH2HPoolPlayer> poolPlayer;
};

// The line under a player's card on the results.
class TieBreakerDistanceUIWidget : public Component {
public:
    static void describe(TypeDescription<TieBreakerDistanceUIWidget>& type);

    void setTieDistance(const std::string& distance) { show(distance, true); }
    void setMissedBumper();
    void onlySetDistanceTextAsSomeOtherTextNotRelatedToTieBreaker(const std::string& message) { show(message, false); }

private:
    void show(const std::string& text, bool isDistance);

    Ref<Object> tieDistanceLabel;
    Ref<Text> tieDistance;
};

class FastPlayPenaltyFlyoutItem : public Component {
public:
    static void describe(TypeDescription<FastPlayPenaltyFlyoutItem>& type);
    void setPenaltyAmount(int amount);
    void setPenaltyType(const std::string& penaltyText);

private:
    Ref<Text> penaltyNumber, penaltyTypeTextField;
};

// The opponent's table in a small picture that follows the finger.
class OpponentsViewUIController : public Component, public DragHandler {
public:
    static void describe(TypeDescription<OpponentsViewUIController>& type);
    void onDrag(PointerEvent& event) override;

protected:
    void onEnabled() override;
};

// Points at the button that shows the opponent's table, once in a player's life.
class ManualWatchModeToolTip : public Component {
public:
    static void describe(TypeDescription<ManualWatchModeToolTip>& type);
    static constexpr const char* toolTipId = "manual-watch-mode";

    void show();
    void dismiss();
    void setAsCompleted();
    bool isOpen() const { return isShown; }

private:
    bool isShown = false;
};
