/*
 * Gives the battle screens their common lookups, texts and navigation. BattleDivision pairs a
 * battle's configuration with one of its divisions, and BattleStanding sets that pair against the
 * player's entry. The remaining functions pass requests to the battle service, the flow manager or
 * the UI manager, and BattleRoundInfoItem draws a single stage.
 */
#include "game/features/battles/screens/BattleUIUtil.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/battles/api/BattleLoadData.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/Notifications.h"

// Empty for a null battle or one without this division, so a result from here has both pointers
// set, as id() and type() require.
std::optional<BattleDivision> BattleDivision::of(std::shared_ptr<BattleConfig> battle, DivisionType type) {
    const auto division =
        battle ? firstWhere(battle->divisions, &BattleConfig::DivisionConfig::divisionType, type) : nullptr;
    return division ? std::optional(BattleDivision{std::move(battle), division}) : std::nullopt;
}

std::optional<BattleDivision> BattleDivision::in(const Battles& schedule, const std::string& battleId,
                                                 DivisionType type) {
    const auto info = firstWhere(schedule, &BattleInfo::id, battleId);
    // A battle missing from the schedule goes on as a null configuration, which of() turns into an
    // empty result.
    return of(info ? info->config : nullptr, type);
}

BattleStanding BattleStanding::in(const BattleDivision& event) {
    const BattleServiceApi& battles = BattleUIUtil::battleService();
    const auto entry = battles.getUserBattleEntry(event.id());
    // Without an entry, both entered flags and isEliminated are false. An entry sets just one of
    // the two, depending on whether its division is this one.
    return {.state = event.battle->state,
            .isEnteredHere = entry && entry->division == event.type(),
            .isEnteredElsewhere = entry && entry->division != event.type(),
            .isEligible = event.type() <= battles.getMaxEligibleDivision(),
            .isEliminated = entry && battles.isUserEliminated(event.id(), entry->activeMatch)};
}

BattleServiceApi& BattleUIUtil::battleService() { return service<BattleServiceApi>(); }

std::string BattleUIUtil::timeUntil(Instant moment) {
    // The added half second rounds to the nearest second where the formatter cuts off fractions:
    // 83.6 seconds left become 84.1, shown as 1:24 and not 1:23.
    return TimeUtilFormatter::timeRemainingFormatMSS(moment - TimeUtil::now() + Duration::fromSeconds(0.5));
}

void BattleUIUtil::notify(const std::string& titleKey, const std::string& messageKey) {
    UIManager::instance()
        ->showNotification(NotificationController::LoadData{localized(titleKey), localized(messageKey)})
        .done();
}

// Takes the id by value, because the coroutine may outlive the caller's string. If joining fails,
// the exception reaches whoever awaits this and no game mode is loaded.
Task<> BattleUIUtil::playBattle(std::string battleId) {
    const PlayBattleResult joined = co_await battleService().playJoinedEvent(battleId);
    // Uses the id from the server's answer, not the one passed in.
    FlowManager::instance()->loadGameMode(TemplatePaths::BattleGameMode, BattleGameModeLoadData{joined.battleId},
                                          TemplatePaths::BattleStageLoadingScreen);
}

Promise<> BattleUIUtil::openEndFlow(const std::string& battleId, bool gotoStandingScreen) {
    return FlowManager::instance()->loadFrontEndScreen(TemplatePaths::BattleEventEndFlow,
                                                       BattleEndFlowLoadData{battleId, gotoStandingScreen},
                                                       TemplatePaths::BattleStageLoadingScreen);
}

void BattleUIUtil::returnToLobby() {
    // Captures nothing, so the failure handler can hold its own copy and run after this function
    // has returned.
    const auto open = [](const char* path) {
        return FlowManager::instance()->loadFrontEndScreen(path, {}, TemplatePaths::BattleStageLoadingScreen);
    };
    open(TemplatePaths::BattleHomeScreen)
        .fail(*FlowManager::instance(), [open](std::exception_ptr) { return open(TemplatePaths::ModeSelectScreen); })
        .done();
}

void BattleRoundInfoItem::describe(TypeDescription<BattleRoundInfoItem>& type) {
    type.name("BattleRoundInfoItem")
        .base<Component>()
        .field("eventImage", &BattleRoundInfoItem::eventImage)
        .field("label", &BattleRoundInfoItem::label, required);
}

void BattleRoundInfoItem::show(const PoolBattleStageConfig& stage) {
    // The picture is an optional field, so an item may have just a label. A target ring stage is
    // tested first, and a stage of neither kind gets the empty look.
    if (eventImage)
        eventImage->setLook(stage.isTargetRingConfig() ? "target" : stage.isSixBallManiaConfig() ? "mania" : "");
    label->setText(localized("battle." + stage.titleLocId()));
}
