// How well a computer opponent plays. The server sends it with the match; percentages are whole numbers from 0 to 100.
#pragma once
#include <optional>
#include <vector>

#include "engine/types/Described.h"

// The numbers are places in the lists of miss percentages.
enum class KickShotDifficulty { Lvl1, Lvl2, Lvl3, Lvl4 };
enum class BankShotDifficulty { Lvl1, Lvl2 };

struct MatchBotConfig {
    static void describe(TypeDescription<MatchBotConfig>& type);

    struct AIRulesConfig {
        static void describe(TypeDescription<AIRulesConfig>& type);

        // By difficulty, for a ball that is near its pocket or far from it.
        struct KickShotConfig {
            static void describe(TypeDescription<KickShotConfig>& type);
            std::vector<int> missPctsWhenWithInDistanceThreshold, missPctsWhenOverDistanceThreshold;
            bool operator==(const KickShotConfig&) const = default;
        };
        // What the preview line, a short way and a full hit each add to the chance of making a combination.
        struct ComboConfig {
            static void describe(TypeDescription<ComboConfig>& type);
            static constexpr float MAX_COMBO_LINE_LENGTH_TO_CONSIDER = 0.23f;
            int comboLineWeight = 0, netDistanceWeight = 0, directionWeight = 0;
            int missPctWhenBallsAreConnected = 0;
            bool operator==(const ComboConfig&) const = default;
        };

        int tier = 0;
        int straightMissPct = 0, startingStraightMissPct = 0;
        int ballsToSinkBeforeUsingStraightMissPct = 0;
        std::vector<int> bankShotMissPcts, cushionRuleBankShotMissPcts;
        KickShotConfig kickShotConfig, cushionRuleKickShotConfig;
        int scratchPctWhenAvailable = 0;
        int mineMissPct = 0;
        int timerExpirationProbability = 0;
        std::optional<ComboConfig> comboConfig;
        int sensibleShotPct = 0;
        bool dontConfirmCalculatedShots = false;  // plays what geometry suggests, without a trial; not in JSON

        int getStraightMissPct(int ballsSunk) const;
        // Each call is a new draw.
        bool canScratch() const;
        bool canLandOnMine() const;
        bool takeSensibleShot() const;

        // In metres: from here on a bank or a kick counts as long.
        static float bankShotTargetBallDistanceThreshold();
        static float kickShotTargetBallDistanceThreshold();
    };

    // How far from the target of a tie-break the cue ball is meant to stop.
    struct TieBreakTargetRange {
        static void describe(TypeDescription<TieBreakTargetRange>& type);
        static constexpr float INCHES_TO_YARDS = 0.0277778f;
        float min = 0, max = 0;  // inches
        float minYds() const { return min * INCHES_TO_YARDS; }
        float maxYds() const { return max * INCHES_TO_YARDS; }
    };

    AIRulesConfig aiRulesConfig;
    int minimumScore = 0;  // in fast break it doesn't finish with fewer points
    TieBreakTargetRange distFromTarget;
};
