// A ring around a pocket that fills with the length of the streak.
#pragma once
#include <array>

#include "engine/math/Color.h"
#include "game/table/effects/PocketTextController.h"

class BlockPropertyController;

class PocketRingController : public PocketTextController {
public:
    static void describe(TypeDescription<PocketRingController>& type);
    static constexpr int cMAX_POSSIBLE_STREAK_COUNT = 6;  // the ring has one segment less

    void setStreakNumber(int streak);
    void setPocketRed();
    void animateOff(bool playSFX) override;
    void reset() override;

protected:
    void onWake() override;
    void onFrame() override;

private:
    void clearStreak();
    void sendAnimatedValues();

    float enterAnimationRate = 1, exitAnimationRate = 1;  // a second
    int maxStreakCount = cMAX_POSSIBLE_STREAK_COUNT;
    Color ringInteriorColor = Color::white(), ringEdgeColor = Color::white();
    float ringEdgeWidth = 0.008f;
    Ref<BlockPropertyController> block;
    int currentStreakCount = 0;
    std::array<float, cMAX_POSSIBLE_STREAK_COUNT - 1> ringIntensity{};
    float triangleIntensity = 0, highlight = 0;
};
