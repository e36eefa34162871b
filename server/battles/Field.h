// Those who play a battle against each other: the persons of one division, and computer players up to its size.
#pragma once
#include "game/features/battles/api/BattleStageLeaderboard.h"
#include "game/online/models/PoolBattleClientProgress.h"
#include "server/battles/Battle.h"
#include "server/core/Transaction.h"

namespace server {

struct BattleEntrant {
    static void describe(TypeDescription<BattleEntrant>& type);
    std::string userId;
    DivisionType division{};
    CurrencyType paidIn{};
    float paid = 0;

    // In the present stage.
    BattleStageLeaderboard::Row row = {};
    std::shared_ptr<PoolBattleClientProgress> progress = {};
};

struct BattleField {
    static void describe(TypeDescription<BattleField>& type);
    static constexpr const char* kind = "battleField";
    enum class Phase { gathered, announced, countdown, open, ranked, over, cancelled };
    friend void describe(EnumDescription<Phase>& type);

    std::string id;  // of its match
    std::string battleId;
    DivisionType division{};
    std::vector<BattleEntrant> persons;
    int stage = 0;
    Phase phase = Phase::gathered;                // of that stage
    std::vector<BattleStageLeaderboard> results;  // of the stages that are ranked
    std::optional<Instant> due;

    bool isStillIn(const std::string& userId) const;  // at the beginning of the present stage
};

// At most a field's size of them, of one division.
void openBattleField(Transaction& tx, const Battle& battle, std::vector<BattleEntrant> persons);
// The board of the present stage, as it stands at that time. Everybody has a rank of his own.
BattleStageLeaderboard standingsOf(const Battle& battle, const BattleField& field, Instant time);
std::string rivalsIdOf(const Battle& battle, DivisionType division);  // for `rivalsOf`

// These two end his entry, if he still has it. The first is false otherwise.
bool refundBattleEntry(Transaction& tx, const Battle& battle, const BattleEntrant& entrant);
void settleBattleEntry(Transaction& tx, const Battle& battle, const BattleField& field, const std::string& userId);
void addToBattleCareer(Transaction& tx, User& user, const Battle& battle, const BattleField& field, int rank,
                       std::int64_t coinsWon);

}  // namespace server
