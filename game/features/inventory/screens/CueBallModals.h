// The modals about one cue ball: what it can do, and the store's packs of it.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class BallAttributesController;
class CueBallAttributesController;
struct CueBallProgressionItem;
struct StoreItemDefn;
class TavButton;
class Text;
class WebImage;

class CueBallInfoController : public UIScreen {
public:
    static void describe(TypeDescription<CueBallInfoController>& type);
    void afterLoad() override;

private:
    Ref<CueBallAttributesController> cueBallAttributes;
};

// One pack. Each label of a sale is shown and hidden with its parent.
class PurchaseCueBallItemController : public Component {
public:
    static void describe(TypeDescription<PurchaseCueBallItemController>& type);
    Ref<TavButton> purchaseButton;
    void setData(StoreItemDefn& pack, bool disabled);

private:
    Ref<WebImage> cueBallImage;
    Ref<Text> numCueBallLabel, purchaseCostLabel, discountPercentLabel, slashedPriceLabel, slashedQuantityLabel;
};

// What the two modals that sell a ball share.
class CueBallSellingModal : public UIScreen {
public:
    static void describe(TypeDescription<CueBallSellingModal>& type);

protected:
    using Pack = std::shared_ptr<StoreItemDefn>;
    void offerPacks(const CueBallProgressionItem& cueBall, bool disableOOCFlow);
    virtual Task<> purchaseItem(Pack pack) = 0;

private:
    Ref<Object> purchaseBallsContainer;
    std::vector<Ref<PurchaseCueBallItemController>> purchaseOptions;
};

class CueBallPurchaseModalController : public CueBallSellingModal {
public:
    static void describe(TypeDescription<CueBallPurchaseModalController>& type);
    void afterLoad() override;
    void onEquip() { equip().forget(); }
    void updateEquipButtonState();

private:
    Task<> purchaseItem(Pack pack) override;
    Task<> equip();
    void setBusy(bool busy);

    Ref<CueBallAttributesController> cueBallAttributes;
    Ref<TavButton> equipButton;
    bool isBusy = false;
};

// The short form. The game has no template of it.
class BallInfoModalController : public CueBallSellingModal {
public:
    static void describe(TypeDescription<BallInfoModalController>& type);
    void afterLoad() override;
    void refreshUI();
    void selectBall() { select().forget(); }

private:
    Task<> purchaseItem(Pack pack) override;
    Task<> select();

    Ref<Text> ballNameLabel, quantityLabel;
    Ref<Object> selectedLabel;
    Ref<TavButton> selectButton;
    Ref<BallAttributesController> ballAttributes;
};
