// Logs the player in, holds his `User` until the next reload, and keeps his balances, pins and consent up to date. It
// also sets the game's clock by what the connection measures.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/online/FeatureService.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"

// The header names this type only by reference, so a declaration is enough and the commands
// needn't be included here.
struct UserLoginResult;

class UserService : public FeatureService, public UserServiceApi {
public:
    UserService();

    Promise<UserLoginData> loginUser(std::optional<std::string> referralCode) override;
    // Empty until loginUser is called for the first time. After a failure it holds the rejected
    // promise until the next attempt replaces it.
    std::optional<Promise<UserLoginData>> getUserLoginDataPromise() const override { return userPromise; }
    // Resolves once the profile is there too. It doesn't wait for finalizeLogin, so the login
    // events may still be to come.
    Promise<> whenLoggedIn() const override { return loggedIn; }
    void finalizeLogin() override;
    bool isHandlingLoginFailure() const override { return handlingLoginError; }

    // Null until the login is answered. It is filled before the profile arrives, so the name may
    // still change after that.
    std::shared_ptr<User> getUser() const override { return user; }
    std::optional<std::string> getUserId() const override;
    std::int64_t getCurrency(CurrencyType type) const override;
    int getPinsRequired() const override;
    Duration getDurationToOpenBag(Duration usual) const override;

    Promise<bool> updateClientSettings(const ClientSettings& settings) override;
    Promise<> updateAttributionData(const AttributionData& data) override;
    Promise<bool> getPrivacyConsentRequired() override;
    Promise<> updateTargetedAdsConsentState(bool allow, bool hasSeenGDPRModal) override;

    Promise<std::shared_ptr<UserSummary>> getUserSummary(const std::string& userId) override;
    void invalidateUserSummaryCache(const std::string& userId) override;
    Promise<std::vector<UserGameState>> getUserGameStates(const std::vector<NetworkIdentity>& identities) override;

private:
    void buildSummaryCache();
    void declareEvents();
    void followSideband();
    void handleGlobalProgressSidebandData(const GlobalProgress& progress);

    // The steps of a login, in the order in which they run; the last one below is for a login that
    // fails.
    Promise<> takeUser(const UserLoginResult& result);
    Promise<> fetchOwnProfile();
    void completeLogin(const UserLoginResult& result);
    void handleLoginFailure(const std::exception_ptr& failure);

    std::shared_ptr<ICache<std::string, std::shared_ptr<UserSummary>>> userSummaryCache;
    std::shared_ptr<User> user;
    std::optional<Promise<UserLoginData>> userPromise;
    // Resolved by completeLogin and not rejected when a login fails, so those waiting here simply
    // go on waiting through a failed attempt.
    Promise<> loggedIn;
    std::optional<ClientSettings> waitingSettings;  // while an earlier save is under way: only the newest are sent
    // Starts out resolved, so the first save has nothing to wait for; later ones are chained
    // behind the one before.
    Promise<bool> latestSave = Promise<bool>::resolved(true);
    bool handlingLoginError = false;
};
