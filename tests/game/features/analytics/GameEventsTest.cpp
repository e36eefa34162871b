// The game's own events, as they arrive at a provider.
#include "engine/device/Device.h"
#include "game/app/SelfPlay.h"
#include "game/features/analytics/api/CurrencyAnalytics.h"
#include "game/features/analytics/api/ShotAnalytics.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardedItem.h"
#include "game/table/physics/ShotSimResults.h"
#include "game/table/rules/eightball/AightRuzuDuzuGameState.h"
#include "game/table/rules/nineball/NineRuzuDuzuGameState.h"
#include "tests/support/Lesson.h"

namespace {

using namespace GameAnalyticsUtils;
using testing::AllOf, testing::Contains, testing::HasSubstr, testing::Not;

// Plays or calls the game's own code and then reads the events from Mixpanel's calls. It builds on
// the lesson fixture because a first visit has to go through the tutorial.
class GameEvents : public Lesson {
protected:
    // Each parameter is a piece of text that must occur somewhere in the call, so a bare name such
    // as "POWER" asks only that it is there, whatever its value.
    struct Expected {
        std::string name;
        std::vector<std::string> parameters = {};
    };
    // Runs the game long enough for Mixpanel to get ready and take what was queued for it. The
    // result holds all its calls so far, not just the new ones.
    std::vector<std::string> tracked() {
        headless.run(13);
        return device().analytics("mixpanel").calls();
    }
    // Others may come between them.
    void expectInOrder(const std::vector<Expected>& events) {
        const std::vector<std::string> calls = tracked();
        // Moves past each call that was found, so one call can't serve for two entries: two
        // expected shots need two calls.
        auto from = calls.begin();
        for (const auto& [name, parameters] : events) {
            const auto found = std::find_if(from, calls.end(), [&](const std::string& call) {
                // The space after the name keeps "shot" from being found in "shot-timer-expired".
                return call.starts_with("track " + name + ' ') &&
                       std::ranges::all_of(parameters, [&](const auto& part) { return call.find(part) != call.npos; });
            });
            EXPECT_NE(found, calls.end()) << name << ' ' << testing::PrintToString(parameters);
            // When an event is missing, the search for the next one starts from the same place, so
            // one gap doesn't make all the later events fail too.
            if (found != calls.end()) from = found + 1;
        }
    }

    void playToResults() {
        const auto isOver = [this] { return findView(TemplatePaths::MatchResultsScreen) != nullptr; };
        // Waits first and tests afterwards, as the comma makes the second part the condition.
        // Either his turn opens or the match ends, and the loop must notice both, since the
        // opponent may finish the match.
        while (waitUntil("his turn", [&] { return SelfPlay::isOwnTurnOpen() || isOver(); }, 36'000), !isOver()) {
            await(SelfPlay::playEasiestShot().toPromise());
            // Without this the loop would find the same turn still open and play a second shot in
            // it.
            waitUntil("his shot", [] { return !SelfPlay::isOwnTurnOpen(); });
        }
        waitForView(TemplatePaths::MatchResultsScreen);
    }
    void buyCash() {
        // The payment is scripted before the checkout asks for it.
        device().appStore.payment.answerNext(true);
        EXPECT_TRUE(await(checkOut(storeService().getItemDefn("store.premiumPack.1")).toPromise()));
    }
};

TEST_F(GameEvents, AFirstVisitIsToldInItsOrder) {
    startClient();
    waitForFirstScreen();
    goPastWelcome();
    lineUp();
    finishLesson();
    for (const char* button : {"Continue", "Play Pool", "HeadToHead", "Play"}) {
        headless.run(3);
        waitAndPress(button, 1800);
    }
    playToResults();
    waitAndPress("Continue");
    waitForView(TemplatePaths::CueSchoolFeatureUnlocked);
    waitAndPress("Continue");
    waitForView(TemplatePaths::MainMenuScreen);
    // He may have lost, and won no case.
    auto readyCase = server.user(server.makeUser({}, "veteran").id).mysteryBoxUserData->entries.at(0);
    // The case is borrowed from a fresh veteran on the server and unlocked. It replaces whatever
    // the player has, so Slot0 holds a case that can be opened however the match went, and the
    // reload brings it to the client.
    readyCase.locked = false;
    server.edit(currentUser()->id, [&](User& user) { user.mysteryBoxUserData->entries = {readyCase}; });
    reload();
    waitAndPress("Slot0", 1800);
    waitAndPress("Open all", 1800);
    buyCash();

    // The same name may stand here more than once: the first currency flow pays the entry fee and
    // the last one comes from the store, just as one shot belongs to the tutorial and one to the
    // match.
    expectInOrder({{"login", {R"("LOGIN_SOURCE":"guest")"}},
                   {"load-times", {"TOTAL_LOAD_TIME", "STEP_stop"}},
                   {"tutorial-enter", {R"("RESULT":"start")", R"("MATCH_ID":"tutorial")"}},
                   {"shot", {R"("MODE":"tutorial")", "POWER", "FPS_AVG"}},
                   {"tutorial-leave", {R"("RESULT":"done")"}},
                   {"h2h-matchmaking-start", {R"("SIDE_EVENT":false)"}},
                   {"currency-flow", {R"("SOURCE":"entry-fees")", R"("TOUR_LEVEL":1)", "COINS_OUT"}},
                   {"start-h2h", {R"("IN_FTUE_MATCH":"true")", R"("OPPONENT_TYPE":"bot")", R"("TURNS_TAKEN":0)"}},
                   {"shot", {R"("MODE":"eightball")", R"("RESULT":"sunk")", R"("FOUL":"none")", "MATCH_ID"}},
                   {"match-result-rewards", {"MATCH_RESULTS", "COINS_NET"}},
                   {"exit-h2h", {"MATCH_SESSION_END_REASON", "OPPONENT_ELO", "USER_SHOTS"}},
                   {"claim-bag-rewards", {"BAG_TYPE"}},
                   {"real-money-purchase", {"REWARD_PREMIUM"}},
                   {"currency-flow", {R"("SOURCE":"store")", "REAL_MONEY", "REWARD_PREMIUM"}}});
}

TEST_F(GameEvents, AmountsAreRoundedToEvenAndItemsSummed) {
    boot("veteran");
    RewardedItem first, second;
    first.cueCardPacks = {{"a", 3}};
    second.cueCardPacks = {{"a", 2}};
    second.tablePacks = {{"t", TablePartType::felt, {}, 0, 4}};
    // A half goes to the even neighbour, so 12.5 becomes 12 and 13.5 becomes 14. The two packs of
    // "a" are added up across both items, 3 and 2 making 5.
    sendAnalyticsPurchaseInfo({{12.5f, CurrencyType::Virtual}, {13.5f, CurrencyType::Premium}}, {first, second}, "a",
                              "b");
    EXPECT_THAT(tracked(),
                Contains(AllOf(HasSubstr(R"("COINS_OUT":12,"GEMS_OUT":14,"CUE_ITEM.a":5,)"),
                               HasSubstr(R"("TABLE_PART_SHARD_ITEM.t.felt":4)"), Not(HasSubstr("REWARD_")))));
}

TEST_F(GameEvents, AShotCountsAllBallsButTheWhiteAndWhereThereIsOneTheBlack) {
    boot("veteran");
    ShotSimResults results;
    // The order matters, because the balls are picked by place below: places 0, 1 and 7 hold the
    // balls 0, 8 and 6.
    for (const int id : {0, 8, 1, 2, 3, 4, 5, 6, 7}) results.ballsStateBeforeShot.emplace_back().id = id;
    results.ballsStateAfterShot = results.ballsStateBeforeShot;
    // Pocket 0 is a real pocket, so these three count as sunk. In eight-ball the white and the
    // black are left out, which leaves 1. In nine-ball the 8 is a ball like the others, which
    // makes 2.
    for (const int place : {0, 1, 7}) results.ballsStateAfterShot[place].pocketId = 0;
    results.gameState = std::make_shared<AightRuzuDuzuGameState>();
    sendAnalyticsEndOfShotData(&results, [](auto&) {});
    results.gameState = std::make_shared<NineRuzuDuzuGameState>();
    sendAnalyticsEndOfShotData(&results, [](auto&) {});
    expectInOrder({{"shot", {R"("SUNK":1)"}}, {"shot", {R"("SUNK":2)"}}});
}

TEST_F(GameEvents, NeitherABuilderNorAProviderThatFailsDisturbsAMatchOrAPurchase) {
    device().settings.adjustAppToken = "";
    boot();
    // Two amounts of the same currency can't be put into one event. The event is lost, but nothing
    // is thrown at the caller, and the purchase and the match below go on as usual.
    sendAnalyticsCurrencyFlow({{1, CurrencyType::Virtual}, {2, CurrencyType::Virtual}}, "twice", "");
    buyCash();
    await(SelfPlay::enterMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1)).toPromise());
    waitUntil("his turn", SelfPlay::isOwnTurnOpen, 36'000);
    // Nobody plays, so the turn ends by its timer. That gives two events: the expired timer and a
    // shot marked as timed out.
    waitUntil("it has run out", [] { return !SelfPlay::isOwnTurnOpen(); }, 36'000);
    expectInOrder({{"real-money-purchase"}, {"start-h2h"}, {"shot-timer-expired"}, {"shot", {R"("timed_out")"}}});
    EXPECT_THAT(tracked(), Not(Contains(HasSubstr(R"("SOURCE":"twice")"))));
}

TEST_F(GameEvents, ARefusalOfConsentReachesTheProvidersThatHeedIt) {
    device().settings.askConsent = true;
    // The refusal is scripted before the boot, so the form is answered during the login and the
    // providers hear of it from there.
    device().consentForm.choice.answerNext(false);
    boot("veteran");
    headless.run(13);
    // Each provider is told in its own form: Google gets false for each kind of storage and for
    // personalisation, Adjust gets the text "0".
    EXPECT_THAT(device().analytics("google").calls(),
                Contains(HasSubstr(R"("analyticsStorage":false,"adStorage":false,"adPersonalization":false)")));
    EXPECT_THAT(device().analytics("adjust").calls(),
                Contains(HasSubstr(R"("ad_personalization":"0","ad_user_data":"0")")));
}

}  // namespace
