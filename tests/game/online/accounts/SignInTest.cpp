/*
 * Exercises signing in from several sides: the stored login state, revoked credentials, Facebook
 * and Google services, support mail links and recovery codes. Network, browser and device answers
 * are scripted, and reload() stands for a restart that keeps the preferences. Most tests prepare
 * such answers first, start a login or request, and then compare its outcome as plain text.
 */
#include "engine/data/Base64.h"
#include "engine/data/Digest.h"
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/online/accounts/AccountServices.h"
#include "game/online/accounts/AuthEvents.h"
#include "game/online/accounts/RecoveryCodeFormat.h"
#include "game/online/accounts/networks/Facebook.h"
#include "game/online/accounts/networks/Google.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

class SignIn : public ScriptedLinkTest {
protected:
    AuthServiceApi& auth() { return service<AuthServiceApi>(); }
    // Its failure's message; empty when it resolved.
    template<class T>
    std::string outcomeOf(const Promise<T>& promise) {
        promise.fail(headless.application, [] {});
        // The wait is limited, and a promise still open after it reads as "pending", which a test
        // can expect like another outcome.
        headless.runUntil([&] { return !promise.isPending(); }, 100);
        if (promise.isPending()) return "pending";
        return promise.state() == PromiseState::resolved ? "" : describeFailure(promise.failure());
    }
    // The service is added before the event is published, so that it is there to receive its
    // configuration.
    FacebookServiceApi& facebook(AuthConfig config) {
        FacebookServiceApi& added = link->add<FacebookServiceApi, FacebookService>();
        EventBusRef::instance()->eventBus().publish(AuthServiceConfiguredEvent{config});
        return added;
    }
    GoogleSignInServiceApi& browserGoogle() {
        return link->add<GoogleSignInServiceApi, BrowserGoogleSignInService>(
            GoogleSignInServiceSetupData{"app", "id", "", "https://g.test"});
    }
    static std::string askedOfBrowser(const std::string& name) {
        const std::string& url = device().browser.opened().back();
        // Skips the & before the name and the = after it, so the parameter must be present and
        // must not be the first in the query. When no further & follows, substr takes the rest of
        // the address.
        const std::size_t start = url.find('&' + name + '=') + name.size() + 2;
        return url.substr(start, url.find('&', start) - start);
    }
    void answerWithTokens() {
        // The id token has the three dot-separated parts of a JWT. Only the middle one has real
        // content, the base64url JSON whose "sub" becomes the network user id 1234.
        network->answerNext(200, R"({"access_token":"at","refresh_token":"rt","id_token":"h.)" +
                                     base64Url(bytesOf(R"({"sub":"1234"})")) + ".s\"}");
    }
};

TEST_F(SignIn, TheStoredStateDecidesTheAutomaticLogin) {
    using enum AutoLoginResponse::Code;
    // The closing brace is left out on purpose: each case appends its selectedNetwork and closes
    // the object.
    const std::string history =
        R"({"loginHistory":[{"network":1,"networkUserId":"f"},{"network":0,"networkUserId":"g"}])";
    // Networks 1 and 0 are in the history. Selecting 1 still fails, as no Facebook service is
    // added here, and selecting 6 fails because the history has no such login. Where a failure is
    // expected the code is left empty and not compared.
    const struct {
        std::string key, stored;
        AutoLoginResponse::Code code;
        std::string failure = "";
    } cases[] = {
        {"AuthState", "rubbish", NEVER_LOGGED_IN},
        {"AuthState", history + R"(,"selectedNetwork":null})", LOGGED_OUT},
        {"AuthState", history + R"(,"selectedNetwork":0})", LOGGED_IN},
        {"OldAuthState", history + R"(,"selectedNetwork":"ANONYMOUS_DEVICE"})", LOGGED_IN},
        {"AuthState", history + R"(,"selectedNetwork":1})", {}, "Unsupported network: FACEBOOK"},
        {"AuthState",
         history + R"(,"selectedNetwork":6})",
         {},
         "Previous login credentials don't match current state; rejecting auto-login"},
    };
    for (const auto& [key, stored, code, failure] : cases) {
        SCOPED_TRACE(stored);
        preferences().deleteAll();
        preferences().setString(key, stored);
        reload();
        const auto response = auth().tryAutoLogin();
        // Asserted first, because the response has a value to read only if the login succeeded.
        ASSERT_EQ(outcomeOf(response), failure);
        if (failure.empty()) EXPECT_EQ(response.value().code, code);
        // Whatever was stored, even rubbish or the old key, ends up as a sealed entry under the
        // new key, and the old key is gone.
        EXPECT_TRUE(KeyStore::isSealed(preferences().getString("AuthState")));
        EXPECT_FALSE(preferences().has("OldAuthState"));
    }
}

TEST_F(SignIn, OnlyTheRevocationOfTheCurrentLoginRestartsTheGame) {
    // The event carries a predicate over identities instead of a name; here it matches one
    // network.
    const auto revoke = [](SNID network) {
        EventBusRef::instance()->eventBus().publish(AuthCredentialsRevokedEvent{
            [network](const NetworkIdentity& identity) { return identity.socialNetworkId == network; }});
    };
    // Apple signs in twice with the same user, which leaves two entries in the history, not three.
    // Being the last, it is also the current login, so revoking SMS asks for no reload.
    for (const SNID network : {SNID::SMS, SNID::APPLE, SNID::APPLE}) link->signIn(AuthCredentials{network, "u", "t"});
    EXPECT_EQ(auth().getAuthState().loginHistory.size(), 2u);
    revoke(SNID::SMS);
    EXPECT_EQ(link->reloadsAsked, 0);
    revoke(SNID::APPLE);
    EXPECT_EQ(link->reloadsAsked, 1);
    EXPECT_TRUE(auth().getAuthState().loginHistory.empty());
    EXPECT_FALSE(auth().getActiveNetworkId());
}

TEST_F(SignIn, TheBackupLayerSignsInWithTheTokenOfAnEarlierLogin) {
    EXPECT_EQ(outcomeOf(facebook({.secondaryFacebookAuthEnabled = true}).login()),
              "Facebook login error: 'No valid FB logins found'");
    preferences().setString("AuthState",
                            R"({"loginHistory":[{"network":1,"networkUserId":"f","secondaryToken":"s"}]})");
    reload();
    // The value is read without waiting, so the login has to resolve at once from the stored
    // secondaryToken. The device's own social kit must not be called for it.
    EXPECT_EQ(facebook({.secondaryFacebookAuthEnabled = true}).login().value().authToken, "s");
    EXPECT_TRUE(device().socialNetwork.calls.empty());
}

TEST_F(SignIn, FacebookFriendsAreKeptPagesFollowedAndInvitationsRead) {
    SocialNetwork& kit = device().socialNetwork;
    FacebookServiceApi& service = facebook({});
    EXPECT_EQ(outcomeOf(service.getUserFriends()), "Not connected to Facebook");
    kit.currentToken = SocialAccessToken{"me", "t"};
    service.getLoggedInUser();
    const std::string firstPage = R"({"data":[{"id":"1","name":"Ann"}],"paging":{"next":"n","cursors":{"after":"c"}}})";
    // The answers are keyed by request path. The first page names the cursor "c", which turns up
    // as after=c in the second request; that page has no paging block, and so the list ends there.
    kit.script.answers = {{"/me/friends?fields=name,id,picture&limit=200", firstPage},
                          {"/me/invitable_friends?fields=id,name,picture", firstPage},
                          {"/me/invitable_friends?fields=id,name,picture&after=c", R"({"data":[{"id":"2"}]})"}};
    const auto invitable = service.getMyInvitableFriends(), friends = service.getUserFriends();
    ASSERT_EQ(outcomeOf(invitable) + outcomeOf(friends), "");
    // One friend from each of the two pages.
    EXPECT_EQ(invitable.value().size(), 2u);
    // With the scripted answers gone, the friends can only come from what the service kept.
    kit.script.answers.clear();
    EXPECT_EQ(service.getUserFriends().value().at(0).fullName, "Ann");

    // The invited ids may arrive as one comma-separated text or as an array, and both must give
    // the same list. An empty array, further down, counts as cancelled by the user.
    for (const char* const answer : {R"({"to":"11,22"})", R"({"to":["11","22"]})"}) {
        kit.script.invited = answer;
        const auto invited = service.inviteFriends();
        ASSERT_EQ(outcomeOf(invited), "");
        EXPECT_EQ(invited.value(), (FacebookServiceApi::Ids{"11", "22"}));
    }
    kit.script.invited = R"({"to":[]})";
    EXPECT_EQ(outcomeOf(service.inviteFriends()), "User Cancelled");
}

TEST_F(SignIn, TheBrowsersAnswerCountsOnlyWithTheStateOfTheAttempt) {
    GoogleSignInServiceApi& google = browserGoogle();
    // This link comes before any attempt has begun and must not decide the first login in the
    // loop.
    headless.application.openLink("app:/oauth2/google?error=early");
    frames(2);
    // An error without a state is reported as it is. With a foreign state, neither the error text
    // nor the code is accepted. A link to another place leaves the attempt open.
    const std::pair<std::string, std::string> cases[] = {
        {"app:/oauth2/google#error=access_denied", "access_denied"},
        {"app:/oauth2/google?error=forged&state=other", "Deep linking error."},
        {"app:/oauth2/google?code=C&state=other", "Deep linking error."},
        {"corvane://store?error=none", "pending"}};
    for (const auto& [answer, outcome] : cases) {
        const auto login = google.login({});
        headless.application.openLink(answer);
        EXPECT_EQ(outcomeOf(login), outcome) << answer;
    }
    // None of these answers may lead to a token request.
    EXPECT_TRUE(network->requests.empty());
}

TEST_F(SignIn, TheBrowsersCodeIsExchangedAlsoAfterARestart) {
    browserGoogle().login({});
    // Challenge and state are read from the opened address before the restart. The link that
    // launches the game again then carries the state of the earlier attempt.
    const std::string challenge = askedOfBrowser("code_challenge");
    headless.application.facts.launchLink = "app:///oauth2/google?code=C&state=" + askedOfBrowser("state");
    reload();
    answerWithTokens();
    const auto login = browserGoogle().login({});
    ASSERT_EQ(outcomeOf(login), "");
    EXPECT_EQ(login.value().networkUserId, "1234");
    const std::string form = network->requests.back().body;
    // The verifier follows the 14 characters of "code_verifier=" and is 36 long. Its SHA-256 in
    // base64url must equal the challenge sent before the restart, so the verifier has to survive
    // the reload.
    EXPECT_EQ(base64Url(sha256(bytesOf(form.substr(form.find("code_verifier=") + 14, 36)))), challenge);

    reload();
    answerWithTokens();
    // Answers are used in the order they are queued: the tokens first, then this 401, which makes
    // the login fail.
    network->answerNext(401);
    EXPECT_EQ(outcomeOf(browserGoogle().login("1234")), "User has not authorized google auth");
}

TEST_F(SignIn, GoogleFailsAtOnceWhenTheSystemDoes) {
    auto& google = link->add<GoogleSignInServiceApi, AndroidGoogleSignInService>(GoogleSignInServiceSetupData{});
    device().accountSignIn.script.error = "cancelled";
    // The system's own text, "cancelled", is not passed on; the caller gets a fixed message.
    EXPECT_EQ(outcomeOf(google.login({})), "Google sign in error");
}

TEST(SupportMail, NothingOfThePlayersTextBreaksOutOfTheLink) {
    // The setup values contain characters with a meaning in a link. In the result the space is
    // %20, the plus %2B, and "&cc=y" becomes %26cc%3Dy, so it stays part of the body and adds no
    // recipient.
    const auto mails = makeOwner<ZendService>([] { return ZendServiceSetupData{"A B", "u+1", "to@x", "&cc=y"}; });
    EXPECT_TRUE(mails->buildEmailAccountDeletionRequestUrl().starts_with("mailto:to@x?subject=A%20B%20account%20"));
    EXPECT_TRUE(mails->buildEmailSupportRequestUrl().ends_with("%0AuserId%3A%20u%2B1%26cc%3Dy"));
}

TEST(RecoveryCodes, KnownCodesAreWrittenAndReadInAllForms) {
    using Letters = AlphabetRecoveryCodeFormat;
    // Each form carries check bits beside the 64 bits of the code. Six words of 11 bits hold 66,
    // leaving two for the check: for the zero code the last word is "able", number 2 of the list,
    // and for all ones it is "zebra", number 2044, whose last two bits are 0.
    const struct {
        Bytes code;
        std::string capitals, base58;
        std::vector<std::string> words;
    } cases[] = {{{1, 2, 3, 4, 5, 6, 7, 8},
                  "AADBDVDJQJRZAPD",
                  "11g7NubQooFW",
                  {"absurd", "avoid", "scissors", "anxiety", "gather", "loud"}},
                 {Bytes(8, 0),
                  "AAAAAAAAAAAAAAC",
                  "111111111113",
                  {"abandon", "abandon", "abandon", "abandon", "abandon", "able"}},
                 {Bytes(8, 255), "BDTFOLXZQXVDYOI", "3xH5oFbW5exb", {"zoo", "zoo", "zoo", "zoo", "zoo", "zebra"}}};
    for (const auto& [code, capitals, base58, words] : cases) {
        EXPECT_EQ(Letters::DEFAULT.recoveryCodeToUserFormat(code), capitals);
        EXPECT_EQ(Letters::BASE58_BTC.recoveryCodeToUserFormat(code), base58);
        EXPECT_EQ(BIP39RecoveryCodeFormat::EN().recoveryCodeToUserFormat(code), words);
        EXPECT_EQ(Letters::DEFAULT.userFormatToRecoveryCode(capitals), code);
        EXPECT_EQ(BIP39RecoveryCodeFormat::EN().userFormatToRecoveryCode(words), code);
    }
    // The second text differs from the valid zero code only in its last letter, and the last one
    // is the first code in small letters. Both must be refused, as must an empty text.
    for (const char* const mistyped : {"", "AAAAAAAAAAAAAAB", "ZZZZZZZZZZZZZZZ", "aadbdvdjqjrzapd"})
        EXPECT_THROW(Letters::DEFAULT.userFormatToRecoveryCode(mistyped), Exception) << mistyped;
}

}  // namespace
