// A message of the day that shows the track of rewards for videos under its picture.
#pragma once
#include "game/features/news/api/NewsLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class CurrencyBarController;
class FreeRewardWatchToEarnController;
class WebImage;

class ProgressiveRewardsModalController : public UIScreen {
public:
    static void describe(TypeDescription<ProgressiveRewardsModalController>& type);
    using LoadData = ProgressiveRewardsLoadData;

    void afterLoad() override;

private:
    Ref<WebImage> webImage;
    Ref<FreeRewardWatchToEarnController> freeRewardWatchToEarnController;
    Ref<CurrencyBarController> hud;
};
