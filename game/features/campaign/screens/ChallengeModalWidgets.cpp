/*
 * Looks up the reward of a star and fills the three widgets that make up a challenge's modal: a
 * goal row, the recommended equipment and the winnings after a game. Each widget is driven from
 * outside through SetData, which writes the texts and pictures and hides the parts that have
 * nothing to show. Only the winnings run on after the call, as their coins are counted up by a
 * delayed tween.
 */
#include "game/features/campaign/screens/ChallengeModalWidgets.h"

#include "engine/canvas/Figures.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/WebImage.h"

// The key joins a prefix and the star: star 2 reads eventWin2 the first time and replayWin2 later.
// A missing key, or an id for which the reward service has no item, ends in null instead of an
// error.
std::shared_ptr<IReward> rewardOfStar(const CampaignChallengeConfig& config, int star, bool isNew) {
    const std::string* const id = config.rewards.find((isNew ? "eventWin" : "replayWin") + std::to_string(star));
    const auto item = id ? service<RewardServiceApi>().rewardItemFromRewardId(*id) : nullptr;
    return item ? RewardUtil::GetReward(*item) : nullptr;
}

// ---- CampaignObjectiveWidget ----

void CampaignObjectiveWidget::describe(TypeDescription<CampaignObjectiveWidget>& type) {
    using C = CampaignObjectiveWidget;
    type.name("CampaignObjectiveWidget")
        .base<Component>()
        .field("descriptionText", &C::descriptionText, required)
        .field("star", &C::star, required)
        .field("globalRewardImage", &C::globalRewardImage, required);
}

void CampaignObjectiveWidget::SetData(const std::string& description, bool showStar) {
    descriptionText->setText(description);
    star->setSprite(starSprite(showStar));
}

void CampaignObjectiveWidget::SetRewardItem(std::shared_ptr<IReward> reward) {
    globalRewardImage->setData(std::move(reward));
}

// ---- CampaignRecommendedStatsWidget ----

using Recommended = CampaignRecommendedStatsWidget;

// No field is marked as required because a stat has either a slider or a ring, and show tests
// those two before use. It uses container and quantityField untested, so both must be bound.
void Recommended::Stat::describe(TypeDescription<Stat>& type) {
    type.field("container", &Stat::container)
        .field("quantityField", &Stat::quantityField)
        .field("slider", &Stat::slider)
        .field("ring", &Stat::ring);
}

void CampaignRecommendedStatsWidget::describe(TypeDescription<CampaignRecommendedStatsWidget>& type) {
    type.name("CampaignRecommendedStatsWidget")
        .base<Component>()
        .field("cueStats", &Recommended::cueStats)
        .field("cueBallStats", &Recommended::cueBallStats);
}

// The values are matched to the bound stats by position, so the order in these lists must stay
// that of the bound lists. Absent stats fall back to a default-constructed set.
void CampaignRecommendedStatsWidget::SetData(const CampaignChallengeConfig::MetaData& metaData) {
    const auto cue = metaData.cueStats.value_or(CampaignChallengeConfig::CueStats());
    const auto ball = metaData.cueBallStats.value_or(CampaignChallengeConfig::CueBallStats());
    // Both groups are shown before their results are joined. Calling show inside the condition
    // would skip the second group whenever the first had something, leaving its old values on
    // screen.
    const bool hasCue = show(cueStats, {cue.power, cue.spin, cue.stickAngle}, 100);
    const bool hasBall = show(cueBallStats, {ball.cueBallLine, ball.bank, ball.kick, ball.carom, ball.combo}, 10);
    object().setActive(hasCue || hasBall);
}

// The stats of one group share a parent. True when any shows.
bool CampaignRecommendedStatsWidget::show(const std::vector<Stat>& stats, const std::vector<int>& values, float most) {
    // A power of 80 out of 100 fills 0.8 of the slider or ring, and a stat of 0 is hidden. There
    // may be fewer stats than values, but one more makes at() throw.
    for (std::size_t index = 0; const Stat& stat : stats) {
        const int value = values.at(index++);
        stat.container->setActive(value > 0);
        stat.quantityField->setText(std::to_string(value));
        if (stat.slider) stat.slider->setValue(static_cast<float>(value) / most);
        if (stat.ring) stat.ring->setFillAmount(static_cast<float>(value) / most);
    }
    // This looks at the values, not at the widgets, so a positive value without a bound stat still
    // keeps the group visible. The group must hold at least one stat, since its parent is reached
    // through the first.
    const bool anyShows = std::ranges::max(values) > 0;
    stats.front().container->parent()->setActive(anyShows);
    return anyShows;
}

// ---- CampaignPostGameRewardsWidget ----

using Won = CampaignPostGameRewardsWidget;

void CampaignPostGameRewardsWidget::describe(TypeDescription<CampaignPostGameRewardsWidget>& type) {
    type.name("CampaignPostGameRewardsWidget")
        .base<Component>()
        .field("coinsEarnedRow", &Won::coinsEarnedRow, required)
        .field("caseEarnedRow", &Won::caseEarnedRow, required)
        .field("coinsEarned", &Won::coinsEarned, required)
        .field("caseEarned", &Won::caseEarned, required)
        .field("caseIcon", &Won::caseIcon, required)
        .field("secondsBeforeCounting", &Won::secondsBeforeCounting)
        .field("secondsAStar", &Won::secondsAStar);
}

void CampaignPostGameRewardsWidget::SetData(const ProcessedCampaignRewards& rewardResults, int starsEarned) {
    int coins = 0;
    // Coins may be spread over several items and are shown as one sum.
    for (const RewardedItem& item : rewardResults.rewardedItems) coins += item.virtualCoins;
    const std::optional<BagType> bagType = rewardResults.bagType;
    object().setActive(coins > 0 || bagType);
    coinsEarnedRow->setActive(coins > 0);
    caseEarnedRow->setActive(bagType.has_value());
    if (coins > 0) countCoins(coins, starsEarned);
    // Without a case its row is already hidden, and there is no type to name or picture to fetch.
    if (!bagType) return;
    caseEarned->setText(localized("campaign.caseAwarded", {{"type", BagTypeUtil::getBagTypeDisplayName(*bagType)}}));
    caseIcon->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(*bagType)).done();
}

// Once the stars have come.
void CampaignPostGameRewardsWidget::countCoins(int coins, int starsEarned) {
    // The tween calls this again after countCoins has returned, so it captures the widget and no
    // local variable.
    const auto write = [this](int amount) {
        coinsEarned->setText(localized("campaign.coinsAwarded", {{"amount", localizedNumber(amount)}}));
    };
    // Zero is written at once, since the count starts only after the delay and the row would show
    // its previous text until then.
    write(0);
    // The count takes a tenth of a second a coin, held between 0.5 and 2 seconds: 3 coins take
    // 0.5, 12 take 1.2 and 100 take 2. With the default timings, three stars delay it by 3.5 + 3 *
    // 0.5 = 5 seconds.
    tweenFrom(*this, 0, coins, std::clamp(static_cast<float>(coins) * 0.1f, 0.5f, 2.f), write,
              {.delay = secondsBeforeCounting + secondsAStar * static_cast<float>(starsEarned)});
}
