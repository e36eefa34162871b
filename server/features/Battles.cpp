// The schedule of battles.
#include "engine/data/Digest.h"
#include "engine/types/Json.h"
#include "game/features/battles/api/BattleInfo.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/BattleConfig.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/ModelEnums.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/core/Calendar.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Accounts.h"
#include "server/features/Features.h"
#include "server/features/RankedEvents.h"

namespace server {

namespace {

// The part shared by all battles. What differs from one battle to the next, or comes from other
// data, is added by configOf.
struct BattlesData {
    static constexpr const char* file = "battles";
    Schedule schedule;
    BattleConfig config;  // without times, divisions and layouts
    std::vector<std::shared_ptr<PoolBattleStageConfig>> stages;

    static void describe(TypeDescription<BattlesData>& type) {
        type.field("schedule", &BattlesData::schedule)
            .field("config", &BattlesData::config)
            .field("stages", &BattlesData::stages);
    }
};

// Works on a copy of the shared config, so the catalogue's own stays without times and divisions.
// All divisions get the same stages; type, fee and prizes are their own, and the divisions come
// from the events' data, not from that of the battles.
std::shared_ptr<BattleConfig> configOf(const Catalogue& catalogue, const Occurrence& battle) {
    const BattlesData& battles = catalogue.data<BattlesData>();
    const EventsData& events = catalogue.data<EventsData>();
    const auto config = std::make_shared<BattleConfig>(battles.config);
    config->startTime = battle.start;
    for (const EventsData::Division& division : events.divisions) {
        config->divisions.push_back(std::make_shared<BattleConfig::DivisionConfig>(BattleConfig::DivisionConfig{
            division.type, events.maxParticipants, division.fee, battles.stages, prizePreview(catalogue, division.type), {}}));
    }
    // A layout goes out with the SHA-256 of its own JSON text in hex. An id that two stages share
    // is set twice to the same value, and one that the catalogue lacks ends the call in need.
    for (const auto& stage : battles.stages) {
        for (const std::string& id : stage->ballGroups) {
            const GameLayout& layout = need(catalogue.findLayout(id));
            config->gameLayouts.set(id, {layout, hexText(sha256(bytesOf(toJson(layout))))});
        }
    }
    return config;
}

// The next to start: the client's lobby needs at least one.
TopicState scheduleTopic(Transaction& tx) {
    const Schedule& schedule = tx.catalogue().data<BattlesData>().schedule;
    // While number 7 is the current one, number 8 is told. From its start on it is no longer the
    // next, so that instant is returned with the message.
    const Occurrence next = schedule.numbered(schedule.at(tx.now()).number + 1);
    const auto message = std::make_shared<BattleScheduleUpdatedMessage>();
    message->scheduledBattles = {std::make_shared<BattleInfo>(
        BattleInfo{next.id("battle"), configOf(tx.catalogue(), next), BattleState::PENDING, "", 0})};
    return {message, next.start};
}

void tellSettled(Transaction& tx, const UserLoggedIn& event) {
    BattleProcessingCompletedMessage message;
    tx.send(event.user.id, "battle", message);
}

}  // namespace

void addBattles(Routes& routes, const Catalogue& catalogue) {
    // Both files are asked for at registration, before a player's request depends on them.
    catalogue.data<BattlesData>();
    catalogue.data<EventsData>();
    routes.topic("battle", scheduleTopic);
    routes.on<UserLoggedIn>(tellSettled);
}

}  // namespace server
