// The tournaments of content/server/tournaments.json. All about one follows from its id, so none is stored.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/online/models/TournamentConfigItem.h"
#include "server/core/Calendar.h"
#include "server/features/RankedEvents.h"

namespace server {

struct TournamentsData {
    static void describe(TypeDescription<TournamentsData>& type);
    static constexpr const char* file = "tournaments";

    struct Stage {
        static void describe(TypeDescription<Stage>& type);
        int challenges = 0;
        std::optional<Period> lasts;  // none: to the tournament's end
        int cutLine = 0;
        std::optional<double> rebuyFees;  // for who misses this stage's cut
    };
    // Another series in which he has to finish first.
    struct Qualifier {
        static void describe(TypeDescription<Qualifier>& type);
        std::string series;
        int maxRank = 0;
        Period since;  // so long before the start; what ends while the tournament runs counts too
    };
    struct Series {
        static void describe(TypeDescription<Series>& type);
        std::string id, name, rules;
        bool featured = false, forPoints = false;
        Schedule schedule;
        std::optional<Qualifier> qualifier;
        TableSize tableSize{};
        std::vector<Stage> stages;
        std::vector<std::string> layoutIds;      // taken in turn, also from one tournament to the next
        std::string lockedCueId, requiredCueId;  // lent to all; or his own, of that level at least
        int cueLevel = 0;
        double coinFactor = 1;
        std::string prizeCueBallId;

        std::string imageUrl() const { return imageUrlOf(id); }
    };

    static std::string imageUrlOf(const std::string& series) { return "origin://images/tournament_" + series + ".png"; }

    Period openDuration, closeDuration;
    double replayFees = 0;
    int maxReplays = 0;
    Period usualTimePerTable;  // who enters later and can't finish is paid back
    CurrencyPrice sponsorshipCost;
    int strokesLost = 0, pointsLost = 0;  // for any foul
    TournamentChallengePocketPointsConfig points;
    TiebreakerPoints tiebreakerPoints;
    int personsAField = 0;
    Period rivalsStartBefore, rivalsStartAfter;  // the moment at which their field was opened
    int topBadges = 0, recentBadges = 0;         // that are kept of each division
    std::vector<Series> tournaments;
};

class Tournament {
public:
    using Division = TournamentConfigItem::DivisionConfig;

    Tournament(const Catalogue& catalogue, const TournamentsData::Series& series, const Occurrence& occurrence);
    // False once its series has been taken out of the data.
    static bool isKnown(const Catalogue& catalogue, const std::string& id);
    static std::optional<Tournament> find(const Catalogue& catalogue, const std::string& id);
    // Refuses an id that names none.
    static Tournament of(const Catalogue& catalogue, const std::string& id);

    const std::string& id() const { return config->id; }
    int stageCount() const { return static_cast<int>(config->stages.size()); }
    const TournamentConfigItem::BaseStageConfig& times(int stage) const { return config->stages.at(stage); }
    const Division& division(DivisionType type) const;
    const TournamentConfigItem::DivisionStageConfig& stage(DivisionType type, int index) const {
        return *division(type).stages.at(index);
    }
    PrizeTerms prizeTerms() const { return {series->coinFactor, series->prizeCueBallId}; }

    const TournamentsData::Series* series;
    Occurrence held;
    std::shared_ptr<TournamentConfigItem> config;  // without prizes
};

}  // namespace server
