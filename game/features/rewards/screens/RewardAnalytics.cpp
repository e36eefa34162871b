#include "game/features/rewards/screens/RewardAnalytics.h"

#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "game/core/text/StringExtensions.h"
#include "game/features/analytics/api/UsageAnalytics.h"

namespace RewardAnalytics {

namespace {

constexpr int earlyHours = 4;

void reportOnceIfEarly(const std::string& eventName) {
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(
        eventName, GameAnalyticsUtils::getEventThreshold(eventName, earlyHours));
}

std::string bagNameOf(const OpenMysteryRewardsLoadData& opening) {
    return opening.mysteryBagType ? enumName(*opening.mysteryBagType) : "N/A";
}

bool comesFrom(const OpenMysteryRewardsLoadData& opening, const char* source) {
    return opening.rewardSource.find(source) != std::string::npos;
}

AnalyticsParameters cueBallFields(const CueBallCardPack& pack, const std::string& bag, const std::string& location) {
    return {
        {"BAG_TYPE", bag}, {"CUE_BALL", pack.cueBall}, {"REWARD_AMOUNT", pack.count}, {"LOCATION_OPENED", location}};
}

}  // namespace

void reportGivenItems(const OpenMysteryRewardsLoadData& opening) {
    if (opening.rewardedItems.empty()) return;
    const bool isAward = opening.rewardSource != "store" && opening.sendAnalytics;
    if (!isAward && !opening.immediatelyEarnedBag) return;
    for (const RewardedItem& item : opening.rewardedItems) reportOpened(opening, item);
    const std::string& location = opening.locationOpened;
    if (isAward && (equalIgnoringCase(location, "tournament") || equalIgnoringCase(location, "battle")))
        postAnalytics("award-bag", {{"SOURCE", location}, {"TYPE", ToUpperCaseFirstChar(bagNameOf(opening))}});
}

void reportOpened(const OpenMysteryRewardsLoadData& opening, const RewardedItem& item) {
    AnalyticsParameters fields{{"BAG_TYPE", bagNameOf(opening)},
                               {"LOCATION_OPENED", opening.locationOpened},
                               {"SOURCE", opening.rewardSource}};
    if (comesFrom(opening, "featured-offer")) fields.set("FEATURED_OFFER_ID", opening.analyticsMetaData);
    if (comesFrom(opening, "tournament")) fields.set("TOURNAMENT_ID", opening.analyticsMetaData);
    const auto report = [&](const std::string& type, const std::string& what, std::int64_t amount) {
        if (amount <= 0) return;
        fields.set("REWARD_TYPE", type);
        fields.set("REWARD_ITEM", what);
        fields.set("REWARD_AMOUNT", amount);
        postAnalytics("claim-bag-rewards", fields);
        reportOnceIfEarly("claim-bag-rewards-x");
    };
    report("rewardSeasonPoints", "REWARD_SEASON_POINTS", item.rewardSeasonPoints);
    report("ENERGY", "CHECKPOINT_CHALLENGE_TOKEN_IN", item.checkpointChallengeToken);
    report("LUCKY_SHOT", "LUCKY_SHOT_IN", item.luckyShots);
    for (const CueBallCardPack& pack : item.cueBallCardPacks) {
        report("cue_ball", pack.cueBall, pack.count);
        AnalyticsParameters ball = cueBallFields(pack, bagNameOf(opening), opening.locationOpened);
        if (comesFrom(opening, "tournament"))
            for (const char* name : {"TOURNAMENT_ID", "EVENT_ID"}) ball.set(name, opening.analyticsMetaData);
        postAnalytics("acquire-ball", ball);
    }
    for (const CueCardPack& pack : item.cueCardPacks) report("cue", pack.cue, pack.count);
    report("currency", "VIRTUAL_CURRENCY", item.virtualCoins);
    report("currency", "PREMIUM_CURRENCY", item.premium);
}

void reportAwardedCueBall(const CueBallCardPack& pack, const std::string& locationAwarded,
                          const std::string& checkpointChallengeId) {
    const std::string usual = GameAnalyticsUtils::getLocationName() == "lucky-shot" ? "corvane-shot" : "store";
    GameAnalyticsUtils::report("acquire-ball", [&](AnalyticsEvent::Parameters& data) {
        data.addDictionary(cueBallFields(pack, "N/A", locationAwarded.empty() ? usual : locationAwarded));
        if (locationAwarded == "side_event")
            GameAnalyticsUtils::fillCheckpointChallengeFields(checkpointChallengeId, data);
    });
}

void reportViewed(const std::string& itemName, const std::string& itemType) {
    postAnalytics("view-store-item", {{"ITEM_NAME", itemName}, {"ITEM_TYPE", itemType}});
    reportOnceIfEarly("view-store-item-x");
}

}  // namespace RewardAnalytics
