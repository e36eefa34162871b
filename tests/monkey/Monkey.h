// A player without a plan: he taps, drags, types and goes back through the whole client, and says what went wrong.
#pragma once
#include <deque>
#include <map>
#include <set>

#include "engine/base/Random.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Wanderer.h"

struct MonkeySettings {
    int seed = 1, taps = 2000;
    bool hasFaults = false;  // the server refuses, delays and cuts
    bool listsScreens = false;
    std::string player = "";  // a preset; empty: the seed decides
};

class Monkey : public Wanderer {
public:
    static inline const Monkey* playing = nullptr;
    std::string describe(const std::string& finding) const;  // with the steps that led there

protected:
    void play(const MonkeySettings& wanted);

private:
    void startSomewhere();
    void leaveClub(bool foundsAnother);

    // ---- what he does ----
    void act();
    void tapControl();
    void drag();
    void shoot();
    void typeSomething();
    void goBack();
    void live();
    void letTimePass();
    void beChallenged();
    void startAnew();
    void disturbServer();
    void note(const std::string& step);
    Vec2 anywhere();

    // ---- what he looks at ----
    void watchClient();
    void waitForHisTurn();
    void checkFailures();
    void checkWayOut();
    void checkBalances();
    void checkRemains();
    void complain(const std::string& finding);
    void report() const;

    bool hasAccount();
    bool isWaiting() const;  // for a lock or a loading screen
    bool isAtTable() const;

    MonkeySettings settings;
    Random dice{1};
    bool isPatient = false;  // he plays his match to its end, and well
    int tapsMade = 0, stepsInView = 0, stepsAtTable = 0;
    std::optional<Instant> endOfCut;
    struct Remains {  // of an interface before a reload
        std::weak_ptr<const Owner> interface;
        double end = 0;
    };
    std::vector<Remains> remains;
    std::optional<MatchPeer> rival;  // a friend who challenges him
    std::string lastView;
    std::deque<std::string> lastSteps;
    struct Memory {  // of a control
        int presses = 0;
        std::string ledTo;
    };
    std::map<std::string, Memory> memories;
    Memory* lastPressed = nullptr;
    std::map<std::string, int> stepsSpent;  // by view
    std::set<std::string> reachedViews, findings;
};
