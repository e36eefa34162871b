// The parts of a challenge's modal: a goal, the equipment that helps, and what a play has won.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/features/campaign/api/CampaignLoadData.h"

class GlobalRewardImage;
class Image;
class Ring;
class Slider;
class Text;
class WebImage;
struct IReward;

// For its first time or for a later one; null where the challenge or the catalogue has none.
std::shared_ptr<IReward> rewardOfStar(const CampaignChallengeConfig& config, int star, bool isNew);

class CampaignObjectiveWidget : public Component {
public:
    static void describe(TypeDescription<CampaignObjectiveWidget>& type);
    void SetData(const std::string& description, bool showStar);
    void SetRewardItem(std::shared_ptr<IReward> reward);  // none hides it

private:
    Ref<Text> descriptionText;
    Ref<Image> star;
    Ref<GlobalRewardImage> globalRewardImage;
};

// Only what matters shows, and nothing of it when nothing does.
class CampaignRecommendedStatsWidget : public Component {
public:
    static void describe(TypeDescription<CampaignRecommendedStatsWidget>& type);
    void SetData(const CampaignChallengeConfig::MetaData& metaData);

private:
    struct Stat {
        static void describe(TypeDescription<Stat>& type);
        Ref<Object> container;
        Ref<Text> quantityField;
        Ref<Slider> slider;  // one of these two
        Ref<Ring> ring;
    };
    static bool show(const std::vector<Stat>& stats, const std::vector<int>& values, float most);

    std::vector<Stat> cueStats;      // power, spin, angle
    std::vector<Stat> cueBallStats;  // line, bank, kick, carom, combo
};

class CampaignPostGameRewardsWidget : public Component {
public:
    static void describe(TypeDescription<CampaignPostGameRewardsWidget>& type);
    void SetData(const ProcessedCampaignRewards& rewardResults, int starsEarned);

private:
    void countCoins(int coins, int starsEarned);

    Ref<Object> coinsEarnedRow, caseEarnedRow;
    Ref<Text> coinsEarned, caseEarned;
    Ref<WebImage> caseIcon;
    float secondsBeforeCounting = 3.5f, secondsAStar = 0.5f;
};
