// A season of the clubs' leagues: how points are earned in it, and what its ranks win.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardDefns.h"

// The title of a season whose id, without the mark of its run, is given.
std::string guildSeasonTitle(const std::string& idBase);

struct GuildLeagueSeason {
    static void describe(TypeDescription<GuildLeagueSeason>& type);

    struct PointsConfig {
        static void describe(TypeDescription<PointsConfig>& type);
        struct RankPointMap {
            static void describe(TypeDescription<RankPointMap>& type);
            int minRank = 0;
            std::optional<int> maxRank;
            int points = 0;
        };
        struct RewardMap {
            static void describe(TypeDescription<RewardMap>& type);
            std::vector<RankPointMap> rankPoints;
            std::optional<int> maxCohortSize;
        };
        struct H2HPointMap {
            static void describe(TypeDescription<H2HPointMap>& type);
            int loss = 0, win = 0;
        };
        struct AchievementItem {
            static void describe(TypeDescription<AchievementItem>& type);
            int rewardAmount = 0, minTrophies = 0;
        };

        std::string guildSeasonId;
        OrderedMap<DivisionType, std::vector<RewardMap>> tournamentRankPoints, battleRankPoints;
        OrderedMap<TourType, OrderedMap<int, H2HPointMap>> h2hPoints;
        std::vector<RankPointMap> guildBattleBonusPoints, guildTournamentBonusPoints;
    };

    struct GuildChampionshipConfig {
        static void describe(TypeDescription<GuildChampionshipConfig>& type);
        struct GuildChampionshipStage {
            static void describe(TypeDescription<GuildChampionshipStage>& type);
            int maxPromotionIndex = 0;
            Instant startTime, endTime;
        };
        struct MetaData {
            static void describe(TypeDescription<MetaData>& type);
            std::optional<int> nextMaxParticipants;
        };

        Instant startTime, endTime;
        int numStages = 0, maxParticipants = 0;
        std::vector<GuildChampionshipStage> stages;
        MetaData metadata;

        bool isCompleted(Instant now) const { return now > endTime; }
        std::optional<int> nextMaxParticipants() const { return metadata.nextMaxParticipants; }
        // The last stage that has started, else the first. Throws when there is none.
        const GuildChampionshipStage& getStage(Instant now) const;
        int GetStageIndex(const GuildChampionshipStage& stage) const;  // -1 for none of its own
        const GuildChampionshipStage* getPreviousStage(Instant now) const;
    };

    std::string guildLeagueSeasonId;
    Instant leagueStart, leagueEnd;
    int activityThreshold = 0;
    // How far above a member's own tour or division his play still counts.
    int maxH2HToursOver = 0, maxTournamentDivisionsOver = 0, maxBattleDivisionsOver = 0;
    PointsConfig pointsConfig;
    OrderedMap<int, OrderedMap<int, GuildSeasonRewardDefn>> guildSeasonRewardDefn;  // by division, then rank

    std::string idBase() const;
    std::string localizedSeasonTitle() const { return guildSeasonTitle(idBase()); }
    bool isCompleted(Instant now) const { return now > leagueEnd; }
    const PointsConfig::H2HPointMap* getPoints(TourType tourType, int tour) const;
};
