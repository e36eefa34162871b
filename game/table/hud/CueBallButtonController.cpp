/*
 * Runs the button that shows the cue ball in play, and the row of balls that opens while the
 * button is held. A press is remembered on pointer down, and each frame then sizes the row around
 * the finger, marks the nearest ball and opens the row once the press is long enough. Letting go
 * either opens the equip screen or equips the marked ball. Inventory events refill the row, but
 * keep its order where they can. Images load asynchronously, so the ball to be displayed is
 * recorded first and compared again once its image is there.
 */
#include "game/table/hud/CueBallButtonController.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UIScreen.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using CueBallButton = CueBallButtonController;
using RowItem = CueBallButtonQuickSelectItemController;

// The row opens after this same time. A dragging finger that has opened it can therefore no longer
// count as a tap.
constexpr double longestTap = 0.2;        // seconds
constexpr double longestSlowTap = 0.5;    // of a finger that stays in its place: it has chosen nothing in the row yet
constexpr float magnifierReach = 0.2f;    // of the screen's width
constexpr float lingeringSeconds = 0.2f;  // of the item that was taken

float screenX(Component& item, const Camera* camera) {
    const Vec3 position = item.transform().position();
    // Without a camera the position is taken to be in screen pixels already.
    return camera ? camera->worldToScreen(position).x : position.x;
}

}  // namespace

// ---- an item of the row ----

void CueBallButtonQuickSelectItemController::describe(TypeDescription<CueBallButtonQuickSelectItemController>& type) {
    type.name("CueBallButtonQuickSelectItemController")
        .base<Component>()
        .field("icon", &RowItem::icon, required)
        .field("cueBallName", &RowItem::cueBallName, required)
        .field("quantity", &RowItem::quantity, required)
        .field("onShow", &RowItem::onShow)
        .field("onHide", &RowItem::onHide)
        .field("onSelect", &RowItem::onSelect)
        .field("onDeselect", &RowItem::onDeselect);
}

void CueBallButtonQuickSelectItemController::setData(const std::string& id) {
    const auto kind = inventoryService().getCueBallProgressionItem(id);
    // An unknown id leaves the item exactly as it was, its former id included.
    if (!kind) return;
    cueBallName->setText(kind->getName().empty() ? "--" : kind->getName());
    // `exchange` returns the former id, so the image is loaded only when the ball changes. The
    // count below is refreshed each time, because it may change while the ball stays the same.
    if (std::exchange(cueBallId, id) != id) PoolUIUtil::loadCueBallImageSetDefaultOnFail(id, *icon, true).done();
    inventroyCueBall = inventoryService().getUserInventoryCueBall(*currentUser(), id);
    if (inventroyCueBall) quantity->setText(cueBallCountText(*kind, inventroyCueBall->quantity));
}

void CueBallButtonQuickSelectItemController::show() {
    // Without this, an item that still lingers from the last choice would be hidden shortly after
    // the row opens again.
    hiding.kill();
    if (!std::exchange(isShowing, true)) onShow.raise();
}

void CueBallButtonQuickSelectItemController::hide(bool lingers) {
    // Cleared at once even if the item lingers, so that a `show` in the meantime raises `onShow`
    // again.
    isShowing = false;
    hiding.kill();
    const auto go = [this] {
        onHide.raise();
        setSelect(false);
    };
    if (!lingers) return go();
    // The selection is kept while the item lingers, since `go` clears it together with the hiding.
    hiding = delayedCall(*this, lingeringSeconds, go);
}

void CueBallButtonQuickSelectItemController::setSelect(bool select) {
    // Called in every frame of a press, so the events are raised only when the value changes.
    if (std::exchange(isSelected, select) != select) (select ? onSelect : onDeselect).raise();
}

// Each frame a bit: the size follows the finger, and a tween that starts anew in every frame never gets on its way.
void CueBallButtonQuickSelectItemController::growTowards(float scale, float seconds) {
    // Covers a share of the way that is left: with 0.1 seconds and a frame of 0.02, a fifth of it.
    // The growth therefore slows down near the target, and a larger `seconds` makes it slower. It
    // must not be zero.
    const float share = gameClock().unscaledDeltaTime() / seconds;
    transform().setLocalScale(lerp(transform().localScale(), Vec3{scale, scale, scale}, share));
}

// ---- the button ----

void CueBallButtonController::describe(TypeDescription<CueBallButtonController>& type) {
    type.name("CueBallButtonController")
        .base<Component>()
        .field("button", &CueBallButton::button, required)
        .field("cueBallImage", &CueBallButton::cueBallImage, required)
        .field("nameField", &CueBallButton::nameField, required)
        .field("countField", &CueBallButton::countField, required)
        .field("cueballs", &CueBallButton::cueballs)
        .field("cueBallDeductAnimDelay", &CueBallButton::cueBallDeductAnimDelay)
        .field("maxScale", &CueBallButton::maxScale)
        .field("minScale", &CueBallButton::minScale)
        .field("scalingSpeed", &CueBallButton::scalingSpeed)
        .field("sensitivity", &CueBallButton::sensitivity)
        .field("disableQuickSelect", &CueBallButton::disableQuickSelect)
        .field("onEquip", &CueBallButton::onEquip)
        .field("onDeduct", &CueBallButton::onDeduct)
        .field("onEquipScreen", &CueBallButton::onEquipScreen)
        .field("onDisable", &CueBallButton::onDisable)
        .operation("checkForDeductionAfterEquip", &CueBallButton::checkForDeductionAfterEquip);
}

void CueBallButtonController::onFirstFrame() {
    // Without a user there is no inventory to read. The sorted list stays empty, and `onFrame`
    // then never opens the row.
    if (!currentUser()) return;
    updateQuickSelectCueBalls();
    EventHub::instance()->subscribe<InventoryCueBallUpdatedEvent>(*this, [this](const auto&) {
        updateQuickSelectCueBalls();
        updateOwnCount();
    });
    // A new selection can change the order but not the amounts, so the count on the button is left
    // alone.
    EventHub::instance()->subscribe<InventoryCueBallSelectedEvent>(
        *this, [this](const auto&) { updateQuickSelectCueBalls(); });
}

void CueBallButtonController::enable() { button->setInteractable(true); }

void CueBallButtonController::disable() {
    if (button) button->setInteractable(false);
    // Drops the press without equipping anything, for example when the turn ends under the finger.
    // `onFrame` would otherwise go on with it.
    if (press) onHideQuickSelect(false);
    onDisable.raise();
    const UILayer* const popups =
        UIManager::instance() ? UIManager::instance()->getUILayer(LayerType::Popups) : nullptr;
    if (!popups) return;
    // The equip screen may have been opened from this button, and a choice made there would come
    // too late. The path tells which view may be cast to `UIScreen`.
    for (const Ref<UIView>& view : popups->views())
        if (view->path == TemplatePaths::CueBallEquipModal) static_cast<UIScreen&>(*view).dismiss();
}

// ---- what it shows ----

void CueBallButtonController::setCueBall(const CueBall& cueBall, bool playEquipCueBallAnim, bool forcePlay) {
    if (!cueBall) return;
    // The same ball is ignored even if its quantity differs; `updateOwnCount` is what brings in
    // new amounts.
    if (displayedEquippedCueBall && displayedEquippedCueBall->cueBallId == cueBall->cueBallId && !forcePlay) return;
    // Recorded before the image is there, because `showCueBall` compares with it after the wait.
    displayedEquippedCueBall = cueBall;
    showCueBall(cueBall, playEquipCueBallAnim).forget();
}

Task<> CueBallButtonController::showCueBall(CueBall cueBall, bool animates) {
    co_await setCueBallImage(cueBall);
    // During the wait the button may have been destroyed, or another ball set. `isAlive` has to be
    // asked before any member is read, and only the ball set last gets its animation.
    if (isAlive() && animates && displayedEquippedCueBall->cueBallId == cueBall->cueBallId) playCueBallEquipAnim();
}

void CueBallButtonController::playCueBallEquipAnim() {
    onEquip.raise();
    if (auto* const bus = EventBusRef::instance())
        bus->eventBus().publish(CueBallImageChangedEvent{displayedEquippedCueBall});
}

Promise<bool> CueBallButtonController::setCueBallImage(const CueBall& cueBall) {
    return forceSetCueBallImage(cueBall ? cueBall->cueBallId : "");
}

// Leaves `displayedEquippedCueBall` alone, so the opponent's ball can be shown in his turn without
// losing the user's own. An empty id changes nothing and resolves to false.
Promise<bool> CueBallButtonController::forceSetCueBallImage(const std::string& cueBallId) {
    if (cueBallId.empty()) return Promise<bool>::resolved(false);
    if (const auto kind = inventoryService().getCueBallProgressionItem(cueBallId)) nameField->setText(kind->getName());
    const bool isOwn = displayedEquippedCueBall && displayedEquippedCueBall->cueBallId == cueBallId;
    // The opponent may play with the same kind of ball. Without the second test the user's own
    // amount would appear in his turn.
    showCount(isOwn && !isControlledByOpponent() ? std::optional(displayedEquippedCueBall->quantity) : std::nullopt);
    return PoolUIUtil::loadCueBallImageSetDefaultOnFail(cueBallId, *cueBallImage, false);
}

void CueBallButtonController::showCount(std::optional<int> count) {
    const auto kind = displayedEquippedCueBall ? displayedEquippedCueBall->config : nullptr;
    // No count, no configuration or an unlimited supply all give the general label instead of a
    // number.
    const bool isCounted = count && kind && kind->refillType != RefillType::unlimited;
    countField->setText(isCounted ? cueBallCountText(*kind, *count) : localized("playerhud.cue-ball"));
}

// He may have bought some. Where the row is off, the ball is lent.
void CueBallButtonController::updateOwnCount() {
    const auto owned = displayedEquippedCueBall ? ownedCueBall(displayedEquippedCueBall->cueBallId) : nullptr;
    if (!owned || disableQuickSelect) return;
    // Stored even in the opponent's turn, when the text has to stay. The next image set in the
    // user's own turn then shows the new amount.
    displayedEquippedCueBall = owned;
    if (!isControlledByOpponent()) showCount(owned->quantity);
}

void CueBallButtonController::playFirstCueBallEquipAnim(bool isPlayersTurn, bool reset) {
    // `reset` can only arm the animation; passing false doesn't disarm it.
    firstCueBallEqipAnimShow |= reset;
    // The order of the tests matters: in the opponent's turn the `exchange` isn't reached, so the
    // animation stays armed for the player's own turn. In his turn it is used up, even if the
    // tutorial then keeps it from playing.
    if (!isPlayersTurn || !std::exchange(firstCueBallEqipAnimShow, false)) return;
    if (currentClientSettings().isTutorialFinished) playCueBallEquipAnim();
}

// Only arms the change. After a call with 5 and 4 the button still shows the old text, and 4
// appears when the deduction plays.
void CueBallButtonController::setCueBallDeductData(int, int newCount) {
    decrementTargetCount = newCount;
    playDecrementCueBallAnim = true;
}

void CueBallButtonController::playCueBallDeductAnim() {
    // Disarmed before the delay and not after it, so a second call in the meantime doesn't set the
    // count again. `onDeduct` is raised in either case.
    const bool wasArmed = std::exchange(playDecrementCueBallAnim, false);
    delayedCall(*this, cueBallDeductAnimDelay, [this, wasArmed] {
        if (wasArmed) showCount(decrementTargetCount);
        onDeduct.raise();
    });
}

void CueBallButtonController::checkForDeductionAfterEquip() {
    // Does nothing if the deduction has already been started elsewhere, so it isn't played twice.
    if (playDecrementCueBallAnim) playCueBallDeductAnim();
}

// ---- what the row holds ----

std::vector<CueBallButtonController::CueBall> CueBallButtonController::quickSelectOrder(const Inventory& inventory,
                                                                                        const ClientSettings& settings,
                                                                                        const std::string& equippedId) {
    std::vector<CueBall> order;
    // The equipped ball stays in the list even if it can't be played with any more, because the
    // row starts from it.
    for (const auto& [id, ball] : inventory.cueBalls)
        if (canPlayWith(id) || id == equippedId) order.push_back(ball);
    // False sorts before true, so the equipped ball comes first, then the favorites, then the
    // rest, each group by its rank of recent use. Balls that tie keep the order of the inventory.
    std::ranges::stable_sort(order, {}, [&](const CueBall& ball) {
        return std::tuple(ball->cueBallId != equippedId, !ball->isFavoriteCueBall(settings), recentUseRank(*ball));
    });
    return order;
}

// The row doesn't change under his finger without need.
bool CueBallButtonController::keepsOrder(const std::vector<CueBall>& newOrder, const std::string& equippedId) const {
    const auto isEquipped = [&](const Item& item) { return item->getCueBallId() == equippedId; };
    // The equipped ball is exempt: `quickSelectOrder` lists it even when used up, so sorting again
    // wouldn't remove it.
    const auto isUsedUp = [&](const Item& item) {
        return item->getInventoryCueBall() && !canPlayWith(item->getCueBallId()) && !isEquipped(item);
    };
    // The old order stays if the equipped ball is in the row, no other ball is used up and as many
    // places are filled as before. With five places, going from seven balls to six keeps it, as
    // both fill five; going from five to four doesn't.
    return std::ranges::any_of(cueballs, isEquipped) && std::ranges::none_of(cueballs, isUsedUp) &&
           std::min(newOrder.size(), cueballs.size()) == std::min(sortedQuickSelectCueBalls.size(), cueballs.size());
}

void CueBallButtonController::updateQuickSelectCueBalls() {
    const std::string equippedId = getEquippedCueBallId();
    if (cueballs.empty() || equippedId.empty()) return;
    const auto order = quickSelectOrder(*currentUser()->inventory, currentClientSettings(), equippedId);
    if (!keepsOrder(order, equippedId)) sortedQuickSelectCueBalls = order;
    // Runs even if the order was kept, because the amounts may have changed. Places beyond the
    // list are switched off, and balls beyond the places aren't shown.
    for (std::size_t i = 0; i < cueballs.size(); ++i) {
        const bool isUsed = i < sortedQuickSelectCueBalls.size();
        cueballs[i]->object().setActive(isUsed);
        if (isUsed) cueballs[i]->setData(sortedQuickSelectCueBalls[i]->cueBallId);
    }
}

// ---- the press ----

bool CueBallButtonController::isControlledByOpponent() const {
    // `initialized` is asked first, before there is a current player to look for. With no player
    // the button counts as the user's own.
    const auto player = RuzuDuzuPlayer::initialized() ? RuzuDuzuPlayer::currentPlayer() : nullptr;
    return player && !player->isLocalPlayer();
}

bool CueBallButtonController::takesInput() const { return button->interactable() && !isControlledByOpponent(); }

void CueBallButtonController::onPointerDown(PointerEvent& event) {
    // One press at a time: a second finger is ignored until the first one is done.
    if (takesInput() && !press) press = Press{event, gameClock().unscaledTime()};
}

void CueBallButtonController::onDrag(PointerEvent& event) {
    // Only the finger that began the press moves the selection.
    if (press && press->event.pointerId == event.pointerId) press->event = event;
}

void CueBallButtonController::onFrame() {
    if (!press || disableQuickSelect) return;
    // Runs before the row is visible, so that sizes and selection are already right when it opens.
    handleHorizontalPositionScaling();
    // Measured on the unscaled clock, so slowed game time doesn't lengthen the press.
    const bool isHeld = gameClock().unscaledTime() - press->startTime > longestTap;
    // With fewer than two balls there is nothing to choose from, and the row stays closed.
    if (!quickSelectIsVisible && isHeld && sortedQuickSelectCueBalls.size() >= 2) onShowQuickSelect();
}

void CueBallButtonController::handleHorizontalPositionScaling() {
    std::vector<Item> row = cueballs;
    std::erase_if(row, [](const Item& item) { return !item->object().isActiveSelf(); });
    if (row.empty()) return;
    const Camera* const camera = press->event.pressCamera.get();
    // The row may run in either direction on the screen, so its ends are sorted before they serve
    // as limits.
    const auto [left, right] = std::minmax({screenX(*row.front(), camera), screenX(*row.back(), camera)});
    const auto inPlay =
        std::ranges::find(row, getEquippedCueBallId(), [](const Item& item) { return item->getCueBallId(); });
    const bool hasSlid = press->event.dragging || inPlay == row.end();  // before, letting go changes nothing
    // Until the finger slides, the equipped ball's own place stands in for it, so that ball is the
    // nearest. A finger beyond either end counts as being on the last item there.
    const float finger = hasSlid ? std::clamp(press->event.position.x, left, right) : screenX(**inPlay, camera);
    const auto distance = [&](const Item& item) { return std::abs(finger - screenX(*item, camera)); };
    selectedCueBall = *std::ranges::min_element(row, {}, distance);
    for (const Item& item : row) {
        // With a sensitivity of 1 and a screen 1000 pixels wide, an item 100 pixels away has a
        // share of 0.1 and a nearness of 0.5, so it aims halfway between the two scales. From 200
        // pixels on it gets `minScale`; a sensitivity of 2 halves that distance.
        const float share = distance(item) / static_cast<float>(Screen::width());
        const float nearness = std::max(0.f, 1 - share * sensitivity / magnifierReach);
        item->growTowards(minScale + (maxScale - minScale) * nearness, scalingSpeed);
        item->setSelect(item == selectedCueBall);
    }
}

void CueBallButtonController::onPointerUp(PointerEvent& event) {
    if (!press || press->event.pointerId != event.pointerId) return;
    // The turn may have passed to the opponent during the press, so input is checked again and
    // nothing is equipped.
    if (event.canceled || !takesInput()) return onHideQuickSelect(false);
    // A press of 0.3 seconds is a tap if the finger stayed in place, but not if it dragged.
    const bool isTap = gameClock().unscaledTime() - press->startTime < (event.dragging ? longestTap : longestSlowTap);
    const bool isInside = contains(*getComponent<RectTransform>(), event.position, event.pressCamera.get());
    // A long press inside the button also opens the screen if the row never came up, for instance
    // with a single ball.
    if (isTap || (!quickSelectIsVisible && isInside)) onEquipScreen.raise();
    // Has to be worked out before `onHideQuickSelect`, which clears the visibility. That test also
    // keeps a selection left from an earlier press from being equipped.
    const bool takesAnother =
        quickSelectIsVisible && selectedCueBall && selectedCueBall->getCueBallId() != getEquippedCueBallId();
    if (takesAnother) equipCueBall(selectedCueBall->getCueBallId(), "QUICK_EQUIPMENT_SELECT").forget();
    onHideQuickSelect(takesAnother);
}

void CueBallButtonController::onShowQuickSelect() {
    quickSelectIsVisible = true;
    for (const Item& item : cueballs) item->show();
}

void CueBallButtonController::onHideQuickSelect(bool showSelectionAnim) {
    // Just the ball that was taken lingers; the others hide at once.
    for (const Item& item : cueballs)
        if (item) item->hide(showSelectionAnim && item == selectedCueBall);
    quickSelectIsVisible = false;
    // Ends the press, so `onFrame` stops sizing the row and the next finger can begin a new one.
    press.reset();
}
