// One battle of the schedule. All about it follows from its number: its configuration, its state and its stages' times.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/features/battles/api/BattleInfo.h"
#include "server/catalogue/Catalogue.h"
#include "server/core/Calendar.h"

namespace server {

inline constexpr const char* battleTopic = "battle";
inline const Duration battleTick = Duration::fromSeconds(2);  // between two counts of players, or two live standings

struct BattlesData {
    static void describe(TypeDescription<BattlesData>& type);
    static constexpr const char* file = "battles";

    Schedule schedule;
    BattleConfig config;  // without times, divisions and layouts
    std::vector<std::shared_ptr<PoolBattleStageConfig>> stages;
    std::vector<std::string> smallTalk;  // of computer players in the staging room
};

class Battle {
public:
    struct StageTimes {
        Instant announced, countdown, inputStart, inputEnd, ranked, complete;
    };

    Battle(const Catalogue& catalogue, const Occurrence& occurrence);
    static std::optional<Battle> find(const Catalogue& catalogue, const std::string& id);
    static Battle of(const Catalogue& catalogue, const std::string& id);  // refuses an id that is none

    Instant opens() const { return start - data.config.joinDuration.toDuration(); }
    Instant ends() const { return times(stageCount() - 1).complete; }
    BattleState stateAt(Instant time) const;
    int stageCount() const { return static_cast<int>(data.stages.size()); }
    StageTimes times(int stage) const;

    std::shared_ptr<BattleConfig> config() const;
    BattleInfo infoAt(Instant time) const;  // without its configuration
    std::string chatChannelId() const { return chatPrefix + id; }
    static constexpr const char* chatPrefix = "battle:";

    const Catalogue& catalogue;
    const BattlesData& data;
    const std::string id;
    const Instant start;
};

}  // namespace server
