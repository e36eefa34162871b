// Google as a sign-in network: a code from the system's sign-in or from the browser is exchanged for tokens, which the
// game server checks.
#pragma once
#include "game/online/accounts/AuthProvider.h"
#include "game/online/accounts/SignInRecords.h"

struct HttpResponse;

struct GoogleSignInServiceSetupData {
    std::string customUriScheme, clientId, clientSecret;
    std::string endpointBase;  // below which the network's endpoints lie; without a closing slash
};

class GoogleSignInServiceApi {
public:
    virtual ~GoogleSignInServiceApi() = default;
    // With the id of somebody who has signed in here before, nothing is shown.
    virtual Promise<LoginResult> login(const std::optional<std::string>& networkUserId) = 0;
    virtual std::optional<LoginResult> getLoggedInUserInfo() const = 0;
    virtual Promise<> logout() = 0;
};

class GoogleSignInServiceBase : public FeatureService, public GoogleSignInServiceApi {
public:
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId) override;
    std::optional<LoginResult> getLoggedInUserInfo() const override { return loggedInUserInfo; }

protected:
    using Form = std::vector<std::pair<std::string, std::string>>;
    static constexpr const char* accessScopes = "openid email profile";
    static constexpr const char* refreshTokenKey = "GoogleSignInRefreshToken";
    static constexpr const char* pendingSignInKey = "oauth.temp";

    explicit GoogleSignInServiceBase(GoogleSignInServiceSetupData setupData) : setupData(std::move(setupData)) {}
    virtual Promise<LoginResult> signInWithGoogle() = 0;
    virtual Promise<bool> checkAuth(const std::string& networkUserId) = 0;  // whether he still allows it

    // Until an attempt has ended with `loggedInUserInfo` or `loginErrorString`, a minute at most.
    Promise<LoginResult> waitForLoginResult();
    void getAccessToken(const Form& codeExchange);
    void takeTokens(const std::string& tokenResponse);
    Promise<HttpResponse> post(const std::string& endpoint, const Form& form) const;
    static std::string accessTokenOf(const LoginResult& login);

    const GoogleSignInServiceSetupData setupData;
    std::optional<LoginResult> loggedInUserInfo;
    SavedCredentials savedCredentials{"GoogleSignInCredentials"};
    std::string loginErrorString;
    bool hasCancelled = false, isWaiting = false;
};

// By the system's own sign-in.
class AndroidGoogleSignInService : public GoogleSignInServiceBase {
public:
    explicit AndroidGoogleSignInService(GoogleSignInServiceSetupData setupData)
        : GoogleSignInServiceBase(std::move(setupData)) {}
    Promise<> logout() override;

private:
    Promise<LoginResult> signInWithGoogle() override { return signIn(false); }
    Promise<bool> checkAuth(const std::string&) override;
    Promise<LoginResult> signIn(bool silent);
};

// In the browser, with a proof key in place of the client's secret. The answer comes back as a link.
class BrowserGoogleSignInService : public GoogleSignInServiceBase {
public:
    explicit BrowserGoogleSignInService(GoogleSignInServiceSetupData setupData);
    Promise<> logout() override;
    Promise<bool> refreshAccessToken(const std::string& networkUserId);

private:
    Promise<LoginResult> signInWithGoogle() override;
    Promise<bool> checkAuth(const std::string& networkUserId) override;
    bool tryResume(const std::string& launchLink);
    void handleDeepLinkActivated(std::string deepLink);
    std::string redirectUri() const { return setupData.customUriScheme + ":/oauth2/google"; }

    std::string state, codeVerifier;  // of the attempt that is running
};

class GoogleAuthProvider : public HeldLoginProvider {
public:
    GoogleAuthProvider() : HeldLoginProvider("Not signed in with Google or mismatch in requested Google user ID") {}
    SNID networkType() const override { return SNID::GOOGLE; }
    Promise<LoginResult> login(const std::optional<std::string>& networkUserId, bool) override {
        return service<GoogleSignInServiceApi>().login(networkUserId);
    }
    Promise<> logout() override;  // resolves in any case

private:
    std::optional<LoginResult> heldLogin() const override { return loginHeldBy<GoogleSignInServiceApi>(); }
};
