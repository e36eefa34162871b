// What a sign-in gives, and the history of sign-ins that the device keeps.
#pragma once
#include <memory>
#include <vector>

#include "game/online/accounts/AuthCredentials.h"

struct SocialUserInfo;

// What a network tells of its user before he is linked.
struct NetworkUserInfo {
    std::string socialId, fullName = "", imageUrl = "";
    bool networkIdentityAvailable = false;  // no account owns it yet
};

struct LoginResult {
    // Under the name that the credentials give the user.
    static LoginResult of(const AuthCredentials& credentials) {
        return {credentials, credentials.networkUserId.value_or("")};
    }

    AuthCredentials primaryCredentials;
    std::string networkUserId;
    std::optional<std::string> secondaryToken = {};
};

struct LoginInfo {
    static void describe(TypeDescription<LoginInfo>& type);
    NetworkIdentity identity() const { return {network, networkUserId}; }

    SNID network{};
    std::string networkUserId;
    std::shared_ptr<SocialUserInfo> socialUserInfo = {};
    std::optional<std::string> secondaryToken = {};
};

struct AuthState {
    static void describe(TypeDescription<AuthState>& type);
    void updateWithSuccessfulLogin(const LoginResult& result);

    std::vector<LoginInfo> loginHistory;  // the latest first
    std::optional<SNID> selectedNetwork;  // none while nobody is signed in
};
