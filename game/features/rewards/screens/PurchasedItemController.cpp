/*
 * Goes through a queue of reward parts and shows them one by one on a single card. On loading,
 * afterLoad fills and sorts the queue, and onContine takes the next part from it each time, or
 * resolves the waiting promise and dismisses the screen once the queue is empty. The back button
 * and the equip button lead to that same step. For a cue ball the equip button also starts a
 * request that selects it, which runs on while the next part is shown.
 */
#include "game/features/rewards/screens/PurchasedItemController.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/rewards/screens/MysteryRewardController.h"
#include "game/features/rewards/screens/RewardAnalytics.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/toolkit/TavButton.h"

namespace {

// Counts as in a match from the loading screen on, when there may be no game mode yet.
bool isInMatch() {
    const UIView* const screen = layerOf(LayerType::Screen).getCurrentView();
    return GameModeManager::getCurrentGameMode() || (screen && screen->path == TemplatePaths::LoadingVsMatch);
}

// Here club points are the last currency, and cue balls come before cues.
int placeInLine(const RewardPart& part) {
    // The comparison itself is the place: 0 for other currencies, 1 for club points. Cue balls
    // follow with 2 and everything else with 3.
    if (const auto* const currency = part.as<RewardPart::Currency>())
        return currency->type == CurrencyType::GuildPoints;
    return part.as<CueBallCardPack>() ? 2 : 3;
}

bool unlocksTable(const RewardPart& part) {
    const auto* const pack = part.as<TablePack>();
    // A part of a table or a bonus also comes as a TablePack, but only the pack of a whole table
    // can unlock one.
    if (!pack || pack->tablePartType || pack->tableBonusType) return false;
    const auto table = getOrDefault(currentUser()->inventory->tables, pack->table);
    return table && table->canAutoUnlock();
}

// The pack is taken by value, because the card may already show another part while the request
// runs. If the request throws, neither the event nor the report is sent.
Task<> equip(CueBallCardPack pack) {
    // Read before the wait, so that the report tells where the player was when he pressed the
    // button.
    const std::string location = isInMatch() ? "IN_GAME" : "MAIN_MENU", name = RewardPart{pack}.name();
    co_await service<InventoryServiceApi>().selectCueBall(currentUser(), pack.cueBall);
    EventBusRef::instance()->eventBus().publish(InventoryEquippedCueBallChanged{pack.cueBall});
    postAnalytics(AnalyticsName::EQUIP_ITEM, {{AnalyticsKey::ITEM_TYPE, AnalyticsWord::CUE_BALL},
                                              {AnalyticsKey::WHAT, name},
                                              {AnalyticsKey::MENU, "AWARD_PREVIEW"},
                                              {AnalyticsKey::LOCATION, location}});
}

}  // namespace

void PurchasedItemController::describe(TypeDescription<PurchasedItemController>& type) {
    using C = PurchasedItemController;
    type.name("PurchasedItemController")
        .base<UIScreen>()
        .field("title", &C::title, required)
        .field("card", &C::card, required)
        .field("equipButton", &C::equipButton, required)
        .field("animDelay", &C::animDelay)
        .field("animDurationPerTick", &C::animDurationPerTick)
        .field("animDurationMin", &C::animDurationMin)
        .field("animDurationMax", &C::animDurationMax)
        .operation("onContine", &C::onContine)
        .operation("onEquipButton", &C::onEquipButton);
}

void PurchasedItemController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<PurchasedItemLoadData>();
    title->setText(data.title.empty() ? localized("purchase.items-awarded-title") : data.title);
    // A prize that first has to be earned by watching a video gets no turn on this screen.
    for (const RewardPart& part : RewardPart::allOf(data.rewardItem))
        if (!part.as<RewardPart::Prize>()) rewardItemsToDisplay.push_back(part);
    // Has to be stable: parts of equal place keep the order of allOf, so cues stay ahead of tables
    // though both have 3. Cue, club points, cue ball and coins become coins, club points, cue ball
    // and cue.
    std::ranges::stable_sort(rewardItemsToDisplay, {}, placeInLine);
    // The cue balls are reported on loading, all at once, not as each one comes up on the card.
    for (const CueBallCardPack& pack : data.rewardItem.cueBallCardPacks)
        RewardAnalytics::reportAwardedCueBall(pack, data.locationAwarded, data.metaData);
    if (rewardItemsToDisplay.empty())
        delayedCall(whileLoaded(), 0, [this] { onContine(); });  // not while its layer is still opening it
    else
        onContine();
}

void PurchasedItemController::afterUnload() {
    UIScreen::afterUnload();
    // Sent on unloading, so it doesn't depend on how the screen was closed. It is skipped if the
    // event bus has no valid instance.
    if (EventBusRef::instanceValid()) EventBusRef::instance()->eventBus().publish(PurchasedItemModalClosedEvent());
}

Promise<> PurchasedItemController::onBackButton() {
    // A press before loading is done is ignored, and the promise is resolved all the same.
    if (loadState() == LoadState::DONE_LOADING) onContine();
    return Promise<>::resolved();
}

void PurchasedItemController::onContine() {
    if (rewardItemsToDisplay.empty()) {
        // The promise is optional. Whoever waits for it is answered before the dismissal starts.
        if (const auto& done = loadData<PurchasedItemLoadData>().donePromise) done->resolve(true);
        return dismiss();
    }
    // Shown before it is popped, because display gets a reference into the queue that pop_front
    // would leave dangling.
    display(rewardItemsToDisplay.front());
    rewardItemsToDisplay.pop_front();
}

void PurchasedItemController::display(const RewardPart& part) {
    animator()->setTrigger("refresh");
    card->setData(part);
    // With the default values a count of 2 would take 0.2 seconds and is raised to 0.5, 12 takes
    // 1.2, and 500 would take 50 and is cut to 3.
    const float counting = animDurationPerTick * static_cast<float>(part.count());
    if (unlocksTable(part))
        card->setItemQuantity(localized("common.unlock"));
    else
        card->rollUp(animDelay, std::clamp(counting, animDurationMin, animDurationMax));

    const auto* const ball = part.as<CueBallCardPack>();
    equipButton->object().setActive(ball && !isInMatch());
    // The test for a ball comes first, so the pointer is read only when the part is one. A ball in
    // use keeps its button, but it can't be pressed.
    const bool isInUse = ball && ball->cueBall == currentUser()->inventory->selectedBag().selectedCueBallId;
    equipButton->SetInteractable(!isInUse);
    equipButton->getComponent<Looks>()->show("inUse", isInUse);
}

void PurchasedItemController::onEquipButton() {
    // Turned off at once so that a second press can't equip again; display sets it anew for the
    // next part.
    equipButton->SetInteractable(false);
    // Has to be read before onContine, which puts the next part on the card.
    const auto* const ball = card->rewardItem()->as<CueBallCardPack>();
    if (!ball) return;
    equip(*ball).forget();
    onContine();
}
