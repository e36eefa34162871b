// What the user service and the server say to each other.
#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/types/JsonValue.h"
#include "game/online/accounts/AccountVerificationCode.h"
#include "game/online/accounts/UserGameState.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ServiceRequest.h"

// Declarations are enough here because these types are held only through shared_ptr. Code that
// looks inside them must include their own headers.
struct SidebandData;
struct User;
struct UserNotificationData;
struct UserSummary;

struct UserLoginParams {
    static void describe(TypeDescription<UserLoginParams>& type);
    // Absent when the player came without a referral.
    std::optional<std::string> referralCode;
};
struct UserLoginResult {
    static void describe(TypeDescription<UserLoginResult>& type);
    // This and the notification data are null until the result has been filled in.
    std::shared_ptr<User> user;
    std::shared_ptr<UserNotificationData> userNotificationData;
    std::int64_t maintenanceWindowId = 0;
    // Starts as not verified, so a result without this field doesn't pass for a verified account.
    AccountVerificationCode accountVerificationStatus = AccountVerificationCode::NOT_VERIFIED;
    bool isNewUser = false;
    bool resetCache = false;  // the client deletes its downloads
    TargetedAdsConsentCode targetedAdsConsentCode = TargetedAdsConsentCode::None;
    std::string countryCode;
};
struct UserLoginCommand : ClientCommand<UserLoginParams, UserLoginResult> {
    using ClientCommand::ClientCommand;
};

struct UserSummaryParams {
    static void describe(TypeDescription<UserSummaryParams>& type);
    // Several users can be asked for in one command.
    std::vector<std::string> userIds;
};
struct UserSummaryResult {
    static void describe(TypeDescription<UserSummaryResult>& type);
    OrderedMap<std::string, std::shared_ptr<UserSummary>> userSummaries;
};
// The only command in this header that names a kind; the others take the default of ClientCommand.
struct UserSummaryCommand : ClientCommand<UserSummaryParams, UserSummaryResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct UpdateClientSettingsParams {
    static void describe(TypeDescription<UpdateClientSettingsParams>& type);
    ClientSettings settings;
};
// Names no result type, so the default of ClientCommand applies, as for the other two updates
// below.
struct UpdateClientSettingsCommand : ClientCommand<UpdateClientSettingsParams> {
    using ClientCommand::ClientCommand;
};

struct UpdateServerDataParams {
    static void describe(TypeDescription<UpdateServerDataParams>& type);
    AttributionData attributionData;
};
struct UpdateServerDataCommand : ClientCommand<UpdateServerDataParams> {
    using ClientCommand::ClientCommand;
};

struct UpdateTargetedAdsConsentStateParams {
    static void describe(TypeDescription<UpdateTargetedAdsConsentStateParams>& type);
    // Both start as false, so consent has to be set explicitly.
    bool allow = false, hasSeenGDPRModal = false;
};
struct UpdateTargetedAdsConsentStateCommand : ClientCommand<UpdateTargetedAdsConsentStateParams> {
    using ClientCommand::ClientCommand;
};

struct GetPrivacyConsentRequiredResult {
    static void describe(TypeDescription<GetPrivacyConsentRequiredResult>& type);
    bool requiresConsent = false;
};
// Has no parameters to pass and, unlike the other commands here, doesn't take over the
// constructors of ClientCommand.
struct GetPrivacyConsentRequiredCommand : ClientCommand<Empty, GetPrivacyConsentRequiredResult> {};

struct GameStatesParams {
    static void describe(TypeDescription<GameStatesParams>& type);
    std::vector<NetworkIdentity> networkIdentities;
};
struct GameStatesResult {
    static void describe(TypeDescription<GameStatesResult>& type);
    // Each state carries its own networkIdentity, by which it can be matched to the identities
    // asked for without relying on order or count.
    std::vector<UserGameState> userGameStates;
};
// A request to a path of its own, not a ClientCommand. Mind the template arguments: the result
// comes first here and the parameters second, the reverse of ClientCommand.
struct GameStatesRequest : ServiceRequest<GameStatesResult, GameStatesParams> {
    static constexpr const char* path = "/api/user/gameStates";
    using ServiceRequest::ServiceRequest;
};

// On the topic "user": he has changed outside a command of his own.
struct UserStateUpdatedMessage : ApplicationMessage {
    static void describe(TypeDescription<UserStateUpdatedMessage>& type);
    // Kept as unparsed JSON, so this message can be read without knowing the layout of the
    // sideband data.
    RawJson sideband;
    // Null until someone parses sideband and sets it; reading the message from JSON doesn't.
    std::shared_ptr<SidebandData> parsedSidebandData;  // not in JSON
};
