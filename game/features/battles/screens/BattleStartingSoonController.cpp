/*
 * Counts down to an entered battle on a banner, and closes it when the start has passed or the
 * player is no longer in the menus outside the lobby. Each ping redraws the time and checks both
 * conditions. Entering or dismissing by hand also records the battle in the client settings, which
 * closing by itself does not.
 */
#include "game/features/battles/screens/BattleStartingSoonController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/features/battles/widgets/BattleStartWatcher.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using Banner = BattleStartingSoonController;
using Entry = BattleUserData::BattleEntry;

namespace {
// How many dismissed battles the settings remember.
constexpr std::size_t dismissalsKept = 5;
}

void BattleStartingSoonController::describe(TypeDescription<BattleStartingSoonController>& type) {
    type.name("BattleStartingSoonController")
        .base<UIScreen>()
        .field("timeField", &Banner::timeField, required)
        .operation("enter", &Banner::enter)
        .operation("permanentDismiss", &Banner::permanentDismiss);
}

void BattleStartingSoonController::afterLoad() {
    UIScreen::afterLoad();
    timeField->setText(BattleUIUtil::timeUntil(loadData<Entry>().startTime));
    subscribe<PeriodicPingEvent>([this](const auto&) { updateCountdown(); });
}

void BattleStartingSoonController::updateCountdown() {
    const Instant start = loadData<Entry>().startTime;
    timeField->setText(BattleUIUtil::timeUntil(start));
    // Compares strictly, so the banner stays at the exact moment of the start and goes with a
    // later ping.
    if (TimeUtil::now() > start || !BattleStartWatcher::isInMenusOutsideLobby()) dismiss();
}

void BattleStartingSoonController::enter() {
    // Until this tutorial step is complete a tap does nothing, and the banner stays.
    if (!PoolFTUEManager::instance()->isTutorialStepComplete(PoolFTUEManager::TAP_UNLOCKED_MYSTERY_CASE)) return;
    // Clears the popups before the battle screen is opened.
    layerOf(LayerType::Popups).unloadAndHideAllViews().done();
    openScreen(TemplatePaths::BattleHomeScreen);
    permanentDismiss();
}

void BattleStartingSoonController::permanentDismiss() {
    std::vector<std::string>& seen = editableClientSettings().royaleSoonBannersSeen;
    seen.push_back(loadData<Entry>().battleId);
    // Drops the oldest entry, at the front: a sixth battle makes six, and the first is removed to
    // leave five.
    if (seen.size() > dismissalsKept) seen.erase(seen.begin());
    saveClientSettings();
    dismiss();
}
