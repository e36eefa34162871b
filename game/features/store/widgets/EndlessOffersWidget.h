// The main menu's doors to the player's chains of offers.
#pragma once
#include "game/features/store/api/OfferLoadData.h"
#include "game/ui/framework/views/UIView.h"

class Text;
class WebImage;

using EndlessOfferEntry = UserEndlessOffers::EndlessOfferEntry;

// The chain as the player has it now; none once the server has taken it away.
std::optional<EndlessOfferEntry> currentEntryOf(const EndlessOfferEntry& entry);
// False when its time has run out.
bool showTimeLeft(Text& timer, const EndlessOfferEntry& entry);

class EndlessOffersWidget : public Component, public IEndlessOfferWidget {
public:
    static void describe(TypeDescription<EndlessOffersWidget>& type);

    void init(std::optional<EndlessOfferEntry> entry);
    void turnOnOrOff(bool on);
    void updateTimer();
    void onExitingEndlessOfferScreen(const EndlessOfferEntry& entry) override;
    void onClickingButton();

private:
    Ref<Text> timer;
    Ref<WebImage> eventIcon;
    Event<> stateOff, stateOn, stateOnWithPip;
    std::optional<EndlessOfferEntry> endlessOfferEntry;
};

// Hands the chains to its widgets, first those in which something is left.
class EndlessOffersWidgets : public UIView {
public:
    static void describe(TypeDescription<EndlessOffersWidgets>& type);
    void afterLoad() override;

private:
    void handOutEntries();

    std::vector<Ref<EndlessOffersWidget>> endlessOffersWidgets;
};
