// Proves a phone number by a code that is sent to it.
#pragma once
#include <string>

#include "game/online/accounts/AccountVerificationCode.h"

class SmsCodeServiceApi {
public:
    virtual ~SmsCodeServiceApi() = default;
    // What the server said at the login.
    virtual void setUserAccountVerificationStatus(const std::string& userId, AccountVerificationCode status) = 0;
};
