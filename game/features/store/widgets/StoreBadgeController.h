// Counts the offers that the player hasn't seen, and the purchases that he hasn't claimed.
#pragma once
#include "game/ui/framework/lists/Badges.h"
#include "game/ui/framework/text/Timers.h"

struct StoreItemDefn;

class StoreBadgeController : public BadgeController, public IUITimerSubscriber {
public:
    static void describe(TypeDescription<StoreBadgeController>& type);
    static constexpr const char* PLAYER_PREF_KEY = "StoreBadge";
    static bool isUnseen(const std::string& id);  // false while there is no such badge

    void setAmount(int newAmount) override;
    void onIntervalUpdate() override;

protected:
    void onWake() override;
    void handleOnViewHide(UIView& view) override;

private:
    void rebuild();

    std::vector<std::shared_ptr<StoreItemDefn>> storeItems;
    int unClaimedPurchaseCount = 0;
};
