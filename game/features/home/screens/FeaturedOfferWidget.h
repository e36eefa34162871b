// The tile that advertises the store's offers in turn, each until its time has run out.
#pragma once
#include "game/ui/framework/views/UIView.h"

class RoundedRect;
class Text;
class WebImage;
struct FeaturedOffer;

class FeaturedOfferWidget : public UIView {
public:
    static void describe(TypeDescription<FeaturedOfferWidget>& type);

    Event<> onSingleOffer, onMultipleOffer, onNoOffer, onSaleEnabled, onSaleDisabled;

    void afterLoad() override;
    void showOffer();  // the next one that is still live
    void onClick();

private:
    void display(std::shared_ptr<FeaturedOffer> offer);
    void onSecond();
    void showTimeLeft();

    Ref<Text> tagTitle, timerLabel;
    Ref<RoundedRect> tagImage;
    Ref<WebImage> logo;
    int secondsPerOffer = 6;

    std::vector<std::shared_ptr<FeaturedOffer>> activeOffers;
    std::shared_ptr<FeaturedOffer> displayedOffer;
    std::size_t nextOfferIndex = 0;
    int secondsShown = 0;
};
