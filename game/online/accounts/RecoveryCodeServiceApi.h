// A code that the player writes down, and that opens his account on any device. RecoveryCodeFormat.h spells it.
#pragma once
#include "engine/async/Promise.h"
#include "engine/data/Bytes.h"
#include "game/online/accounts/AuthState.h"

class RecoveryCodeServiceApi {
public:
    using CodeProvider = std::function<Promise<Bytes>()>;

    virtual ~RecoveryCodeServiceApi() = default;
    virtual Promise<Bytes> generateRecoveryCode() = 0;  // worth nothing until it is confirmed
    // Links it in place of an older one, and makes it the current login.
    virtual Promise<> confirmRecoveryCode(const Bytes& recoveryCode) = 0;

    // With stored credentials, else with the code that the provider gives.
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId) = 0;
    virtual std::optional<LoginResult> getLoggedInUserInfo() const = 0;
    virtual void setUserCodeProvider(CodeProvider provider) = 0;
};
