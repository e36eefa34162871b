// The modals in which the store sells: a confirmation, the cards of a day's cue, and featured offers.
#pragma once
#include "game/online/models/StoreItemDefn.h"
#include "game/ui/framework/views/UIScreen.h"

class CueItemController;
class CurrencyBarController;
class StoreSectionController;
class TavButton;
class Text;
class WebImage;

// Its opener makes the purchase, and closes it.
class ConfirmPurchaseModalController : public UIScreen {
public:
    static void describe(TypeDescription<ConfirmPurchaseModalController>& type);
    struct LoadData {
        std::shared_ptr<StoreItemDefn> storeItemDefn;
        std::function<void()> doPurchaseAction;
    };

    void afterLoad() override;
    void onBuy();
    void onCaseInfo();
    Task<> playAnimationAndDismiss();  // for a pack: its currency flies to the bar

private:
    StoreItemDefn& item() const { return *loadData<LoadData>().storeItemDefn; }

    Ref<CurrencyBarController> hud;
    Ref<Text> bodyField, priceLabel;
    Ref<WebImage> itemImage;
    Ref<Object> caseInfoButton;
};

// Stays open, for as many purchases as the day allows.
class BuyCueModalController : public UIScreen {
public:
    static void describe(TypeDescription<BuyCueModalController>& type);
    struct LoadData {
        std::shared_ptr<StoreItemDefn> storeItemDefn;
    };

    void afterLoad() override;
    void onBuy() { buy().forget(); }
    void onCompare();

private:
    void refreshUI();
    void showOffer();
    Task<> buy();

    Ref<CueItemController> cueItem;
    Ref<Text> cardCount, buyLabel, cardLimit;
    Ref<TavButton> buyButton;
    Event<> onPurchased;

    std::shared_ptr<DailyCueStoreItemDefn> offer;
    bool busy = false;
};

class FeaturedOfferModalController : public UIScreen {
public:
    static void describe(TypeDescription<FeaturedOfferModalController>& type);
    void afterLoad() override;

private:
    Task<> doPurchase(std::shared_ptr<StoreItemDefn> item);

    Ref<StoreSectionController> specialOfferContainer;
    Event<> onNoOffersEvent;
};
