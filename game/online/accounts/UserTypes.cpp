/*
 * Registers the account commands, the user topic and the message it carries in one place, so a new
 * command of this group belongs in this list as well.
 */
#include "game/online/accounts/UserCommands.h"
#include "game/online/accounts/UserTopic.h"

void registerUserTypes() {
    registerType<UserLoginCommand>();
    registerType<UserSummaryCommand>();
    registerType<UpdateClientSettingsCommand>();
    registerType<UpdateServerDataCommand>();
    registerType<UpdateTargetedAdsConsentStateCommand>();
    registerType<GetPrivacyConsentRequiredCommand>();

    registerTopic<UserTopic>();
    registerType<UserStateUpdatedMessage>();
}
