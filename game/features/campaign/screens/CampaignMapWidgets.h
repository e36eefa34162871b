// What both forms of the campaign's map are made of: the levels' cards and the challenges' nodes.
#pragma once
#include <functional>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"

class Image;
class ProfilePicController;
class Slider;
class Text;
class WebImage;

// A level with its stars, or with the offer to claim its case.
class SoloLevelItemController : public Component {
public:
    static void describe(TypeDescription<SoloLevelItemController>& type);
    std::function<void()> getLevelPressedHandler, claimLevelCompleteReward;

    void setData(const CampaignProgressionItem& level);
    void setSelected(bool isSelected);

private:
    void onPressed();

    Ref<Text> levelText, rangeText, descriptionText, progressQuantity;
    Ref<Slider> progressSlider;
    Ref<WebImage> rewardIcon;
    bool hasRewardToClaim = false;
};

// A challenge as a numbered ball: its stars, the case that it holds, and the player's picture where he stands.
class ChallengeSelectChallengeNodeUIWidget : public Component {
public:
    static void describe(TypeDescription<ChallengeSelectChallengeNodeUIWidget>& type);
    std::function<void()> onClicked;

    void setData(const CampaignChallengeConfig& config, bool isVisiting);

private:
    void setChestImage(const CampaignChallengeConfig& config);
    void press();

    Ref<Text> numberText;
    std::vector<Ref<Image>> stars;
    Ref<WebImage> chest;
    Ref<ProfilePicController> avatar;
};
