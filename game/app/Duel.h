// Two computer players play racks against each other, without a window, as fast as they can. The second one is the
// opponent of an ordinary game, and moves cue and cue ball like a person; the first one strikes as soon as it has
// chosen.
#pragma once
#include <array>
#include <chrono>
#include <map>

#include "engine/app/Headless.h"
#include "game/online/models/Rules.h"
#include "game/table/ai/ShotInfo.h"

class ShotContext;
class TestPoolGameModeController;

struct DuelSettings {
    std::array<int, 2> strengths;
    bool isNineBall = false;
    Rules rules = {.call8Ball = true};
    std::uint64_t seed = 1;
    // Players think as in the window: on the workers, at 60 frames a second. Else the clock stands while they do.
    bool thinksInRealTime = false;
};

class Duel {
public:
    struct Record {
        int racksWon = 0;
        int shots = 0, pots = 0, fouls = 0;  // without breaks; after a pot the player goes on, or has won
        int turnsLetPass = 0, searchesTimedOut = 0;
        std::map<ShotType, int> kindsOfShot;
        std::vector<double> thinkingTimes;  // seconds
        std::vector<double> turnTimes;      // from the first sight of the table to the stroke, as the opponent sees it
    };

    explicit Duel(const DuelSettings& settings);
    // They break in turn. Throws when something fails, a turn hangs or the rack doesn't end.
    void playRack();
    const std::array<Record, 2>& records() const { return played; }

private:
    using SteadyClock = std::chrono::steady_clock;

    void watchTable();
    void onShotSelected(const ShotContext& shotContext);
    void playTurn();
    void waitUntil(const char* what, const std::function<bool()>& condition);

    const DuelSettings settings;
    Headless headless;
    TestPoolGameModeController* match = nullptr;
    std::array<Record, 2> played;
    bool hasTurn = false;
    std::optional<SteadyClock::time_point> thinkingSince;
};
