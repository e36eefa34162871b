// A ring around a pocket with the length of the streak.
#pragma once
#include "game/table/render/markers/PocketTextController.h"

class PocketRingController : public PocketTextController {
public:
    static void describe(TypeDescription<PocketRingController>& type);
    static constexpr int cMAX_POSSIBLE_STREAK_COUNT = 6;
    void setStreakNumber(int streak);
};
