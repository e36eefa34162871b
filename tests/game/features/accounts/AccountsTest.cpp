// An account on its way to another device, and to its end. The other device is this one, signed out.
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/canvas/InputField.h"
#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/features/accounts/screens/AccountPreviews.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/RecoveryCodeServiceApi.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/ui/framework/Dialogs.h"
#include "tests/support/GameTest.h"
#include "tests/support/RealServer.h"

namespace {

// With a folder of his own, as on a player's device.
class Accounts : ScratchFolder, public GameTest {
protected:
    // ScratchFolder stands first among the bases, so the path exists by the time it is handed to
    // GameTest, and the folder goes only after the game has been taken down.
    Accounts() : GameTest({.dataFolder = path}) {
        // The codes end up in a list, the newest last, where the tests read what a player would
        // read on his phone.
        server.settings.sendCode = [this](const std::string&, const std::string& code) { sentCodes.push_back(code); };
        server.restart();
    }

    // Expects the main screen, where the settings can be reached.
    void openLinks() {
        waitAndPress("Settings");
        waitAndPress("Secure");
        waitAndPress("Secure your account");
    }
    void fill(std::string_view field, const std::string& text) {
        waitAndPress(field);
        // The press comes first, to give the field the focus. Then it is emptied, since type()
        // sends its letters to whatever has the focus and would add to an earlier entry.
        find<InputField>(field).setText("");
        type(text);
    }
    // The number goes without its country's prefix, so a country other than the default has to be
    // chosen beforehand.
    void sendCodeTo(const std::string& number) {
        fill("PhoneNumber", number);
        picture("account-number");
        waitAndPress("Send the code");
        // An ASSERT ends only this helper and not the test that called it, so after a failure here
        // the steps that follow may fail as well.
        ASSERT_TRUE(waitToSee("Enter your code"));
    }
    void enterCode(const std::string& code) {
        fill("PhoneCode", code);
        find<InputField>("PhoneCode").submit();
    }
    void isTold(std::string_view words) {
        ASSERT_TRUE(waitToSee(words));
        waitAndPress("OK");
        // Waiting for the message to go keeps a second call with the same words from being
        // satisfied by the first message.
        ASSERT_TRUE(waitUntilGone(words));
    }

    // To the sign-in choices of a device that knows nothing of him, and whose guest is somebody else.
    void changeDevice() {
        // Has to come before the preferences are deleted, while the files still hold what the old
        // device stored.
        expectNoSecretInTheClear();
        preferences().deleteAll();
        // The guest is made under the same id that the game will report after the reload.
        // Otherwise it would not be certain that the device already belongs to somebody else.
        headless.application.facts.deviceId = "another device";
        server.makeUser({}, "beginner", headless.application.facts.deviceId);
        reload();
        // Without this, the test could sign in to the account that it never left, and prove
        // nothing.
        ASSERT_NE(currentUser()->id, player.id);
        waitAndPress("Settings");
        waitAndPress("Secure");
        waitAndPress("Sign in to another account");
        waitAndPress("Sign out");
        ASSERT_TRUE(waitToSee("Welcome to the club", 1800));
        settle();
        picture("account-sign-in");
    }
    void expectHisAccount() {
        waitForView(TemplatePaths::MainMenuScreen);
        EXPECT_EQ(currentUser()->id, player.id);
        EXPECT_EQ(currentUser()->globalProgress->virtualCoins, 4321);
        // After a restart only what was stored is left, so the sign-in must have been kept and not
        // just held in memory.
        reload();
        EXPECT_EQ(currentUser()->id, player.id);
        expectNoSecretInTheClear();
    }
    void bootRichPlayer() {
        // An unusual number of coins, by which expectHisAccount recognises the account.
        boot("beginner", [](User& user) { user.globalProgress->virtualCoins = 4321; });
        secrets.push_back(player.token);
    }

    // Neither in the log nor in any of his files, but for the two that only he can read.
    void expectNoSecretInTheClear() {
        // The tokens may have changed since the start, so those in use now are added to the list
        // before the search. A service without a login adds nothing.
        for (const auto& login : {service<SmsCodeServiceApi>().getLoggedInUserInfo(),
                                  service<RecoveryCodeServiceApi>().getLoggedInUserInfo()})
            if (login) secrets.push_back(login->primaryCredentials.token);
        // What is still waiting in memory must be in the file before the files are read.
        preferences().save();
        std::map<std::string, std::string> texts{{"the log", logged}};
        for (const auto& entry : std::filesystem::recursive_directory_iterator(path)) {
            const bool mayHoldSecrets = entry.path() == path + "/device" || entry.path() == path + "/purchases.json";
            // These two may hold secrets and are not searched. Instead, neither the group nor
            // others may have any right to them.
            if (mayHoldSecrets)
                EXPECT_EQ(entry.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none);
            else if (entry.is_regular_file())
                texts[entry.path()] = readFile(entry.path());
        }
        // Makes sure that the right folder was searched: in an empty one no secret could be found
        // either.
        EXPECT_TRUE(texts.contains(path + "/preferences.json"));
        for (auto& [place, text] : texts) {
            // Text nested in JSON has backslashes before its quotes and slashes, and a secret
            // split by them would go unnoticed.
            std::erase(text, '\\');  // JSON in JSON
            for (const auto* list : {&secrets, &sentCodes})
                for (const std::string& secret : *list)
                    EXPECT_FALSE(holdsWord(text, secret)) << secret << " in " << place;
        }
    }
    // A short code may also stand within a longer word.
    static bool holdsWord(const std::string& text, const std::string& word) {
        // For a word at the very start, at - 1 wraps round to the largest value, which lies beyond
        // the text and so counts as a boundary. The mask keeps bytes above 127 from reaching
        // isalnum as negative numbers.
        const auto isBoundary = [&](std::size_t at) { return at >= text.size() || !std::isalnum(text[at] & 0xff); };
        // Goes on one character after each find, as a hit inside a longer word may be followed by
        // one that stands alone.
        for (std::size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1))
            if (isBoundary(at - 1) && isBoundary(at + word.size())) return true;
        return false;
    }

    std::vector<std::string> sentCodes, secrets;
    std::string logged;
    // Declared after the text that it writes to, and therefore destroyed before it.
    LogSink sink{[this](LogLevel, const std::string& line) { logged += line; }};
};

TEST_F(Accounts, ARecoveryCodeOpensTheAccountElsewhere) {
    bootRichPlayer();
    openLinks();
    picture("account-links");
    waitAndPress("Get a recovery code");
    waitAndPress("Copy");
    // A copy and not a reference, since the list may grow later and move its strings.
    const std::string code = secrets.emplace_back(device().clipboard.text());
    // Of letters that could be a code, but not the one shown.
    fill("TypedBack", std::string(15, 'A'));
    picture("account-new-code");
    waitAndPress("I’ve written it down");
    isTold("isn’t the code shown");
    // Typed back in small letters, which must do as well.
    fill("TypedBack", toLower(code));
    waitAndPress("I’ve written it down");
    isTold("Your account is secured");
    waitUntil("the reward for it", [this] { return server.user(player.id).ftueStages.contains("fbIncentiveGrant"); });
    // The reward has changed his coins, so they are set back to the number that is looked for at
    // the end. Done before the reward arrives, this would be overwritten in part.
    server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins = 4321; });

    changeDevice();
    pressBack();
    waitAndPress("Use a recovery code");
    fill("RecoveryCode", std::string(15, 'A'));
    waitAndPress("Sign in");
    isTold("That code isn’t right");
    // After the refusal the section may be open or closed, and pressing the button is right only
    // when it is closed.
    if (!sees("Enter the code that you wrote down")) waitAndPress("Use a recovery code");
    fill("RecoveryCode", code);
    waitAndPress("Sign in");
    expectHisAccount();
}

TEST_F(Accounts, APhoneOpensItTooButNotWithAWrongOldOrUsedCode) {
    bootRichPlayer();
    openLinks();
    waitAndPress("Link a phone number");
    waitAndPress("Country");
    picture("account-countries");
    // Leaves the list without a choice, after which it must open again.
    pressBack();
    waitAndPress("Country");
    waitAndPress("Uruguay");
    sendCodeTo("99123456");
    enterCode("000000");
    isTold("incorrect");
    waitAndPress("I didn’t get a code");
    EXPECT_TRUE(sees("(+598) 99123456"));
    picture("account-code");
    // The wrong attempt before has not used up the code.
    enterCode(sentCodes.back());
    isTold("Your account is secured");
    waitUntil("the reward for it", [this] { return server.user(player.id).ftueStages.contains("fbIncentiveGrant"); });
    server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins = 4321; });
    // Kept aside because the next code that is sent becomes the last of the list.
    const std::string usedCode = sentCodes.back();

    changeDevice();
    const auto askForCode = [this] {
        waitAndPress("Country");
        waitAndPress("Uruguay");
        sendCodeTo("99123456");
    };
    waitAndPress("Phone number");
    askForCode();
    // A new code is on its way for the same number, but the one that linked the phone must not
    // open the account again.
    enterCode(usedCode);
    isTold("isn’t right");
    waitAndPress("I didn’t get a code");
    // Longer than a code lives, so the code that would have been right a moment ago is refused for
    // its age.
    server.jump(Duration::fromMinutes(6));
    enterCode(sentCodes.back());
    isTold("has expired");
    waitAndPress("Enter a number again");
    askForCode();
    enterCode(sentCodes.back());
    expectHisAccount();
}

TEST_F(Accounts, AfterThreeWrongCodesTheRightOneOpensNothing) {
    // Another player links the number through the commands alone, without screens, so that there
    // is an account to be opened with it.
    Peer owner = server.peer({}, "veteran");
    owner.run<StartAccountVerificationCommand>({"+15550100123"});
    owner.run<CompleteAccountVerificationCommand>({sentCodes.back()});
    bootRichPlayer();
    changeDevice();
    waitAndPress("Phone number");
    sendCodeTo("5550100123");
    constexpr const char *isWrong = "isn’t right", *isOver = "exceeded the max attempts";
    // The first two wrong codes may be followed by another try, the third ends it.
    for (const char* const answer : {isWrong, isWrong, isOver}) {
        enterCode("000000");
        isTold(answer);
    }
    // The right code gets the same answer as the third wrong one, so a lucky guess after that is
    // worth nothing.
    enterCode(sentCodes.back());
    isTold(isOver);

    waitAndPress("I didn’t get a code");
    waitAndPress("Close");
    waitAndPress("Use a recovery code");
    // Lets the time of the countdown run out while another section is open. Were it still running,
    // it would now change the screen.
    server.jump(Duration::fromMinutes(6));
    headless.run(0.5f);
    EXPECT_TRUE(sees("Enter the code that you wrote down")) << "the countdown ends with its section";
}

TEST_F(Accounts, ANumberIsTakenOverWithItsCodeAndTheLastLinkStays) {
    Peer owner = server.peer({}, "veteran");
    owner.run<StartAccountVerificationCommand>({"+15550100123"});
    // Keeps the credentials with which the owner could sign in, to try them again once the number
    // has moved.
    const AuthCredentials ownersProof =
        *owner.run<CompleteAccountVerificationCommand>({sentCodes.back()}).updatedAuthCredentials;
    boot();
    openLinks();
    waitAndPress("Link a phone number");
    sendCodeTo("5550100123");
    enterCode(sentCodes.back());
    // The player is shown whose number it is before he decides.
    ASSERT_TRUE(waitToSee(owner.login.user->username));
    pictureAfter(1, "account-taken");
    waitAndPress("Link it here");
    waitForView(TemplatePaths::OpenMysteryRewards);  // the thanks for a secured account
    waitAndPress("Open all");
    // The number of rewards to be clicked through is not fixed, so Continue is pressed whenever it
    // is there, until the view is gone.
    waitUntil("it has closed", [this] {
        if (sees("Continue")) tryPress("Continue");
        return !findView(TemplatePaths::OpenMysteryRewards);
    });
    const auto linked = await(service<AuthServiceApi>().getConnectedNetworkIdentities());
    // Exactly one, so the number was linked here and no second entry was left beside it.
    EXPECT_EQ(std::ranges::count(linked, SNID::SMS, &NetworkIdentity::socialNetworkId), 1);
    // An empty id means that the old credentials lead to no account any more: the number moved and
    // is not shared.
    EXPECT_EQ(owner.run<GetUserIdForCredentialsCommand>({ownersProof}).userId, "");
    // The phone is the one link he has, and without it nobody could get back into the account.
    waitAndPress("Unlink the phone number");
    isTold("only way into your account");
}

TEST_F(Accounts, ADeletionIsAskedForTwiceAndAFailedWithdrawalIsNotShownAsDone) {
    boot();
    waitAndPress("Settings");
    waitForView(TemplatePaths::SettingsScreen);
    settle();
    scrollTo("User ID");
    waitAndPress("Delete my account");
    waitAndPress("Continue");
    waitAndPress("Delete it");
    isTold("Your account will be deleted");
    // Two confirmations, but a single request to the server.
    EXPECT_EQ(server.count<RequestAccountDeletionCommand>(), 1);
    EXPECT_TRUE(waitToSee("It will be deleted on"));

    // The withdrawal goes by the same command as the deletion, so this refuses the cancel that
    // follows.
    server.refuseNext<RequestAccountDeletionCommand>("INTERNAL_ERROR");
    waitAndPress("Cancel the deletion of my account");
    waitUntil("he is told", [this] { return sees("still due to be deleted"); });
    // The button for a new deletion would suggest that the old one had been withdrawn.
    EXPECT_FALSE(findObject("Frame/Body/List/Content/More/Delete"));
    // After a restart the screen shows what the server knows. The deletion still stands there, so
    // it can be cancelled, this time with success.
    reload();
    waitAndPress("Settings");
    waitForView(TemplatePaths::SettingsScreen);
    settle();
    scrollTo("User ID");
    waitAndPress("Cancel the deletion of my account");
    isTold("will not be deleted");
    EXPECT_TRUE(sees("Delete my account"));
}

TEST_F(Accounts, AReceiptStandsOnlyInItsOwnFile) {
    bootRichPlayer();
    device().appStore.payment.answerNext(true);
    // The payment goes through but the delivery is refused, so the order stays open and its
    // receipt has to be kept for another try.
    server.refuseNext<FulfillRealMoneyPurchasedItemCommand>("INTERNAL_ERROR");
    StoreServiceApi& store = service<StoreServiceApi>();
    const auto purchase = store.purchaseItem(store.getItemDefn("store.premiumPack.1"), CurrencyType::RealMoney, 1);
    EXPECT_THROW(await(purchase), Exception);
    ASSERT_EQ(device().appStore.pendingOrders().size(), 1u);
    // From here on the receipt counts as a secret, and the search finds it if it stands anywhere
    // but in the two files that are exempt.
    secrets.push_back(device().appStore.pendingOrders().front().receipt());
    reload();
    expectNoSecretInTheClear();
}

TEST_F(Accounts, OfSeveralTheOldestStandsFirst) {
    boot();
    std::vector<UserGameState> accounts(2);
    accounts[0].networkIdentity.socialNetworkUserId = "young";
    accounts[0].createTime = server.now();
    // Keeps its default creation time, which lies before the server's present, and stands second
    // in the list. It comes first only if the screen sorts by age.
    accounts[1].networkIdentity.socialNetworkUserId = "old";
    const auto answer =
        runModal(AccountSelectModalController::templatePath, AccountSelectModalController::LoadData{accounts});
    waitForView(AccountSelectModalController::templatePath);
    waitAndPress("Play with this one");
    // The answer is the user id within the network, so it tells which of the two was at the top.
    EXPECT_EQ(*await(answer.toPromise()).as<std::string>(), "old");
}

}  // namespace
