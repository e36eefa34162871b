// A card with one part of a reward on it: the big one that rises from a case or stands in the modal of a purchase, and
// the small ones that list what has come so far.
#pragma once
#include <functional>

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "game/features/rewards/screens/RewardPart.h"

class Image;
class Looks;
class ProgressBarBangup;
class RarityColor;
class Text;
class WatchVideoButtonController;

class MysteryRewardController : public Component {
public:
    using AdRewardClaimed = std::function<void(const RewardedItem&)>;
    static void describe(TypeDescription<MysteryRewardController>& type);

    // All at once, as it is in the end.
    void setData(const RewardPart& part, AdRewardClaimed adRewardClaimedCallback = {});
    const std::optional<RewardPart>& rewardItem() const { return shown; }
    void markAsNew(bool isNew);

    // After `setData`: the amount counts up from nothing, and the bar fills by it.
    void rollUp(float delay, float seconds);
    void setItemQuantity(std::string text);

private:
    void loadPicture();
    void showProgress(std::int64_t owned);
    void offerVideo(const std::string& mysteryRewardId, AdRewardClaimed onClaimed);

    Ref<Looks> looks;
    Ref<RarityColor> rarityColor;
    Ref<Image> itemImage;
    Ref<Text> itemName, itemQuantity, rarityLabel, shardAmount;
    Ref<ProgressBarBangup> progressBarBangup;
    Ref<WatchVideoButtonController> watchAndEarnController;
    bool isReviewItem = false;

    std::optional<RewardPart> shown;
    std::optional<RewardPart::Progress> progress;
    int pictureRequest = 0;
};
