// A case of a slot, with the one thing that can be done with it now: start its wait, pay to end it, or open it. It is
// opened with the slot's index.
#pragma once
#include <optional>

#include "game/features/rewards/api/MysteryBoxServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class CaseAttributeDistributionUI;
class CaseCountdown;
class Looks;
class Text;
class WatchVideoButtonController;
class WebImage;

class MysteryCaseUnlockModalController : public UIScreen {
public:
    static void describe(TypeDescription<MysteryCaseUnlockModalController>& type);
    static constexpr const char* lockKey = "MYSTERY_CASE_MODAL_INPUT_LOCK";

    void afterLoad() override;
    void onButtonPressed();

private:
    enum class State { locked, waitingInLine, unlocking, ready };  // in line: another one is unlocking

    std::optional<MysteryBoxEntry> entry() const;
    static State stateOf(const MysteryBoxEntry& entry);
    void updateUI();
    Task<> startUnlockingCase(MysteryBoxEntry locked);
    Task<> purchaseUnlock(MysteryBoxEntry unopened);
    Task<> openCase(Promise<RewardGrants> request, BagType bagType);

    Ref<Looks> looks;
    Ref<Text> header, caseNameField, subTitle, buttonText, priceText;
    Ref<WebImage> caseImage;
    Ref<CaseCountdown> countdown;
    Ref<WatchVideoButtonController> watchAndEarnController;
    Ref<CaseAttributeDistributionUI> caseAttributeDistributionUI;
    std::optional<State> shownState;
};
