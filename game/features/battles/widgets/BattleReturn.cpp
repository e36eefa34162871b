/*
 * Asks the player whether to rejoin his running battle and, if he agrees, starts play and holds
 * the caller until the menu visit ends. The battle's state is read before the question and again
 * after it, because it can change while he thinks.
 */
#include "game/features/battles/widgets/BattleReturn.h"

#include "engine/async/Wait.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

static bool hasBeenAtTableOf(const std::string& battleId) {
    const auto session = BattleUIUtil::battleService().getCurrentMatchSession();
    return session && session->battleConfig->id == battleId;
}

Task<> offerReturnToBattle(CancellationToken visit) {
    // A copy of the id, still good after the waits below.
    const std::optional<std::string> battleId = currentUser()->battleUserData->runningBattleId();
    if (!battleId || hasBeenAtTableOf(*battleId)) co_return;
    if (!co_await askPlayer({"battle.header-info-started", "battle.quit", "battle.item-rejoin", "common.not-now"}))
        co_return;
    if (!currentUser()->battleUserData->runningBattleId())  // a cut came before his answer
        co_return co_await tellPlayer("battle.alert-closed-body", "battle.alert-closed-title");
    try {
        co_await BattleUIUtil::playBattle(*battleId);
    } catch (const Exception& problem) {
        showProblem(problem).done();
        co_return;
    }
    // The condition is never true, so the token of the visit is what ends this wait.
    co_await until([] { return false; }, visit);
}
