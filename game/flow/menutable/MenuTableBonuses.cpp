/*
 * Puts the marks of the player's bonuses on the menu table and animates them on and off. Each
 * show() lines the pockets up with the table's size, creates the markers if there are none yet and
 * turns them on after a delay. hide() cancels that delay, so marks can't appear once the player
 * has moved on. The markers are kept between shows and follow the inventory's bonus events.
 */
#include "game/flow/menutable/MenuTableBonuses.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/features/inventory/api/InventoryEvents.h"
#include "game/online/Current.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/effects/TableBillboards.h"
#include "game/table/effects/TargetRingController.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/parts/TableSizeSettings.h"

namespace {

// A bonus that the player doesn't have counts as level 0.
int levelOf(TableBonusType type) {
    const auto* const bonus = currentUser()->inventory->tableBonuses.find(type);
    return bonus ? (*bonus)->level : 0;
}

template<class T>
T& createMarker(std::string_view path, Object& parent) {
    return *instantiate(resources().load<Template>(path), &parent)->getComponent<T>();
}

}  // namespace

void MenuTableBonuses::describe(TypeDescription<MenuTableBonuses>& type) {
    type.name("MenuTableBonuses")
        .base<Component>()
        .field("tableLoader", &MenuTableBonuses::tableLoader, required)
        .field("eye", &MenuTableBonuses::eye, required)
        .field("pocketListeners", &MenuTableBonuses::pocketListeners)
        .field("displayBonusEffectsDelay", &MenuTableBonuses::displayBonusEffectsDelay);
}

void MenuTableBonuses::show() {
    const auto size = tableLoader->getTableSizeSettings();
    // A pocket's place in the list becomes its id and picks its position: the third listener gets
    // id 2. This is repeated on each show, since the loader may hold another table by then.
    for (int id = 0; const Ref<PocketListener>& pocket : pocketListeners) {
        pocket->id = id++;
        pocket->transform().setPosition((size ? *size : TableSizeSettings()).getPocketPosition(pocket->id));
    }
    // The pockets have their ids and positions by now, before createMarkers hands them to the
    // texts.
    if (!feltBonusController) createMarkers();
    updateTableBonuses();
    turnOnBonusDelayedCall.kill();
    turnOnBonusDelayedCall = delayedCall(*this, displayBonusEffectsDelay, [this] {
        feltBonusController->animateOn(true);
        for (const Ref<PocketTextController>& text : pocketTexts) text->animateOn(true);
    });
}

void MenuTableBonuses::hide() {
    turnOnBonusDelayedCall.kill();
    // hide() can come before the first show(), when there are no markers. The list of texts is
    // empty then, and its loop does nothing.
    if (feltBonusController) feltBonusController->animateOff(false);
    for (const Ref<PocketTextController>& text : pocketTexts) text->animateOff(false);
}

void MenuTableBonuses::createMarkers() {
    feltBonusController = &createMarker<TargetRingController>("Prefabs/PoolAssets/FeltBonus", object());
    feltBonusController->setPosition({});
    for (const Ref<PocketListener>& pocket : pocketListeners) {
        auto& text = createMarker<PocketTextController>("Prefabs/PoolAssets/PocketBonus", pocket->object());
        text.setPocketData(*pocket);
        if (auto* const facing = text.object().getComponentInChildren<FacePoolCamera>(true))
            facing->setCameraOverride(eye.get());
        pocketTexts.emplace_back(&text);
    }
    // Subscribed once the markers exist, because updateTableBonuses uses the ring controller
    // without a check.
    EventHub::instance()->subscribe<InventoryTableBonusesUpdatedEvent>(*this,
                                                                       [this](const auto&) { updateTableBonuses(); });
}

void MenuTableBonuses::updateTableBonuses() {
    feltBonusController->setLevel(levelOf(TableBonusType::felt));
    for (const Ref<PocketTextController>& text : pocketTexts)
        text->initializePocketPoints(levelOf(TableBonusType::pocket));
}
