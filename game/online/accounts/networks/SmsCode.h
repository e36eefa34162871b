// The phone number as a sign-in network.
#pragma once
#include "game/online/accounts/AuthProvider.h"
#include "game/online/accounts/SignInRecords.h"
#include "game/online/accounts/SmsCodeServiceApi.h"

struct CompleteAccountVerificationResult;

// Sign-in by code and verification of the number share one object, with one user id that also
// forms the key for the verification status.
class SmsCodeService : public FeatureService, public SmsCodeServiceApi {
public:
    Promise<Status> initiateSmsAuth(const std::string& countryCode, const std::string& phoneNumber) override;
    void setUserCodeProvider(CodeProvider provider) override { smsCodeProvider = std::move(provider); }
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId) override;
    // Returns a copy, so a value the caller keeps doesn't change with a later sign-in.
    std::optional<LoginResult> getLoggedInUserInfo() const override { return loggedInUserInfo; }

    Promise<Status> startVerification(const std::string& countryCode, const std::string& phoneNumber) override;
    Promise<Status> completeVerification(const std::string& code) override;
    Promise<Status> unverifyAccount() override;
    // Returns a reference to the field, so a caller that keeps it sees later changes; copy it to
    // compare old and new.
    const Status& getUserAccountVerificationStatus() const override { return accountVerificationStatus; }
    void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode status) override;

private:
    Promise<LoginResult> loginWithCode(const std::string& code);
    Promise<> switchToVerifiedNumber(const CompleteAccountVerificationResult& result);
    // The user id keeps the entries of different users apart: id "42" gives
    // "AccountVerificationStatus_42". An empty id gives the bare prefix, so the id has to be set
    // before the key is used.
    std::string statusKey() const { return "AccountVerificationStatus_" + userId; }

    std::string userId;
    Status accountVerificationStatus;
    std::optional<std::string> activePhoneNumberHash;
    std::optional<LoginResult> loggedInUserInfo;
    SavedCredentials savedCredentials{"SmsCodeCredentials"};
    CodeProvider smsCodeProvider;
};

// Stores no login itself: `login` and `heldLogin` both go to the service, which stays the one
// holder of that state.
class SmsCodeAuthProvider : public HeldLoginProvider {
public:
    SmsCodeAuthProvider() : HeldLoginProvider("Not signed in with SMS or mismatch in requested SMS network ID") {}
    SNID networkType() const override { return SNID::SMS; }
    // The unnamed flag is ignored; either value leads to the same service call.
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId, bool) override {
        return service<SmsCodeServiceApi>().login(networkUserId);
    }

private:
    std::optional<LoginResult> heldLogin() const override { return loginHeldBy<SmsCodeServiceApi>(); }
};
