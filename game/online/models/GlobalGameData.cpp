/*
 * Maps the catalogue's JSON onto its records, tidies what was read, and answers questions about
 * it. Reading ends in afterRead, which refuses a catalogue without feature flags, drops null
 * entries and then links levels to their successors; the lookups count on this, as they follow the
 * pointers without a check. The text map `settings` is different: its entries are parsed anew at
 * each call, through small helpers that decide whether a missing or unreadable value throws or
 * falls back. A bad setting therefore shows up when it is asked for, not when the catalogue is
 * read.
 */
#include "game/online/models/GlobalGameData.h"

#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/chat/api/AntiSpamParams.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/features/season/api/RewardSeasonConfig.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/FeaturedOffer.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/ImageCdn.h"
#include "game/online/models/MaxPreviewLineLengthSettings.h"
#include "game/online/models/MysteryBagConfig.h"
#include "game/online/models/RadioStationData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/StockClubLogo.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/online/models/UserLevel.h"

namespace {

using Settings = OrderedMap<std::string, std::string>;

// Only a missing key throws; an entry with empty text counts as present. The reference leads into
// `settings`, so it must not outlive the catalogue.
const std::string& requiredSetting(const Settings& settings, const std::string& key) {
    const std::string* const text = settings.find(key);
    if (!text) throw Exception("the game data has no setting \"" + key + '"');
    return *text;
}

// A default covers absence only. With `otherwise` 3, a missing entry gives 3, but an entry "abc"
// throws instead of falling back to 3.
template<class Number>
Number numberSetting(const Settings& settings, const std::string& key, std::optional<Number> otherwise = {}) {
    if (otherwise && !settings.contains(key)) return *otherwise;
    Number number{};
    // When there is a default, the key is known to exist by now; without one, requiredSetting
    // throws here for a missing key.
    if (!parseNumber(requiredSetting(settings, key), number))
        throw Exception("the setting \"" + key + "\" is no number");
    return number;
}

// A missing setting, a JSON null and text that can't be read all end as an empty optional, so a
// caller can't tell them apart.
template<class T>
std::optional<T> recordSetting(const Settings& settings, const std::string& key) {
    // The fallback text "null" reads as an empty inner optional, and value_or turns a failed read
    // into the same, which flattens the two layers into one.
    return tryFromJson<std::optional<T>>(getOrDefault(settings, key, "null")).value_or(std::nullopt);
}

// Dresses the season up as an offer, so that it can stand in one list with the configured ones.
// Each call makes a new object, so it can't be recognised by its pointer; isSeasonPass tells it
// apart.
std::shared_ptr<FeaturedOffer> seasonPassOffer(const RewardSeasonConfig& season) {
    const auto offer = std::make_shared<FeaturedOffer>();
    offer->id = season.id;
    offer->startTime = season.startTime;
    offer->endTime = season.expirationTime();
    offer->metadata.imageUrl = season.metadata.featuredOfferImageUrl;
    offer->isSeasonPass = true;
    return offer;
}

}  // namespace

// The quoted names are the keys in JSON and so belong to the format agreed with the server: a
// member may be renamed freely, its key may not. The hook at the end has afterRead run on what was
// read.
void GlobalGameData::describe(TypeDescription<GlobalGameData>& type) {
    type.field("featureFlags", &GlobalGameData::featureFlags)
        .field("rewards", &GlobalGameData::rewards)
        .field("stockClubLogos", &GlobalGameData::stockClubLogos)
        .field("serverSettings", &GlobalGameData::serverSettings)
        .field("settings", &GlobalGameData::settings)
        .field("mysteryBagConfig", &GlobalGameData::mysteryBagConfig)
        .field("mysteryBagDistribution", &GlobalGameData::mysteryBagDistribution)
        .field("cueProgressionConfig", &GlobalGameData::cueProgressionConfig)
        .field("cueBallProgressionConfig", &GlobalGameData::cueBallProgressionConfig)
        .field("luckyShotCueProgressionConfig", &GlobalGameData::luckyShotCueProgressionConfig)
        .field("luckyShotCueBallProgressionConfig", &GlobalGameData::luckyShotCueBallProgressionConfig)
        .field("tableBonusProgressionConfig", &GlobalGameData::tableBonusProgressionConfig)
        .field("h2hConfigs", &GlobalGameData::h2hConfigs)
        .field("leagueDivisions", &GlobalGameData::leagueDivisions)
        .field("analyticsClientConfig", &GlobalGameData::analyticsClientConfig)
        .field("campaignChallengeConfigs", &GlobalGameData::campaignChallengeConfigs)
        .field("campaignProgressionItems", &GlobalGameData::campaignProgressionItems)
        .field("tables", &GlobalGameData::tables)
        .field("tableParts", &GlobalGameData::tableParts)
        .field("featuredOffers", &GlobalGameData::featuredOffers)
        .field("firstPartyIds", &GlobalGameData::firstPartyIds)
        .field("friendConfig", &GlobalGameData::friendConfig)
        .field("lockModeConfig", &GlobalGameData::lockModeConfig)
        .field("achievementActionLocReplacementData", &GlobalGameData::achievementActionLocReplacementData)
        .field("wtoePlacements", &GlobalGameData::wtoePlacements)
        .field("progressiveRewardTracks", &GlobalGameData::progressiveRewardTracks)
        .field("cameraModeToolTipActivity", &GlobalGameData::cameraModeToolTipActivity)
        .field("meterMinPullbackSpeedIncrease", &GlobalGameData::meterMinPullbackSpeedIncrease)
        .field("meterMaxPullbackSpeedIncrease", &GlobalGameData::meterMaxPullbackSpeedIncrease)
        .field("meterMinBaseSpeed", &GlobalGameData::meterMinBaseSpeed)
        .field("meterMaxBaseSpeed", &GlobalGameData::meterMaxBaseSpeed)
        .field("cueSchoolGroups", &GlobalGameData::cueSchoolGroups)
        .field("luckyShotRewards", &GlobalGameData::luckyShotRewards)
        .afterRead(&GlobalGameData::afterRead);
}

void GlobalGameData::ServerSettings::describe(TypeDescription<ServerSettings>& type) {
    type.field("webStoreUrl", &ServerSettings::webStoreUrl);
}

void GlobalGameData::AnalyticsClientConfig::describe(TypeDescription<AnalyticsClientConfig>& type) {
    using Record = AnalyticsClientConfig;
    type.field("mixpanelDisabled", &Record::mixpanelDisabled)
        .field("mixpanelFlushIntervalSeconds", &Record::mixpanelFlushIntervalSeconds)
        .field("adjustDisabled", &Record::adjustDisabled)
        .field("googleAnalyticsDisabled", &Record::googleAnalyticsDisabled)
        .field("eventThresholds", &Record::eventThresholds);
}

void GlobalGameData::FriendConfig::describe(TypeDescription<FriendConfig>& type) {
    type.field("maxFriends", &FriendConfig::maxFriends)
        .field("maxFriendRequests", &FriendConfig::maxFriendRequests)
        .field("numTrophiesUntilReferrerReward", &FriendConfig::numTrophiesUntilReferrerReward)
        .field("inviteRewardLimit", &FriendConfig::inviteRewardLimit)
        .field("friendInviteRewardBagType", &FriendConfig::friendInviteRewardBagType);
}

void GlobalGameData::LockModeConfig::describe(TypeDescription<LockModeConfig>& type) {
    type.field("eightballTrophyCount", &LockModeConfig::eightballTrophyCount)
        .field("soloTrophyCount", &LockModeConfig::soloTrophyCount)
        .field("royaleTrophyCount", &LockModeConfig::royaleTrophyCount);
}

// `placement` is the name by which getProgressiveRewardsPlacement picks its entry.
void GlobalGameData::PlacementData::describe(TypeDescription<PlacementData>& type) {
    type.field("placement", &PlacementData::placement)
        .field("cooldownTimeInSeconds", &PlacementData::cooldownTimeInSeconds);
}

void GlobalGameData::BotInfo::describe(TypeDescription<BotInfo>& type) {
    type.field("userId", &BotInfo::userId).field("key", &BotInfo::key);
}

// No field of the catalogue has this type. It is read from JSON text held in the setting
// "ftueMeterSettings", by recordSetting.
void GlobalGameData::FtueMeterSettings::describe(TypeDescription<FtueMeterSettings>& type) {
    type.field("sweetSpotForgiveness", &FtueMeterSettings::sweetSpotForgiveness)
        .field("speed", &FtueMeterSettings::speed)
        .field("sliderMax", &FtueMeterSettings::sliderMax);
}

// The order matters: nulls have to be gone before linkLevels, which writes through the level
// pointers.
void GlobalGameData::afterRead() {
    // The optional tells a missing set from an empty one: a catalogue with no flags switched on
    // passes, one that lacks the field is refused.
    if (!featureFlags) throw Exception("the game data has no \"featureFlags\"");
    // These are the members that hold shared pointers. A new one of that kind belongs here too, or
    // its users would have to check for null themselves.
    dropNulls(rewards, stockClubLogos, mysteryBagConfig, mysteryBagDistribution, cueProgressionConfig,
              cueBallProgressionConfig, luckyShotCueProgressionConfig, luckyShotCueBallProgressionConfig,
              tableBonusProgressionConfig, leagueDivisions, campaignChallengeConfigs, campaignProgressionItems, tables,
              tableParts, featuredOffers, progressiveRewardTracks, cueSchoolGroups, luckyShotRewards);
    // This is a map of maps, so the inner map of each kind of game is handed over by itself.
    for (auto& [type, tours] : h2hConfigs) dropNulls(tours);
    linkLevels();
}

// Only a cue's first level needs to have its name.
void GlobalGameData::linkLevels() {
    // Nothing is sorted here, so the levels must already run upwards. With levels A, B and C, A
    // gets B as its next and B gets C, while C is given none. A list of one level or none is
    // passed over, as i starts at 1.
    for (const auto& [id, levels] : cueProgressionConfig) {
        for (std::size_t i = 1; i < levels.size(); ++i) {
            levels[i - 1]->nextLevelCueProgressionItem = levels[i];
            // The whole metadata is copied from the first level, not just the name, so a level
            // without a name also loses whatever else its own metadata held.
            if (levels[i]->metadata.name.empty()) levels[i]->metadata = levels.front()->metadata;
        }
    }
    // Table bonuses are chained in the same way, but no metadata is filled in.
    for (const auto& [type, levels] : tableBonusProgressionConfig)
        for (std::size_t i = 1; i < levels.size(); ++i) levels[i - 1]->nextLevelTableBonusProgressionItem = levels[i];
}

int GlobalGameData::pinsEarnedRequired() const { return numberSetting<int>(settings, "pinsEarnedRequired"); }

// The setting's key differs from the method's name, so look for "rateUsH2HWinsRequired" in the
// data.
int GlobalGameData::minNumberOfH2HWinsRequiredToShowRateUsModal() const {
    return numberSetting<int>(settings, "rateUsH2HWinsRequired");
}

// The setting's text is itself JSON, a list of records inside a string. It is parsed at each call,
// so keep the result when it is needed often.
std::vector<AntiSpamParams> GlobalGameData::chatAntiSpamSettings() const {
    return fromJson<std::vector<AntiSpamParams>>(requiredSetting(settings, "chatAntiSpamSettings"));
}

std::vector<std::string> GlobalGameData::inGameChatEmojis() const {
    return fromJson<std::vector<std::string>>(requiredSetting(settings, "inGameChatEmojis"));
}

int GlobalGameData::soloUnlockDivisionId() const { return numberSetting<int>(settings, "soloUnlockDivisionId", 1); }

// The number type has to be spelled out in such calls, because it can't be deduced from a plain 3
// through the std::optional parameter.
float GlobalGameData::botBankShotTargetBallDistThreshold() const {
    return numberSetting<float>(settings, "botBankShotTargetBallDistThreshold", 3);
}

float GlobalGameData::kickShotTargetBallDistThreshold() const {
    return numberSetting<float>(settings, "kickShotTargetBallDistThreshold", 3);
}

float GlobalGameData::simPlaybackSpeed() const { return numberSetting<float>(settings, "simPlaybackSpeed", 1.6f); }

// Case doesn't matter, so "TRUE" counts as true. A missing setting means false, but other text,
// such as "1", throws.
bool GlobalGameData::cueSchoolEnableSkip() const {
    const std::string text = getOrDefault(settings, "cueSchoolEnableSkip", "false");
    if (equalWithoutCase(text, "true")) return true;
    if (equalWithoutCase(text, "false")) return false;
    throw Exception("the setting \"cueSchoolEnableSkip\" is neither true nor false");
}

// Unlike the readers built on numberSetting, this turns unreadable text into 0 as well, so a bad
// entry means no videos and not an exception.
int GlobalGameData::maxLuckyShotAdVideosPerEvent() const {
    int count = 0;
    return parseNumber(getOrDefault(settings, "maxWatchAndEarnVideosPerLuckyShotEvent"), count) ? count : 0;
}

std::optional<GlobalGameData::FtueMeterSettings> GlobalGameData::ftueMeterSettings() const {
    return recordSetting<FtueMeterSettings>(settings, "ftueMeterSettings");
}

std::optional<MaxPreviewLineLengthSettings> GlobalGameData::maxPreviewLineLengthSettings() const {
    return recordSetting<MaxPreviewLineLengthSettings>(settings, "maxPreviewLineLengthSettings");
}

std::string GlobalGameData::adminRewardIconUrl() const { return getOrDefault(settings, "adminRewardIconUrl"); }

// Throws for a missing kind instead of giving an empty map, so that a loop or a sum can't take it
// for a kind without tours. The reference leads into h2hConfigs and must not be kept once the
// catalogue is replaced.
const OrderedMap<int, std::shared_ptr<H2HConfigItem>>& GlobalGameData::toursOf(TourType type) const {
    const auto* const tours = h2hConfigs.find(type);
    if (!tours) throw Exception("the game data has no tours of " + enumName(type));
    return *tours;
}

// Looks through the kinds in the order listed, and the first match wins. toursOf is called only
// when a kind's turn comes: with no fastbreak tours in the data, a nineball id is still found,
// while an unknown id ends in the exception from toursOf.
TourType GlobalGameData::getTourType(const std::string& matchConfigId) const {
    for (const TourType type : {TourType::eightball, TourType::nineball, TourType::fastbreak})
        for (const auto& [number, tour] : toursOf(type))
            if (tour->matchConfigId == matchConfigId) return type;
    throw Exception("No MatchConfig associated with that MatchConfigId");
}

// Adds up two kinds only; nineball tours don't count. Fastbreak tours with 100 and 200 trophies
// and one eightball tour with 300 give 600. It throws through toursOf when either kind is missing.
int GlobalGameData::getMaximumTrophyCount() const {
    return sumOf(toursOf(TourType::fastbreak), &H2HConfigItem::maxTrophies) +
           sumOf(toursOf(TourType::eightball), &H2HConfigItem::maxTrophies);
}

// When several entries share a division type, the first one is returned.
std::shared_ptr<LeagueDivisionDefn> GlobalGameData::getLeagueDivision(DivisionType divisionType) const {
    if (auto division = firstWhere(leagueDivisions, &LeagueDivisionDefn::divisionType, divisionType)) return division;
    throw Exception("the game data has no league division " + enumName(divisionType));
}

// The pointer leads into wtoePlacements, so it is good only as long as this catalogue. Nothing is
// thrown for a miss; the caller has to test the result.
const GlobalGameData::PlacementData* GlobalGameData::getProgressiveRewardsPlacement() const {
    return firstWhere(wtoePlacements, &PlacementData::placement, "progressiveRewards");
}

// The inner lookup is the fallback of the outer one, so an id found in both maps gives the ball
// from cueBallProgressionConfig.
std::shared_ptr<CueBallProgressionItem> GlobalGameData::findCueBall(const std::string& cueBallId) const {
    return getOrDefault(cueBallProgressionConfig, cueBallId,
                        getOrDefault(luckyShotCueBallProgressionConfig, cueBallId));
}

std::vector<std::shared_ptr<FeaturedOffer>> GlobalGameData::getActiveFeaturedOffers(
    const User& user, bool isPassUnlocked, bool areOffersUnlocked,
    const std::function<bool(const FeaturedOffer&)>& shouldShowOffer) const {
    // With no configured offers the season pass isn't offered either.
    if (featuredOffers.empty()) return {};
    std::vector<std::shared_ptr<FeaturedOffer>> offers;
    // The user's rewardSeason is followed unchecked, so it must be set before this is called.
    const std::optional<RewardSeasonUserData::Entry>& season = user.rewardSeason->activeEntry;
    // The entry and its config may each be missing, and both are tested before the config is used.
    // Pushing the pass first puts it at the head of the list.
    if (isPassUnlocked && season && season->config && !season->boughtSeasonPass)
        offers.push_back(seasonPassOffer(*season->config));
    // shouldShowOffer isn't called at all while the offers are locked, and it is never asked about
    // the season pass.
    for (const auto& offer : featuredOffers)
        if (areOffersUnlocked && shouldShowOffer(*offer)) offers.push_back(offer);
    // This comes last so that it covers the season pass too. The order of the remaining offers is
    // kept.
    std::erase_if(offers, [](const auto& offer) { return offer->imageUrl().empty(); });
    return offers;
}

void StockClubLogo::describe(TypeDescription<StockClubLogo>& type) {
    type.field("logoId", &StockClubLogo::logoId).field("baseUrl", &StockClubLogo::baseUrl);
}

// Reads the number behind the last dot: "club.logo.12" gives 12. Without a dot, rfind returns npos
// and adding 1 wraps round to 0, so the whole text is read and "7" gives 7. Text that is no number
// gives 0, which looks the same as a real index 0.
int StockClubLogo::logoIndex() const {
    int index = 0;
    return parseNumber(logoId.substr(logoId.rfind('.') + 1), index) ? index : 0;
}

// baseUrl is just the middle of the address; the prefix and file type are put around it before
// ImageCdn gets the whole.
std::string StockClubLogo::getLogoUrl() const { return ImageCdn::urlOf(urlPrefix + baseUrl + urlFileType); }

void RadioStationData::describe(TypeDescription<RadioStationData>& type) {
    using Record = RadioStationData;
    type.field("radioURL", &Record::radioURL)
        .field("minRadioBufferTime", &Record::minRadioBufferTime)
        .field("maxRadioBufferTime", &Record::maxRadioBufferTime)
        .field("forceBuffer", &Record::forceBuffer)
        .field("duckSfx", &Record::duckSfx)
        .field("duckLoopSfx", &Record::duckLoopSfx);
}

void RadioAnnouncerData::describe(TypeDescription<RadioAnnouncerData>& type) {
    type.field("name", &RadioAnnouncerData::name)
        .field("imageUrl", &RadioAnnouncerData::imageUrl)
        .field("flavorText", &RadioAnnouncerData::flavorText);
}

void UserLevel::describe(TypeDescription<UserLevel>& type) {
    type.field("level", &UserLevel::level)
        .field("xpRequired", &UserLevel::xpRequired)
        .field("rewardId", &UserLevel::rewardId);
}
