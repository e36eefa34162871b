/*
 * Hands the account command classes to the type registry, one call for each class.
 */
#include "engine/types/TypeDescription.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/LayoutCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"

// Every command that the services in AccountServices.cpp and AuthService.cpp give to `runCommand`
// is in this list. The requests that AuthService sends through RequestServiceApi, such as
// UpgradeTokenRequest, are not. Nothing is found by itself: a class gets in only by a line of its
// own.
void registerAccountCommandTypes() {
    registerType<GetGameLayoutCommand>();
    registerType<GetAllFastPlayGameLayoutNamesCommand>();
    registerType<UpdateStageCommand>();
    registerType<GetConnectedNetworkIdentitiesCommand>();
    registerType<CheckNetworkIdentityCommand>();
    registerType<ConnectToNetworkCommand>();
    registerType<DisconnectFromNetworkCommand>();
    registerType<FreeNetworkIdentityCommand>();
    registerType<GetFacebookAuthTokenCommand>();
    registerType<GetUserIdForCredentialsCommand>();
    registerType<StartAccountVerificationCommand>();
    registerType<CompleteAccountVerificationCommand>();
    registerType<UnverifyAccountCommand>();
    registerType<GenerateRecoveryCodeCommand>();
    registerType<ConfirmRecoveryCodeCommand>();
    registerType<RequestAccountDeletionCommand>();
    registerType<GetAccountDeletionStatusCommand>();
}
