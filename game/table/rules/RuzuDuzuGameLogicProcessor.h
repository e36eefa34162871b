// Tells from the log of a shot what kind of pot it was. Pass the filtered log, but the raw one to `isCushionShot`.
#pragma once
#include <utility>
#include <vector>

#include "game/table/driver/PocketCongratulateType.h"
#include "game/table/rules/BallCollisionEventRecorder.h"

struct ShotInfo;
struct ShotSimResults;

struct PocketedBall {
    int ballId, pocketId;
    bool operator==(const PocketedBall&) const = default;
};

class RuzuDuzuGameLogicProcessor {
public:
    using Nodes = BallCollisionEventRecorder::Nodes;
    virtual ~RuzuDuzuGameLogicProcessor() = default;

    // What a simulated trial of a shot would bring the shooter. The results hold copies of state and players.
    enum class Trial { Foul, Legal, Pot };
    virtual Trial judgeTrial(const ShotInfo& shot, const ShotSimResults& results) const = 0;

    // Driven in by another ball, without the cue ball's touch.
    static bool isComboShot(const Nodes& events, int pocketedBallId);
    // Touched by the cue ball, and deflected from another ball into the pocket.
    static bool isCaromShot(const Nodes& events, int pocketedBallId);
    // Off a rail that doesn't touch the pocket.
    static bool isBankShot(const Nodes& events, int pocketedBallId, int pocketId);
    // Hit by the cue ball after that one had touched a rail.
    static bool isKickShot(const Nodes& events, int pocketedBallId, int pocketId);

    // The first of these that fits: combination, carom, kick, bank.
    static PocketCongratulateType kindOfPot(const Nodes& events, PocketedBall pot);

    // Whether some ball went in off a cushion, by itself or after the cue ball's. True when none was pocketed.
    static bool isCushionShot(const Nodes& allCollisionEvents, const std::vector<PocketedBall>& pocketedDuringShot);
};
