/*
 * Uses phone numbers in two ways: to sign in with a texted code, and to verify a number that
 * secures the current account. Signing in needs initiateSmsAuth() first, whose hash goes into the
 * proof that loginWithCode() sends. Securing runs from startVerification() to
 * completeVerification() over the shared accountVerificationStatus. A started verification is also
 * stored, so that setUserAccountVerificationStatus() can pick it up again. A refusal inside a
 * result becomes a status code and doesn't reject the promise.
 */
#include "game/online/accounts/networks/SmsCode.h"

#include "engine/data/Base64.h"
#include "engine/device/TextMessages.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/EnumName.h"
#include "engine/types/Json.h"
#include "game/core/errors/Rejected.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/net/RequestServiceApi.h"

using enum AccountVerificationCode;
using Status = AccountVerificationStatus;

namespace {

// Takes out spaces and nothing else: "+1" and "234 567" give "+1234567", but a hyphen would stay.
PhoneNumberParams joined(const std::string& countryCode, const std::string& phoneNumber) {
    std::string number = countryCode + phoneNumber;
    std::erase(number, ' ');
    return {number};
}

AccountVerificationCode codeNamed(const std::string& name) {
    // Tries every number up to INVALID_ACCOUNT_TYPE, so a code with a higher number would never be
    // found. Names that match none give UNKNOWN.
    for (int number = 0; number <= static_cast<int>(INVALID_ACCOUNT_TYPE); ++number) {
        const auto code = static_cast<AccountVerificationCode>(number);
        if (enumName(code) == name) return code;
    }
    return UNKNOWN;
}

AccountVerificationCode codeOf(const std::optional<ServiceException>& refusal) {
    return refusal ? codeNamed(refusal->errorCode) : UNKNOWN;
}

// A step was refused, but the code that was sent can still be typed.
bool leavesCodeValid(AccountVerificationCode code) {
    return code == MAX_SMS_SEND_ATTEMPTS || code == INCORRECT_CODE ||
           code == VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER;
}

}  // namespace

AccountVerificationCode refusalIn(const std::exception_ptr& failure) {
    // The refusal may be wrapped in other exceptions, so the search follows inner() until it finds
    // one. It ends with UNKNOWN at a failure that is no Exception.
    if (const auto* const refusal = failureAs<ServiceApiException>(failure)) return codeNamed(refusal->errorCode);
    const auto* const other = failureAs<Exception>(failure);
    return other ? refusalIn(other->inner()) : UNKNOWN;
}

void describe(EnumDescription<Status::Mode>& type) {
    using enum Status::Mode;
    // Stored statuses are written with these names and the field names below. Renaming one would
    // keep a status saved earlier from being read back in full.
    type.value("VERIFICATION", VERIFICATION).value("RECOVERY", RECOVERY).value("AUTHENTICATION", AUTHENTICATION);
}

void AccountVerificationStatus::describe(TypeDescription<AccountVerificationStatus>& type) {
    type.field("statusCode", &Status::statusCode)
        .field("phoneNumber", &Status::phoneNumber)
        .field("countryCode", &Status::countryCode)
        .field("expireTime", &Status::expireTime)
        .field("mode", &Status::mode);
}

bool AccountVerificationStatus::requiresStartAccountVerification() const {
    // Too many wrong codes call for a new start. Too many text messages don't, since the last code
    // sent can still be typed.
    return statusCode == NOT_VERIFIED || statusCode == MAX_CODE_ATTEMPTS ||
           statusCode == VERIFICATION_NOT_STARTED_OR_EXPIRED;
}

bool AccountVerificationStatus::requiresCompleteAccountVerification() const {
    // The codes in leavesCodeValid() don't say which process they belong to, so the mode decides.
    // INCORRECT_CODE counts here under VERIFICATION, in the next method under RECOVERY, and in
    // neither under AUTHENTICATION.
    return statusCode == IN_PROGRESS || (mode == Mode::VERIFICATION && leavesCodeValid(statusCode));
}

bool AccountVerificationStatus::requiresRecoveryCompleteAccountVerification() const {
    return statusCode == ACCOUNT_RECOVERY_IN_PROGRESS || (mode == Mode::RECOVERY && leavesCodeValid(statusCode));
}

// ---- signing in ----

Promise<Status> SmsCodeService::initiateSmsAuth(const std::string& countryCode, const std::string& phoneNumber) {
    // The starting point for each outcome. If the request itself fails, this status is the answer,
    // so the caller gets UNKNOWN with his number and no rejection.
    const Status unknown{UNKNOWN, phoneNumber, countryCode, {}, Status::Mode::AUTHENTICATION};
    const PhoneNumberParams number = joined(countryCode, phoneNumber);
    const auto takeAnswer = [this, unknown, number](const InitiateSmsAuthResult& result) {
        Status status = unknown;
        status.statusCode = result.exception ? codeOf(result.exception) : IN_PROGRESS;
        // Returns before the hash and the login are touched, so a code from an earlier request can
        // still be used after a refusal.
        if (result.exception) return status;
        TextMessages::showLatest(number.phoneNumber);
        activePhoneNumberHash = result.phoneNumberHash;
        loggedInUserInfo.reset();  // who owned another number says nothing about this one
        status.expireTime = result.expireTime;
        return status;
    };
    return service<RequestServiceApi>().sendRequest(InitiateSmsAuthRequest(number)).then(*this, takeAnswer, [unknown] {
        return unknown;
    });
}

Promise<LoginResult> SmsCodeService::login(const std::optional<std::string>& networkUserId) {
    if (!loggedInUserInfo) loggedInUserInfo = savedCredentials.loginOf(networkUserId);
    if (loggedInUserInfo && (!networkUserId || networkUserId == loggedInUserInfo->networkUserId))
        return Promise<LoginResult>::resolved(*loggedInUserInfo);
    if (!smsCodeProvider) return rejectedWith<LoginResult>("No userCodeProvider set");
    return smsCodeProvider().then(*this, [this](const std::string& code) { return loginWithCode(code); });
}

Promise<LoginResult> SmsCodeService::loginWithCode(const std::string& code) {
    // The hash comes from the last accepted initiateSmsAuth() and tells which number the code
    // belongs to. Both are packed into one base64 text because the credentials have room for a
    // single token.
    const std::string proof = toJson(SmsCodeCredentials{activePhoneNumberHash, code}, signInRecordJson);
    return service<AuthServiceApi>()
        .upgradeAuthCredentials({SNID::SMS, std::nullopt, base64(bytesOf(proof))})
        .then(*this, [this](const AuthCredentials& credentials) {
            return loggedInUserInfo.emplace(savedCredentials.keep(credentials));
        });
}

// ---- securing ----

Promise<Status> SmsCodeService::startVerification(const std::string& countryCode, const std::string& phoneNumber) {
    const auto takeAnswer = [=, this](const StartAccountVerificationResult& result) {
        Status& status = accountVerificationStatus;
        status.mode = Status::Mode::VERIFICATION;
        // Only a successful start leaves a stored status behind.
        preferences().deleteKey(statusKey());
        if (result.success) {
            status = {IN_PROGRESS, phoneNumber, countryCode, result.expireTime};
            preferences().setString(statusKey(), toJson(status));
            preferences().save();
            TextMessages::showLatest(joined(countryCode, phoneNumber).phoneNumber);
        } else {
            // Changes the code alone. The number and expiry of an earlier start stay, which
            // matters when its text message is still valid.
            status.statusCode = codeOf(result.exception);
        }
        return status;
    };
    return runCommand(StartAccountVerificationCommand(joined(countryCode, phoneNumber))).then(*this, takeAnswer);
}

Promise<Status> SmsCodeService::completeVerification(const std::string& code) {
    std::string capitals = code;
    // Small letters are sent as capitals, "ab12" as "AB12". The letter is taken as unsigned char
    // because toupper() is undefined for negative values.
    std::ranges::transform(code, capitals.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return runCommand(CompleteAccountVerificationCommand({capitals}))
        .then(*this,
              [this](const CompleteAccountVerificationResult& result) {
                  accountVerificationStatus.statusCode = result.exception ? codeOf(result.exception) : VERIFIED;
                  // After a refusal the chain goes straight on and the returned status tells the
                  // reason. After a success it waits until the number is connected, so a failure
                  // to connect rejects.
                  return result.exception ? Promise<>::resolved() : switchToVerifiedNumber(result);
              })
        .then(*this, [this] { return accountVerificationStatus; });
}

Promise<> SmsCodeService::switchToVerifiedNumber(const CompleteAccountVerificationResult& result) {
    AuthServiceApi& auth = service<AuthServiceApi>();
    auth.updateConnectedNetworkIdentities(result.networkIdentities);
    preferences().deleteKey(statusKey());
    // Also the current login: that of a number which was unlinked before is worth nothing.
    loggedInUserInfo = savedCredentials.keep(result.updatedAuthCredentials.value_or(AuthCredentials()));
    return auth.connectToNetwork({SNID::SMS, loggedInUserInfo->networkUserId});
}

Promise<Status> SmsCodeService::unverifyAccount() {
    return runCommand(UnverifyAccountCommand()).then(*this, [this](const UnverifyAccountResult& result) {
        accountVerificationStatus.statusCode = result.success ? NOT_VERIFIED : codeOf(result.exception);
        // A refusal changes only the status code; the connected identities and the stored status
        // stay.
        if (result.success) {
            service<AuthServiceApi>().updateConnectedNetworkIdentities(result.networkIdentities);
            preferences().deleteKey(statusKey());
        }
        return accountVerificationStatus;
    });
}

void SmsCodeService::setUserAccountVerificationStatus(const std::string& id, AccountVerificationCode code) {
    userId = id;
    Status& status = accountVerificationStatus;
    status.statusCode = code;
    // Set before the test below, which reads the mode as well as the code.
    status.mode = code == ACCOUNT_RECOVERY_IN_PROGRESS ? Status::Mode::RECOVERY : Status::Mode::VERIFICATION;
    if (!status.requiresCompleteAccountVerification()) return;
    const auto stored = tryFromJson<Status>(preferences().getString(statusKey()));
    // The given code says nothing about number or expiry, so these come from the stored status,
    // unless it has expired.
    if (stored && stored->expireTime > TimeUtil::now()) status = *stored;
    // Set again because the stored status brought its own code along. If IN_PROGRESS is stored and
    // INCORRECT_CODE is given, the number and expiry are the stored ones and the code ends as
    // INCORRECT_CODE.
    status.statusCode = code;
}
