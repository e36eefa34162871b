/*
 * Watches the player's battles from the periodic ping and calls him when one is near or running.
 * Each ping in the menus first puts up banners for entries about to start, then, if nothing else
 * is on screen, offers the way back to a running battle. A menu can make the same offer as one of
 * its own steps through offerReturnToBattle. Both ways share offeredBattle, so the two don't ask
 * about the same battle in a row.
 */
#include "game/features/battles/widgets/BattleStartWatcher.h"

#include "engine/async/Wait.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/features/battles/widgets/BattleRewardsProcessor.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/HudWidgets.h"

namespace {

constexpr double secondsOfNotice = 15;

const UIView* currentScreen() {
    const UIManager* const ui = UIManager::instance();
    return ui ? ui->getUILayer(LayerType::Screen)->getCurrentView() : nullptr;
}

bool hasBeenAtTableOf(const std::string& battleId) {
    const auto session = BattleUIUtil::battleService().getCurrentMatchSession();
    return session && session->battleConfig->id == battleId;
}

}  // namespace

// A screen without HudViewSettings doesn't count as a menu. True also proves that there is a
// current screen, which announceIfDue relies on when it calls doneShowing.
bool BattleStartWatcher::isInMenusOutsideLobby() {
    const UIView* const screen = currentScreen();
    const auto* const bars = screen ? screen->getComponent<HudViewSettings>() : nullptr;
    return bars && bars->displayHud && screen->path != TemplatePaths::BattleHomeScreen &&
           !GameModeManager::getCurrentGameMode();
}

void BattleStartWatcher::onFirstFrame() {
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { announceIfDue(); });
}

void BattleStartWatcher::announceIfDue() {
    if (!currentUser() || !isInMenusOutsideLobby()) return;
    for (const auto& [id, entry] : currentUser()->battleUserData->activeEntries) {
        const double left = (entry.startTime - TimeUtil::now()).totalSeconds();
        // A battle 10 seconds away gets its banner, and so does one at exactly 15. At 15.5 it
        // waits for a later ping, and at 0 it is too late. Ids that the client settings list as
        // seen are skipped.
        if (left <= 0 || left > secondsOfNotice || holds(currentClientSettings().royaleSoonBannersSeen, id)) continue;
        // The id is marked before the load begins, so a ping that comes during the load doesn't
        // start a second one.
        if (displayedBanners.insert(id).second)
            UIManager::instance()
                ->loadViewIntoLayer(TemplatePaths::BattleStartingSoonBannerModal, LayerType::Notification, entry)
                .done();
    }
    // The main menu, as it comes, asks by itself.
    const bool isAtRest = currentScreen()->doneShowing() && !UIManager::instance()->isBusy();
    // When something is in the way, nothing is marked as offered, so a later ping can still ask.
    // The answer isn't needed here, and the task runs on by itself.
    if (isAtRest && !layerOf(LayerType::Popups).getCurrentView()) offerReturn().forget();
}

Task<bool> BattleStartWatcher::offerReturn() {
    const std::optional<std::string> battleId = currentUser()->battleUserData->runningBattleId();
    // The exchange comes last, so a battle is marked only when he is really about to be asked. It
    // also runs before the first wait, so a ping that arrives while the question is open finds the
    // same id and gives up. With offeredBattle empty, "b7" is asked about; the next call gets "b7"
    // back and stops.
    if (!battleId || hasBeenAtTableOf(*battleId) || std::exchange(offeredBattle, *battleId) == *battleId)
        co_return false;
    if (!co_await askPlayer({"battle.header-info-started", "battle.quit", "battle.item-rejoin", "common.not-now"}))
        co_return false;
    if (!currentUser()->battleUserData->runningBattleId()) {  // he has missed the cut before his answer
        // True here too, since the end flow takes him away from the menu.
        if (BattleRewardsProcessor::processRewardsForEventEndFlow()) co_return true;
        tellPlayer("battle.alert-cancelled", "common.alert").done();
        co_return false;
    }
    try {
        co_await BattleUIUtil::playBattle(*battleId);
    } catch (const Exception& problem) {
        showProblem(problem).done();
        co_return false;
    }
    co_return true;
}

Task<> offerReturnToBattle(CancellationToken visit) {
    // The condition never holds, so the menu's later steps wait until the visit is cancelled.
    if (co_await BattleStartWatcher::instance()->offerReturn()) co_await until([] { return false; }, visit);
}
