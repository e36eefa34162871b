// The files of content/server/ that the catalogue itself needs. A feature describes a file of its own in the same way.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/Rules.h"
#include "server/core/Calendar.h"

namespace server {

// What is won or bought, in the words of the data.
struct Prize {
    static void describe(TypeDescription<Prize>& type);
    int coins = 0;
    double fees = 0;  // coins, as so many fees of a tour or an event
    int cash = 0, tickets = 0, h2hTickets = 0, tournamentTickets = 0;
    int seasonPoints = 0, seasonStages = 0, lives = 0, luckyShots = 0;
    OrderedMap<std::string, int> cueBalls;
    std::optional<BagType> bag;  // "case" in JSON
    std::optional<Period> timeOff;
};

struct Tour {
    static void describe(TypeDescription<Tour>& type);
    std::string venue, color;
    int fee = 0, tokenCost = 0;
    int opensAt = 0;  // trophies of 8-ball and fast break together
    int maxTrophies = 0, trophiesEarned = 0, trophiesLost = 0;
    int clockSeconds = 0;
    std::vector<int> botTiers;  // the weakest and the strongest
    Rules rules;                // of 8-ball
    std::string layoutId;       // of fast break
};

struct ToursData {
    static void describe(TypeDescription<ToursData>& type);
    static constexpr const char* file = "tours";
    double friendFeeShare = 0;
    int pinsForWin = 0, pinsForLoss = 0, tableBonusesAMatch = 0;
    std::vector<Tour> tours;
};

struct CasesData {
    static void describe(TypeDescription<CasesData>& type);
    static constexpr const char* file = "cases";
    struct Case {
        static void describe(TypeDescription<Case>& type);
        int winPct = 0;  // of the wins bring this one
        Period durationToOpen;
        float speedupStartingCost = 0;
        double fees = 0;
        int leastCoins = 0, cash = 0;
        OrderedMap<CardType, int> cards;
        int ballPct = 0, tablePct = 0, bonusPct = 0;
        int pieces = 0;  // of whichever of those three it holds
    };
    int slots = 0, coinSpreadPct = 0;
    int newestCuesPct = 0;  // of the cards are for the two newest cues of their rarity
    BagType firstWin{};
    int brokeBelowCoins = 0;
    Period freeCaseWhenBroke;
    OrderedMap<BagType, Case> cases;
};

struct StoreData {
    static void describe(TypeDescription<StoreData>& type);
    static constexpr const char* file = "store";
    struct Item {
        static void describe(TypeDescription<Item>& type);
        std::string id;  // also the product's id, if it costs money
        std::string type;
        CurrencyPrice cost;
        std::vector<std::string> rewardIds;
        int purchaseLimit = 0;
    };
    std::vector<Item> shelf, specialOffers, endlessOffer;
};

struct LeaguesData {
    static void describe(TypeDescription<LeaguesData>& type);
    static constexpr const char* file = "leagues";
    Schedule schedule;
    int players = 0, rising = 0, falling = 0;
    double rivalMedianFees = 0, rivalSigma = 0;
    std::vector<LeagueDivisionDefn::RewardDefn> rewards;
    std::vector<LeagueDivisionDefn> divisions;
};

struct LayoutsData {
    static void describe(TypeDescription<LayoutsData>& type);
    static constexpr const char* file = "layouts";
    std::vector<std::string> fastPlayLayoutIds;
    OrderedMap<std::string, std::string> sketched;  // see Sketch.h
    OrderedMap<std::string, GameLayout> measured;
};

struct LuckyShotRules {
    static void describe(TypeDescription<LuckyShotRules>& type);
    static constexpr const char* file = "luckyshot";
    Schedule schedule;
    int freeShots = 0;
    std::vector<std::string> layoutIds;
    std::vector<float> ringRadiusSizes;
    OrderedMap<LuckyShotType, std::vector<Prize>> prizes;  // from the centre
};

// What tournaments and battles share.
struct EventsData {
    static void describe(TypeDescription<EventsData>& type);
    static constexpr const char* file = "events";
    struct Division {
        static void describe(TypeDescription<Division>& type);
        DivisionType type{};
        int fee = 0;
        std::vector<int> botTiers;
    };
    struct RankPrize {
        static void describe(TypeDescription<RankPrize>& type);
        int maxRank = 0;
        Prize prize;
    };
    int maxParticipants = 0;
    std::vector<Division> divisions;
    std::vector<RankPrize> prizes;
};

}  // namespace server
