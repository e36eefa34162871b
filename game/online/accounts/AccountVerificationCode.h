// How far a player is with proving a phone number, or why the server refused a step of it.
#pragma once
#include "engine/types/Described.h"

enum class AccountVerificationCode {
    VERIFIED,
    NOT_VERIFIED,
    IN_PROGRESS,
    ACCOUNT_RECOVERY_IN_PROGRESS,
    UNKNOWN,
    MAX_SMS_SEND_ATTEMPTS,
    MAX_CODE_ATTEMPTS,
    INCORRECT_CODE,
    VERIFICATION_NOT_STARTED_OR_EXPIRED,
    VERIFICATION_IN_PROGRESS_ON_DIFFERENT_NUMBER,
    PHONE_NUMBER_ALREADY_IN_USE,
    INVALID_PHONE_NUMBER,
    USER_ALREADY_VERIFIED,
    PHONE_NUMBER_NOT_FOUND,
    USER_NOT_VERIFIED,
    ANOTHER_VERIFICATION_IN_PROGRESS,
    INVALID_ACCOUNT_TYPE
};
void describe(EnumDescription<AccountVerificationCode>& type);
