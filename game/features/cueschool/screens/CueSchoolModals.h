// The two things that the cue school tells by itself: what a locked feature needs, and what a match has just opened.
#pragma once
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/flow/api/FlowViews.h"
#include "game/ui/framework/views/UIScreen.h"

struct CueSchoolItem;
class CueSchoolWidgetController;
class GlobalRewardImage;
class Image;
class RadialProgressBar;
class Text;

class CueSchoolFeatureLockedModalController : public UIScreen {
public:
    static void describe(TypeDescription<CueSchoolFeatureLockedModalController>& type);
    using LoadData = CueSchoolFeatureLockedLoadData;

    void afterLoad() override;

private:
    void setProgressBar(int numerator, int denominator);

    Ref<Image> logo;
    Ref<Text> titleLabel, bodyLabel, playGamesLabel, radialProgressBarLabel;
    Ref<RadialProgressBar> radialProgressBar;
    Ref<Object> infoContainer;
};

class CueSchoolFeatureUnlockedModalController : public UIScreen {
public:
    static void describe(TypeDescription<CueSchoolFeatureUnlockedModalController>& type);
    using LoadData = CueSchoolFeatureUnlockedLoadData;
    Event<> onIsNotLastFeature, onIsLastFeature;

    void afterLoad() override;
    void updateCueSchoolWidget();  // the last match fills the bar

private:
    void showNextTier();

    Ref<Text> header, description, gamesPlayed, nextFeatureName;
    Ref<Image> cueSchoolTierImage;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    Ref<CueSchoolWidgetController> cueSchoolWidgetController;
    std::shared_ptr<CueSchoolItem> currentTierConfig;
};
