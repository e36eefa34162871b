// The small balls of a HUD: those that a player has left, and those that have dropped.
#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class Image;
struct Sprite;

class BallPipController : public Component {
public:
    static void describe(TypeDescription<BallPipController>& type);
    Event<> onShowPip, onShowPipInstant, onHidePip;

    bool showsBall() const { return isShown; }
    // A hidden pip stays an active object: its place is kept.
    void setActive(bool shows, bool instant);
    void Show() { setActive(true, false); }
    void ShowInstant() { setActive(true, true); }
    void Hide() { setActive(false, false); }
    void setBallSprite(std::shared_ptr<Sprite> sprite);
    static std::shared_ptr<Sprite> spriteOfBall(int id);

private:
    Ref<Image> ballImage;
    bool isShown = false;
};

// The rack at the side, in the order in which the balls dropped.
class BallReturnController : public Component {
public:
    static void describe(TypeDescription<BallReturnController>& type);
    static constexpr int NUM_BALL_VISUALS = 15;

    void init(const std::vector<int>& pocketedBallIds);
    void onBallSunk(int ballId);
    // Adds those that aren't there yet.
    void updatePocketedBallIds(const std::vector<int>& pocketedBallIds);
    const std::vector<int>& getSunkBallIds() const { return sunkBallIds; }

private:
    void fitBalls();

    Ref<Object> rack;  // is off while it is empty
    float ballSize = 56, longestRow = 600;  // the balls shrink to fit
    std::vector<int> sunkBallIds;
};
