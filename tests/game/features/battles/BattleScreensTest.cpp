// Battles from the lobby to the standings, with the whole client against the real server.
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "game/features/battles/api/BattleActions.h"
#include "game/features/battles/api/BattleCommands.h"
#include "game/features/battles/api/BattleMatchSession.h"
#include "game/features/battles/api/BattleShotReport.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/battles/screens/BattleHomeScreenController.h"
#include "game/features/battles/screens/BattleStageScreens.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/flow/ReloadManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/radio/DoubleEndedStreamBuff.h"
#include "game/online/radio/RadioManager.h"
#include "game/table/modes/BattlePoolEngineManagerAdapter.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/battle/BattleGameManager.h"
#include "game/table/shot/NewCueStickController.h"
#include "server/battles/Battle.h"
#include "tests/support/SoloTableTest.h"

namespace {

using BattleUIUtil::battleService;
namespace Paths = TemplatePaths;

constexpr int framesOfAStage = 60 * 130;

// The clock begins 45 seconds before a battle.
class BattleScreensTest : public SoloTableTest {
protected:
    BattleScreensTest() {
        sharedRandom().seed(7);
        headless.setWallTime(start - Duration::fromSeconds(45));
    }
    server::Battle battle() {
        return {server.catalogue(), server.catalogue().data<server::BattlesData>().schedule.at(start)};
    }
    void skipTo(Instant time) {
        server.run((time - server.now()).totalSeconds());
        headless.run(0.2f);
    }

    void openLobby() {
        waitAndPress("Play Pool");
        waitAndPress("Battles");
        waitForView(Paths::BattleHomeScreen);
        settle();
    }
    void bootIntoLobby() {
        boot("veteran", [](User& user) {
            user.clientSettings->hasVisitedRoyale = true;
            user.cueballQuickSelectRules.emplace();
        });
        openLobby();
        press("Rookie");
        headless.run(0.5f);
    }
    void enter() {
        bootIntoLobby();
        press("Enter");
        ASSERT_TRUE(waitToSee("Live chat"));
        settle();
    }
    void waitForRules(int stage) {
        waitForView(Paths::BattleRoundIntroModal, framesOfAStage);
        settle();
        picture("rules-" + std::to_string(stage));
        skipTo(battle().times(stage).countdown);
    }
    static bool isHisTurn() {
        const auto shooter = RuzuDuzuPlayer::mainPlayer();
        return shooter && game().getBallToAimAt() && shooter->cueStickController->canUserControl() &&
               !shooter->cueStickController->anyShotInProgress();
    }
    static BattleGameManager& game() {
        return dynamic_cast<BattleGameManager&>(*findFirst<BattlePoolEngineManagerAdapter>()->ruzuDuzuGameManager);
    }
    void waitForTurn() {
        waitUntil("his turn", [] { return findFirst<BattlePoolEngineManagerAdapter>() && isHisTurn(); });
        settle();
    }
    void shoot() {
        waitForTurn();
        playBestShot();
        waitForTurn();
    }
    static BattleStageLeaderboard::Row ownResult() {
        return *battleService().getCurrentMatchSession()->getCurrentStageLBEntry();
    }
    void collectAndReachStandings() {
        waitAndPress("Collect rewards");
        waitForView(Paths::OpenMysteryRewards);
        waitUntil(
            "the standings come",
            [&] {
                headless.run(0.5f);
                if (layer(LayerType::Popups).getCurrentView()) pressBack();
                return static_cast<bool>(sees("Back to battles"));
            },
            200);
        settle();
    }

    const Instant start = Instant::fromUnixSeconds(40'000LL * 86'400 + 12 * 3600);
};

TEST(BattleCards, TheirLookAndTheirButtonFollowTheBattleAndHisEntry) {
    using enum BattleState;
    using Action = BattleHomeScreenController::EntryAction;
    using Look = BattleEventState;
    const struct {
        BattleStanding standing;
        Look look;
        Action action;
    } cases[] = {
        {{.state = PENDING}, Look::UPCOMING, Action::notStarted},
        {{.state = FILLING}, Look::JOINABLE, Action::join},
        {{.state = FILLING, .isEligible = false}, Look::JOINABLE, Action::divisionNotMet},
        {{.state = FILLING, .isEnteredElsewhere = true}, Look::UPCOMING, Action::alreadyEntered},
        {{.state = FILLING, .isEnteredHere = true}, Look::JOINED_WAITING_FOR_START, Action::staging},
        {{.state = CREATING_GROUPS, .isEnteredHere = true}, Look::JOINED_WAITING_FOR_START, Action::staging},
        {{.state = CREATING_GROUPS}, Look::UPCOMING, Action::started},
        {{.state = ACTIVE}, Look::IN_PROGRESS, Action::started},
        {{.state = ACTIVE, .isEnteredHere = true, .isEligible = false}, Look::JOINED, Action::play},
        {{.state = PROCESSING_RESULTS, .isEnteredHere = true, .isEliminated = true}, Look::JOINED, Action::standings},
        {{.state = COMPLETED, .isEnteredHere = true}, Look::OVER, Action::closed},
        {{.state = CANCELLED, .isEnteredHere = true}, Look::UPCOMING, Action::early},
        {{.state = CANCELLED}, Look::UPCOMING, Action::none},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(BattleEventItem::stateFor(each.standing), each.look) << &each - cases;
        EXPECT_EQ(BattleHomeScreenController::entryActionFor(each.standing), each.action) << &each - cases;
    }
}

TEST_F(BattleScreensTest, ThreeStagesAreWon) {
    enter();
    const std::int64_t afterFee = coins();
    skipTo(start);
    for (int stage = 0; stage < 3; ++stage) {
        waitForRules(stage);
        for (int shots = 0; shots < 2; ++shots) shoot();
        const int onTable = game().points();
        pictureAfter(1, "hud-" + std::to_string(stage));
        ASSERT_TRUE(await(battleService().sendShotTakenAction(
            "", stage, {.score = 5000, .clientProgress = {}, .shotStats = {}}, nullptr)));
        skipTo(battle().times(stage).inputEnd);
        waitForView(Paths::BattleStageOverModal);
        EXPECT_TRUE(waitToSee(stage < 2 ? "You’re through!" : "Champion!", 900));
        pictureAfter(1, "over-" + std::to_string(stage));
        waitForView(Paths::BattleRoundResultsScreen);
        EXPECT_EQ(ownResult().points, onTable + 5000);
        EXPECT_EQ(ownResult().attemptsCount, 3);
        pictureAfter(1, "results-" + std::to_string(stage));
    }
    waitAndPress("Continue");
    EXPECT_TRUE(waitToSee("Amber Case"));
    pictureAfter(3, "won");
    collectAndReachStandings();
    EXPECT_GE(coins(), afterFee + 2400);
    picture("standings-final");
    press("Back to battles");
    waitAndPress("Maybe later");  // a winner is asked for a rating
    waitForView(Paths::BattleHomeScreen);
    EXPECT_FALSE(RadioManager::instance()->isMicHot());
}

TEST_F(BattleScreensTest, WhoLosesTheFinalIsLedToHisPrizeThoughNoResultsOpen) {
    replaceTemplate(Paths::BattleRoundResultsScreen, "object Broken\n  RectTransform");
    enter();
    skipTo(start);
    for (int stage = 0; stage < 3; ++stage) {
        waitForRules(stage);
        skipTo(battle().times(stage).inputStart + Duration::fromSeconds(20));
        ASSERT_TRUE(await(battleService().sendShotTakenAction(
            "", stage, {.score = stage < 2 ? 5000 : 1, .clientProgress = {}, .shotStats = {}}, nullptr)));
        skipTo(battle().times(stage).inputEnd);
        EXPECT_TRUE(waitToSee(stage < 2 ? "You’re through!" : "Top 10!", 900));
    }
    pictureAfter(1, "over-top-10");
    EXPECT_TRUE(waitToSee("You placed 8th"));
    EXPECT_EQ(headless.takeFailures().size(), 3u);
}

TEST_F(BattleScreensTest, HeChatsWithARivalLosesAtTheFirstCutAndWatchesHimPlayOn) {
    Peer rival = server.peer([](User& user) { user.username = "Juniper"; }, "veteran");
    rival.run<JoinBattleCommand>({battle().id, DivisionType::Rookie, CurrencyType::Virtual});
    rival.run<StartChatChannelSubscriptionCommand>({battle().chatChannelId()});
    enter();
    const std::int64_t afterFee = coins();
    rival.run<SendChatMessageCommand>({battle().chatChannelId(), ChatMessage("<b>Hello</b> there").payload});
    EXPECT_TRUE(waitToSee("Juniper"));
    press("Input");
    type("Rack them up");
    press("Send");
    pictureAfter(14, "staging");
    EXPECT_THAT(toJson(rival.take<ChatChannelUpdatedMessage>()), testing::HasSubstr("Rack them up"));

    skipTo(start);
    waitForRules(0);
    waitForTurn();
    const auto shot = std::make_shared<PoolBattleUserShotAction>();
    std::tie(shot->userId, shot->matchId, shot->score) =
        std::tuple(rival.id(), *battleService().getBattleMatchId(battle().id), 77);
    rival.run<SubscribeBattleEventsCommand>({shot->matchId});
    rival.run<ProcessUserMatchActionCommand>({shot});
    skipTo(battle().times(0).inputEnd);
    EXPECT_TRUE(waitToSee("You missed the cut", 900));
    const auto his =
        std::dynamic_pointer_cast<BattleStageResultsEvent>(rival.take<MatchEventsMessage>().back()->events.back());
    EXPECT_EQ(toJson(waitForView(Paths::BattleRoundResultsScreen).loadData<BattleStageLoadData>().leaderboard),
              toJson(his->stageLeaderboard));
    pictureAfter(1, "results-cut");

    EXPECT_TRUE(waitToSee("You placed 32nd", 1200)) << "the end of the stage leads him on by itself";
    pictureAfter(3, "lost");
    collectAndReachStandings();
    EXPECT_EQ(coins(), afterFee + 100);
    skipTo(battle().times(1).inputStart + Duration::fromSeconds(25));
    press("Round2");
    EXPECT_TRUE(waitToSee("Top 8 advance"));
    for (int repeat = 0; repeat < 2; ++repeat)
        await(service<ConnectionServiceApi>().runCommand(
            SubscribeBattleEventsCommand({*battleService().getBattleMatchId(battle().id)})));
    headless.run(0.2f);
    EXPECT_TRUE(sees("Upcoming")) << "the third round isn't over because the server repeats how things stand";
    pictureAfter(1, "standings-live");
}

TEST_F(BattleScreensTest, NeitherACutNorARestartInMidStageCostsHimAShot) {
    enter();
    skipTo(start);
    waitForRules(0);
    shoot();
    server.cut();
    shoot();
    server.mend();
    headless.run(6);
    const int points = game().points();
    const std::string balls = toJson(game().getClientProgress().progressData->ballMechStates);

    reload();
    ASSERT_TRUE(waitToSee("Your battle is under way"));
    picture("battle-runs");
    waitAndPress("Back to the table");
    waitForTurn();
    EXPECT_EQ(game().getShotsTakenThisStage(), 2);
    EXPECT_EQ(game().points(), points);
    EXPECT_EQ(toJson(game().getClientProgress().progressData->ballMechStates), balls);

    pressBack();
    waitAndPress("Forfeit");
    waitAndPress("Yes");
    waitForView(Paths::BattleHomeScreen);
    EXPECT_TRUE(waitToSee("Your battle is under way"));
}

TEST_F(BattleScreensTest, ALongCutEndsByItselfAndLeadsHimBackToTheBattle) {
    enter();
    server.cut();
    ASSERT_TRUE(waitToSee("No connection", 2400));
    server.mend();
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    waitForFirstScreen();
    EXPECT_TRUE(waitToSee("Your battle is under way", 1800));
}

TEST_F(BattleScreensTest, AShotCountsThoughHeIsGoneBeforeTheBallsLieStill) {
    enter();
    skipTo(start);
    waitForRules(0);
    waitForTurn();
    const auto areRolling = [] { return table().physicsManager->anyShotInProgress(); };
    const auto goBack = [&] {
        ASSERT_TRUE(waitToSee("Your battle is under way"));
        waitAndPress("Back to the table");
        waitForTurn();
    };
    playBestShot();
    headless.run(0.2f);
    ASSERT_TRUE(areRolling());
    reload();
    goBack();
    EXPECT_EQ(game().getShotsTakenThisStage(), 1);
    EXPECT_EQ(game().points(), 1);
    EXPECT_EQ(game().getClientProgress().pocketedBalls, 1);

    SoloTableTest::shoot({0.1f, 0, 1}, 1);
    pressBack();
    waitAndPress("Forfeit");
    waitAndPress("Yes");
    ASSERT_TRUE(areRolling());
    waitForView(Paths::BattleHomeScreen);
    goBack();
    EXPECT_EQ(game().getShotsTakenThisStage(), 2);
}

TEST_F(BattleScreensTest, ACancelledBattleLeadsBackWithTheFee) {
    enter();
    const std::int64_t afterFee = coins();
    skipTo(start);
    waitForView(Paths::BattleRoundIntroModal);
    server.jump(Duration::fromMinutes(3));
    EXPECT_TRUE(waitToSee("called off"));
    waitAndPress("OK");
    waitForView(Paths::BattleHomeScreen);
    EXPECT_EQ(coins(), afterFee + 400);
}

TEST_F(BattleScreensTest, WhoIsOutOfACancelledBattleHasHisPlaceAndNotTheFee) {
    enter();
    skipTo(start);
    waitForRules(0);
    waitForTurn();
    server.jump(Duration::fromMinutes(5));  // the first stage ends without his shots, the next is missed
    EXPECT_TRUE(waitToSee("You missed the cut"));
    EXPECT_TRUE(waitToSee("You placed 32nd", 1200));
}

TEST_F(BattleScreensTest, TheLobbyWelcomesExplainsAndTurnsALateEntryDown) {
    boot("veteran");
    const std::int64_t before = coins();
    openLobby();
    picture("welcome");
    waitAndPress("Let’s play");
    waitAndPress("Rookie");
    pictureAfter(0.6f, "lobby");
    press("Rules & rewards");
    waitAndPress("Rewards");
    EXPECT_TRUE(waitToSee("1,200"));
    pictureAfter(0.5f, "rewards");
    pressBack();
    settle();
    press("Leaders");
    EXPECT_TRUE(waitToSee(currentUser()->username));
    pictureAfter(1, "leaders");
    pressBack();
    settle();

    press("Enter");
    waitForView(Paths::EquipmentSelectModal);
    settle();
    skipTo(start);
    EXPECT_TRUE(waitToSee("already started"));
    settle();
    EXPECT_EQ(layer(LayerType::Popups).views().size(), 1u) << "the sheet is gone";
    picture("late");
    press("OK");
    waitUntil("the lobby turns to the next battle", [] { return findFirst<PageSnapper>()->currentPage() == 1; });
    EXPECT_EQ(coins(), before);
    EXPECT_TRUE(server.user(player.id).clientSettings->hasVisitedRoyale);
}

TEST_F(BattleScreensTest, InTheRoomHeHearsTheRadioAndMayWithdraw) {
    enter();
    const std::int64_t afterFee = coins();
    RadioManager& radio = *RadioManager::instance();
    const auto isOnAir = [&] { return radio.GetStreamingStatus() == StreamingStatus::Green; };
    int errors = 0;
    radio.OnErrorPlaying.add(radio, [&errors](const std::string&) { ++errors; });
    headless.run(12);
    EXPECT_TRUE(isOnAir());
    EXPECT_EQ(errors, 0);
    press("Announcer");
    EXPECT_EQ(radio.GetStreamingStatus(), StreamingStatus::Black);
    press("Announcer");
    waitUntil("it plays again", isOnAir);
    server.cut();
    headless.run(1);
    server.mend();
    EXPECT_GT(errors, 0);
    waitUntil("it has come back by itself", isOnAir);

    waitAndPress("Quit");
    waitAndPress("Withdraw");
    EXPECT_TRUE(waitToSee("paid back"));
    EXPECT_EQ(coins(), afterFee + 400);
    EXPECT_FALSE(radio.isMicHot());
}

TEST_F(BattleScreensTest, WhoWandersOffIsCalledBackAndFindsHisPrizeLater) {
    enter();
    const std::int64_t afterFee = coins();
    pressBack();
    waitAndPress("Yes");
    settle();
    pressBack();
    waitForView(Paths::ModeSelectScreen);
    skipTo(start - Duration::fromSeconds(12));
    waitForView(Paths::BattleStartingSoonBannerModal);
    waitAndPress("Go");
    EXPECT_TRUE(waitToSee("Go to the room"));

    skipTo(battle().ends());
    ReloadManager::reloadNextFrame("the next day");
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    EXPECT_TRUE(waitToSee("You placed 32nd", 3600));
    waitAndPress("Collect rewards");
    waitForView(Paths::OpenMysteryRewards);
    EXPECT_EQ(coins(), afterFee + 100);
}

TEST_F(BattleScreensTest, WhoIsInTheMenusWhenHisBattleBeginsIsAskedAndStillGetsToHisPrize) {
    enter();
    pressBack();
    waitAndPress("Yes");
    settle();
    pressBack();
    waitForView(Paths::ModeSelectScreen);
    skipTo(battle().times(0).inputStart);
    ASSERT_TRUE(waitToSee("Your battle is under way"));
    skipTo(battle().times(0).ranked);  // he has missed the cut meanwhile
    waitAndPress("Back to the table");
    EXPECT_TRUE(waitToSee("You placed 32nd"));
}

TEST_F(BattleScreensTest, WhoseDeviceSleptThroughHisBattleIsShownHowItEnded) {
    enter();
    const std::int64_t afterFee = coins();
    skipTo(battle().ends());
    EXPECT_TRUE(waitToSee("You placed 32nd"));
    collectAndReachStandings();
    EXPECT_EQ(coins(), afterFee + 100);
}

TEST_F(BattleScreensTest, WhatTheServerDoesNotTellLeavesNoScreenStuck) {
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<SubscribeBattleEventsCommand>(
            +[](server::Transaction&, const MatchIdParams&) { return BattleRefusal(); });
    };
    server.restart();
    enter();
    skipTo(start);
    server.transact([&](server::Transaction& tx) {
        tx.user(player.id).battleUserData->activeEntries[battle().id].activeMatch.reset();
    });
    skipTo(battle().times(0).announced);
    EXPECT_TRUE(waitToSee("couldn’t be reached"));
    waitForView(Paths::BattleHomeScreen);

    skipTo(battle().ends());
    BattleUIUtil::openEndFlow(battle().id, true).done();
    const Instant asked = server.now();
    EXPECT_TRUE(waitToSee("hasn’t been played", 900));
    EXPECT_NEAR((server.now() - asked).totalSeconds(), 11, 2) << "it waits ten seconds for the match";
    waitAndPress("Back to battles");
    waitForView(Paths::BattleHomeScreen);
    BattleUIUtil::openEndFlow("none", true).done();
    waitUntil("the lobby goes", [&] { return !findView(Paths::BattleHomeScreen); });
    waitForView(Paths::BattleHomeScreen);
}

}  // namespace
