// The short choice of a cue ball before a match. What he picks is equipped when he enters, opens the whole list or
// closes the sheet.
#pragma once
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/widgets/CueBallItemController.h"
#include "game/ui/framework/views/UIScreen.h"

struct FeaturedOffer;
class RoundedRect;
struct StoreItemDefn;

enum class CueBallEquipmentSelectItemType { OWNED, EQUIPPED, FEATURED_FOR_SALE_BALL, PURCHASABLE_CASH_BALL };

// A ball that he lacks, in an offer that runs.
struct FeaturedCueBall {
    static FeaturedCueBall find();  // without an id when there is none
    std::string cueBallId;
    std::shared_ptr<FeaturedOffer> offer;
    std::shared_ptr<StoreItemDefn> storeItem;
};

class CueBallEquipmentSelectItem : public CueBallFace {
public:
    static void describe(TypeDescription<CueBallEquipmentSelectItem>& type);
    using Type = CueBallEquipmentSelectItemType;

    void setData(const std::string& cueBallId, Type itemType, const FeaturedCueBall& featuredBall);
    void setInteractable(bool interactable);
    void onPressed();

protected:
    void onFrame() override;

private:
    void showTag();

    Ref<Object> startObject;  // the star
    Ref<RoundedRect> tagImage;
    Ref<Text> tagTitle;

    Type type = Type::OWNED;
    FeaturedCueBall featured;  // if it is this one
};

class EquipmentSelectModalController : public UIScreen, public IEquipmentSelectModal {
public:
    static void describe(TypeDescription<EquipmentSelectModalController>& type);
    // The one in use, the featured one, the last that he paid money for, favourites, those lately used, the rest.
    static std::vector<std::string> slotOrder(const std::string& featuredId);

    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

    void onEnter();
    void onShowAll();
    void setEnterButtonInteractable(bool interactable) override;
    void setSelected(std::string cueBallId);
    void updateUI();

private:
    void init();
    void safelyUpdateUI();
    Promise<> equipSelectedCueball();

    std::vector<Ref<CueBallEquipmentSelectItem>> cueBallEquipmentSelectItems;
    Ref<TavButton> enterButton;

    std::vector<std::string> sortedCueBalls;
    std::string selectedCueBallId;  // picked here, and not equipped yet
    Promise<> equipping = Promise<>::resolved();
    bool onCanceled = true;
};
