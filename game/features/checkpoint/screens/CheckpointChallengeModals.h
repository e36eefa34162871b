// The packs of lives for a player who has none left, and the rules.
#pragma once
#include "engine/async/Task.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/ui/framework/views/UIScreen.h"

struct StoreItemDefn;
class Text;
class WebImage;

class CheckpointChallengePurchaseItem : public Component {
public:
    static void describe(TypeDescription<CheckpointChallengePurchaseItem>& type);
    void setData(std::shared_ptr<StoreItemDefn> storeItemDefn);  // none hides it
    void onPurchase();

private:
    Ref<Text> quantityText, buttonCostText;
    // Null while the slot is hidden; otherwise what onPurchase() hands to the shop.
    std::shared_ptr<StoreItemDefn> storeItem;
};

class CheckpointChallengePurchaseModalController : public UIScreen {
public:
    static void describe(TypeDescription<CheckpointChallengePurchaseModalController>& type);
    // What the opener supplies. The stage's purchaseLifeStoreIds choose the packs, and the tour
    // type is only reported to analytics.
    struct LoadData {
        CheckpointStage checkpointStage;
        TourType eventTourType{};
        // May be left empty. It is called after a successful purchase and before the screen is
        // dismissed, and not at all after a failed one.
        std::function<void()> onDonePurchaseAction = {};
    };

    void afterLoad() override;
    Task<> doPurchase(std::shared_ptr<StoreItemDefn> storeItem);

private:
    std::vector<Ref<CheckpointChallengePurchaseItem>> purchaseItems;
    // Set from the tap until the purchase fails; it stays set after a success.
    bool isBuying = false;
};

// Opened with the `UserCheckpointChallenge`.
class CheckpointChallengeInfoModalController : public UIScreen {
public:
    static void describe(TypeDescription<CheckpointChallengeInfoModalController>& type);
    void afterLoad() override;

private:
    Ref<WebImage> headerLogoImage;
};
