#include "game/online/accounts/AuthState.h"

#include "engine/types/TypeDescription.h"
#include "game/features/friends/api/SocialUserInfo.h"

void LoginInfo::describe(TypeDescription<LoginInfo>& type) {
    type.field("network", &LoginInfo::network)
        .field("networkUserId", &LoginInfo::networkUserId)
        .field("socialUserInfo", &LoginInfo::socialUserInfo)
        .field("secondaryToken", &LoginInfo::secondaryToken);
}

void AuthState::describe(TypeDescription<AuthState>& type) {
    type.field("loginHistory", &AuthState::loginHistory).field("selectedNetwork", &AuthState::selectedNetwork);
}

void AuthState::updateWithSuccessfulLogin(const LoginResult& result) {
    const AuthCredentials& credentials = result.primaryCredentials;
    const LoginInfo latest{credentials.networkId, credentials.networkUserId.value_or(""), {}, result.secondaryToken};
    std::erase_if(loginHistory, [&](const LoginInfo& entry) { return entry.identity() == latest.identity(); });
    loginHistory.insert(loginHistory.begin(), latest);
    selectedNetwork = latest.network;
}
