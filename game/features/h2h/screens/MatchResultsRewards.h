// What a match has brought, on its screen of results: trophies and coins, a case, pins.
#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/ui/framework/views/UIView.h"

class Looks;
class MatchupColumnController;
class Slider;
class Text;
class UISpawnedObjectOrigin;
class WebImage;

class MatchRewardsTrophyAndCoinSpawner : public Component {
public:
    static void describe(TypeDescription<MatchRewardsTrophyAndCoinSpawner>& type);

    void setData(std::shared_ptr<MatchResultsLoadData> data);
    // Never beyond what the tour has to give, nor more than that side holds in it; a tie moves none.
    static int calculateTrophiesEarned(const MatchResultsLoadData& results, bool user);
    // The template's animation calls both.
    void startTweeningCoins();
    void startTweeningTrophies();

private:
    void moveTrophies(MatchupColumnController& column, UISpawnedObjectOrigin& spawner, Text& change, int delta);

    Ref<MatchupColumnController> userColumn, opponentColumn;
    Ref<UISpawnedObjectOrigin> playerCoinSpawner, opponentCoinSpawner, playerTrophySpawner, opponentTrophySpawner;
    Ref<UISpawnedObjectOrigin> playerDefeatTrophySpawner, opponentDefeatTrophySpawner;
    Ref<Text> wonCoinAmount, playerTrophyChange, opponentTrophyChange;
    int initialCoinClones = 5, additionalCoinsPerTourLevel = 3;
    std::shared_ptr<MatchResultsLoadData> results;
};

// The player's slots for cases. It claims the match's grant, and marks the case that this brings.
class MacthResultsMysteryBoxesController : public Component {
public:
    static void describe(TypeDescription<MacthResultsMysteryBoxesController>& type);
    Event<> onNewCase;

    // Ends also when the claim fails: the grant is then offered again after the next login.
    Task<> setData(std::shared_ptr<H2HMatchRewardGrant> grant);
    void revealNewCase();

private:
    Ref<Text> mysteryBagsLabel;
    std::vector<Ref<Looks>> slots;  // each "empty" at first, with a `WebImage` inside
    Ref<Looks> newSlot;
};

// The bar towards the case of pins. It begins at what he had before this match.
class EightPinsMatchResultsRewardController : public UIView {
public:
    static void describe(TypeDescription<EightPinsMatchResultsRewardController>& type);
    Event<> onStateNotReady, onStateReady, onIncrease;

    void afterLoad() override;
    void setPinsToCurrentlyEarned();

private:
    void setPins(int pins, float seconds);

    Ref<Slider> progressBar;
    Ref<Text> countField, gainField;
    int pinsGained = 0;
};
