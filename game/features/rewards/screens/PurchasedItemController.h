// Shows what was bought or given without a case, one thing after the other on one card. It is opened with a
// `PurchasedItemLoadData`.
#pragma once
#include <deque>

#include "game/features/rewards/screens/RewardPart.h"
#include "game/ui/framework/views/UIScreen.h"

class MysteryRewardController;
class TavButton;
class Text;

class PurchasedItemController : public UIScreen {
public:
    static void describe(TypeDescription<PurchasedItemController>& type);

    void afterLoad() override;
    void afterUnload() override;
    Promise<> onBackButton() override;

    void onContine();
    void onEquipButton();

private:
    void display(const RewardPart& part);

    Ref<Text> title;
    Ref<MysteryRewardController> card;
    Ref<TavButton> equipButton;
    float animDelay = 0.4f, animDurationPerTick = 0.1f, animDurationMin = 0.5f, animDurationMax = 3;
    std::deque<RewardPart> rewardItemsToDisplay;
};
