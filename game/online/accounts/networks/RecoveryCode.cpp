/*
 * Turns a recovery code into a login by having the auth service trade it for credentials, which
 * are then saved and held. Confirming a code updates the connected identities, signs in with the
 * code and last connects the account under the id which that sign-in gave. A step that fails stops
 * the ones after it.
 */
#include "game/online/accounts/networks/RecoveryCode.h"

#include "engine/data/Base64.h"
#include "game/online/CommandResults.h"
#include "game/online/accounts/CodeCommands.h"

Promise<Bytes> RecoveryCodeService::generateRecoveryCode() {
    return runCommand(GenerateRecoveryCodeCommand()).then(*this, [](const RecoveryCodeRecord& result) {
        return result.recoveryCode;
    });
}

Promise<> RecoveryCodeService::confirmRecoveryCode(const Bytes& recoveryCode) {
    return ask(*this, ConfirmRecoveryCodeCommand({recoveryCode}))
        .then(*this,
              [this, recoveryCode](const NetworkIdentitiesResult& result) {
                  service<AuthServiceApi>().updateConnectedNetworkIdentities(result.networkIdentities);
                  return loginWithRecoveryCode(recoveryCode);
              })
        .then(*this, [](const LoginResult& login) {
            return service<AuthServiceApi>().connectToNetwork({SNID::RECOVERY_CODE, login.networkUserId});
        });
}

Promise<LoginResult> RecoveryCodeService::login(const std::optional<std::string>& networkUserId) {
    // A saved login for the given id replaces the held one, so changing between known users asks
    // for no code.
    if (const auto saved = savedCredentials.loginOf(networkUserId)) loggedInUserInfo = saved;
    if (loggedInUserInfo && (!networkUserId || networkUserId == loggedInUserInfo->networkUserId))
        return Promise<LoginResult>::resolved(*loggedInUserInfo);
    if (!userCodeProvider) return rejectedWith<LoginResult>("No userCodeProvicer set");
    return userCodeProvider().then(*this, [this](const Bytes& code) { return loginWithRecoveryCode(code); });
}

Promise<LoginResult> RecoveryCodeService::loginWithRecoveryCode(const Bytes& code) {
    // The id is left open because the code doesn't tell it; the returned credentials do.
    return service<AuthServiceApi>()
        .upgradeAuthCredentials({SNID::RECOVERY_CODE, std::nullopt, base64(code)})
        .then(*this, [this](const AuthCredentials& credentials) {
            return loggedInUserInfo.emplace(savedCredentials.keep(credentials));
        });
}
