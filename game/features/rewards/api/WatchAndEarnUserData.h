// When the player may watch an ad for a reward again, and where he must watch one.
#pragma once
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"

// The nested types come before the fields that use them, each with a describe of its own.
struct WatchAndEarnUserData {
    static void describe(TypeDescription<WatchAndEarnUserData>& type);

    // One run through a row of rewards, with its start and its length kept apart; the end is not
    // stored.
    struct ProgressiveRewardTrackState {
        static void describe(TypeDescription<ProgressiveRewardTrackState>& type);
        Instant startTime;
        int nextToClaimIndex = 0;
        std::string id;
        Period duration;
    };
    struct ProgressiveRewardData {
        static void describe(TypeDescription<ProgressiveRewardData>& type);
        // Either may be missing, so look before reading; a new record has neither.
        std::optional<ProgressiveRewardTrackState> previousRewardTrack, currentRewardTrack;
    };

    struct ForceAdConfig {
        static void describe(TypeDescription<ForceAdConfig>& type);
        // The values are lower case like the names that getName gives for them.
        enum class DisplayLocation { h2h, sideevent, tournament };
        friend void describe(EnumDescription<DisplayLocation>& type);
        struct AdInfo {
            static void describe(TypeDescription<AdInfo>& type);
            // An entry that doesn't set this forbids the ad, while having no entry allows it.
            bool display = false;
        };

        // Keyed by the location's name and not by the enum, so getName comes before a lookup.
        OrderedMap<std::string, AdInfo> adLocations;

        static std::string getName(DisplayLocation location);
        // True too for a location that isn't listed.
        bool canDisplay(const std::string& name) const;
    };

    // Two separate maps: a time in one says nothing of the other.
    OrderedMap<std::string, Instant> nextAvailableTimes, checkpointAvailableTimes;  // by placement
    ProgressiveRewardData progressiveRewards;
    int luckyShotAdsWatched = 0;
    bool enabledOnLuckyShotScreen = false, enabledOnCheckpointScreen = false;
    ForceAdConfig forceAdConfig;
};
