// A tour: a table of one kind of game with its stakes, trophies and rules.
#pragma once
#include <string>

#include "engine/math/Color.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/Rules.h"

// Describes one tour and turns its settings into costs, a colour and texts. What a match costs
// depends on whether it is against a friend, and the purse follows from that cost. The text
// getters for the single games differ only in the key or section that they hand to the private
// helpers numberText and ownText.
struct H2HConfigItem {
    static void describe(TypeDescription<H2HConfigItem>& type);

    using Rules = ::Rules;
    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);
        std::string color;
    };

    int tour = 0;  // from 1
    TourType tourType{};
    int maxTrophies = 0;
    std::string matchConfigId;
    int trophiesRequiredToUnlock = 0;
    int coinCost = 0, friendChallengeCoinCost = 0;
    int tokenCost = 0;  // in TicketsH2H
    int trophiesEarned = 0, trophiesLost = 0;
    Rules rules;
    bool friendChallengeEnabled = false;
    MetaData metadata;

    int getCoinCost(bool isFriendMatch) const { return isFriendMatch ? friendChallengeCoinCost : coinCost; }
    // Twice the cost for the same kind of match: a coinCost of 50 makes a purse of 100.
    int getPurse(bool isFriendMatch) const { return 2 * getCoinCost(isFriendMatch); }
    Color GetColor() const;  // see-through black when the text is no colour
    // Returned by value, so changing the copy's own numbers leaves this tour as it was.
    H2HConfigItem getShallowCopy() const { return *this; }

    std::string getTourNumber() const;
    std::string getDistinctTourNumber() const;  // with the kind of game
    std::string get8BallTourNumber() const { return numberText("8-ball-tour-number"); }
    std::string getNineBallTourNumber() const { return numberText("9-ball-tour-number"); }
    std::string getFastBreakTourNumber() const { return numberText("fast-break-tour-number"); }
    std::string getTourTitle() const;
    // Eight-ball uses the plain section "tourselect"; the other two games have sections with their
    // own endings.
    std::string get8BallTourTitle() const { return ownText("tourselect", "title-"); }
    std::string getNineBallTourTitle() const { return ownText("tourselect-9-ball", "title-"); }
    std::string getFastBreakTourTitle() const { return ownText("tourselect-fastbreak", "title-"); }
    std::string getFastBreakSubtitle() const { return ownText("tourselect-fastbreak", "subtitle-"); }
    std::string getFastBreakDescription() const { return ownText("tourselect-fastbreak", "description-"); }

private:
    std::string numberText(const std::string& key) const;
    std::string ownText(const std::string& section, const std::string& keyStart) const;
};
