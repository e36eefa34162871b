// A reward with its cards already drawn, as it is shown before it is won.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/ModelEnums.h"

struct RewardInstance {
    static void describe(TypeDescription<RewardInstance>& type);

    struct Attributes {
        static void describe(TypeDescription<Attributes>& type);
        std::optional<BagType> bagType;
    };

    std::string id;
    int virtualCoins = 0;  // "virtual" in JSON
    int premium = 0, trophies = 0, tickets = 0, ticketsH2H = 0, ticketsBattle = 0, ticketsTournament = 0;
    int rewardSeasonPoints = 0, checkpointChallengeToken = 0, luckyShots = 0;
    std::vector<CueCardPack> cueCardPacks;
    std::vector<CueBallCardPack> cueBallCardPacks;
    std::vector<TablePack> tablePacks;
    Attributes attributes;
    std::string watchAndEarnPlacement;
    std::optional<Period> skipTime;
    int guildPoints = 0;

    // How many different things it holds; trophies aren't one.
    int getNumberOfRewards() const;
};
