/*
 * Counts the ids of a list that the player hasn't seen yet and shows the number on a badge. The
 * ids come in through setAmountIfNeeded together with a preferences key, under which markSeen
 * stores them as JSON. Later counts compare the current ids with that stored list. Each change of
 * the amount goes through setAmount, which updates the badge and tells the event bus.
 */
#include "game/ui/framework/lists/Badges.h"

#include <algorithm>

#include "engine/canvas/Text.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/core/events/EventBusRef.h"
#include "game/ui/framework/UIManager.h"

using Ids = std::vector<std::string>;

void BadgeController::describe(TypeDescription<BadgeController>& type) {
    type.name("BadgeController")
        .base<Component>()
        .field("badge", &BadgeController::badge)
        .operation("markSeen", &BadgeController::markSeen);
}

// One event shared by all badge controllers; the argument tells listeners which of them was
// marked.
Event<BadgeController&>& BadgeController::onMarkSeen() {
    static PerRun<Event<BadgeController&>> event;
    return *event;
}

void BadgeController::onWake() {
    for (const LayerType type : {LayerType::Screen, LayerType::Popups}) {
        // Without a UI scene, or without that layer, the badge still works but doesn't hear of
        // views.
        UILayer* const layer = UIManager::instanceValid() ? UIManager::instance()->getUILayer(type) : nullptr;
        if (!layer) continue;
        layer->onViewDidShow.add(*this, [this](UIView& view) { handleOnViewDidShow(view); });
        layer->onViewHide.add(*this, [this](UIView& view) { handleOnViewHide(view); });
    }
    setAmount(0);
}

void BadgeController::setAmount(int newAmount) {
    amount = newAmount;
    if (badge) {
        badge->setActive(amount > 0);
        if (auto* const label = badge->getComponentInChildren<Text>(true)) label->setText(std::to_string(amount));
    }
    // Published on each call, even if the amount is the same as before.
    if (EventBusRef::instanceValid()) EventBusRef::instance()->eventBus().publish(BadgeAmountUpdatedEvent{this});
}

void BadgeController::setAmountIfNeeded(std::string key, Ids ids) {
    // Key and ids must both be in place first, since getUnseenItems reads them.
    playerPrefKey = std::move(key);
    currentSeenIds = std::move(ids);
    setAmount(static_cast<int>(getUnseenItems().size()));
}

Ids BadgeController::getUnseenItems() const {
    // A damaged list counts as none, and is overwritten at the next `markSeen`.
    std::optional<Ids> known = tryFromJson<Ids>(preferences().getString(playerPrefKey));
    if (!known) return currentSeenIds;
    Ids unseen;
    for (const std::string& id : currentSeenIds) {
        if (std::ranges::find(*known, id) != known->end()) continue;
        unseen.push_back(id);
        // Makes a repeated id count once: with "a" stored and a, b, b current, the result is just
        // b.
        known->push_back(id);
    }
    return unseen;
}

bool BadgeController::isItemUnseen(const std::string& id) const { return std::ranges::count(getUnseenItems(), id) > 0; }

void BadgeController::markSeen() {
    if (!playerPrefKey.empty()) {
        // Replaces the stored list instead of adding to it, so an id that has left the current
        // list is forgotten and counts as unseen if it returns.
        preferences().setString(playerPrefKey, toJson(currentSeenIds));
        preferences().save();
    }
    setAmount(0);
    onMarkSeen().raise(*this);
}
