// An account is secured on one device and opened on another, through the real services and the real server.
#include "engine/data/Base64.h"
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/NonFatalException.h"
#include "game/features/accounts/api/AccountManagementSetupData.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/login/LoginManager.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/accounts/DeletionServiceApi.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/RecoveryCodeServiceApi.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "tests/support/GameTest.h"

namespace {

using enum AccountVerificationCode;

// The fixture's player starts as a guest on the first device. Most tests secure that account, some
// then leave it by signOutOnAnotherDevice, and the player's id tells whether they are back in it.
class Securing : public GameTest {
protected:
    void SetUp() override {
        server.settings.preset = "beginner";
        // Keeps the code that would go out to a phone, so that a test can type it in.
        server.settings.sendCode = [this](const std::string&, const std::string& code) { sentCode = code; };
        // Stands for the outside networks: a token that begins with "good" belongs to their user
        // 77, whichever network is named, and another token to nobody.
        server.settings.outsideUserOf = [](SNID, const std::string& token) {
            return token.starts_with("good") ? std::optional<std::string>("77") : std::nullopt;
        };
        server.moreRoutes = [](server::Routes& routes) {
            // Exchanges an authorization code for tokens. Only the code "granted" is taken, which
            // is what the tests put into the sign-in script of the device.
            routes.page("POST", "/token", [](server::Transaction&, const server::Query& query) {
                if (!query.body.starts_with("code=granted&")) return server::Reply{.status = 400};
                // Three parts joined by dots, as in a JWT. The middle one carries the user 77, the
                // same that outsideUserOf gives for the token "good".
                const std::string idToken = "h." + base64Url(bytesOf(R"({"sub":"77"})")) + ".s";
                return server::Reply{200, "application/json",
                                     R"({"access_token":"good","id_token":")" + idToken + "\"}"};
            });
        };
        // The settings and the route are in place before the server starts again, and the client
        // boots only after that.
        server.restart();
        boot();
    }

    static AuthServiceApi& auth() { return service<AuthServiceApi>(); }
    static SmsCodeServiceApi& phone() { return service<SmsCodeServiceApi>(); }
    static RecoveryCodeServiceApi& recovery() { return service<RecoveryCodeServiceApi>(); }
    static LoginManager& login() { return *LoginManager::instance(); }

    // Forgetting the stored login and changing the device id makes the reload end in another
    // guest. The ASSERT_NE matters: had the player never been left, coming back would prove
    // nothing.
    void signOutOnAnotherDevice() {
        preferences().deleteAll();
        headless.application.facts.deviceId = "another device";
        reload();
        ASSERT_NE(currentUser()->id, player.id);
        auth().logout(true).done();
        waitUntil("the client has ended", FlowManager::instanceInvalid);
        waitForChoices();
    }
    void waitForChoices() {
        waitForView(TemplatePaths::LoginScreen);
        settle();
    }
    // Checks the account twice. The reload in between shows that the new login was also stored and
    // isn't good for one session only.
    void expectToBeBack(SNID network) {
        waitUntil("the login is complete", [] { return login().isLoginComplete; });
        EXPECT_EQ(currentUser()->id, player.id);
        reload();
        EXPECT_EQ(currentUser()->id, player.id);
        EXPECT_EQ(auth().getActiveNetworkId(), network);
    }
    // A code has to be confirmed after it is generated. The caller gets it back to sign in with
    // later.
    Bytes secureByRecoveryCode() {
        const Bytes code = await(recovery().generateRecoveryCode());
        await(recovery().confirmRecoveryCode(code));
        return code;
    }
    void signInWith(const Bytes& code) {
        // Set before the login, which asks it for the code. The provider holds its own copy, as it
        // may be called after this method has returned.
        recovery().setUserCodeProvider([code] { return Promise<Bytes>::resolved(code); });
        login().loginWithRecoveryCode();
    }
    // The user info is fetched first because it yields the social id that is then linked.
    void linkGoogle() {
        device().accountSignIn.script.authCode = "granted";
        await(auth().connectToNetwork({SNID::GOOGLE, await(auth().getNetworkUserInfo(SNID::GOOGLE)).socialId}));
    }
    static void signInToFacebookOnThisDevice() {
        device().socialNetwork.script.user = SocialAccessToken{"77", "good"};
        device().socialNetwork.script.answers = {
            {"/77", "{}"}, {"/77/picture?width=256&height=256&redirect=false", R"({"data":{"url":"p"}})"}};
    }
    // Goes round the client: a bare peer opens the connection with these credentials in its
    // headers, and the error that answers its login is returned. networkUserId must be set.
    std::string refusalOfLoginWith(const AuthCredentials& credentials) {
        const auto dial = [&](server::Query opening) {
            opening.headers["network-id"] = credentials.networkName();
            opening.headers["network-user-id"] = *credentials.networkUserId;
            opening.headers["authorization"] = credentials.token;
            return server.dialer()(opening);
        };
        return Peer(dial, "").refusalOf<UserLoginCommand>();
    }

    // Overwritten by each code that is sent, so it has to be read after the send that is meant.
    std::string sentCode;
};

TEST_F(Securing, APhoneNumberIsProvenAcrossARestartAndOpensTheAccountElsewhere) {
    EXPECT_FALSE(await(auth().isAccountSecured()));
    EXPECT_EQ(await(phone().startVerification("+44", "12")).statusCode, INVALID_PHONE_NUMBER);
    EXPECT_EQ(await(phone().startVerification("+44", "7700 900 123")).statusCode, IN_PROGRESS);
    EXPECT_EQ(await(phone().completeVerification("000000")).statusCode, INCORRECT_CODE);
    // The reload falls between sending and entering the code, so the pending verification must
    // survive it.
    reload();
    EXPECT_EQ(phone().getUserAccountVerificationStatus().phoneNumber, "7700 900 123");
    EXPECT_TRUE(await(phone().completeVerification(sentCode)).isVerified());
    ASSERT_EQ(auth().getAuthState().loginHistory.size(), 1u);
    EXPECT_EQ(auth().getActiveNetworkId(), SNID::SMS);

    signOutOnAnotherDevice();
    EXPECT_EQ(await(phone().initiateSmsAuth("+44", "7700900999")).statusCode, PHONE_NUMBER_NOT_FOUND);
    // The number was entered with spaces before and is found without them.
    EXPECT_EQ(await(phone().initiateSmsAuth("+44", "7700900123")).statusCode, IN_PROGRESS);
    EXPECT_FALSE(await(login().loginWithPhoneNumber("000000").toPromise()));
    ASSERT_TRUE(waitToSee("That code isn’t right"));
    waitAndPress("OK");
    EXPECT_TRUE(await(login().loginWithPhoneNumber(sentCode).toPromise()));
    expectToBeBack(SNID::SMS);
}

TEST_F(Securing, GuessesAndSendsAreLimited) {
    await(phone().startVerification("+1", "5550100123"));
    // The third wrong guess uses up the code, so the right one is refused after it.
    for (const auto answer : {INCORRECT_CODE, INCORRECT_CODE, MAX_CODE_ATTEMPTS})
        EXPECT_EQ(await(phone().completeVerification("000000")).statusCode, answer);
    EXPECT_EQ(await(phone().completeVerification(sentCode)).statusCode, MAX_CODE_ATTEMPTS);
    // Together with the first send these make three, and the fourth is refused. A new send allows
    // new guesses: the code of the last one that went out is still accepted below.
    for (const auto answer : {IN_PROGRESS, IN_PROGRESS, MAX_SMS_SEND_ATTEMPTS})
        EXPECT_EQ(await(phone().startVerification("+1", "5550100123")).statusCode, answer);
    ASSERT_TRUE(await(phone().completeVerification(sentCode)).isVerified());

    await(phone().initiateSmsAuth("+1", "5550100123"));
    // Three wrong guesses come first, so the right code is the fourth and must fail as well.
    for (const std::string& code : {std::string("A"), std::string("B"), std::string("C"), sentCode}) {
        phone().setUserCodeProvider([code] { return Promise<std::string>::resolved(code); });
        EXPECT_THROW(await(phone().login("somebody else")), Exception) << code;
    }
}

TEST_F(Securing, EachNumberIsAskedForItsOwnCodeBeforeItsOwnerShows) {
    for (const char* const number : {"5550100123", "5550100124"}) {
        Peer owner = server.peer();
        owner.run<StartAccountVerificationCommand>({std::string("+1") + number});
        owner.run<CompleteAccountVerificationCommand>({sentCode});
        await(phone().initiateSmsAuth("+1", number));
        // Reads `sentCode` when it is called, so it gives the code sent for this number and not
        // that of the round before.
        phone().setUserCodeProvider([this] { return Promise<std::string>::resolved(sentCode); });
        const NetworkUserInfo info = await(auth().getNetworkUserInfo(SNID::SMS));
        EXPECT_EQ(await(auth().getUserIdForCredentials({SNID::SMS, info.socialId})), owner.id());
    }
}

TEST_F(Securing, OnlyTheLatestRecoveryCodeOpensTheAccountAndTheRewardComesOnce) {
    // The two are made from left to right, so `older` has been replaced by the time `code` is
    // confirmed.
    const Bytes older = secureByRecoveryCode(), code = secureByRecoveryCode();
    EXPECT_THROW(await(recovery().confirmRecoveryCode(Bytes(8))), ServiceApiException);
    await(PoolFTUEManager::instance()->doSecureAccountIncentiveStep(false));
    EXPECT_TRUE(waitToSee("Amber Case"));
    waitForView(TemplatePaths::OpenMysteryRewards);
    pressBack();
    EXPECT_TRUE(service<FtueServiceApi>().hasStage(FtueServiceApi::FB_INCENTIVE_GRANT));
    // The stage has been granted above, so asking for it again must bring no grant.
    EXPECT_FALSE(await(service<FtueServiceApi>().updateStageAndGetGrant(FtueServiceApi::FB_INCENTIVE_GRANT)));

    signOutOnAnotherDevice();
    signInWith(older);
    ASSERT_TRUE(waitToSee("That code isn’t right"));
    waitAndPress("OK");
    waitForChoices();
    signInWith(code);
    expectToBeBack(SNID::RECOVERY_CODE);
}

TEST_F(Securing, ATokenIsWorthNothingForgedOrAfterUnlinking) {
    secureByRecoveryCode();
    // Taken while the code is still linked, so that the same credentials can be tried again after
    // the unlinking.
    const AuthCredentials good = recovery().getLoggedInUserInfo()->primaryCredentials;
    EXPECT_EQ(preferences().getString("RecoveryCodeCredentials").find(good.token), std::string::npos);
    // This and the next try each change one part of the good credentials, first the token, then
    // the network.
    EXPECT_EQ(refusalOfLoginWith({good.networkId, good.networkUserId, std::string(64, '0')}), "NOT_SIGNED_IN");
    EXPECT_EQ(refusalOfLoginWith({SNID::SMS, good.networkUserId, good.token}), "NOT_SIGNED_IN");
    await(auth().disconnectFromNetwork(SNID::RECOVERY_CODE));
    EXPECT_EQ(refusalOfLoginWith(good), "NOT_SIGNED_IN");
}

TEST_F(Securing, GoogleIsLinkedAndAsksBeforeItOpensANewAccount) {
    signOutOnAnotherDevice();
    login().loginWithGoogle();  // which this device hasn't
    waitAndPress("OK");
    waitForChoices();
    EXPECT_FALSE(sees("didn’t work"));

    device().accountSignIn.script.authCode = "granted";
    login().loginWithGoogle();
    ASSERT_TRUE(waitToSee("No account is linked"));
    waitAndPress("Cancel");
    waitForChoices();
    // Cancelling must leave the device signed in nowhere, with no new account opened on the way.
    EXPECT_FALSE(auth().getActiveNetworkId());

    // Links Google to the player's account from a second connection, while the client waits at the
    // choices. The same login that found no account before now finds this one.
    EXPECT_FALSE(server.peer(player).run<ConnectToNetworkCommand>({{SNID::GOOGLE, "77", "good"}}).exception);
    login().loginWithGoogle();
    expectToBeBack(SNID::GOOGLE);
    // expectToBeBack has reloaded the client, and that start must have signed in without asking.
    EXPECT_TRUE(device().accountSignIn.calls.back().starts_with("sign in silently"));
}

TEST_F(Securing, TheModalTakesGoogleOverFromTheAccountThatItShows) {
    Peer owner = server.peer({}, "veteran");
    // Gives the Google user 77 to another account first, so the modal has an owner to name before
    // it moves the link.
    owner.run<ConnectToNetworkCommand>({{SNID::GOOGLE, "77", "good"}});
    device().accountSignIn.script.authCode = "granted";
    for (const char* button : {"Settings", "Secure", "Secure your account", "Google"}) waitAndPress(button);
    ASSERT_TRUE(waitToSee(owner.login.user->username));
    waitAndPress("Link it here");
    waitForView(TemplatePaths::OpenMysteryRewards);  // the thanks for a secured account
    EXPECT_EQ(await(auth().getUserIdForCredentials({SNID::GOOGLE, "77"})), player.id);
}

TEST_F(Securing, OfTwoWaysInOnlyTheOneInUseStays) {
    secureByRecoveryCode();
    // Linked after the recovery code, which makes Google the way in that is in use. Unlinking it
    // is refused, while the recovery code may go.
    linkGoogle();
    for (const char* button : {"Settings", "Manage", "Unlink Google"}) waitAndPress(button);
    ASSERT_TRUE(waitToSee("signed in with this one"));
    waitAndPress("Cancel");
    waitAndPress("Remove the recovery code");
    ASSERT_TRUE(waitToSee("no longer be able"));
    waitAndPress("Yes");
    ASSERT_TRUE(waitToSee("Get a recovery code"));
    reload();
    EXPECT_EQ(auth().getActiveNetworkId(), SNID::GOOGLE);
    EXPECT_FALSE(std::ranges::count(await(auth().getConnectedNetworkIdentities()), SNID::RECOVERY_CODE,
                                    &NetworkIdentity::socialNetworkId));
}

TEST_F(Securing, WhereFacebookEndsHeNeedsAnotherWayInAndThenSignsInWithThat) {
    const auto leaveFacebook = [] {
        ::openModal(TemplatePaths::LoginScreen, AccountManagementSetupData{.gotoFBNoLongeSupported = true});
    };
    signInToFacebookOnThisDevice();
    await(auth().connectToNetwork({SNID::FACEBOOK, await(auth().getNetworkUserInfo(SNID::FACEBOOK)).socialId}));
    // Facebook is the only way in at this point, so he is led to secure the account by other
    // means. The second call below comes when a recovery code exists, and then he is sent to sign
    // in with that.
    leaveFacebook();
    ASSERT_TRUE(waitToSee("coming to an end"));
    waitAndPress("OK");
    settle();
    picture("account-leave-facebook");
    pressBack();
    settle();
    EXPECT_TRUE(sees("Get a recovery code"));

    secureByRecoveryCode();
    reload();
    leaveFacebook();
    ASSERT_TRUE(waitToSee("sign in with one of these"));
    EXPECT_TRUE(sees("Recovery code"));
    waitAndPress("OK");
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    waitForChoices();
}

TEST_F(Securing, AFacebookIdentityIsTakenOverFromAnotherAccount) {
    Peer other = server.peer();
    EXPECT_EQ(other.refusalOf<ConnectToNetworkCommand>({{SNID::FACEBOOK, "77", "forged"}}), "INVALID_CREDENTIALS");
    other.run<ConnectToNetworkCommand>({{SNID::FACEBOOK, "77", "good"}});
    signInToFacebookOnThisDevice();

    const NetworkUserInfo info = await(auth().getNetworkUserInfo(SNID::FACEBOOK));
    EXPECT_EQ(info.fullName + info.imageUrl, "JOHN DOEp");
    EXPECT_FALSE(info.networkIdentityAvailable);
    const NetworkIdentity identity{SNID::FACEBOOK, info.socialId};
    EXPECT_EQ(await(auth().getUserIdForCredentials(identity)), other.id());
    // An identity that belongs to another account can't simply be linked; it has to be freed
    // first, as the next lines do.
    EXPECT_THROW(await(auth().connectToNetwork(identity)), NonFatalException);

    await(auth().freeNetworkIdentity(identity));
    await(auth().connectToNetwork(identity));
    EXPECT_EQ(await(auth().getUserIdForCredentials(identity)), player.id);
    // The steps above share one login at the network instead of asking him anew.
    EXPECT_EQ(std::ranges::count(device().socialNetwork.calls, "log in public_profile user_friends"), 1);
}

TEST_F(Securing, AnAccountGoesAfterItsTimeOfGraceUnlessHeChangesHisMind) {
    // Asks the service at each call, so it shows the state after the request and after its
    // withdrawal.
    const auto status = [this] { return await(service<DeletionServiceApi>().getUserDeletionStatus()); };
    await(service<DeletionServiceApi>().requestUserDeletion());
    EXPECT_GT(status().scheduledTime, server.now() + Duration::fromDays(13));
    await(service<DeletionServiceApi>().cancelUserDeletionRequest());
    EXPECT_EQ(status().state, DeletionState::NONE);

    const TestUser leaver = server.makeUser();
    server.peer(leaver).run<RequestAccountDeletionCommand>({true});
    // The request is due more than 13 days ahead, and 15 days are meant to pass its term.
    server.jump(Duration::fromDays(15));
    // The same sign-in now leads to another id, so the old account is gone. The player, who took
    // his request back, is still there.
    EXPECT_NE(server.peer(leaver).id(), leaver.id);
    EXPECT_EQ(server.user(player.id).id, player.id);
}

}  // namespace
