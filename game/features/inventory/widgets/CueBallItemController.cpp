/*
 * Fills the card of a cue ball with its name, picture, rarity colour and count, and keeps it in
 * step with purchases and with the equipped ball. The caller gives the progression row first,
 * through setProgressionItem, and the owned record after it, through setInventoryData, because the
 * count text is built from the stored row. A purchase event for the same ball leads back through
 * onPurchased and updateCueBall to setInventoryData. Selection is kept in the active state of
 * selectedObject and announced through OnEquipped.
 */
#include "game/features/inventory/widgets/CueBallItemController.h"

#include "engine/canvas/Text.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/ui/kit/WidgetParts.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

void CueBallFace::describe(TypeDescription<CueBallFace>& type) {
    type.name("CueBallFace")
        .base<Component>()
        .field("itemTitle", &CueBallFace::itemTitle, required)
        .field("countField", &CueBallFace::countField, required)
        .field("itemImage", &CueBallFace::itemImage, required)
        .field("rarityColor", &CueBallFace::rarityColor);
}

void CueBallFace::onWake() {
    if (EventBusRef::instanceInvalid()) return;
    // The event carries the id of whichever ball was bought, so the ids are compared; a card that
    // has no ball yet ignores it.
    EventBusRef::instance()->eventBus().subscribe<CueBallPurchasedEvent>(*this, [this](const auto& purchase) {
        if (cueBall && cueBall->cueBallId == purchase.CueBallId) onPurchased();
    });
}

Promise<bool> CueBallFace::showCueBall(std::shared_ptr<CueBallProgressionItem> item) {
    // Compared before the move below, which replaces the ball that was shown. The item must not be
    // null.
    const bool isSame = cueBall && cueBall->cueBallId == item->cueBallId;
    cueBall = std::move(item);
    itemTitle->setText(cueBall->getName().empty() ? "--" : cueBall->getName());
    if (rarityColor) rarityColor->setRarity(GameColors::getThemeByName(enumName(cueBall->cardType)).backgroundColor);
    // Name and colour are set again even for the same ball; just the image load is skipped.
    if (isSame) return Promise<bool>::resolved(true);
    return PoolUIUtil::loadCueBallImageSetDefaultOnFail(cueBall->cueBallId, *itemImage, true);
}

// Reads the stored ball, so showCueBall has to run first.
void CueBallFace::showCount(int quantity) { countField->setText(cueBallCountText(*cueBall, quantity)); }

void CueBallItemController::describe(TypeDescription<CueBallItemController>& type) {
    using C = CueBallItemController;
    type.name("CueBallItemController")
        .base<CueBallFace>()
        .field("buyButton", &C::buyButton)
        .field("selectedObject", &C::selectedObject, required)
        .field("toggle", &C::toggle)
        .operation("invokeOnClicked", &C::invokeOnClicked);
}

void CueBallItemController::setProgressionItem(std::shared_ptr<CueBallProgressionItem> item, int cueBallQuantity) {
    showCueBall(std::move(item)).done();
    showCount(cueBallQuantity);
}

void CueBallItemController::setInventoryData(std::shared_ptr<InventoryCueBall> owned) {
    shownBall = std::move(owned);
    showCount(shownBall->quantity);
    // At quantity 0 the button appears, at 1 it hides. Balls with unlimited refill leave the
    // button as it was.
    if (buyButton && progressionItem()->refillType != RefillType::unlimited)
        buyButton->object().setActive(shownBall->quantity < 1);
    // If this is the equipped ball, OnEquipped is raised again at each call, not just when the
    // selection changes.
    setSelected(equippedBag().selectedCueBallId == shownBall->cueBallId);
}

void CueBallItemController::updateCueBall() {
    // With no ball set, or none owned, the card keeps what it shows.
    if (const auto owned = progressionItem() ? ownedCueBall(progressionItem()->cueBallId) : nullptr)
        setInventoryData(owned);
}

bool CueBallItemController::selected() const { return selectedObject->isActiveSelf(); }

void CueBallItemController::setSelected(bool isSelected) {
    selectedObject->setActive(isSelected);
    if (isSelected) OnEquipped.raise(*this);
}

void CueBallItemController::setToggleGroup(ToggleGroup* toggleGroup) {
    if (toggle) toggle->setGroup(toggleGroup);
}
