// Screens of the Background layer.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

// Behind the rewards of a league.
class BackgroundLeagueRewardsController : public UIScreen {
public:
    static void describe(TypeDescription<BackgroundLeagueRewardsController>& type);
    void onContinue();  // closes the screen in front of it
};

// Behind the search for an opponent. Each call fires a trigger of its animator.
class GlobeBackgroundController : public UIScreen {
public:
    static void describe(TypeDescription<GlobeBackgroundController>& type);
    void matchSearching() { setLocation("match_searching"); }
    void matchFound() { setLocation("match_found"); }
    void setLocation(const std::string& location);
};
