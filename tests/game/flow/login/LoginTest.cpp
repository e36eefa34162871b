/*
 * Takes the client from its start to the first screen while something stands in the way: a policy
 * not yet accepted, a question about tracking, a damaged stored login, a missing network or a
 * login that the server refuses. Player, device and server are prepared before the start or reload
 * in question, since the login begins there. The tests then answer what the screen shows, and
 * several compare the player's id to see that no new account was made.
 */
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "tests/support/GameTest.h"

namespace {

using Login = GameTest;

TEST_F(Login, ANewDeviceAcceptsThePolicyOnceAndStaysTheSameGuest) {
    // With the consent left undecided the client has to ask for it, and no login may reach the
    // server before the answer.
    makePlayer("beginner", [](User& user) { user.targetedAdsConsentState->allow.reset(); });
    startClient();
    waitForView(TemplatePaths::PrivacyPolicyModal);
    frames(60 * 30);  // he reads it, for longer than the server keeps a socket without a login
    EXPECT_EQ(server.count<UserLoginCommand>(), 0);
    waitAndPress("Accept");
    waitForFirstScreen();
    EXPECT_EQ(currentUser()->id, player.id);
    EXPECT_EQ(server.user(player.id).targetedAdsConsentState->allow, true);

    reload();
    EXPECT_EQ(currentUser()->id, player.id);
}

TEST_F(Login, WhereTheDeviceAsksAboutTrackingHeIsToldWhyFirst) {
    device().tracking.asks = true;
    makePlayer("beginner", [](User& user) { user.targetedAdsConsentState->allow.reset(); });
    startClient();
    waitAndPress("Accept");
    waitForView(TemplatePaths::AppTrackingScreen);
    waitAndPress("Next");
    frames(60);
    EXPECT_EQ(server.count<UserLoginCommand>(), 0);  // it waits for his answer
    device().tracking.answer(TrackingStatus::AUTHORIZED);
    waitForFirstScreen();
    EXPECT_FALSE(findView(TemplatePaths::AppTrackingScreen));
    EXPECT_EQ(server.user(player.id).targetedAdsConsentState->allow, true);
}

TEST_F(Login, RubbishInTheStoredLoginCostsNoAccount) {
    boot();
    for (const char* const key : {"AuthState", "GUEST_CREDENTIALS"}) {
        // The stored text must not show the token. Cutting off its last 8 characters leaves a
        // record that is there but damaged, which is another case than a missing one.
        const std::string stored = preferences().getString(key);
        EXPECT_EQ(stored.find(player.token), stored.npos) << key;
        preferences().setString(key, stored.substr(0, stored.size() - 8));
    }
    reload();
    EXPECT_EQ(currentUser()->id, player.id);
}

TEST_F(Login, WithoutANetworkItAsksUntilThereIsOne) {
    makePlayer();
    headless.application.facts.reachability = Reachability::none;
    startClient();
    ASSERT_TRUE(waitToSee("needs a network connection"));
    waitAndPress("OK");
    // Without this wait the next line could be met by the first popup, still on the screen, and
    // wouldn't show that the client asks again.
    ASSERT_TRUE(waitUntilGone("needs a network connection"));
    ASSERT_TRUE(waitToSee("needs a network connection"));
    headless.application.facts.reachability = Reachability::local;
    waitAndPress("OK");
    waitForFirstScreen();
}

TEST_F(Login, ARefusedLoginIsToldAndTheNextStartHasAWayIn) {
    makePlayer();
    replaceTemplate(TemplatePaths::LoginScreen, "object Broken\n  RectTransform");
    // Holds for one login, so the start after the popup gets through.
    server.refuseNext<UserLoginCommand>("INTERNAL_ERROR");
    startClient();
    ASSERT_TRUE(waitToSee("Something went wrong"));
    waitAndPress("OK");
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    waitForFirstScreen();
    EXPECT_EQ(currentUser()->id, player.id);
}

TEST_F(Login, AFullDiskIsToldAndSignsNobodyOut) {
    makePlayer();
    server.refuseNext<UserLoginCommand>("DISK_FULL");
    startClient();
    ASSERT_TRUE(waitToSee("The disk on which your progress is saved is full"));
    settle();
    picture("login-disk-full");
    waitAndPress("OK");
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    waitForView(TemplatePaths::MainMenuScreen);
}

}  // namespace
