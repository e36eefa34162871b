// What the screens of battles share: a battle seen in one division, the ways between them, and a stage's picture.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/features/battles/api/BattleServiceApi.h"

class Looks;
class Text;

// A new schedule brings new configurations, so this is one battle as it stood at a time.
struct BattleDivision {
    using Battles = std::vector<std::shared_ptr<BattleInfo>>;
    static std::optional<BattleDivision> of(std::shared_ptr<BattleConfig> battle, DivisionType type);
    static std::optional<BattleDivision> in(const Battles& schedule, const std::string& battleId, DivisionType type);

    const std::string& id() const { return battle->id; }
    DivisionType type() const { return division->divisionType; }

    std::shared_ptr<BattleConfig> battle;
    std::shared_ptr<BattleConfig::DivisionConfig> division;
};

// The player and a battle's division.
struct BattleStanding {
    static BattleStanding in(const BattleDivision& event);
    BattleState state{};
    bool isEnteredHere = false, isEnteredElsewhere = false;
    bool isEligible = true, isEliminated = false;

    bool isRunning() const { return state == BattleState::ACTIVE || state == BattleState::PROCESSING_RESULTS; }
};

namespace BattleUIUtil {

BattleServiceApi& battleService();
std::string timeUntil(Instant moment);  // 1:24
void notify(const std::string& titleKey, const std::string& messageKey);

Task<> playBattle(std::string battleId);  // ends when its game mode has been asked for
Promise<> openEndFlow(const std::string& battleId, bool gotoStandingScreen);
void returnToLobby();  // or, when that doesn't load, to the choice of modes

}  // namespace BattleUIUtil

// A stage's kind, as the picture `battles/StagePicture` and a name.
class BattleRoundInfoItem : public Component {
public:
    static void describe(TypeDescription<BattleRoundInfoItem>& type);
    void show(const PoolBattleStageConfig& stage);

private:
    Ref<Looks> eventImage;  // target, mania
    Ref<Text> label;
};
