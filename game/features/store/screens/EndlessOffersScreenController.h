// A chain of items that are bought in order, as a row of cards that moves on after each purchase.
#pragma once
#include "game/online/models/Store.h"
#include "game/ui/framework/views/UIScreen.h"

class CurrencyBarController;
class GlobalRewardImage;
class Looks;
class Slider;
class TavButton;
class Text;
class WebImage;

// One card of the row. It knows its item and state but nothing of the chain: it reports a press,
// and the screen does the buying and calls back.
class EndlessOfferItemController : public Component {
public:
    static void describe(TypeDescription<EndlessOfferItemController>& type);
    // The order is relied on by setState, which uses the value as an index.
    enum class State { locked, unlocked, collected };

    Event<> onPurchasePress;

    void init(std::shared_ptr<StoreItemDefn> item, int itemIndex, State state);
    // Null while the card is hidden, and another item after the row has moved.
    const std::shared_ptr<StoreItemDefn>& storeItemDefn() const { return shown; }
    const std::vector<Ref<GlobalRewardImage>>& rewardImages() const { return globalRewardImages; }
    void lockPurchases(bool isLocked);
    void playCollected();

protected:
    void onWake() override;

private:
    void setState(State now);
    void showRewards();

    std::vector<Ref<GlobalRewardImage>> globalRewardImages;
    Ref<TavButton> purchaseButton;
    Ref<Text> purchaseButtonLabel, stepLabel;
    Ref<Looks> looks;  // has one for each state
    // Raised by playCollected only, not when init finds an item that was bought before.
    Event<> collect;

    std::shared_ptr<StoreItemDefn> shown;
    State state = State::locked;
};

class EndlessOffersScreenController : public UIScreen {
public:
    static void describe(TypeDescription<EndlessOffersScreenController>& type);
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

private:
    void showBanner();
    void updateTimer();
    int firstShownIndex() const;
    void fillCards();
    Task<> followChain();
    Task<> slideOn();
    Task<> buy(Ref<EndlessOfferItemController> card);
    Task<> payAndReveal(Ref<EndlessOfferItemController> card);

    // In row order, at least two: slideOn measures the gap between the first two.
    std::vector<Ref<EndlessOfferItemController>> endlessOfferItemControllers;
    std::vector<Ref<Object>> connectors;
    Ref<CanvasGroup> row;
    Ref<Text> timer, subtitle, progressLabel;
    Ref<Slider> progressBar;
    Ref<WebImage> backgroundImage, logoImage;
    Ref<CurrencyBarController> hud;
    Event<> allOffersCollected;

    // What the cards show. It may lag behind the player's data until followChain takes the newer
    // entry.
    UserEndlessOffers::EndlessOfferEntry endlessOfferEntry;
    // isBuying lasts from the press to the end of the reveal; hasNews is set by store updates and
    // cleared by followChain.
    bool isBuying = false, hasNews = false;
};
