// The rules of the extras that the owner of a table has fitted to it: a ring for the cue ball to rest in, three lit
// pockets, and a prize for pots off a cushion. They only note what was earned; the server pays.
#pragma once
#include <optional>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/math/Vec.h"
#include "game/features/h2h/api/BonusEarned.h"

class RuzuDuzuPlayer;
class SimultaneousH2HPoolPlayer;
class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameState;
class TargetRingController;
struct Bounds;
struct NoStopForce;
struct SimultaneousH2HPenalty;

struct TableBonusConfig {
    std::optional<int> feltTableBonusLevel = {}, pocketTableBonusLevel = {}, bumperTableBonusLevel = {};  // the host's
    bool disabledForLocalPlayer = false, disabledForOpponent = false;
};

class TableBonusesManager {
public:
    // One for both players of a match in turns; in fast break each has his own.
    struct BonusState {
        static void describe(TypeDescription<BonusState>& type);
        static constexpr int MaxClaimedBonusesAllowedPerMatch = 10;
        struct Pot {
            int ballId, pocketId;
        };

        // When each kind was last lit or earned; 0: never.
        OrderedMap<TableBonusType, int> lastTurnBonusEnabled{{TableBonusType::felt, 0}, {TableBonusType::pocket, 0}};
        bool feltTableBonusActive = false, pocketTableBonusActive = false, bumperTableBonusActive = false;
        bool isEnabled = true;
        bool invalidActionOccurred = false;  // this shot has fouled
        Vec3 feltBonusPos;
        int numberClaimedBonuses = 0;
        int turnNumber = 0;                      // as the server last told it
        std::vector<BonusEarned> bonusesEarned;  // in this shot
        std::optional<int> feltTableBonusLevel, pocketTableBonusLevel, bumperTableBonusLevel;  // none: not fitted
        std::vector<Pot> unHandledPocketedBallInfo;  // not in JSON; dropped before the server had named its rewards

        int lastTurn(TableBonusType type) const;
        void setBonusesLevel(const TableBonusConfig& config);
        void reset();                                 // before each shot
        void takeLights(const BonusState& reported);  // not the levels, nor what was paid
        void disableBonuses();
    };

    // ---- in turns ----
    static void onBallInPocket(int pocketedBallId, int pocketId, const SyncH2HPoolPlayer& shotPlayer,
                               const SyncH2HPoolPlayer& otherPlayer, SyncH2HRuzuDuzuGameState& gameState);
    static void onEndShot(BonusState& bonusState, bool fouled, Vec3 cueBallEndingPosition,
                          const TargetRingController* feltBonus, const SyncH2HPoolPlayer& shotPlayer,
                          const SyncH2HPoolPlayer& otherPlayer);
    static std::vector<int> getEnabledPocketIds(int lastTurnEnabled);
    // In another third of the table than the cue ball.
    static Vec3 getFeltBonusPosition(float cueballXPos);

    // ---- in fast break ----
    static void onBallInPocket(const SimultaneousH2HPenalty* penalty, SimultaneousH2HPoolPlayer& shotPlayer,
                               int pocketedBallId, int pocketId);
    static void onEndShot(SimultaneousH2HPoolPlayer& shotPlayer, Vec3 cueBallEndingPosition);
    static std::vector<int> getEnabledPocketIds(const SimultaneousH2HPoolPlayer& player, int lastTurnEnabled);
    // Clear of one to three traps and of the cue ball; the same on every machine.
    static std::optional<Vec3> tryGetFeltBonusPosition(const Bounds& clothBounds, std::vector<NoStopForce> traps,
                                                       Vec3 cueballPos, int seed);

    // The ring on the running match's table; null without one.
    static const TargetRingController* feltBonusOf(const RuzuDuzuPlayer& player);
};
