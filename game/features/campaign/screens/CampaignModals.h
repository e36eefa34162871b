// The campaign's small modals. CampaignLoadData.h says what each is opened with.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class CampaignObjectiveWidget;
class GlobalRewardImage;
class Image;
class Text;
class WebImage;

// The goals of the challenge on the table.
class CampaignObjectivesModalController : public UIScreen {
public:
    static void describe(TypeDescription<CampaignObjectivesModalController>& type);
    void afterLoad() override;

private:
    Ref<Text> challengeNo, challengeDescription;
    std::vector<Ref<CampaignObjectiveWidget>> objectives;
};

// What a challenge that he hasn't reached would bring.
class CampaignModalLockedController : public UIScreen {
public:
    static void describe(TypeDescription<CampaignModalLockedController>& type);
    void afterLoad() override;

private:
    Ref<Text> challengeNo, wayToOpenText;
    std::vector<Ref<GlobalRewardImage>> rewards;
};

class BadgeUnlockedRevealScreen : public UIScreen {
public:
    static void describe(TypeDescription<BadgeUnlockedRevealScreen>& type);
    void afterLoad() override;

private:
    Ref<Text> nameText, levelText;
    Ref<WebImage> badgeImage;
};

class CampaignChallengeLevelUnlockedUIController : public UIScreen {
public:
    static void describe(TypeDescription<CampaignChallengeLevelUnlockedUIController>& type);
    void afterLoad() override;

private:
    Ref<Text> levelText, nameText;
    Ref<Image> scenery;
};
