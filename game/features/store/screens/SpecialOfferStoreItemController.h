// The content of a special offer's card: the words, pictures and colours that the server chose, its rewards and its
// time.
#pragma once
#include "engine/scene/Component.h"
#include "game/online/models/StoreItemDefn.h"

class RectTransform;
class RewardItemController;
class TavButton;
class Text;
class WebImage;

class SpecialOfferStoreItemController : public Component {
public:
    static void describe(TypeDescription<SpecialOfferStoreItemController>& type);
    void setItemDefn(std::shared_ptr<StoreItemDefn> item);

protected:
    void onWake() override;

private:
    void showImages(const StoreItemDefn::MetaData& metadata);
    void showImage(WebImage& slot, const std::string& url);
    void showRewards(const StoreItemDefn::MetaData& metadata);
    void setTextColors(const StoreItemDefn::MetaData& metadata);
    void showNewTag();
    void updateTimer();

    std::vector<Ref<Object>> dynamicObjects;  // stand in where the offer has no picture
    Ref<WebImage> iconImage, headerImage, foregroundImage;
    Ref<Text> headerField, badgeField, descriptionField, timerTitleField, timerField, priceLabel;
    Ref<Object> badgeSection, timerContainer, newTagContainer;
    Ref<RectTransform> rewardItemContainer;
    std::vector<Ref<RewardItemController>> rewardItems;
    Ref<TavButton> buyButton;

    std::shared_ptr<StoreItemDefn> offer;
};
