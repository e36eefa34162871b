// Widgets and modals that know the player, against the local server.
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/CurrencyCustomizer.h"
#include "game/ui/widgets/CurrencySpawnerController.h"
#include "game/ui/widgets/EntryWarningModalController.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/UIUtil.h"
#include "tests/support/LinkServices.h"
#include "tests/support/TestServer.h"
#include "tests/support/UITest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Each test has a local server with one player on it, who is signed in before the test begins. The
// widgets are put on a page made for the test, and the server's copy of the player shows what was
// really saved.
class PlayerWidgetsTest : public UITest {
protected:
    PlayerWidgetsTest() : UITest({.workers = WorkerMode::immediate}) {}

    void SetUp() override {
        frames();
        // The credentials have to be in place before the login, which the tests need to have
        // finished: the widgets read the player's amounts.
        link->signIn(AuthCredentials{SNID::ANONYMOUS_DEVICE, me.token, me.token});
        ASSERT_TRUE(headless.runUntil(service<UserServiceApi>().loginUser({})));
    }
    void TearDown() override {
        // The link goes first, with a frame to finish in, while the engine and the server that it
        // uses are still there.
        link->destroy();
        link.reset();
        frames();
        UITest::TearDown();
    }

    // The parts are template lines indented by two spaces, which makes them children of the page.
    // Origin is the place from which the icons of a gain set out.
    void show(const std::string& parts) {
        addTemplate(
            "Page",
            "object Page\n  RectTransform  anchor=fill\n  UIScreen\n  object Origin  at=(-300, -400)\n" + parts);
        openScreen("Page");
    }
    RectTransform* origin() const { return &find<RectTransform>("Origin"); }

    TestServer server{headless};
    // The four amounts differ, so a number on the screen is enough to tell which currency is
    // shown.
    const TestUser me = server.makeUser([](User& user) {
        user.globalProgress->premium = 40;
        user.globalProgress->ticketsH2H = 4;
        user.globalProgress->ticketsTournament = 7;
        user.globalProgress->checkpointChallengeToken = 12;
    });
    std::shared_ptr<LinkServices> link = makeOwner<LinkServices>();
};

// The 121 tickets are shared among 50 icons. Each adds 121 / 50 = 2 in whole numbers, so the label
// goes from 4 to 6 with the first and to 4 + 49 * 2 = 102 with the 49th. The last one brings the
// remaining 23 and sets the exact 125.
TEST_F(PlayerWidgetsTest, AGainClimbsWithItsIconsAndEndsOnTheExactSum) {
    show("  use views/CurrencyCustomizer as Bar  at=(200, 700)");
    auto& bar = find<CurrencyCustomizerWidgetController>("Bar");
    const auto& row = *bar.getCurrencyCustomizerWidgetItem(CurrencyType::TicketsH2H);
    auto& spawner = *row.getComponentInChildren<CurrencySpawnerController>();
    const Text& amount = *row.object().findChild("Label")->getComponent<Text>();
    std::vector<std::string> steps;
    // The label has been changed by the time this is raised, so each entry is the amount after a
    // hit.
    spawner.onCloneHit.add(bar, [&] { steps.push_back(amount.text()); });

    const Promise<> gain = bar.animateCurrencyUI(origin(), 121, CurrencyType::TicketsH2H);
    // Icons are still flying, and the bar has to stay open for them.
    headless.run(0.9f);
    EXPECT_TRUE(bar.isOn());
    picture("currency-gain");
    ASSERT_TRUE(headless.runUntil(gain, 120));
    ASSERT_EQ(steps.size(), 50);
    EXPECT_THAT((std::vector{steps[0], steps[48], steps[49]}), ElementsAre("6", "102", "125"));

    ASSERT_TRUE(headless.runUntil(bar.animateCurrencyUI(origin(), 1, CurrencyType::TicketsH2H)));
    EXPECT_EQ(amount.text(), "126");
    // The one hit counted here is from the gain before.
    EXPECT_EQ(spawner.onFirstCloneHit.raisedCount(), 1) << "a single icon has no first hit";
    headless.run(0.3f);
    EXPECT_FALSE(bar.isOn());
    // For this currency the bar has nothing to animate, so the caller gets a settled promise and
    // isn't held up.
    EXPECT_FALSE(bar.animateCurrencyUI(origin(), 5, CurrencyType::Premium).isPending());
}

TEST_F(PlayerWidgetsTest, NobodyWaitsForEverForIconsThatWereSwitchedOff) {
    show("  use views/CurrencySpawner as Spawner");
    auto& spawner = find<CurrencySpawnerController>("Spawner");
    // Nothing to spawn means nothing to wait for.
    EXPECT_FALSE(spawner.SetCurrencyValue(origin(), 0).isPending());
    const Promise<> arrived = spawner.SetCurrencyValue(origin(), 3);
    // The icons can't arrive any more once their spawner is inactive, so the promise has to be
    // fulfilled without them.
    spawner.object().setActive(false);
    EXPECT_TRUE(headless.runUntil(arrived));
}

TEST_F(PlayerWidgetsTest, TheChosenCurrencyIsKeptOnTheServer) {
    show("  use views/CurrencyCustomizer as Bar  at=(200, 700)");
    // The bar is closed at first and shows the chosen currency alone, here the 12 tokens. A press
    // on it opens the choice.
    EXPECT_FALSE(sees("7"));
    press("12");
    headless.run(0.3f);
    press("7");
    ASSERT_TRUE(waitUntilGone("12"));
    headless.run(0.5f);
    // Closed again, with the new choice in place of the old one.
    EXPECT_THAT(visibleTexts(), ElementsAre("7"));
    EXPECT_EQ(server.user(me.id).clientSettings->customizeCurrencySelected, CurrencyType::TicketsTournament);
}

TEST_F(PlayerWidgetsTest, GemsCountUpAndDropAtOnce) {
    show("  object Gems\n    Text\n    GemsCurrencyDisplayUIWidget  textField=Gems");
    EXPECT_TRUE(waitToSee("40"));
    server.edit(me.id, [](User& user) { user.globalProgress->premium = 1'234'567; });
    headless.run(0.5f);
    // Half a second isn't enough for the count to arrive. The last line of the test shows that
    // 1.23M is what a finished count would read.
    EXPECT_NE(textOf("Gems"), "1.23M");
    server.edit(me.id, [](User& user) { user.globalProgress->premium = 999'999; });
    // A rise takes its time, but a fall is shown without counting down.
    headless.run(0.3f);
    EXPECT_EQ(textOf("Gems"), "999,999");
    // Long enough for the first count to have ended. Had it gone on, it would have written over
    // the lower amount.
    headless.run(1);
    EXPECT_EQ(textOf("Gems"), "999,999") << "the earlier count has ended";
    EXPECT_EQ(UIUtil::amountText(1'234'567), "1.23M");
}

TEST_F(PlayerWidgetsTest, EveryCurrencyThatIsOwnedHasANameAndAnIcon) {
    // Going through the numbers also catches a currency that is added below GuildPoints without a
    // name or an icon.
    for (int number = 0; number <= static_cast<int>(CurrencyType::GuildPoints); ++number) {
        const auto currency = static_cast<CurrencyType>(number);
        // These two can't be owned, and the test insists that they have neither an icon nor a
        // name.
        const bool isOwned = currency != CurrencyType::RealMoney && currency != CurrencyType::TicketMax;
        EXPECT_EQ(UISpriteManager::instance()->getSpriteByCurrencyType(currency) != nullptr, isOwned) << number;
        // A missing name and one that begins with "base." both count as no name.
        EXPECT_EQ(!UIUtil::getLocalizedCurrencyName(currency).value_or("base.").starts_with("base."), isOwned)
            << number;
    }
}

TEST_F(PlayerWidgetsTest, EveryCaseAndBonusHasItsPicture) {
    // Goes by number up to pin, so a new kind of case before it needs a picture as well.
    for (int bag = 0; bag <= static_cast<int>(BagType::pin); ++bag)
        EXPECT_TRUE(resources().exists<Sprite>(PoolUIUtil::getImagePathForCase(static_cast<BagType>(bag)))) << bag;
    for (const auto bonus : {TableBonusType::pocket, TableBonusType::felt, TableBonusType::bumper})
        EXPECT_TRUE(resources().exists<Sprite>(PoolUIUtil::getResourcePathForTableBonus(bonus)));
}

TEST_F(PlayerWidgetsTest, ConsentIsSentAsItWasGiven) {
    openModal(TemplatePaths::PrivacyPolicyModal);
    picture("privacy-policy");
    press("Terms of Service");
    EXPECT_THAT(device().browser.opened(), ElementsAre(HasSubstr("terms")));
    // Going back after the terms must leave the modal open, as Accept is pressed next.
    pressBack();
    press("Accept");
    settle();
    EXPECT_EQ(server.user(me.id).targetedAdsConsentState->allow, true);

    // The second modal has to replace the yes that is stored by now with a no.
    openModal(TemplatePaths::TargetedAdsModal);
    picture("targeted-ads");
    press("No thanks");
    settle();
    EXPECT_EQ(server.user(me.id).targetedAdsConsentState->allow, false);
    EXPECT_TRUE(layer(LayerType::Popups).views().empty());
}

TEST_F(PlayerWidgetsTest, WhereTheDeviceAsksThePolicyAllowsTargetedAdsOnlyAfterAYes) {
    using enum TrackingStatus;
    device().tracking.asks = true;
    // The order has a use: DENIED follows AUTHORIZED, so the last round passes only if a no was
    // really sent over the stored yes.
    for (const TrackingStatus status : {NOT_DETERMINED, RESTRICTED, AUTHORIZED, DENIED}) {
        device().tracking.answer(status);
        openModal(TemplatePaths::PrivacyPolicyModal);
        settle();
        press("Accept");
        settle();
        EXPECT_EQ(server.user(me.id).targetedAdsConsentState->allow, status == AUTHORIZED)
            << trackingStatusName(status);
    }
}

TEST_F(PlayerWidgetsTest, OnlyTheEnterButtonEntersAndOnlyOnce) {
    int entries = 0;
    const EntryWarningModalController::LoadData data{"Harbour Lights",
                                                     "The entry is paid now, and the winner takes both stakes.",
                                                     {1500, CurrencyType::Virtual},
                                                     [&] { ++entries; }};
    openModal(TemplatePaths::EntryWarningModal, data);
    EXPECT_TRUE(sees("1,500"));
    picture("entry-warning");
    // Declining closes the modal without calling back; an entry here would make the count 2 in the
    // end.
    press("Not now");
    settle();
    openModal(TemplatePaths::EntryWarningModal, data);
    press("Enter");
    // A quick second press. The button may be gone already, which is no failure; if it is still
    // there, the press must not enter again.
    tryPress("Enter");
    settle();
    EXPECT_EQ(entries, 1);
}

}  // namespace
