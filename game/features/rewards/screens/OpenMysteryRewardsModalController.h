// Where every case is opened. It claims the grants that it is given, and hands the rewards to its stage one for each
// tap, or all at once. It is opened with an `OpenMysteryRewardsLoadData`.
#pragma once
#include <deque>

#include "game/features/rewards/screens/RewardPart.h"
#include "game/ui/framework/views/UIScreen.h"

class CurrencyBarPause;
class OpenCaseSceneManager;

class OpenMysteryRewardsModalController : public UIScreen {
public:
    static void describe(TypeDescription<OpenMysteryRewardsModalController>& type);

    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;

    void onChestTapped();
    void onOpenAll();
    void onExitPressed();

private:
    Task<> fillQueue();
    Task<> claimGrants();
    void enqueue(const RewardedItem& item);
    void revealNext();
    int countRewards() const;
    void showRemaining();

    Ref<OpenCaseSceneManager> stage;
    std::deque<RewardPart> queue;
    std::vector<RewardPart::Currency> gains;     // from grants; they fly to the balances when he leaves
    std::shared_ptr<CurrencyBarPause> balances;  // until then
    int tapsUnderWay = 0;  // whose cards wait for the lid
};
