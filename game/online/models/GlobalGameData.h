// The catalogue: what the server tells every client about rewards, equipment, tours and the rest. A newer one replaces
// it as a whole.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct AntiSpamParams;
struct CampaignChallengeConfig;
struct CampaignProgressionItem;
struct CueBallProgressionItem;
struct CueProgressionItem;
struct CueSchoolItem;
struct FeaturedOffer;
struct H2HConfigItem;
struct LeagueDivisionDefn;
struct LuckyShotRewardItemDefn;
struct MaxPreviewLineLengthSettings;
struct MysteryBagConfig;
struct MysteryBagDistribution;
struct ProgressiveRewardTrack;
struct RewardItem;
struct StockClubLogo;
struct TableBonusProgressionItem;
struct TableItem;
struct TablePartsItem;
struct User;

struct GlobalGameData {
    static void describe(TypeDescription<GlobalGameData>& type);

    struct ServerSettings {
        static void describe(TypeDescription<ServerSettings>& type);
        std::string webStoreUrl;
    };
    struct AnalyticsClientConfig {
        static void describe(TypeDescription<AnalyticsClientConfig>& type);
        bool mixpanelDisabled = false;
        int mixpanelFlushIntervalSeconds = 0;
        bool adjustDisabled = false, googleAnalyticsDisabled = false;
        OrderedMap<std::string, int> eventThresholds;
    };
    struct FriendConfig {
        static void describe(TypeDescription<FriendConfig>& type);
        int maxFriends = 0, maxFriendRequests = 0;
        int numTrophiesUntilReferrerReward = 0, inviteRewardLimit = 0;
        BagType friendInviteRewardBagType{};
    };
    // The trophies that unlock a mode; 0: it isn't locked.
    struct LockModeConfig {
        static void describe(TypeDescription<LockModeConfig>& type);
        int eightballTrophyCount = 0, soloTrophyCount = 0, royaleTrophyCount = 0;
    };
    // A place where an ad can be watched for a reward.
    struct PlacementData {
        static void describe(TypeDescription<PlacementData>& type);
        std::string placement;
        std::int64_t cooldownTimeInSeconds = 0;
    };
    struct BotInfo {
        static void describe(TypeDescription<BotInfo>& type);
        std::string userId, key;
    };
    // The power meter of the tutorial.
    struct FtueMeterSettings {
        static void describe(TypeDescription<FtueMeterSettings>& type);
        int sweetSpotForgiveness = 0;
        float speed = 0, sliderMax = 0;
    };

    std::optional<OrderedSet<std::string>> featureFlags;  // a catalogue without them is refused
    OrderedMap<std::string, std::shared_ptr<RewardItem>> rewards;
    OrderedMap<std::string, std::shared_ptr<StockClubLogo>> stockClubLogos;
    ServerSettings serverSettings;
    OrderedMap<std::string, std::string> settings;  // read by the functions below
    OrderedMap<BagType, std::shared_ptr<MysteryBagConfig>> mysteryBagConfig;
    OrderedMap<std::string, std::shared_ptr<MysteryBagDistribution>> mysteryBagDistribution;
    OrderedMap<std::string, std::vector<std::shared_ptr<CueProgressionItem>>>
        cueProgressionConfig;  // each cue's levels, upwards
    OrderedMap<std::string, std::shared_ptr<CueBallProgressionItem>> cueBallProgressionConfig;
    OrderedMap<std::string, std::vector<std::shared_ptr<CueProgressionItem>>> luckyShotCueProgressionConfig;
    OrderedMap<std::string, std::shared_ptr<CueBallProgressionItem>> luckyShotCueBallProgressionConfig;
    OrderedMap<TableBonusType, std::vector<std::shared_ptr<TableBonusProgressionItem>>> tableBonusProgressionConfig;
    OrderedMap<TourType, OrderedMap<int, std::shared_ptr<H2HConfigItem>>>
        h2hConfigs;  // by tour number, from 1 without gaps
    std::vector<std::shared_ptr<LeagueDivisionDefn>> leagueDivisions;
    std::optional<AnalyticsClientConfig> analyticsClientConfig;  // without it the trackers are off
    std::vector<std::shared_ptr<CampaignChallengeConfig>> campaignChallengeConfigs;
    std::vector<std::shared_ptr<CampaignProgressionItem>> campaignProgressionItems;
    OrderedMap<std::string, std::shared_ptr<TableItem>> tables;
    std::vector<std::shared_ptr<TablePartsItem>> tableParts;
    std::vector<std::shared_ptr<FeaturedOffer>> featuredOffers;
    std::vector<std::string> firstPartyIds;  // of the platform's store
    FriendConfig friendConfig;
    LockModeConfig lockModeConfig;
    OrderedMap<std::string, OrderedSet<std::string>>
        achievementActionLocReplacementData;  // the actions whose texts use each replacement
    std::vector<PlacementData> wtoePlacements;
    OrderedMap<std::string, std::shared_ptr<ProgressiveRewardTrack>> progressiveRewardTracks;
    bool cameraModeToolTipActivity = false;
    float meterMinPullbackSpeedIncrease = 0, meterMaxPullbackSpeedIncrease = 0;
    float meterMinBaseSpeed = 0, meterMaxBaseSpeed = 0;
    OrderedMap<std::string, std::vector<std::shared_ptr<CueSchoolItem>>> cueSchoolGroups;
    std::vector<std::shared_ptr<LuckyShotRewardItemDefn>> luckyShotRewards;

    // These four throw when the setting is missing or can't be read.
    int pinsEarnedRequired() const;
    int minNumberOfH2HWinsRequiredToShowRateUsModal() const;
    std::vector<AntiSpamParams> chatAntiSpamSettings() const;
    std::vector<std::string> inGameChatEmojis() const;
    // These have a default, and throw when what stands in its place can't be read.
    int soloUnlockDivisionId() const;
    float botBankShotTargetBallDistThreshold() const;
    float kickShotTargetBallDistThreshold() const;
    float simPlaybackSpeed() const;
    bool cueSchoolEnableSkip() const;
    // These never throw.
    int maxLuckyShotAdVideosPerEvent() const;
    std::optional<FtueMeterSettings> ftueMeterSettings() const;
    std::optional<MaxPreviewLineLengthSettings> maxPreviewLineLengthSettings() const;
    std::string adminRewardIconUrl() const;

    // These three throw when there is no such tour, kind of tours or division.
    TourType getTourType(const std::string& matchConfigId) const;
    int getMaximumTrophyCount() const;
    std::shared_ptr<LeagueDivisionDefn> getLeagueDivision(DivisionType divisionType) const;
    const PlacementData* getProgressiveRewardsPlacement() const;
    // Also one of the lucky shot's; null when there is none.
    std::shared_ptr<CueBallProgressionItem> findCueBall(const std::string& cueBallId) const;
    // The season pass, if he hasn't bought it, then the configured offers that `shouldShowOffer` lets through; only
    // those with a picture. The two flags are the cue school's gates StoreKrellPass and StoreSpecialOffers.
    std::vector<std::shared_ptr<FeaturedOffer>> getActiveFeaturedOffers(
        const User& user, bool isPassUnlocked, bool areOffersUnlocked,
        const std::function<bool(const FeaturedOffer&)>& shouldShowOffer) const;

private:
    void afterRead();
    void linkLevels();
    const OrderedMap<int, std::shared_ptr<H2HConfigItem>>& toursOf(TourType type) const;
};
