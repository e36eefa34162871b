// Proves a phone number by a code that is sent to it: to secure an account, or to sign in on another device. What the
// server refuses doesn't reject: it stands in the status.
#pragma once
#include "engine/async/Promise.h"
#include "engine/data/Instant.h"
#include "game/online/accounts/AccountVerificationCode.h"
#include "game/online/accounts/AuthState.h"

struct AccountVerificationStatus {
    static void describe(TypeDescription<AccountVerificationStatus>& type);
    enum class Mode { VERIFICATION, RECOVERY, AUTHENTICATION };

    // Which step comes next.
    bool requiresStartAccountVerification() const;
    bool requiresCompleteAccountVerification() const;
    bool requiresRecoveryCompleteAccountVerification() const;
    bool isVerified() const { return statusCode == AccountVerificationCode::VERIFIED; }

    AccountVerificationCode statusCode{};
    std::string phoneNumber = "", countryCode = "";  // as typed
    Instant expireTime = {};                         // of the code that was sent
    Mode mode{};
};
void describe(EnumDescription<AccountVerificationStatus::Mode>& type);

// Why the server refused a code, which is the failure or a cause of it; else `UNKNOWN`.
AccountVerificationCode refusalIn(const std::exception_ptr& failure);

class SmsCodeServiceApi {
public:
    using Status = AccountVerificationStatus;
    using CodeProvider = std::function<Promise<std::string>()>;

    virtual ~SmsCodeServiceApi() = default;

    // Signing in: this has the code sent; the auth service's `login` then asks the provider for what was typed.
    virtual Promise<Status> initiateSmsAuth(const std::string& countryCode, const std::string& phoneNumber) = 0;
    virtual void setUserCodeProvider(CodeProvider provider) = 0;
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId) = 0;
    virtual std::optional<LoginResult> getLoggedInUserInfo() const = 0;

    // Securing the account of the player who is logged in.
    virtual Promise<Status> startVerification(const std::string& countryCode, const std::string& phoneNumber) = 0;
    virtual Promise<Status> completeVerification(const std::string& code) = 0;
    virtual Promise<Status> unverifyAccount() = 0;
    virtual const Status& getUserAccountVerificationStatus() const = 0;
    // What the server said at the login.
    virtual void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode status) = 0;
};
