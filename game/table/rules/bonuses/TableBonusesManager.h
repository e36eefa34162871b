// Extras that the owner of a table has fitted to it. There are none yet, so every state is switched off.
#pragma once
#include <memory>

#include "engine/math/Vec.h"
#include "game/online/models/ModelEnums.h"

class RuzuDuzuPlayer;
class SimultaneousH2HPoolPlayer;
class SyncH2HRuzuDuzuGameState;
class TargetRingController;
struct SimultaneousH2HPenalty;

class TableBonusesManager {
public:
    struct BonusState {
        static void describe(TypeDescription<BonusState>& type);
        bool isEnabled = false;
        void reset() {}
        void disableBonuses() { isEnabled = false; }
    };

    static void onBallInPocket(int /*pocketedBallId*/, int /*pocketId*/, const RuzuDuzuPlayer& /*shotPlayer*/,
                               const RuzuDuzuPlayer& /*otherPlayer*/, SyncH2HRuzuDuzuGameState& /*gameState*/) {}
    static void onEndShot(BonusState& /*bonusState*/, bool /*fouled*/, Vec3 /*cueBallEndingPosition*/,
                          TargetRingController* /*feltBonus*/, const RuzuDuzuPlayer& /*shotPlayer*/,
                          const RuzuDuzuPlayer& /*otherPlayer*/) {}

    // The same in fast break.
    static void onBallInPocket(const SimultaneousH2HPenalty* /*penalty*/, SimultaneousH2HPoolPlayer& /*shotPlayer*/,
                               int /*pocketedBallId*/, int /*pocketId*/) {}
    static void onEndShot(SimultaneousH2HPoolPlayer& /*shotPlayer*/, Vec3 /*cueBallEndingPosition*/) {}
};
