#include "game/features/battles/screens/BattleStartingSoonController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/HudWidgets.h"

using Banner = BattleStartingSoonController;
using Entry = BattleUserData::BattleEntry;

namespace {

constexpr double secondsOfNotice = 15;
constexpr std::size_t dismissalsKept = 5;

bool isInMenusOutsideLobby() {
    const UIManager* const ui = UIManager::instance();
    const UIView* const screen = ui ? ui->getUILayer(LayerType::Screen)->getCurrentView() : nullptr;
    const auto* const bars = screen ? screen->getComponent<HudViewSettings>() : nullptr;
    return bars && bars->displayHud && screen->path != TemplatePaths::BattleHomeScreen &&
           !GameModeManager::getCurrentGameMode();
}

}  // namespace

void BattleStartWatcher::onFirstFrame() {
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { announceIfDue(); });
}

void BattleStartWatcher::announceIfDue() {
    if (!currentUser()) return;
    for (const auto& [id, entry] : currentUser()->battleUserData->activeEntries) {
        const double left = (entry.startTime - TimeUtil::now()).totalSeconds();
        if (left <= 0 || left > secondsOfNotice || holds(currentClientSettings().royaleSoonBannersSeen, id)) continue;
        if (isInMenusOutsideLobby() && displayedBanners.insert(id).second)
            UIManager::instance()
                ->loadViewIntoLayer(TemplatePaths::BattleStartingSoonBannerModal, LayerType::Notification, entry)
                .done();
    }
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
    if (TimeUtil::now() > start || !isInMenusOutsideLobby()) dismiss();
}

void BattleStartingSoonController::enter() {
    if (!PoolFTUEManager::instance()->isTutorialStepComplete(PoolFTUEManager::TAP_UNLOCKED_MYSTERY_CASE)) return;
    layerOf(LayerType::Popups).unloadAndHideAllViews().done();
    openScreen(TemplatePaths::BattleHomeScreen);
    permanentDismiss();
}

void BattleStartingSoonController::permanentDismiss() {
    std::vector<std::string>& seen = editableClientSettings().royaleSoonBannersSeen;
    seen.push_back(loadData<Entry>().battleId);
    if (seen.size() > dismissalsKept) seen.erase(seen.begin());
    saveClientSettings();
    dismiss();
}
