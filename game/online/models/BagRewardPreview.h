// The prizes of an event, rank by rank.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Described.h"
#include "game/online/models/MysteryBagConfig.h"

// Each nested type has a `describe` of its own, so a new nested type needs one as well.
struct BagRewardPreview {
    static void describe(TypeDescription<BagRewardPreview>& type);
    struct CueBallDefn {
        static void describe(TypeDescription<CueBallDefn>& type);
        struct Amount {
            static void describe(TypeDescription<Amount>& type);
            std::string id;
            int amount = 0;
        };
        std::vector<Amount> cueBalls;
    };
    struct RewardDefn {
        static void describe(TypeDescription<RewardDefn>& type);
        int maxRank = 0, coins = 0;
        // Both are optional and independent of each other, so an entry can bring coins alone.
        // Check each before reading it.
        std::optional<MysteryBagDistribution> cueDefn;
        std::optional<CueBallDefn> cueBallDefn;
    };

    std::int64_t id = 0;
    std::vector<RewardDefn> rewards;

    // The vector is copied with its entries, so adding or removing rewards in the clone leaves
    // this preview as it was.
    BagRewardPreview clone() const { return *this; }
};

// Shaped like `BagRewardPreview`, but with chalks in place of cue balls. The two are unrelated
// types, though they share `Amount`, so a change to that one reaches both.
struct TournamentRewardPreview {
    static void describe(TypeDescription<TournamentRewardPreview>& type);
    struct ChalkDefn {
        static void describe(TypeDescription<ChalkDefn>& type);
        using Amount = BagRewardPreview::CueBallDefn::Amount;
        std::vector<Amount> chalks;
    };
    struct RewardDefn {
        static void describe(TypeDescription<RewardDefn>& type);
        int maxRank = 0, coins = 0;
        std::optional<MysteryBagDistribution> cueDefn;
        std::optional<ChalkDefn> chalkDefn;
    };

    std::int64_t id = 0;
    std::vector<RewardDefn> rewards;
};
