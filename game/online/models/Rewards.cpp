// What rewards hold, and why they were granted.
#include <algorithm>

#include "engine/data/Utf.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignUtils.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/MysteryBagConfig.h"
#include "game/online/models/PromoCodeConfig.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardDefns.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardInstance.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"

namespace {

// Counts the amounts above zero and does not add them up: {500, 0, 3} gives 2. Zero and negative
// amounts count as nothing held.
int countPositive(std::initializer_list<int> amounts) {
    // The algorithm returns the range's signed difference type, which is narrowed here to the int
    // that the callers add up.
    return static_cast<int>(std::ranges::count_if(amounts, [](int amount) { return amount > 0; }));
}

// The currencies that all three kinds of bundle count.
template<class Bundle>
int countCurrencies(const Bundle& bundle) {
    // The fields are found by name at compile time, so a bundle that lacks one of these ten fails
    // to build. Amounts that not all three bundles have, such as ticketCapacity, must be added by
    // the caller. A bundle with 500 virtualCoins and 2 luckyShots gives 2 here, not 502.
    return countPositive({bundle.virtualCoins, bundle.premium, bundle.tickets, bundle.ticketsH2H, bundle.ticketsBattle,
                          bundle.ticketsTournament, bundle.rewardSeasonPoints, bundle.checkpointChallengeToken,
                          bundle.luckyShots, bundle.guildPoints});
}

// Counts each list entry by itself, unlike the currencies, where any positive amount counts once.
// Two packs of the same kind therefore add 2.
template<class... List>
int countItems(const List&... lists) {
    // A fold over + has no value for an empty parameter pack, so at least one list must be passed.
    // Lists of 2, 0 and 1 entries give 3.
    return static_cast<int>((lists.size() + ...));
}

}  // namespace

// The pattern of all the describe functions below: a text name is paired with a pointer to the
// member it fills. The text is separate from the C++ name, so renaming a member leaves the data
// format alone, while editing the text changes it.
void RewardItem::describe(TypeDescription<RewardItem>& type) {
    // The JSON key "virtual" is a C++ keyword and cannot name a member, which is why virtualCoins
    // carries a jsonName of its own.
    type.field("id", &RewardItem::id)
        .field("virtualCoins", &RewardItem::virtualCoins, jsonName("virtual"))
        .field("premium", &RewardItem::premium)
        .field("tickets", &RewardItem::tickets)
        .field("ticketCapacity", &RewardItem::ticketCapacity)
        .field("ticketsH2H", &RewardItem::ticketsH2H)
        .field("ticketsBattle", &RewardItem::ticketsBattle)
        .field("ticketsTournament", &RewardItem::ticketsTournament)
        .field("rewardSeasonPoints", &RewardItem::rewardSeasonPoints)
        .field("checkpointChallengeToken", &RewardItem::checkpointChallengeToken)
        .field("luckyShots", &RewardItem::luckyShots)
        .field("cuePackIds", &RewardItem::cuePackIds)
        .field("cueBallPackIds", &RewardItem::cueBallPackIds)
        .field("tablePackIds", &RewardItem::tablePackIds)
        .field("unlocks", &RewardItem::unlocks)
        .field("rewardSeasonStageUnlocks", &RewardItem::rewardSeasonStageUnlocks)
        .field("watchAndEarnPlacement", &RewardItem::watchAndEarnPlacement)
        .field("skipTime", &RewardItem::skipTime)
        .field("guildPoints", &RewardItem::guildPoints)
        .field("metadata", &RewardItem::metadata);
}

// The ranges are optional and the amounts plain ints, so a missing range can be told from one of 0
// to 0, while an amount that was never set looks like 0.
void RewardItem::MetaData::describe(TypeDescription<MetaData>& type) {
    type.field("virtualRange", &MetaData::virtualRange)
        .field("premiumRange", &MetaData::premiumRange)
        .field("rewardSeasonPointRange", &MetaData::rewardSeasonPointRange)
        .field("guildPointsRange", &MetaData::guildPointsRange)
        .field("virtualAmount", &MetaData::virtualAmount)
        .field("premiumAmount", &MetaData::premiumAmount)
        .field("rewardSeasonPointAmount", &MetaData::rewardSeasonPointAmount)
        .field("guildPointsAmount", &MetaData::guildPointsAmount)
        .field("ballPercentage", &MetaData::ballPercentage);
}

// Used through the four optional ranges of the metadata, so a change of these two keys touches all
// of them.
void RewardItem::MetaData::Range::describe(TypeDescription<Range>& type) {
    type.field("min", &Range::min).field("max", &Range::max);
}

// The requirements stay one string here; nothing in this record takes them apart.
void ProgressiveRewardTrack::describe(TypeDescription<ProgressiveRewardTrack>& type) {
    type.field("id", &ProgressiveRewardTrack::id)
        .field("requirements", &ProgressiveRewardTrack::requirements)
        .field("rewardIds", &ProgressiveRewardTrack::rewardIds);
}

// Currencies count once per kind and packs once per id, while a season stage unlock, a skip time
// and a placement add at most one each. With 100 virtualCoins, 5 tickets, two cuePackIds and a
// skip time, the sum is 2 + 0 + 2 + 1 + 0 = 5. The unlocks list, ticketCapacity and metadata add
// nothing.
int RewardItem::getNumberOfRewards() const {
    // The parentheses matter: + binds tighter than >, so without them the whole sum would become
    // one comparison. The bool then adds 0 or 1.
    return countCurrencies(*this) + (rewardSeasonStageUnlocks > 0) +
           countItems(cuePackIds, cueBallPackIds, tablePackIds) + skipTime.has_value() +
           !isBlank(watchAndEarnPlacement);
}

// Packs are full objects here, under keys such as cueCardPacks, where RewardItem has lists of ids
// under cuePackIds. The two formats are not interchangeable.
void RewardInstance::describe(TypeDescription<RewardInstance>& type) {
    type.field("id", &RewardInstance::id)
        .field("virtualCoins", &RewardInstance::virtualCoins, jsonName("virtual"))
        .field("premium", &RewardInstance::premium)
        .field("trophies", &RewardInstance::trophies)
        .field("tickets", &RewardInstance::tickets)
        .field("ticketsH2H", &RewardInstance::ticketsH2H)
        .field("ticketsBattle", &RewardInstance::ticketsBattle)
        .field("ticketsTournament", &RewardInstance::ticketsTournament)
        .field("rewardSeasonPoints", &RewardInstance::rewardSeasonPoints)
        .field("checkpointChallengeToken", &RewardInstance::checkpointChallengeToken)
        .field("luckyShots", &RewardInstance::luckyShots)
        .field("cueCardPacks", &RewardInstance::cueCardPacks)
        .field("cueBallCardPacks", &RewardInstance::cueBallCardPacks)
        .field("tablePacks", &RewardInstance::tablePacks)
        .field("attributes", &RewardInstance::attributes)
        .field("watchAndEarnPlacement", &RewardInstance::watchAndEarnPlacement)
        .field("skipTime", &RewardInstance::skipTime)
        .field("guildPoints", &RewardInstance::guildPoints);
}

// The nested object may leave out its bag type, and the optional keeps that visible to the reader
// of the record.
void RewardInstance::Attributes::describe(TypeDescription<Attributes>& type) {
    type.field("bagType", &Attributes::bagType);
}

// The trophies are read but left out of the sum: 50 trophies, 10 premium and one table pack give 1
// + 1 + 0 + 0 = 2. A placement of blanks alone adds nothing.
int RewardInstance::getNumberOfRewards() const {
    return countCurrencies(*this) + countItems(cueCardPacks, cueBallCardPacks, tablePacks) + skipTime.has_value() +
           !isBlank(watchAndEarnPlacement);
}

// A member with no line here takes no part in JSON, as with watchAndEarnReward, which code has to
// fill in. Nothing checks the list against the struct, so a new field must be added by hand.
void RewardedItem::describe(TypeDescription<RewardedItem>& type) {
    type.field("id", &RewardedItem::id)
        .field("virtualCoins", &RewardedItem::virtualCoins, jsonName("virtual"))
        .field("premium", &RewardedItem::premium)
        .field("tickets", &RewardedItem::tickets)
        .field("ticketCapacity", &RewardedItem::ticketCapacity)
        .field("ticketsH2H", &RewardedItem::ticketsH2H)
        .field("ticketsBattle", &RewardedItem::ticketsBattle)
        .field("ticketsTournament", &RewardedItem::ticketsTournament)
        .field("rewardSeasonPoints", &RewardedItem::rewardSeasonPoints)
        .field("checkpointChallengeToken", &RewardedItem::checkpointChallengeToken)
        .field("luckyShots", &RewardedItem::luckyShots)
        .field("cueCardPacks", &RewardedItem::cueCardPacks)
        .field("cueBallCardPacks", &RewardedItem::cueBallCardPacks)
        .field("tablePacks", &RewardedItem::tablePacks)
        .field("attributes", &RewardedItem::attributes)
        .field("mysteryRewardId", &RewardedItem::mysteryRewardId)
        .field("skipTime", &RewardedItem::skipTime)
        .field("guildPoints", &RewardedItem::guildPoints);
}

// The id has the same 64-bit type as the one in RewardGrant, so a claim can be matched to its
// grant without narrowing.
void ClaimedRewardGrant::describe(TypeDescription<ClaimedRewardGrant>& type) {
    type.field("grantId", &ClaimedRewardGrant::grantId).field("rewardedItem", &ClaimedRewardGrant::rewardedItem);
}

// The time is optional and the items a list, so an answer can bring a next claim time with no
// items, or items with no time.
void TimedReward::describe(TypeDescription<TimedReward>& type) {
    type.field("nextClaimTime", &TimedReward::nextClaimTime).field("rewardedItems", &TimedReward::rewardedItems);
}

// The reward is nested under its own key, and it goes through the description of RewardedItem,
// including the "virtual" key.
void ReferralCodeResult::describe(TypeDescription<ReferralCodeResult>& type) {
    type.field("referrerUserId", &ReferralCodeResult::referrerUserId)
        .field("rewardedItem", &ReferralCodeResult::rewardedItem);
}

// The bag type is an enum and travels by its registered names, while the tier and the number of
// cards are plain ints.
void BagReward::describe(TypeDescription<BagReward>& type) {
    type.field("bagType", &BagReward::bagType)
        .field("tier", &BagReward::tier)
        .field("numCueCards", &BagReward::numCueCards);
}

// All three are plain strings that start out empty, so a context need fill in only those that
// apply to its ad.
void RewardContext::describe(TypeDescription<RewardContext>& type) {
    type.field("checkpointChallengeId", &RewardContext::checkpointChallengeId)
        .field("mysteryRewardId", &RewardContext::mysteryRewardId)
        .field("adLocation", &RewardContext::adLocation);
}

// Counts the ticketCapacity and a mysteryRewardId, which the other two bundles do not. With 300
// virtualCoins, a ticketCapacity of 1 and three cue card packs, the sum is 1 + 1 + 3 + 0 + 0 = 5.
// What watchAndEarnReward holds is not included, so a caller that wants both must add its count.
int RewardedItem::getNumberOfRewards() const {
    return countCurrencies(*this) + (ticketCapacity > 0) + countItems(cueCardPacks, cueBallCardPacks, tablePacks) +
           skipTime.has_value() + !isBlank(mysteryRewardId);
}

// The channels, rules and tiers are types of their own, described one by one below, so their keys
// sit in nested objects and not at the top level.
void PromoCodeConfig::describe(TypeDescription<PromoCodeConfig>& type) {
    using Record = PromoCodeConfig;
    type.field("id", &Record::id)
        .field("categoryId", &Record::categoryId)
        .field("channelConfig", &Record::channelConfig)
        .field("redemptionRules", &Record::redemptionRules)
        .field("rewardTiers", &Record::rewardTiers);
}

void PromoCodeConfig::ChannelConfig::describe(TypeDescription<ChannelConfig>& type) {
    type.field("platforms", &ChannelConfig::platforms);
}

// Only carries the limits as data; applying them is left to whoever reads the record.
void PromoCodeConfig::RedemptionRules::describe(TypeDescription<RedemptionRules>& type) {
    type.field("maxUses", &RedemptionRules::maxUses)
        .field("maxAccountAge", &RedemptionRules::maxAccountAge)
        .field("cooldownTime", &RedemptionRules::cooldownTime);
}

void PromoCodeConfig::RewardTier::describe(TypeDescription<RewardTier>& type) {
    type.field("numAvailable", &RewardTier::numAvailable);
}

// The tiers come along with the index, so the answer can be read without looking up the
// configuration again.
void PromoCodeRedeemResult::describe(TypeDescription<PromoCodeRedeemResult>& type) {
    using Record = PromoCodeRedeemResult;
    type.field("rewardedItems", &Record::rewardedItems)
        .field("rewardTierIndex", &Record::rewardTierIndex)
        .field("rewardTiers", &Record::rewardTiers)
        .field("resultCode", &Record::resultCode)
        .field("locId", &Record::locId);
}

// Gives the text names by which resultCode above is read.
void describe(EnumDescription<PromoCodeRedeemResult::ResultCode>& type) {
    using enum PromoCodeRedeemResult::ResultCode;
    type.value("NONE", NONE);
}

// Keyed by bag type and not by an id, unlike the distribution below, which has both.
void MysteryBagConfig::describe(TypeDescription<MysteryBagConfig>& type) {
    type.field("bagType", &MysteryBagConfig::bagType)
        .field("durationToOpen", &MysteryBagConfig::durationToOpen)
        .field("speedupStartingCost", &MysteryBagConfig::speedupStartingCost);
}

// Cue counts are split by rarity, while the chances for cues and tables are separate percentages.
// Bag type and tier are both fields, so one type can have a record for each tier.
void MysteryBagDistribution::describe(TypeDescription<MysteryBagDistribution>& type) {
    using Record = MysteryBagDistribution;
    type.field("id", &Record::id)
        .field("bagType", &Record::bagType)
        .field("tier", &Record::tier)
        .field("cueCommonNum", &Record::cueCommonNum)
        .field("cueRareNum", &Record::cueRareNum)
        .field("cueEpicNum", &Record::cueEpicNum)
        .field("cuePercentage", &Record::cuePercentage)
        .field("tablePercentage", &Record::tablePercentage)
        .field("tableBonusPercentage", &Record::tableBonusPercentage);
}

// The preview nests in steps: rewards, then a cueBallDefn, then its cueBalls, and last the id and
// amount of a ball. Each step has its own description below.
void BagRewardPreview::describe(TypeDescription<BagRewardPreview>& type) {
    type.field("id", &BagRewardPreview::id).field("rewards", &BagRewardPreview::rewards);
}

void BagRewardPreview::CueBallDefn::describe(TypeDescription<CueBallDefn>& type) {
    type.field("cueBalls", &CueBallDefn::cueBalls);
}

// Also the entry type of the cueBalls in CueSchoolRewardDefn, so a change of these keys alters the
// format of both records.
void BagRewardPreview::CueBallDefn::Amount::describe(TypeDescription<Amount>& type) {
    type.field("id", &Amount::id).field("amount", &Amount::amount);
}

// The cue and ball parts are nested objects of their own, beside the coins, which are a plain
// field.
void BagRewardPreview::RewardDefn::describe(TypeDescription<RewardDefn>& type) {
    type.field("maxRank", &RewardDefn::maxRank)
        .field("coins", &RewardDefn::coins)
        .field("cueDefn", &RewardDefn::cueDefn)
        .field("cueBallDefn", &RewardDefn::cueBallDefn);
}

// Built like the bag preview, but its RewardDefn is a separate type with a chalkDefn in place of
// the cueBallDefn. A change to one does not reach the other.
void TournamentRewardPreview::describe(TypeDescription<TournamentRewardPreview>& type) {
    type.field("id", &TournamentRewardPreview::id).field("rewards", &TournamentRewardPreview::rewards);
}

void TournamentRewardPreview::ChalkDefn::describe(TypeDescription<ChalkDefn>& type) {
    type.field("chalks", &ChalkDefn::chalks);
}

// Shares the keys maxRank, coins and cueDefn with the bag's version by repetition only, so a
// change meant for both has to be made twice.
void TournamentRewardPreview::RewardDefn::describe(TypeDescription<RewardDefn>& type) {
    type.field("maxRank", &RewardDefn::maxRank)
        .field("coins", &RewardDefn::coins)
        .field("cueDefn", &RewardDefn::cueDefn)
        .field("chalkDefn", &RewardDefn::chalkDefn);
}

// The placement and the two award types rely on the enum descriptions that follow; mysteryBagType
// and tourType use enums declared elsewhere.
void h2HRewardsDefn::describe(TypeDescription<h2HRewardsDefn>& type) {
    type.field("id", &h2HRewardsDefn::id)
        .field("matchId", &h2HRewardsDefn::matchId)
        .field("rewardIds", &h2HRewardsDefn::rewardIds)
        .field("placementType", &h2HRewardsDefn::placementType)
        .field("place", &h2HRewardsDefn::place)
        .field("purse", &h2HRewardsDefn::purse)
        .field("mysteryBagAwardType", &h2HRewardsDefn::mysteryBagAwardType)
        .field("mysteryBagType", &h2HRewardsDefn::mysteryBagType)
        .field("tour", &h2HRewardsDefn::tour)
        .field("tourType", &h2HRewardsDefn::tourType)
        .field("pins", &h2HRewardsDefn::pins)
        .field("pinAwardType", &h2HRewardsDefn::pinAwardType)
        .field("possibleTrophiesEarned", &h2HRewardsDefn::possibleTrophiesEarned)
        .field("wasAwayTooLong", &h2HRewardsDefn::wasAwayTooLong);
}

// Values are tied to texts and not to numbers, so the order of the enumerators does not matter to
// JSON. It does matter to the default: with TIED first, a fresh record would be a tie.
void describe(EnumDescription<h2HRewardsDefn::PlacementType>& type) {
    using enum h2HRewardsDefn::PlacementType;
    type.value("WON", WON).value("LOST", LOST).value("TIED", TIED);
}

// Has no plain NONE, unlike the pins: the only other outcome is that the player had reached the
// maximum.
void describe(EnumDescription<h2HRewardsDefn::MysteryBagAwardType>& type) {
    using enum h2HRewardsDefn::MysteryBagAwardType;
    type.value("AWARDED", AWARDED).value("NONE_MAXED_OUT", NONE_MAXED_OUT);
}

// NONE and NONE_MAXED_OUT both mean that no pins came, but only the second says that a limit was
// the cause. Code that asks whether pins were won should compare with AWARDED.
void describe(EnumDescription<h2HRewardsDefn::PinAwardType>& type) {
    using enum h2HRewardsDefn::PinAwardType;
    type.value("NONE", NONE).value("AWARDED", AWARDED).value("NONE_MAXED_OUT", NONE_MAXED_OUT);
}

// The presence of cueBagType is what hasMysteryBagToClaim reports, so this key decides whether a
// bag is offered.
void BattleRewardDefn::describe(TypeDescription<BattleRewardDefn>& type) {
    using Record = BattleRewardDefn;
    type.field("id", &Record::id)
        .field("battleId", &Record::battleId)
        .field("winnerUserId", &Record::winnerUserId)
        .field("place", &Record::place)
        .field("isFinalStage", &Record::isFinalStage)
        .field("cueBagType", &Record::cueBagType);
}

void TournamentRewardDefn::describe(TypeDescription<TournamentRewardDefn>& type) {
    using Record = TournamentRewardDefn;
    type.field("id", &Record::id)
        .field("tournamentId", &Record::tournamentId)
        .field("imageURL", &Record::imageURL)
        .field("place", &Record::place)
        .field("cueBagType", &Record::cueBagType);
}

// The key is clubBagType here, not cueBagType as for battles and tournaments, so the three cannot
// share one description.
void CorvaneCupRewardDefn::describe(TypeDescription<CorvaneCupRewardDefn>& type) {
    using Record = CorvaneCupRewardDefn;
    type.field("id", &Record::id)
        .field("corvaneCupId", &Record::corvaneCupId)
        .field("place", &Record::place)
        .field("clubBagType", &Record::clubBagType);
}

// One description serves tournament, stage and battle grants, which all nest it under
// corvaneCupStats.
void CorvaneCupStats::describe(TypeDescription<CorvaneCupStats>& type) {
    type.field("score", &CorvaneCupStats::score)
        .field("prevRankMode", &CorvaneCupStats::prevRankMode)
        .field("prevRankCorvaneCup", &CorvaneCupStats::prevRankCorvaneCup);
}

// Carries the ids of the rewards only, whereas the guild records below can also bring a drawn
// reward.
void LeagueRewardDefn::describe(TypeDescription<LeagueRewardDefn>& type) {
    using Record = LeagueRewardDefn;
    type.field("id", &Record::id)
        .field("leagueId", &Record::leagueId)
        .field("rewardIds", &Record::rewardIds)
        .field("progression", &Record::progression);
}

// The reward can come whole, as a drawn instance, beside its catalogue id; the instance may be
// missing, so check it before use.
void GuildSeasonRewardDefn::describe(TypeDescription<GuildSeasonRewardDefn>& type) {
    using Record = GuildSeasonRewardDefn;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("division", &Record::division)
        .field("place", &Record::place)
        .field("reward", &Record::reward)
        .field("rewardId", &Record::rewardId);
}

// Has a division but no place, while the championship record below has a place but no division.
void GuildGrandSlamRewardDefn::describe(TypeDescription<GuildGrandSlamRewardDefn>& type) {
    using Record = GuildGrandSlamRewardDefn;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("division", &Record::division)
        .field("reward", &Record::reward)
        .field("rewardIds", &Record::rewardIds);
}

void GuildChampionshipRewardDefn::describe(TypeDescription<GuildChampionshipRewardDefn>& type) {
    using Record = GuildChampionshipRewardDefn;
    type.field("guildLeagueSeasonId", &Record::guildLeagueSeasonId)
        .field("place", &Record::place)
        .field("reward", &Record::reward)
        .field("rewardIds", &Record::rewardIds);
}

// Here the key "virtual" fills virtualCurrency, a different member name from the virtualCoins of
// the bundles.
void CueSchoolRewardDefn::describe(TypeDescription<CueSchoolRewardDefn>& type) {
    using Record = CueSchoolRewardDefn;
    type.field("id", &Record::id)
        .field("itemId", &Record::itemId)
        .field("virtualCurrency", &Record::virtualCurrency, jsonName("virtual"))
        .field("cueBagType", &Record::cueBagType)
        .field("cueTier", &Record::cueTier)
        .field("cueBalls", &Record::cueBalls);
}

// The shared part of both campaign records. Its itemId is also what getLevel works from, so a
// record without it has no level to derive.
void CampaignRewardDefn::describe(TypeDescription<CampaignRewardDefn>& type) {
    type.field("id", &CampaignRewardDefn::id)
        .field("itemId", &CampaignRewardDefn::itemId)
        .field("rewardIds", &CampaignRewardDefn::rewardIds);
}

void CampaignChallengeRewardDefn::describe(TypeDescription<CampaignChallengeRewardDefn>& type) {
    // Registers the struct under this text as one kind of CampaignRewardDefn, which lets the base
    // pointer in CampaignRewardGrant come out as the right type. The text is part of the data
    // format and has to stay even if the struct is renamed.
    type.variantOf<CampaignRewardDefn>("CampaignChallengeRewardDefn")
        .field("awardType", &CampaignChallengeRewardDefn::awardType)
        .field("starsEarned", &CampaignChallengeRewardDefn::starsEarned)
        .field("instanceId", &CampaignChallengeRewardDefn::instanceId);
}

// Replays have outcomes of their own, so a check for any win has to accept both WON and
// REPLAY_WON.
void describe(EnumDescription<CampaignChallengeRewardDefn::AwardType>& type) {
    using enum CampaignChallengeRewardDefn::AwardType;
    type.value("WON", WON).value("LOST", LOST).value("REPLAY_WON", REPLAY_WON).value("REPLAY_LOST", REPLAY_LOST);
}

// Its awardType has the same key as in the challenge record but another set of values; the
// variant's name decides which set applies.
void CampaignProgressionRewardDefn::describe(TypeDescription<CampaignProgressionRewardDefn>& type) {
    type.variantOf<CampaignRewardDefn>("CampaignProgressionRewardDefn")
        .field("awardType", &CampaignProgressionRewardDefn::awardType);
}

void describe(EnumDescription<CampaignProgressionRewardDefn::AwardType>& type) {
    using enum CampaignProgressionRewardDefn::AwardType;
    type.value("COMPLETED", COMPLETED)
        .value("DEFEATED", DEFEATED)
        .value("UNLOCKED", UNLOCKED)
        .value("POT_OF_GOLD", POT_OF_GOLD);
}

int CampaignRewardDefn::getLevel() const { return CampaignUtils::getLevel(itemId); }

// In each line the text equals the enumerator, so renaming one in the enum must leave the text
// alone, or data with the old name will no longer match.
void describe(EnumDescription<GrantReason>& type) {
    using enum GrantReason;
    type.value("levelUp", levelUp)
        .value("legacyLevelUp", legacyLevelUp)
        .value("unlockAchieved", unlockAchieved)
        .value("referralBonus", referralBonus)
        .value("sentReferralBonus", sentReferralBonus)
        .value("acceptedReferralBonus", acceptedReferralBonus)
        .value("extraLifeCreditExceeded", extraLifeCreditExceeded)
        .value("mysteryBox", mysteryBox)
        .value("h2hMatch", h2hMatch)
        .value("leagueComplete", leagueComplete)
        .value("tournamentComplete", tournamentComplete)
        .value("tournamentStageComplete", tournamentStageComplete)
        .value("battleComplete", battleComplete)
        .value("adminGrant", adminGrant)
        .value("corvaneCupComplete", corvaneCupComplete)
        .value("campaign", campaign)
        .value("campaignUnlock", campaignUnlock)
        .value("campaignPotOfGold", campaignPotOfGold)
        .value("watchAndEarn", watchAndEarn)
        .value("cueSchoolTierComplete", cueSchoolTierComplete)
        .value("checkpointChallengeComplete", checkpointChallengeComplete)
        .value("h2hChallengeComplete", h2hChallengeComplete)
        .value("guildSeasonComplete", guildSeasonComplete)
        .value("guildGrandSlamComplete", guildGrandSlamComplete)
        .value("guildChampionshipComplete", guildChampionshipComplete);
}

// The part common to the whole family. The rewardItem is nested and uses the description of
// RewardItem, with ids of packs and not drawn cards.
void RewardGrant::describe(TypeDescription<RewardGrant>& type) {
    type.field("grantId", &RewardGrant::grantId)
        .field("grantTime", &RewardGrant::grantTime)
        .field("reason", &RewardGrant::reason)
        .field("rewardItem", &RewardGrant::rewardItem);
}

void Rewards::describe(TypeDescription<Rewards>& type) {
    // The hook runs after the fields have been read, so it sees the complete list.
    type.field("rewardsToClaim", &Rewards::rewardsToClaim).afterRead(&Rewards::afterRead);
}

void LevelUpRewardGrant::describe(TypeDescription<LevelUpRewardGrant>& type) {
    // For an object of this variant the reader makes a LevelUpRewardGrant and fills newLevel in
    // it. The fields of the base are not listed again here, and the same holds for the grants
    // below.
    type.variantOf<RewardGrant>("LevelUpRewardGrant").field("newLevel", &LevelUpRewardGrant::newLevel);
}

void DefaultRewardGrant::describe(TypeDescription<DefaultRewardGrant>& type) {
    // No fields follow, but the line is still needed: without the registration the name would lead
    // to no type.
    type.variantOf<RewardGrant>("DefaultRewardGrant");
}

void ReferralRewardGrant::describe(TypeDescription<ReferralRewardGrant>& type) {
    type.variantOf<RewardGrant>("ReferralRewardGrant").field("userId", &ReferralRewardGrant::userId);
}

// The key userId is the same as in ReferralRewardGrant, yet the two are separate kinds, told apart
// by their variant names.
void SentReferralRewardGrant::describe(TypeDescription<SentReferralRewardGrant>& type) {
    type.variantOf<RewardGrant>("SentReferralRewardGrant")
        .field("userId", &SentReferralRewardGrant::userId)
        .field("levelReached", &SentReferralRewardGrant::levelReached);
}

// Uses the key referrerUserId, as ReferralCodeResult does, and not the userId of the other two
// referral grants.
void AcceptedReferralRewardGrant::describe(TypeDescription<AcceptedReferralRewardGrant>& type) {
    type.variantOf<RewardGrant>("AcceptedReferralRewardGrant")
        .field("referrerUserId", &AcceptedReferralRewardGrant::referrerUserId);
}

void ExtraLifeCreditsMetRewardGrant::describe(TypeDescription<ExtraLifeCreditsMetRewardGrant>& type) {
    type.variantOf<RewardGrant>("ExtraLifeCreditsMetRewardGrant");
}

// Here the number comes with the data; it is not worked out by getNumberOfRewards.
void MysteryBoxRewardGrant::describe(TypeDescription<MysteryBoxRewardGrant>& type) {
    type.variantOf<RewardGrant>("MysteryBoxRewardGrant")
        .field("numberOfRewards", &MysteryBoxRewardGrant::numberOfRewards);
}

// The key repeats the unusual capitals of the type's name, and texts like these have to match the
// data letter for letter.
void H2HMatchRewardGrant::describe(TypeDescription<H2HMatchRewardGrant>& type) {
    type.variantOf<RewardGrant>("H2HMatchRewardGrant").field("h2HRewardsDefn", &H2HMatchRewardGrant::h2HRewardsDefn);
}

void LeagueRewardGrant::describe(TypeDescription<LeagueRewardGrant>& type) {
    type.variantOf<RewardGrant>("LeagueRewardGrant").field("leagueRewardDefn", &LeagueRewardGrant::leagueRewardDefn);
}

void TournamentRewardGrant::describe(TypeDescription<TournamentRewardGrant>& type) {
    type.variantOf<RewardGrant>("TournamentRewardGrant")
        .field("tournamentRewardDefn", &TournamentRewardGrant::tournamentRewardDefn)
        .field("corvaneCupStats", &TournamentRewardGrant::corvaneCupStats);
}

// Keeps the tournament's id and stage directly on the grant, with no nested record, unlike the
// grant for a finished tournament.
void TournamentStageRewardGrant::describe(TypeDescription<TournamentStageRewardGrant>& type) {
    type.variantOf<RewardGrant>("TournamentStageRewardGrant")
        .field("tournamentId", &TournamentStageRewardGrant::tournamentId)
        .field("stageIndex", &TournamentStageRewardGrant::stageIndex)
        .field("corvaneCupStats", &TournamentStageRewardGrant::corvaneCupStats);
}

void BattleRewardGrant::describe(TypeDescription<BattleRewardGrant>& type) {
    type.variantOf<RewardGrant>("BattleRewardGrant")
        .field("battleRewardDefn", &BattleRewardGrant::battleRewardDefn)
        .field("corvaneCupStats", &BattleRewardGrant::corvaneCupStats);
}

void AdminRewardGrant::describe(TypeDescription<AdminRewardGrant>& type) {
    type.variantOf<RewardGrant>("AdminRewardGrant").field("messageBody", &AdminRewardGrant::messageBody);
}

// The member is a pointer to a base with two registered variants, so the nested object needs its
// own variant name as well as that of the grant.
void CampaignRewardGrant::describe(TypeDescription<CampaignRewardGrant>& type) {
    type.variantOf<RewardGrant>("CampaignRewardGrant")
        .field("campaignRewardDefn", &CampaignRewardGrant::campaignRewardDefn);
}

void CorvaneCupRewardGrant::describe(TypeDescription<CorvaneCupRewardGrant>& type) {
    type.variantOf<RewardGrant>("CorvaneCupRewardGrant")
        .field("corvaneCupRewardDefn", &CorvaneCupRewardGrant::corvaneCupRewardDefn);
}

void CorvaneCupTournamentRewardGrant::describe(TypeDescription<CorvaneCupTournamentRewardGrant>& type) {
    // Names the direct parent and the root of the family apart. The parent's corvaneCupRewardDefn
    // is not listed here, so it has to come in through base, while variantOf puts the name beside
    // all other grants.
    type.base<CorvaneCupRewardGrant>()
        .variantOf<RewardGrant>("CorvaneCupTournamentRewardGrant")
        .field("tournamentTrophyStats", &CorvaneCupTournamentRewardGrant::tournamentTrophyStats);
}

void CorvaneCupBattleRewardGrant::describe(TypeDescription<CorvaneCupBattleRewardGrant>& type) {
    // Same two steps as for the tournament version: the parent for its fields, the root for the
    // name.
    type.base<CorvaneCupRewardGrant>()
        .variantOf<RewardGrant>("CorvaneCupBattleRewardGrant")
        .field("battleTrophyStats", &CorvaneCupBattleRewardGrant::battleTrophyStats);
}

void CueSchoolRewardGrant::describe(TypeDescription<CueSchoolRewardGrant>& type) {
    type.variantOf<RewardGrant>("CueSchoolRewardGrant")
        .field("cueSchoolRewardDefn", &CueSchoolRewardGrant::cueSchoolRewardDefn);
}

// The full type of the challenge is included in this file, which the description needs; the header
// only declares it.
void CheckpointChallengeRewardGrant::describe(TypeDescription<CheckpointChallengeRewardGrant>& type) {
    using Record = CheckpointChallengeRewardGrant;
    type.variantOf<RewardGrant>("CheckpointChallengeRewardGrant")
        .field("checkpointChallenge", &Record::checkpointChallenge)
        .field("checkpointChallengeCohortId", &Record::checkpointChallengeCohortId)
        .field("checkpointChallengeStageId", &Record::checkpointChallengeStageId)
        .field("rewardInstances", &Record::rewardInstances);
}

// Brings the drawn rewards and nothing about the challenge itself, under the same key as the
// checkpoint grant.
void H2HChallengeRewardGrant::describe(TypeDescription<H2HChallengeRewardGrant>& type) {
    type.variantOf<RewardGrant>("H2HChallengeRewardGrant")
        .field("rewardInstances", &H2HChallengeRewardGrant::rewardInstances);
}

void GuildSeasonRewardGrant::describe(TypeDescription<GuildSeasonRewardGrant>& type) {
    type.variantOf<RewardGrant>("GuildSeasonRewardGrant")
        .field("guildSeasonRewardDefn", &GuildSeasonRewardGrant::guildSeasonRewardDefn);
}

// The key is singular although it holds a list, so the data has an array under
// guildGrandSlamRewardDefn.
void GuildGrandSlamRewardGrant::describe(TypeDescription<GuildGrandSlamRewardGrant>& type) {
    type.variantOf<RewardGrant>("GuildGrandSlamRewardGrant")
        .field("guildGrandSlamRewardDefn", &GuildGrandSlamRewardGrant::guildGrandSlamRewardDefn);
}

void GuildChampionshipRewardGrant::describe(TypeDescription<GuildChampionshipRewardGrant>& type) {
    type.variantOf<RewardGrant>("GuildChampionshipRewardGrant")
        .field("guildChampionshipRewardDefn", &GuildChampionshipRewardGrant::guildChampionshipRewardDefn);
}

// Spares every loop over the list a null test. It acts after a read only: code that fills
// rewardsToClaim itself must keep nulls out.
void Rewards::afterRead() { dropNulls(rewardsToClaim); }

// Builds the key of the text from the enum's name: a type named bronze is looked up as
// "bagType.bronze". A new or renamed bag type therefore needs a text under its new key.
std::string BagTypeUtil::getBagTypeDisplayName(BagType bagType) { return localized("bagType." + enumName(bagType)); }

// Matches loosely: the text is reduced to its letters and compared with the known names without
// regard to case. "Bronze #1" becomes "Bronze" and so matches a name bronze. The result says
// whether a name was found.
bool BagTypeUtil::tryGetBagType(std::string_view text, BagType& bagType) {
    // Set before the first return, so a failed call also leaves a defined value. Only the return
    // value tells a real bronze from this fallback.
    bagType = BagType::bronze;
    // Lives on the stack, so no string is allocated for the letters. It starts uninitialised,
    // which is fine as only the copied part is read.
    std::array<char, 256> buffer;
    // Keeps the copy below within the buffer. The limit is on the raw text, before the filter: 256
    // characters pass, while 257 fail even if most of them are spaces.
    if (text.size() > buffer.size()) return false;
    // Plain ASCII ranges give the same answer in every locale and for negative char values, which
    // std::isalpha does not accept. Digits, spaces, underscores and the bytes of accented letters
    // are dropped, so a bag type's name must consist of ASCII letters to be found.
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    // The copy returns the end of what it wrote, and that end bounds the view: "b-1-a" leaves
    // "ba", of length 2. The view points into the local buffer and must not outlive this call.
    const std::string_view letters(buffer.begin(), std::ranges::copy_if(text, buffer.begin(), isLetter).out);
    for (const auto& [name, value] : getAllBagTypes()) {
        // Compares all the letters, so extra words spoil a match: "bronze bag" becomes
        // "bronzebag", which is not bronze.
        if (!equalWithoutCase(letters, name)) continue;
        bagType = value;
        // The first match wins, in the order in which the names are listed.
        return true;
    }
    // Reached when no name fits, also for a text without letters; bagType is still bronze then.
    return false;
}

// Returns a reference to one shared list that lives until the program ends, so callers may keep it
// and need not copy.
const std::vector<std::pair<std::string, BagType>>& BagTypeUtil::getAllBagTypes() {
    // The lambda runs on the first call only, and the language makes that safe when several
    // threads arrive together. Later calls cost no allocation.
    static const auto all = [] {
        std::vector<std::pair<std::string, BagType>> pairs;
        // The entries hold the values in a general form, so they are cast back to BagType. Taking
        // them from the enum's registered names means that a new bag type appears here without a
        // change.
        for (const auto& [name, value] : enumNames<BagType>().entries)
            pairs.emplace_back(name, static_cast<BagType>(value));
        return pairs;
    }();
    return all;
}
