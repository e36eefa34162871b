// The strengths of the computer players, as content/server/bots.json lists them: the weakest, tier 1, first.
#pragma once
#include "game/online/models/MatchBotConfig.h"

struct BotLadder {
    static void describe(TypeDescription<BotLadder>& type);

    struct Strength {
        static void describe(TypeDescription<Strength>& type);
        MatchBotConfig botConfig;
        int fastBreakExtraShots = 0;  // it takes at least so many shots more than there are balls
        int potPct = 0;               // the share of its shots that pot; `duel` measures it
    };
    std::vector<Strength> strengths;

    // From the game's content; a server reads the same file with `fromJson`.
    static BotLadder load();

    int strongestTier() const { return static_cast<int>(strengths.size()); }
    // These throw for a tier that isn't on the ladder.
    const Strength& strength(int tier) const;
    MatchBotConfig botConfig(int tier) const { return strength(tier).botConfig; }
    MatchBotConfig fastBreakBotConfig(int tier, int targetBalls) const;
};
