// The recovery code as a sign-in network.
#pragma once
#include "game/online/accounts/AuthProvider.h"
#include "game/online/accounts/RecoveryCodeServiceApi.h"
#include "game/online/accounts/SignInRecords.h"

class RecoveryCodeService : public FeatureService, public RecoveryCodeServiceApi {
public:
    Promise<Bytes> generateRecoveryCode() override;
    Promise<> confirmRecoveryCode(const Bytes& recoveryCode) override;
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId) override;
    std::optional<LoginResult> getLoggedInUserInfo() const override { return loggedInUserInfo; }
    // Must have been called before login() has to ask for a code, that is, for a user who is
    // neither held nor saved. Without a provider such a login is rejected.
    void setUserCodeProvider(CodeProvider provider) override { userCodeProvider = std::move(provider); }

private:
    // Shared by login() and confirmRecoveryCode(), so a code that was just confirmed also becomes
    // the held and saved login.
    Promise<LoginResult> loginWithRecoveryCode(const Bytes& code);

    // Empty until the first login succeeds. Later ones replace it, and a failed attempt leaves it
    // unchanged.
    std::optional<LoginResult> loggedInUserInfo;
    SavedCredentials savedCredentials{"RecoveryCodeCredentials"};
    CodeProvider userCodeProvider;
};

class RecoveryCodeAuthProvider : public HeldLoginProvider {
public:
    RecoveryCodeAuthProvider()
        : HeldLoginProvider("Not signed in with recovery code or mismatch in requested recovery ID") {}
    SNID networkType() const override { return SNID::RECOVERY_CODE; }
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId, bool) override {
        return service<RecoveryCodeServiceApi>().login(networkUserId);
    }

private:
    std::optional<LoginResult> heldLogin() const override { return loginHeldBy<RecoveryCodeServiceApi>(); }
};
