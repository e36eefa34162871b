/*
 * Turns opened, awarded and viewed rewards into analytics events. For a case, reportGivenItems
 * decides whether the opening counts at all and passes its items one by one to reportOpened, which
 * sends an event for each thing in an item. Cue balls given without a case go through
 * reportAwardedCueBall, and both ways build their cue ball fields with the same helper. Claims and
 * views are also offered to a second, time-based event that is meant to be sent once.
 */
#include "game/features/rewards/screens/RewardAnalytics.h"

#include "engine/data/Culture.h"
#include "engine/types/EnumName.h"
#include "game/core/text/StringExtensions.h"
#include "game/features/analytics/api/UsageAnalytics.h"

namespace RewardAnalytics {

namespace {

using GameAnalyticsUtils::Name, GameAnalyticsUtils::Key, GameAnalyticsUtils::Word, GameAnalyticsUtils::Mode;

constexpr int earlyHours = 4;

void reportOnceIfEarly(const std::string& eventName) {
    GameAnalyticsUtils::sendUniqueTimeBasedAnalyticsEventIfNecessary(
        eventName, GameAnalyticsUtils::getEventThreshold(eventName, earlyHours));
}

std::string bagNameOf(const OpenMysteryRewardsLoadData& opening) {
    return opening.mysteryBagType ? enumName(*opening.mysteryBagType) : "N/A";
}

// Looks for the word anywhere in the source, so one source can match several words. In
// reportOpened the same metadata is then stored under the id of each.
bool comesFrom(const OpenMysteryRewardsLoadData& opening, const char* source) {
    return opening.rewardSource.find(source) != std::string::npos;
}

AnalyticsParameters cueBallFields(const CueBallCardPack& pack, const std::string& bag, const std::string& location) {
    return {{Key::BAG_TYPE, bag},
            {Key::CUE_BALL, pack.cueBall},
            {Key::REWARD_AMOUNT, pack.count},
            {Key::LOCATION_OPENED, location}};
}

}  // namespace

void reportGivenItems(const OpenMysteryRewardsLoadData& opening) {
    if (opening.rewardedItems.empty()) return;
    const bool isAward = opening.rewardSource != Word::STORE && opening.sendAnalytics;
    // A case from the store, or one with analytics turned off, is still reported item by item if
    // its bag was earned immediately. The award event further down is not sent for it.
    if (!isAward && !opening.immediatelyEarnedBag) return;
    for (const RewardedItem& item : opening.rewardedItems) reportOpened(opening, item);
    const std::string& location = opening.locationOpened;
    // Sent once for the opening, however many items it holds, and whatever the case of the letters
    // in the location.
    if (isAward && (equalIgnoringCase(location, Mode::TOURNAMENT) || equalIgnoringCase(location, Mode::BATTLE)))
        postAnalytics(Name::AWARD_BAG,
                      {{Key::SOURCE, location}, {Key::TYPE, ToUpperCaseFirstChar(bagNameOf(opening))}});
}

void reportOpened(const OpenMysteryRewardsLoadData& opening, const RewardedItem& item) {
    AnalyticsParameters fields{{Key::BAG_TYPE, bagNameOf(opening)},
                               {Key::LOCATION_OPENED, opening.locationOpened},
                               {Key::SOURCE, opening.rewardSource}};
    if (comesFrom(opening, Word::FEATURED_OFFER)) fields.set(Key::FEATURED_OFFER_ID, opening.analyticsMetaData);
    if (comesFrom(opening, Word::TOURNAMENT)) fields.set(Key::TOURNAMENT_ID, opening.analyticsMetaData);
    // Captures the fields by reference and overwrites the three reward entries at each call, while
    // those of the opening stay. An item with 3 cards of one cue, 500 coins and no premium sends
    // two claims: the cue with 3, then the coins with 500.
    const auto report = [&](const std::string& type, const std::string& what, std::int64_t amount) {
        // Most items fill only some of their amounts; those at zero send nothing.
        if (amount <= 0) return;
        fields.set(Key::REWARD_TYPE, type);
        fields.set(Key::REWARD_ITEM, what);
        fields.set(Key::REWARD_AMOUNT, amount);
        postAnalytics("claim-bag-rewards", fields);
        reportOnceIfEarly(Name::CLAIM_BAG_REWARDS_X);
    };
    report("rewardSeasonPoints", Key::REWARD_SEASON_POINTS, item.rewardSeasonPoints);
    report(Key::CHECKPOINT_CHALLENGE_TOKEN, Key::CHECKPOINT_CHALLENGE_TOKEN_IN, item.checkpointChallengeToken);
    report(Key::LUCKY_SHOT, Key::LUCKY_SHOT_IN, item.luckyShots);
    for (const CueBallCardPack& pack : item.cueBallCardPacks) {
        report(Word::CUE_BALL, pack.cueBall, pack.count);
        // A cue ball is reported twice, as a claimed reward like the rest and as an acquired ball
        // with fields of its own. The second report doesn't pass through the check of the amount.
        AnalyticsParameters ball = cueBallFields(pack, bagNameOf(opening), opening.locationOpened);
        // Both ids get the same value, the metadata of the opening.
        if (comesFrom(opening, Word::TOURNAMENT))
            for (const char* name : {Key::TOURNAMENT_ID, Key::EVENT_ID}) ball.set(name, opening.analyticsMetaData);
        postAnalytics(Name::ACQUIRE_BALL, ball);
    }
    for (const CueCardPack& pack : item.cueCardPacks) report(Word::CUE, pack.cue, pack.count);
    report(Word::CURRENCY, Key::VIRTUAL_CURRENCY, item.virtualCoins);
    report(Word::CURRENCY, Key::PREMIUM_CURRENCY, item.premium);
}

void reportAwardedCueBall(const CueBallCardPack& pack, const std::string& locationAwarded,
                          const std::string& checkpointChallengeId) {
    // Used only if the caller names no location. It depends on where the player is now: lucky shot
    // has its own word, and anything else counts as the store.
    const std::string usual =
        GameAnalyticsUtils::getLocationName() == Mode::LUCKY_SHOT ? Word::CORVANE_SHOT : Word::STORE;
    GameAnalyticsUtils::report(Name::ACQUIRE_BALL, [&](AnalyticsEvent::Parameters& data) {
        data.addDictionary(cueBallFields(pack, "N/A", locationAwarded.empty() ? usual : locationAwarded));
        // Tests the location that was passed in, not the usual one put in its place, since the id
        // has a meaning only for a checkpoint challenge.
        if (locationAwarded == Word::CHECKPOINT_CHALLENGE)
            GameAnalyticsUtils::fillCheckpointChallengeFields(checkpointChallengeId, data);
    });
}

// The first event goes out at every view; the second is left to the check for early events.
void reportViewed(const std::string& itemName, const std::string& itemType) {
    postAnalytics(Name::VIEW_STORE_ITEM, {{Key::ITEM_NAME, itemName}, {Key::ITEM_TYPE, itemType}});
    reportOnceIfEarly(Name::VIEW_STORE_ITEM_X);
}

}  // namespace RewardAnalytics
