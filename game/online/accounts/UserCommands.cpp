/*
 * Describes how the user commands, their results and the user state message look in JSON, and sums
 * up a player's tours. The describe functions tie each field name to a member; trophies and
 * maxTour work on the tourState that was filled in that way. The model headers are included here
 * because UserCommands.h only declares those types.
 */
#include "game/online/accounts/UserCommands.h"

#include "game/online/models/User.h"
#include "game/online/models/UserNotificationData.h"
#include "game/online/models/UserSummary.h"

// These strings stand for the codes in the data exchanged, so an enumerator can be renamed in C++
// as long as its string stays. A new code needs an entry here as well.
void describe(EnumDescription<AccountVerificationCode>& type) {
    using enum AccountVerificationCode;
    type.value("VERIFIED", VERIFIED)
        .value("NOT_VERIFIED", NOT_VERIFIED)
        .value("IN_PROGRESS", IN_PROGRESS)
        .value("ACCOUNT_RECOVERY_IN_PROGRESS", ACCOUNT_RECOVERY_IN_PROGRESS)
        .value("UNKNOWN", UNKNOWN)
        .value("MAX_SMS_SEND_ATTEMPTS", MAX_SMS_SEND_ATTEMPTS)
        .value("MAX_CODE_ATTEMPTS", MAX_CODE_ATTEMPTS)
        .value("INCORRECT_CODE", INCORRECT_CODE)
        .value("VERIFICATION_NOT_STARTED_OR_EXPIRED", VERIFICATION_NOT_STARTED_OR_EXPIRED)
        .value("VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER", VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER)
        .value("PHONE_NUMBER_ALREADY_IN_USE", PHONE_NUMBER_ALREADY_IN_USE)
        .value("INVALID_PHONE_NUMBER", INVALID_PHONE_NUMBER)
        .value("USER_ALREADY_VERIFIED", USER_ALREADY_VERIFIED)
        .value("PHONE_NUMBER_NOT_FOUND", PHONE_NUMBER_NOT_FOUND)
        .value("USER_NOT_VERIFIED", USER_NOT_VERIFIED)
        .value("ANOTHER_VERIFICATION_IN_PROGRESS", ANOTHER_VERIFICATION_IN_PROGRESS)
        .value("INVALID_ACCOUNT_TYPE", INVALID_ACCOUNT_TYPE);
}

// Describes one entry of the tourState map; the kind of tour is the key and so isn't a field here.
void UserGameState::TourState::describe(TypeDescription<TourState>& type) {
    type.field("maxTour", &TourState::maxTour).field("trophies", &TourState::trophies);
}

// Only stored members are listed. The totals from trophies() and maxTour() are worked out from
// tourState when asked for, so they have no fields.
void UserGameState::describe(TypeDescription<UserGameState>& type) {
    type.field("userId", &UserGameState::userId)
        .field("socialInfo", &UserGameState::socialInfo)
        .field("networkIdentity", &UserGameState::networkIdentity)
        .field("coins", &UserGameState::coins)
        .field("premium", &UserGameState::premium)
        .field("maxSolo", &UserGameState::maxSolo)
        .field("createTime", &UserGameState::createTime)
        .field("lastLoginTime", &UserGameState::lastLoginTime)
        .field("dateJoined", &UserGameState::dateJoined)
        .field("tourState", &UserGameState::tourState);
}

// Adds up the trophies of every kind of tour: 100 in one and 250 in another give 350. Without
// tours the sum is 0.
std::int64_t UserGameState::trophies() const {
    std::int64_t sum = 0;
    for (const auto& [type, tour] : tourState) sum += tour.trophies;
    return sum;
}

// Takes the highest tour reached in any kind, not a sum: 3 in one and 7 in another give 7. The
// search starts at 0, which is also the answer when there are no tours.
int UserGameState::maxTour() const {
    int highest = 0;
    for (const auto& [type, tour] : tourState) highest = std::max(highest, tour.maxTour);
    return highest;
}

void UserLoginParams::describe(TypeDescription<UserLoginParams>& type) {
    type.field("referralCode", &UserLoginParams::referralCode);
}

// Has to match the members of UserLoginResult one by one; a member left out here would keep its
// default whatever the server sent.
void UserLoginResult::describe(TypeDescription<UserLoginResult>& type) {
    type.field("user", &UserLoginResult::user)
        .field("userNotificationData", &UserLoginResult::userNotificationData)
        .field("maintenanceWindowId", &UserLoginResult::maintenanceWindowId)
        .field("accountVerificationStatus", &UserLoginResult::accountVerificationStatus)
        .field("isNewUser", &UserLoginResult::isNewUser)
        .field("resetCache", &UserLoginResult::resetCache)
        .field("targetedAdsConsentCode", &UserLoginResult::targetedAdsConsentCode)
        .field("countryCode", &UserLoginResult::countryCode);
}

void UserSummaryParams::describe(TypeDescription<UserSummaryParams>& type) {
    type.field("userIds", &UserSummaryParams::userIds);
}

void UserSummaryResult::describe(TypeDescription<UserSummaryResult>& type) {
    type.field("userSummaries", &UserSummaryResult::userSummaries);
}

// The settings travel as one whole object, not as a list of what changed.
void UpdateClientSettingsParams::describe(TypeDescription<UpdateClientSettingsParams>& type) {
    type.field("settings", &UpdateClientSettingsParams::settings);
}

void UpdateServerDataParams::describe(TypeDescription<UpdateServerDataParams>& type) {
    type.field("attributionData", &UpdateServerDataParams::attributionData);
}

// The answer and whether the dialog was seen are separate fields, so a refusal can be told from a
// question not yet put.
void UpdateTargetedAdsConsentStateParams::describe(TypeDescription<UpdateTargetedAdsConsentStateParams>& type) {
    type.field("allow", &UpdateTargetedAdsConsentStateParams::allow)
        .field("hasSeenGDPRModal", &UpdateTargetedAdsConsentStateParams::hasSeenGDPRModal);
}

void GetPrivacyConsentRequiredResult::describe(TypeDescription<GetPrivacyConsentRequiredResult>& type) {
    type.field("requiresConsent", &GetPrivacyConsentRequiredResult::requiresConsent);
}

void GameStatesParams::describe(TypeDescription<GameStatesParams>& type) {
    type.field("networkIdentities", &GameStatesParams::networkIdentities);
}

void GameStatesResult::describe(TypeDescription<GameStatesResult>& type) {
    type.field("userGameStates", &GameStatesResult::userGameStates);
}

// Registers the type under this name as a variant of ApplicationMessage, which lets a message be
// recognised as this one. Only the raw sideband is described; parsedSidebandData has to be filled
// separately.
void UserStateUpdatedMessage::describe(TypeDescription<UserStateUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("UserStateUpdatedMessage").field("sideband", &UserStateUpdatedMessage::sideband);
}
