/*
 * Signs in with Google by exchanging an authorization code for tokens and keeps the result as
 * saved credentials. A visible attempt starts with waitForLoginResult(), which clears the last
 * error and polls until loggedInUserInfo or loginErrorString is set. The system's answer or a deep
 * link then starts the exchange, whose end sets one of the two. For a user with saved credentials,
 * login() has checkAuth() confirm him without showing anything. A browser attempt is written to
 * the preferences first, so that it can go on after a restart.
 */
#include "game/online/accounts/networks/Google.h"

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/data/Base64.h"
#include "engine/data/Digest.h"
#include "engine/data/Guid.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "engine/net/Url.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/tasks/AutoPromiseTimer.h"

namespace {

// Limits the wait for a whole attempt, with the time the player spends in the browser, and also
// each single HTTP request.
constexpr int GOOGLE_SIGN_IN_TIMEOUT_SECONDS = 60;
constexpr const char* signInError = "Google sign in error";

struct TokenResponse {
    std::string accessToken, idToken, refreshToken;
    static void describe(TypeDescription<TokenResponse>& type) {
        type.field("access_token", &TokenResponse::accessToken)
            .field("id_token", &TokenResponse::idToken)
            .field("refresh_token", &TokenResponse::refreshToken);
    }
};

// Its signature is the game server's to check.
struct JsonWebToken {
    std::string networkUserId;
    static void describe(TypeDescription<JsonWebToken>& type) { type.field("sub", &JsonWebToken::networkUserId); }
};

// What stands before, between and behind the first two points.
std::optional<std::array<std::string, 3>> threePartsOf(const std::string& text) {
    // Further points stay in the third part: "a.b.c.d" gives "a", "b" and "c.d". "a.b" gives
    // nothing, since it has no second point. A text without any point sets both positions to npos,
    // so the one test below covers both cases.
    const std::size_t first = text.find('.'), second = first == text.npos ? first : text.find('.', first + 1);
    if (second == text.npos) return std::nullopt;
    return std::array{text.substr(0, first), text.substr(first + 1, second - first - 1), text.substr(second + 1)};
}

std::string userIdIn(const std::string& idToken) {
    const auto parts = threePartsOf(idToken);
    // Only the middle part, the token's payload, is read. A token with too few points leaves the
    // id empty, and the check below then throws, so no login is kept under an empty id.
    const std::string id = parts ? fromJson<JsonWebToken>(textOf(fromBase64Url((*parts)[1]))).networkUserId : "";
    if (id.empty()) throw Exception("The id token names no user");
    return id;
}

// The values of a link, in its query and its fragment alike.
std::map<std::string, std::string> valuesIn(std::string_view link) {
    // Repeated names are joined with a comma, and a pair without a value is left out.
    // "app:/x?code=1&state=2&scope=#state=3" gives code "1" and state "2,3" but no scope. A state
    // that comes twice therefore no longer equals the expected one.
    std::map<std::string, std::string> values;
    for (std::size_t start = link.find_first_of("?#"); start != link.npos;) {
        const std::size_t end = link.find_first_of("&#", start + 1);
        // At the last pair end is npos, so the length is far too big and substr() cuts it to what
        // is left. The loop ends when start takes over that npos.
        const std::string_view pair = link.substr(start + 1, end - start - 1);
        if (const std::size_t sign = pair.find('='); sign != pair.npos && sign + 1 < pair.size()) {
            std::string& value = values[std::string(pair.substr(0, sign))];
            value += (value.empty() ? "" : ",") + percentDecode(pair.substr(sign + 1));
        }
        start = end;
    }
    return values;
}

std::string withOneSlash(std::string link) {
    if (const std::size_t slashes = link.find(":///"); slashes != link.npos) link.erase(slashes + 1, 2);
    return link;
}

}  // namespace

// ---- what both ways share ----

Promise<LoginResult> GoogleSignInServiceBase::login(const std::optional<std::string>& networkUserId) {
    if (loggedInUserInfo) return Promise<LoginResult>::resolved(*loggedInUserInfo);
    // The dereferences below rely on loginOf() finding nothing when no id is given.
    if (!savedCredentials.loginOf(networkUserId)) return signInWithGoogle();
    // Only an answer of false drops the saved login. If checkAuth() rejects, as it does when the
    // network can't be reached, this step is skipped and the login stays for the next try.
    return checkAuth(*networkUserId).then(*this, [this, id = *networkUserId](bool isAuthorized) {
        if (!isAuthorized) {
            savedCredentials.forget(id);
            loggedInUserInfo.reset();
            throw Exception("User has not authorized google auth");
        }
        // Read again here, because the check may just have saved fresh tokens for this user.
        return loggedInUserInfo.emplace(savedCredentials.loginOf(id).value());
    });
}

// Has to be called before anything that can end the attempt. It clears the error text, so it would
// wipe out an earlier answer, and links are ignored until it has set isWaiting.
Promise<LoginResult> GoogleSignInServiceBase::waitForLoginResult() {
    loginErrorString.clear();
    hasCancelled = false;
    isWaiting = true;
    const auto isOver = [this](const TimeData& time) {
        return loggedInUserInfo || !loginErrorString.empty() || time.elapsedTime >= GOOGLE_SIGN_IN_TIMEOUT_SECONDS;
    };
    return AutoPromiseTimer::instance()->WaitUntil(*this, isOver).then(*this, [this] {
        // Reached on success, failure and timeout alike. From here on late links are ignored, and
        // without the pending record the next sign-in can't resume an attempt that is over.
        isWaiting = false;
        preferences().deleteKey(pendingSignInKey);
        preferences().save();
        // Tested before the plain error, because a cancelled attempt has an error text as well.
        // This way a player who backs out causes a non-fatal exception. The exchange empties the
        // text as it is thrown.
        if (hasCancelled) throw NonFatalException(std::exchange(loginErrorString, {}));
        if (!loginErrorString.empty()) throw Exception(std::exchange(loginErrorString, {}));
        if (!loggedInUserInfo)
            throw Exception("No login results after waiting " + std::to_string(GOOGLE_SIGN_IN_TIMEOUT_SECONDS) +
                            " seconds.");
        return *loggedInUserInfo;
    });
}

Promise<HttpResponse> GoogleSignInServiceBase::post(const std::string& endpoint, const Form& form) const {
    HttpRequest request{.method = "POST", .url = setupData.endpointBase + endpoint};
    request.headers.set("Content-Type", "application/x-www-form-urlencoded");
    request.timeout = Duration::fromSeconds(GOOGLE_SIGN_IN_TIMEOUT_SECONDS);
    // Joins the pairs to a form such as "a=1&b=2". Only the values are encoded, so the names must
    // be plain ones.
    for (const auto& [name, value] : form)
        request.body += (request.body.empty() ? "" : "&") + name + '=' + percentEncode(value);
    return sendHttp(std::move(request))->response();
}

// Has no result of its own. Success shows in loggedInUserInfo and failure in loginErrorString,
// which the running wait polls. What takeTokens() throws also ends in the fail step.
void GoogleSignInServiceBase::getAccessToken(const Form& codeExchange) {
    post("/token", codeExchange)
        .then(*this,
              [this](const HttpResponse& response) {
                  if (!response.error.empty()) throw Exception(response.error);
                  // A request can come back without a transport error and still be refused, so the
                  // status needs its own test.
                  if (!response.isSuccess()) throw Exception("HTTP " + std::to_string(response.status));
                  takeTokens(response.body);
              })
        .fail(*this, [this](std::exception_ptr failure) { loginErrorString = describeFailure(failure); })
        .done();
}

// Serves both the code exchange and the refresh. The user id is read before anything is written,
// so an answer with an unusable id token throws and leaves the saved records and the current login
// as they were.
void GoogleSignInServiceBase::takeTokens(const std::string& tokenResponse) {
    const auto tokens = tryFromJson<TokenResponse>(tokenResponse);  // its failure would quote them
    if (!tokens) throw Exception(signInError);
    // Both tokens travel as one text, the access token first. accessTokenOf() cuts at the first
    // comma, so "abc,xyz" gives "abc"; the order and the comma must stay.
    const AuthCredentials credentials{SNID::GOOGLE, userIdIn(tokens->idToken),
                                      tokens->accessToken + ',' + tokens->idToken};
    // An answer to a refresh may bring no new refresh token. Writing the empty text would lose the
    // stored one and with it the next silent check.
    if (!tokens->refreshToken.empty()) writeSignInRecord(refreshTokenKey, tokens->refreshToken);
    loggedInUserInfo = savedCredentials.keep(credentials);
    loggedInUserInfo->secondaryToken = tokens->accessToken;
}

std::string GoogleSignInServiceBase::accessTokenOf(const LoginResult& login) {
    const std::string& both = login.primaryCredentials.token;
    return both.substr(0, both.find(','));
}

// ---- by the system ----

Promise<LoginResult> AndroidGoogleSignInService::signIn(bool silent) {
    // The wait is set up before the system is asked, so that even an immediate answer finds it
    // running.
    const Promise<LoginResult> result = waitForLoginResult();
    const auto exchange = [this, silent](const std::optional<std::string>& authCode) {
        // Without a code, a visible sign-in counts as closed by the player. A silent one showed
        // him nothing to close, so it stays an ordinary failure.
        hasCancelled = !authCode && !silent;
        if (!authCode) return void(loginErrorString = signInError);
        getAccessToken({{"code", *authCode},
                        {"redirect_uri", ""},
                        {"client_id", setupData.clientId},
                        {"scope", accessScopes},
                        {"grant_type", "authorization_code"},
                        {"client_secret", setupData.clientSecret}});
    };
    device().accountSignIn.signIn(setupData.clientId, silent).done(*this, exchange, [this](std::exception_ptr failure) {
        logInfo("Error signing in with Google:" + describeFailure(failure));
        loginErrorString = signInError;
    });
    return result;
}

// Runs a whole silent sign-in, so success also brings fresh tokens. It never answers false: a
// failure rejects, and login() then keeps the saved credentials.
Promise<bool> AndroidGoogleSignInService::checkAuth(const std::string&) {
    return signIn(true).then(*this, [] { return true; });
}

Promise<> AndroidGoogleSignInService::logout() {
    device().accountSignIn.signOut();
    return Promise<>::resolved();
}

// ---- in the browser ----

BrowserGoogleSignInService::BrowserGoogleSignInService(GoogleSignInServiceSetupData setupData)
    : GoogleSignInServiceBase(std::move(setupData)) {
    application().onDeepLink.add(*this, [this](std::string link) { handleDeepLinkActivated(std::move(link)); });
}

Promise<LoginResult> BrowserGoogleSignInService::signInWithGoogle() {
    const Promise<LoginResult> result = waitForLoginResult();
    // Comes after the wait has been set up, because the link handler drops every link while
    // isWaiting is false. A resumed attempt opens no browser.
    if (tryResume(application().facts.launchLink)) return result;
    // Both are new for each attempt. The state comes back in the link and ties the answer to this
    // attempt. The verifier is kept back until the exchange; the browser gets only its SHA-256
    // hash.
    state = newGuid();
    codeVerifier = newGuid();
    // Stored before the browser opens, since the game may be ended behind it. The redirect address
    // stands last because it may contain points, which threePartsOf() leaves in the third part;
    // the other two must have none.
    writeSignInRecord(pendingSignInKey, state + '.' + codeVerifier + '.' + redirectUri());
    preferences().save();
    device().browser.open(
        setupData.endpointBase + "/o/oauth2/v2/auth?response_type=code&scope=" + percentEncode(accessScopes) +
        "&redirect_uri=" + percentEncode(redirectUri()) + "&client_id=" + setupData.clientId + "&state=" + state +
        "&code_challenge=" + base64Url(sha256(bytesOf(codeVerifier))) + "&code_challenge_method=S256");
    return result;
}

// The game was ended while he was in the browser, and the answer has started it again.
bool BrowserGoogleSignInService::tryResume(const std::string& launchLink) {
    // The record is deleted when an attempt ends, so a launch link whose attempt is over isn't
    // taken up again.
    if (launchLink.empty() || !preferences().has(pendingSignInKey)) return false;
    const auto pending = threePartsOf(readSignInRecord(pendingSignInKey));
    if (!pending || !withOneSlash(launchLink).starts_with((*pending)[2])) {
        logInfo("Unable to resume google login with temp key.");
        return false;
    }
    // Both must be back in place before the link is handled, which compares the one and sends the
    // other.
    state = (*pending)[0];
    codeVerifier = (*pending)[1];
    handleDeepLinkActivated(launchLink);
    return true;
}

void BrowserGoogleSignInService::handleDeepLinkActivated(std::string deepLink) {
    deepLink = withOneSlash(std::move(deepLink));
    // Links meant for other features arrive here too and must leave the attempt alone. The
    // verifier is emptied when the exchange starts, so a link that is delivered twice doesn't send
    // its code twice.
    if (!isWaiting || codeVerifier.empty() || !deepLink.starts_with(redirectUri())) return;
    auto values = valuesIn(deepLink);
    const bool isOurs = values["state"] == state;
    // An error may come without any state and still ends the attempt, while a code is taken only
    // with the matching state.
    if (values.contains("error") && (isOurs || values["state"].empty()))
        return void(loginErrorString = values["error"]);
    if (!isOurs || !values.contains("code")) return void(loginErrorString = "Deep linking error.");
    getAccessToken({{"code", values["code"]},
                    {"redirect_uri", redirectUri()},
                    {"client_id", setupData.clientId},
                    {"code_verifier", std::exchange(codeVerifier, {})},
                    {"scope", accessScopes},
                    {"grant_type", "authorization_code"}});
}

Promise<bool> BrowserGoogleSignInService::checkAuth(const std::string& networkUserId) {
    const auto askForUser = [this, networkUserId] {
        HttpRequest request{.url = setupData.endpointBase + "/v1/userinfo"};
        // Built only after the refresh, which may have replaced the saved token. Whether the
        // refresh succeeded isn't looked at: the older token is tried in that case, and this
        // request's status decides.
        request.headers.set("Authorization",
                            "Bearer " + accessTokenOf(savedCredentials.loginOf(networkUserId).value()));
        request.timeout = Duration::fromSeconds(GOOGLE_SIGN_IN_TIMEOUT_SECONDS);
        return sendHttp(std::move(request))->response();
    };
    return refreshAccessToken(networkUserId).then(*this, askForUser).then(*this, [](const HttpResponse& response) {
        return response.isSuccess();
    });
}

// Answers false when there is nothing to refresh with or the server refuses. It rejects only if
// the request or the reading of the new tokens fails.
Promise<bool> BrowserGoogleSignInService::refreshAccessToken(const std::string& networkUserId) {
    const std::string refreshToken = readSignInRecord(refreshTokenKey);
    if (!savedCredentials.loginOf(networkUserId) || refreshToken.empty()) {
        logInfo("Did not find refreshToken in savedCredentials for Google login.");
        return Promise<bool>::resolved(false);
    }
    const Form form{
        {"client_id", setupData.clientId}, {"refresh_token", refreshToken}, {"grant_type", "refresh_token"}};
    return post("/token", form).then(*this, [this](const HttpResponse& response) {
        if (response.isSuccess())
            takeTokens(response.body);
        else
            logInfo("Unable to refresh token for Google sign in.");
        return response.isSuccess();
    });
}

Promise<> BrowserGoogleSignInService::logout() {
    if (!loggedInUserInfo) return Promise<>::resolved();
    return post("/revoke", {{"token", accessTokenOf(*loggedInUserInfo)}}).then(*this, [] {});
}

Promise<> GoogleAuthProvider::logout() {
    return service<GoogleSignInServiceApi>().logout().fail(*this, [](std::exception_ptr failure) {
        logError("Unable to logout of Google account. Ex: " + describeFailure(failure));
    });
}
