// One card of the store. Its template has one kind of content: a cue, a cue ball, a case, a pack or a special offer.
// Cards are used again, so each kind sets all that it shows.
#pragma once
#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/online/models/RewardedItem.h"

class CueBallItemController;
class CueItemController;
class CurrencyBarController;
class Looks;
class RarityColor;
class RectTransform;
class SpecialOfferStoreItemController;
class TavButton;
class Text;
class WebImage;
struct StoreItemDefn;

class StoreChestController : public Component {
public:
    static void describe(TypeDescription<StoreChestController>& type);
    void setItemDefn(const StoreItemDefn& item);

private:
    Ref<Text> nameText, bottomLabel;
    Ref<WebImage> chestImage;
    Ref<RarityColor> background;
    OrderedMap<BagType, Color> colorsByType;
};

class StoreCurrencyController : public Component {
public:
    static void describe(TypeDescription<StoreCurrencyController>& type);
    void setItemDefn(StoreItemDefn& item);
    RectTransform* getRectTransform() const;  // of its picture

private:
    void showSticker(const StoreItemDefn& item);

    Ref<Text> nameText, stickerLabel;
    Ref<WebImage> itemImage;
    Ref<Looks> looks;  // has one for each colour of a sticker
};

class StoreItemController : public Component {
public:
    static void describe(TypeDescription<StoreItemController>& type);
    using Action = std::function<void(std::shared_ptr<StoreItemDefn>)>;

    void setItemDefn(std::shared_ptr<StoreItemDefn> item);
    const std::shared_ptr<StoreItemDefn>& storeItemDefn() const { return shown; }
    void addButtonHandlers(Action onInfo, Action onBuy);  // in place of those before
    // The cash of a pack flies from its picture to the bar.
    Promise<> startCurrencyAnimation(const std::vector<RewardedItem>& rewardedItems,
                                     CurrencyBarController& currencyBar);

    void onInfoPress();
    void onBuyPress();

protected:
    void onWake() override;

private:
    void showPrice();
    void showDailyCue();
    void showCueBall();
    void showWhatIsNewOrInUse();

    Ref<CueItemController> cueItem;
    Ref<CueBallItemController> cueBallItem;
    Ref<StoreChestController> chestItem;
    Ref<StoreCurrencyController> currencyItem;
    Ref<SpecialOfferStoreItemController> specialOfferItem;
    Ref<TavButton> buyButton;
    Ref<Text> priceLabel, cardCountLabel;
    Ref<Text> saleLabel;  // in a tag, which shows during a sale

    std::shared_ptr<StoreItemDefn> shown;
    Action infoAction, buyAction;
};
