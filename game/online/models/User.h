// All that the server keeps of the player who is logged in. Each feature has a record of its own in it, which its
// service replaces when sideband data brings a newer one. No record is null: one that the server leaves out is empty.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/MessagingUserState.h"
#include "game/online/models/ModelEnums.h"

struct AchievementUserData;
struct AttributionData;
struct BattleUserData;
struct CampaignUserData;
struct CheckpointChallengeUserData;
struct ClientSettings;
struct CorvaneCupUserData;
struct CueSchoolUserData;
struct ExperimentUserData;
struct FriendChallengeUserData;
struct GiftUserData;
struct GuildUserData;
struct H2HChallengeUserData;
struct H2HUserData;
struct Inventory;
struct LeagueUserData;
struct LuckyShotUserData;
struct MatchUserData;
struct MysteryBoxUserData;
struct PromoCodeUserData;
struct ReferralUserData;
struct RewardSeasonUserData;
struct Rewards;
struct Store;
struct TargetedAdsConsentState;
struct TimedRewardData;
struct TournamentUserData;
struct UserMessageData;
struct WatchAndEarnUserData;

enum class UserPermission { SUPERUSER, UNLIMITED_LEAGUES };
void describe(EnumDescription<UserPermission>& type);

struct DebugSettings {
    static void describe(TypeDescription<DebugSettings>& type);
    OrderedMap<std::string, std::string> settings;
};

struct User {
    static void describe(TypeDescription<User>& type);
    User();

    std::string id;
    DebugSettings debugSettings;
    std::string username, profilePicURL;
    std::optional<Instant> dateJoined, lastLoggedIn;
    std::shared_ptr<GlobalProgress> globalProgress;  // stays the same object until the next login
    std::optional<Instant> suspendedDT;
    std::string activeSessionId;
    OrderedSet<std::string> ftueStages;
    std::shared_ptr<ClientSettings> clientSettings;
    OrderedSet<std::string> permissions;  // by name: the server knows more of them than we do
    OrderedMap<std::string, MessagingUserState> messagingUserStates;  // by message id
    std::shared_ptr<PromoCodeUserData> promoCodes;
    std::shared_ptr<ReferralUserData> referralUserData;  // "referrals" in JSON
    std::shared_ptr<Rewards> rewards;
    std::shared_ptr<Store> store;
    int numberOfPinsEarned = 0;
    std::shared_ptr<MysteryBoxUserData> mysteryBoxUserData;  // "mysteryBox" in JSON
    std::shared_ptr<Inventory> inventory;
    std::shared_ptr<H2HUserData> h2hUserData;                // "h2h" in JSON
    std::shared_ptr<LeagueUserData> leagueUserData;          // "league" in JSON
    std::shared_ptr<GiftUserData> giftUserData;              // "gift" in JSON
    std::shared_ptr<TournamentUserData> tournamentUserData;  // "tournament" in JSON
    std::shared_ptr<BattleUserData> battleUserData;          // "battle" in JSON
    std::shared_ptr<MatchUserData> matchUserData;            // "match" in JSON
    std::shared_ptr<CampaignUserData> campaignUserData;      // "campaign" in JSON
    std::shared_ptr<TimedRewardData> rewardTimers;
    std::shared_ptr<AchievementUserData> achievements;
    std::shared_ptr<RewardSeasonUserData> rewardSeason;
    std::shared_ptr<ExperimentUserData> experimentUserData;      // "experiment" in JSON
    std::shared_ptr<CorvaneCupUserData> corvaneCupUserData;      // "corvaneCup" in JSON
    std::shared_ptr<WatchAndEarnUserData> watchAndEarnUserData;  // "watchAndEarn" in JSON
    std::shared_ptr<TargetedAdsConsentState> targetedAdsConsentState;
    std::shared_ptr<FriendChallengeUserData> friendChallenge;
    std::shared_ptr<UserMessageData> userMessageData;  // "messages" in JSON
    std::shared_ptr<CueSchoolUserData> cueSchool;
    std::shared_ptr<CheckpointChallengeUserData> checkpointChallenges;
    std::shared_ptr<LuckyShotUserData> luckyShotUserData;  // "luckyShot" in JSON
    std::shared_ptr<H2HChallengeUserData> h2hChallenges;
    std::optional<OrderedMap<std::string, bool>> cueballQuickSelectRules;  // by game mode; none: on in every mode
    std::shared_ptr<GuildUserData> guildUserData;                          // "guild" in JSON
    std::shared_ptr<AttributionData> attributionData;

    // Not in JSON: the login's result tells them.
    bool isNewUser = false;
    std::string countryCodeIso2;

    // A plain copy shares the features' records; this one shares nothing, and has no links to configurations.
    User clone() const;

    const std::string& sessionId() const { return activeSessionId; }
    // Also asks the cue school whether cue balls are unlocked: for the client only.
    bool isCueballQuickSelectEnabled(const std::string& gamemode) const;
    bool hasActiveGuild() const;
    bool hasPermission(UserPermission permission) const;
    bool hasDisabledNotification(NotificationType type) const;
    // Returns whether anything changed. The caller sends the settings.
    bool disableNotification(NotificationType type, bool disable);
    std::optional<std::string> getCohortId(const std::string& experimentId) const;
};
