// The player who is logged in: his record, his balances and settings; and what may be known of other players.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/User.h"

struct NetworkIdentity;
struct UserGameState;
struct UserSummary;

struct UserLoginData {
    std::shared_ptr<User> user;
};

class UserServiceApi {
public:
    virtual ~UserServiceApi() = default;

    // One command for all callers, until it has failed.
    virtual Promise<UserLoginData> loginUser(std::optional<std::string> referralCode) = 0;
    virtual std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const = 0;  // none before `loginUser`
    virtual Promise<> whenLoggedIn() const = 0;  // may be asked at any time; outlasts logins that fail
    virtual void finalizeLogin() = 0;            // publishes the login, once all that its listeners need is there
    // The login failed for a reason that has a popup of its own, such as maintenance.
    virtual bool isHandlingLoginFailure() const = 0;

    // Both none before the login.
    virtual std::shared_ptr<User> getUser() const = 0;
    virtual std::optional<std::string> getUserId() const = 0;
    static bool areUserIdsEqual(const std::optional<std::string>& a, const std::optional<std::string>& b) {
        return a == b;
    }

    virtual std::int64_t getCurrency(CurrencyType type) const = 0;
    // Both with the perk of the season's pass.
    virtual int getPinsRequired() const = 0;
    virtual Duration getDurationToOpenBag(Duration usual) const = 0;

    // Sends a copy; the user's own settings are changed by the caller.
    virtual Promise<bool> updateClientSettings(const ClientSettings& settings) = 0;
    virtual Promise<> updateAttributionData(const AttributionData& data) = 0;
    virtual Promise<bool> getPrivacyConsentRequired() = 0;
    virtual Promise<> updateTargetedAdsConsentState(bool allow, bool hasSeenGDPRModal) = 0;

    // Kept for five minutes; those asked for at the same moment are fetched together.
    virtual Promise<std::shared_ptr<UserSummary>> getUserSummary(const std::string& userId) = 0;
    virtual void invalidateUserSummaryCache(const std::string& userId) = 0;
    virtual Promise<std::vector<UserGameState>> getUserGameStates(const std::vector<NetworkIdentity>& identities) = 0;
};
