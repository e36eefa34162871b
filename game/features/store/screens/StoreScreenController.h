// The store, as a tab of the menus and as a modal. A modal that was opened for a fee closes as soon as the player can
// pay it, and tells its opener.
#pragma once
#include <map>

#include "game/core/text/LocManager.h"
#include "game/features/store/api/StoreLoadData.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class ConfirmPurchaseModalController;
class CurrencyBarController;
class ScrollView;
class SeasonPassSectionController;
class SpecialOfferSectionsController;
class StoreItemController;
class StoreSectionController;
class Text;
class WatchVideoButtonController;

class StoreScreenController : public UIScreen, public IStoreScreen, public IDeepLinkTarget, public ILocalization {
public:
    static void describe(TypeDescription<StoreScreenController>& type);

    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    void didHide() override;

    void gotoSection(StoreSection section);
    void serve(StoreLoadData request) override;
    void endDetour();  // he has turned to other things
    void processDeepLink() override;
    void localizeText() override;

protected:
    void onFrame() override;

private:
    using Item = std::shared_ptr<StoreItemDefn>;

    void updateItems();
    void showSeasonPass();
    void bind(StoreSectionController& section);
    void updateTimer();

    std::vector<StoreSectionController*> allSections() const;
    void scrollTo(const Component& section);
    bool gotoItem(const std::string& storeItemId);
    void closeModalsAbove();

    void showInfo(const Item& item);
    void beginPurchase(const Item& item, Ref<StoreItemController> card);
    Task<> confirmPurchaseItem(Item item, Ref<StoreItemController> card);
    Task<> doPurchase(Item item, Ref<StoreItemController> card);
    Task<> payAndReveal(Item item, Ref<StoreItemController> card);
    void dismissConfirmation();
    void onResume();
    void dismissStoreIfCurrencyInNeedIsSatisfied();
    CurrencyBarController* currencyBar() const;

    Ref<CurrencyBarController> ownCurrencyBar;
    Ref<ScrollView> scrollRect;
    Ref<SpecialOfferSectionsController> specialOffers;
    Ref<SeasonPassSectionController> seasonPassOffer;
    Ref<StoreSectionController> dailyCueSection, bagSection, cueBallSection, premiumSection, coinSection, ticketSection;
    Ref<Text> dailyTimerLabel;
    Ref<WatchVideoButtonController> watchAndEarnController;

    StoreLoadData opening;  // what it was opened for
    StoreLoadData detour;   // what it was asked for since, such as the cash for one of its own packs
    Ref<ConfirmPurchaseModalController> confirmationView;
    InputLock purchaseLock;
    bool updateScheduled = false, isAttemptingPurchase = false;
};
