// The base of the badges that count what is new. Each kind remembers on the device which ids the player has seen. A
// subclass tells it its feature's ids with `setAmountIfNeeded`, and calls `markSeen` when their screen shows or hides.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class UIView;

class BadgeController : public Component {
public:
    static void describe(TypeDescription<BadgeController>& type);
    // On the event bus, whenever a count is set.
    struct BadgeAmountUpdatedEvent {
        Ref<BadgeController> badgeController;
    };
    static Event<BadgeController&>& onMarkSeen();  // of any badge

    Ref<Object> badge;  // active while the count is above 0; its first text shows that

    int getAmount() const { return amount; }
    virtual void setAmount(int newAmount);
    void setAmountIfNeeded(std::string key, std::vector<std::string> ids);
    std::vector<std::string> getUnseenItems() const;
    bool isItemUnseen(const std::string& id) const;
    void markSeen();

protected:
    // For every view of the layers of screens and popups.
    virtual void handleOnViewDidShow(UIView&) {}
    virtual void handleOnViewHide(UIView&) {}
    void onWake() override;  // an override calls it

private:
    int amount = 0;
    std::string playerPrefKey;
    std::vector<std::string> currentSeenIds;
};
