#include "game/online/accounts/CodeCommands.h"

#include "engine/types/TypeDescription.h"

void PhoneNumberParams::describe(TypeDescription<PhoneNumberParams>& type) {
    type.field("phoneNumber", &PhoneNumberParams::phoneNumber);
}

void StartAccountVerificationResult::describe(TypeDescription<StartAccountVerificationResult>& type) {
    type.field("success", &StartAccountVerificationResult::success)
        .field("expireTime", &StartAccountVerificationResult::expireTime)
        .field("exception", &StartAccountVerificationResult::exception);
}

void CompleteAccountVerificationParams::describe(TypeDescription<CompleteAccountVerificationParams>& type) {
    type.field("code", &CompleteAccountVerificationParams::code);
}

void CompleteAccountVerificationResult::describe(TypeDescription<CompleteAccountVerificationResult>& type) {
    type.field("exception", &CompleteAccountVerificationResult::exception)
        .field("networkIdentities", &CompleteAccountVerificationResult::networkIdentities)
        .field("updatedAuthCredentials", &CompleteAccountVerificationResult::updatedAuthCredentials);
}

void UnverifyAccountResult::describe(TypeDescription<UnverifyAccountResult>& type) {
    type.field("success", &UnverifyAccountResult::success)
        .field("exception", &UnverifyAccountResult::exception)
        .field("networkIdentities", &UnverifyAccountResult::networkIdentities);
}

void InitiateSmsAuthResult::describe(TypeDescription<InitiateSmsAuthResult>& type) {
    type.field("phoneNumberHash", &InitiateSmsAuthResult::phoneNumberHash)
        .field("expireTime", &InitiateSmsAuthResult::expireTime)
        .field("exception", &InitiateSmsAuthResult::exception);
}

void SmsCodeCredentials::describe(TypeDescription<SmsCodeCredentials>& type) {
    type.field("phoneNumberHash", &SmsCodeCredentials::phoneNumberHash).field("code", &SmsCodeCredentials::code);
}

void RecoveryCodeRecord::describe(TypeDescription<RecoveryCodeRecord>& type) {
    type.field("recoveryCode", &RecoveryCodeRecord::recoveryCode);
}
