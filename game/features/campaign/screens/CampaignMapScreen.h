// What both forms of the campaign's map do: they choose the level to begin with, greet the player there, hand out what
// levels have earned, and open challenges. A subclass lays out the nodes.
#pragma once
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class ScrollView;
class SoloLevelItemController;
class Template;
class Text;

class CampaignMapScreen : public UIScreen, public IDeepLinkTarget {
public:
    static void describe(TypeDescription<CampaignMapScreen>& type);
    static std::string getLevelBadgeUnlockKey(const std::string& levelId);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void processDeepLink() override;

protected:
    using Level = std::shared_ptr<CampaignProgressionItem>;
    using Challenge = std::shared_ptr<CampaignChallengeConfig>;

    // Shows the challenges of one level, in their order.
    virtual void showChallenges(const std::vector<Challenge>& challenges) = 0;
    virtual Challenge challengeOfLink(const std::string& parameter) const = 0;
    virtual void selectLevel(Level level);
    void onLevelPressed(const Level& level);
    void openChallenge(const Challenge& challenge);

    std::vector<Level> levels;
    Level selectedLevel;
    Challenge visiting;  // where the player stands; none when all have a star
    bool levelSelectShowing = true;

private:
    void createLevelItems();
    Challenge takeLinkedChallenge() const;
    Level levelToBeginWith();
    Level levelOf(const CampaignChallengeConfig& challenge) const;
    void showLevel(const Level& level);
    void showChallengesOf(int level);

    Task<> greet();
    Task<> showSeenAlert(Level level);
    Task<> showLevelLockedModal(Level level);
    Task<> playBadgeUnlockedFlourish(Level level);
    Task<> claimLevelCompleteReward(Level level, Ref<SoloLevelItemController> item);

    Ref<Text> levelHeaderText, levelNameText;
    Ref<Image> scenery;
    Ref<ScrollView> levelList;
    std::shared_ptr<Template> levelItemTemplate;
    std::vector<Ref<SoloLevelItemController>> levelItems;  // as `levels`
    Level lockedLevelAhead;                                // the one that he would have come to
};
