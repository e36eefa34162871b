// The campaign, played on its screens against the server.
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "game/features/campaign/api/CampaignCommands.h"
#include "game/features/campaign/api/CampaignServiceApi.h"
#include "game/features/campaign/api/ChallengeExpressionEvaluator.h"
#include "game/features/campaign/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardGrant.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/layouts/LayoutAutoCorrector.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/rules/challenge/ChallengeGameLogic.h"
#include "game/table/shot/NewCueStickController.h"
#include "tests/support/SoloTableTest.h"

namespace {

using namespace TemplatePaths;

class CampaignPlayTest : public SoloTableTest {
protected:
    // Past the cue school, with these stars in the first challenges, and greeted at every level.
    void bootWith(std::vector<int> stars, const TestServer::Edit& edit = {}) {
        boot("veteran", [&](User& user) {
            *user.campaignUserData = {.unlockedLevels = user.campaignUserData->unlockedLevels,
                                      .unlockedChallenges = {},
                                      .activeChallenge = {}};
            for (const auto& [id, level] : user.campaignUserData->unlockedLevels) {
                user.campaignUserData->unlockedLevels[id] = {id};
                user.clientSettings->alertsSeen.set(id, server.now());
            }
            user.rewards->rewardsToClaim.clear();
            stars.push_back(0);
            for (std::size_t place = 0; place < stars.size(); ++place) {
                const std::string& id = server.catalogue().global().campaignChallengeConfigs[place]->id;
                user.campaignUserData->unlockedChallenges.set(id, {id, stars[place], stars[place] > 0, 0, {}, false});
            }
            user.cueballQuickSelectRules = {{{"solo", false}}};
            if (edit) edit(user);
        });
    }
    void openMap() {
        waitAndPress("Play Pool");
        waitForView(ModeSelectScreen);
        waitAndPress("Solo");
        waitForView(CampaignHomeScreen);
        settle();
    }
    void openChallenge(int number) {
        for (const Text* const label : findView(CampaignHomeScreen)->object().getComponentsInChildren<Text>())
            if (label->text() == std::to_string(number)) press(label->object());
        waitForView(CampaignModalV2);
        settle();
    }
    void enter(int number) {
        openChallenge(number);
        press("Play");
        waitForView(CampaignChallengeGameMode);
        waitForTurn();
    }
    void finishShot() {
        waitForRest();
        waitUntil("the rewind window closes", [&] { return !sees("Rewind"); });
        frames(5);
    }
    void clearTable() {
        while (!ChallengeGameLogic::gameState()->isOver()) {
            playBestShot();
            finishShot();
        }
    }
    void missOnPurpose() { shoot({-1, 0, 0}, 0.05f); }
    void backToMap() {
        waitUntil("the table has gone",
                  [&] { return !findView(CampaignChallengeGameMode) && findView(CampaignHomeScreen); });
        settle();
    }

    // Where his stars have won a case, that comes first.
    void leaveResults() {
        if (sees("Open case")) {
            waitAndPress("Open case");
            waitForView(OpenMysteryRewards);
            for (int press = 0; press < 20 && findView(OpenMysteryRewards); ++press) pressBack(), frames(90);
        }
        waitAndPress("Continue");
        backToMap();
    }

    CampaignUserData campaign() { return *server.user(player.id).campaignUserData; }
    GlobalProgress balances() { return *server.user(player.id).globalProgress; }
    static int shotsTaken() { return ChallengeGameLogic::gameState()->challengeContext.shotsTaken(); }
};

}  // namespace

TEST_F(CampaignPlayTest, TheFirstLevelIsPlayedThrough) {
    bootWith({}, [](User& user) {
        user.clientSettings->alertsSeen.clear();
        user.globalProgress->tickets = 30;
    });
    const GlobalProgress before = balances();
    openMap();
    ASSERT_TRUE(waitToSee("Welcome to First Frames"));
    waitAndPress("Continue");
    settle();
    picture("campaign-map");
    press("2");
    ASSERT_TRUE(waitToSee("Earn a star in the challenge before it"));
    waitAndPress("OK");
    settle();

    const int aStar = server.catalogue().reward("reward.coins.tier-T.fifthFee", 1).virtualCoins;
    for (int number = 1; number <= 10; ++number) {
        enter(number);
        if (number == 8) frames(90), picture("campaign-table");
        clearTable();
        ASSERT_TRUE(waitToSee("Challenge complete!")) << number;
        if (number == 1) frames(300), picture("campaign-won");
        if (number == 4)
            EXPECT_EQ(balances().virtualCoins, before.virtualCoins + aStar * campaign().getTotalStarsEarned());
        leaveResults();
    }
    if (campaign().getTotalStarsEarned() == 30) waitAndPress("Continue");  // their badge comes first
    EXPECT_TRUE(waitToSee("Welcome to Harbour Lights"));
    EXPECT_TRUE(campaign().unlockedLevels.at("c-1").defeated);
    EXPECT_EQ(campaign().getTotalUniqueChallengeCompletes(), 10);
    EXPECT_EQ(balances().tickets, before.tickets - 10);
}

TEST_F(CampaignPlayTest, TheLastStarOfALevelBringsItsBadgeAndCase) {
    bootWith({2, 3, 3, 3, 3, 3, 3, 3, 3, 3, 1});
    openMap();
    EXPECT_TRUE(sees("Harbour Lights"));
    press("Level 1");
    frames(30);
    enter(1);
    clearTable();
    waitAndPress("Continue");
    backToMap();
    ASSERT_TRUE(waitToSee("Master of level 1"));
    frames(60);
    picture("campaign-badge");
    waitAndPress("Continue");
    settle();
    EXPECT_TRUE(sees("First Frames"));  // where he left it, not where his next challenge is

    press("Claim");
    waitForView(OpenMysteryRewards);
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty());
    reload();
    openMap();
    frames(60);
    EXPECT_FALSE(sees("Master of level 1"));
    EXPECT_FALSE(sees("Claim"));
}

TEST_F(CampaignPlayTest, AnAttemptOutlastsTheGame) {
    bootWith({1, 1, 1, 1}, [](User& user) { user.inventory->selectedBag().selectedCueBallId = "cueball_3"; });
    openMap();
    enter(5);
    playBestShot();
    finishShot();
    const std::vector<BallMechanicalData> lay = table().physicsManager->getCurrentMechanicalStateOfBalls();
    // A shot that is taken back stays so.
    missOnPurpose();
    waitAndPress("Rewind");
    waitForTurn();
    const auto tickets = balances().tickets;

    server.edit(player.id, [](User& user) { user.inventory->selectedBag().selectedCueBallId = "cueball_2"; });
    server.restart();
    reload();
    openMap();
    openChallenge(4);
    press("Play");
    waitAndPress("Resume");
    waitForView(CampaignChallengeGameMode);
    waitForTurn();
    EXPECT_TRUE(waitToSee("Challenge 5"));
    const auto cueBall = [] { return RuzuDuzuPlayer::mainPlayer()->cueBallProgressionItem->cueBallId; };
    EXPECT_EQ(cueBall(), "cueball_3") << "it goes on with the ball that it has been charged";
    await(equipCueBall("cueball_2", "").toPromise());
    frames(5);
    EXPECT_EQ(cueBall(), "cueball_2") << "his bag held it already";
    EXPECT_TRUE(sees("1/7"));
    for (std::size_t ball = 0; ball < lay.size(); ++ball) {
        const BallMechanicalData now = table().poolBalls[ball]->getBallMechanicalData();
        EXPECT_EQ(now.pocketId, lay[ball].pocketId);
        if (!now.isInPocket()) EXPECT_LT(distance(now.position.to<Vec3>(), lay[ball].position.to<Vec3>()), 1e-5f);
    }
    clearTable();
    waitForView(CampaignModalV2);
    EXPECT_EQ(campaign().unlockedChallenges.at("c-1-1-5").maxStarsReached, 3);
    EXPECT_GE(balances().tickets, tickets);
    EXPECT_EQ(server.user(player.id).inventory->cueBalls.at("cueball_3")->quantity, 24);
    ASSERT_TRUE(waitToSee("Open case"));
    pictureAfter(3, "campaign-won-case");
    leaveResults();
    picture("campaign-map-after-case");
}

TEST_F(CampaignPlayTest, TheWayToTheStandardCueBallAndBackCostsNothingAlsoWithHisLastOne) {
    bootWith({}, [](User& user) {
        for (const auto& [id, ball] : user.inventory->cueBalls) ball->quantity = id == "cueball_1" || id == "cueball_3";
        user.inventory->selectedBag().selectedCueBallId = "cueball_3";
    });
    openMap();
    enter(1);
    missOnPurpose();
    finishShot();
    waitForTurn();
    for (const auto& [name, id] : {std::pair("Standard", "cueball_1"), {"Homebody", "cueball_3"}}) {
        openModal(CueBallEquipModal);
        waitForView(CueBallEquipModal);
        waitAndPress(name);
        settle();
        press("Equip");
        waitUntil("it is on the table", [id] { return getEquippedCueBallId() == id; });
        settle();
    }
    missOnPurpose();
    finishShot();
    EXPECT_EQ(getEquippedCueBallId(), "cueball_3");
    EXPECT_EQ(server.user(player.id).inventory->cueBalls.at("cueball_3")->quantity, 0);
}

TEST_F(CampaignPlayTest, OnlyAnAttemptThatHasBegunIsReported) {
    bootWith({}, [](User& user) {
        user.campaignUserData->unlockedChallenges.begin()->second.timesPlayed = 8;
        user.globalProgress->tickets = 1;
    });
    openMap();
    enter(1);
    pressBack();
    waitAndPress("Retry");
    waitForView(OOTModal);
    settle();
    pressBack();
    settle();
    server.edit(player.id, [](User& user) { user.globalProgress->tickets = 1; });
    pressBack();
    waitAndPress("Retry");
    waitUntil("the tenth attempt", [&] { return campaign().getTotalChallengeAttempts() == 10; });
    waitForTurn();
    headless.run(13);
    std::vector<std::string> told;
    for (const std::string& call : device().analytics("mixpanel").calls())
        for (const char* const event : {"challenge-select", "challenge-leave", "entered-solo-x"})
            if (call.starts_with("track " + std::string(event) + ' ')) told.emplace_back(event);
    EXPECT_THAT(told,
                testing::ElementsAre("challenge-select", "challenge-leave", "entered-solo-x", "challenge-select"));
}

TEST_F(CampaignPlayTest, AFoulIsNotUndoneByARestart) {
    bootWith(std::vector(30, 1));
    openMap();
    enter(31);
    shoot(table().poolBalls.back()->position() - table().cueBall()->position(), 0.3f);  // the obstacle
    frames(20);
    reload();
    openMap();
    openChallenge(31);
    press("Play");
    waitAndPress("Resume");
    EXPECT_TRUE(waitToSee("Not this time", 1800));
    frames(60);
    picture("campaign-lost");
    EXPECT_FALSE(campaign().activeChallenge);
}

TEST_F(CampaignPlayTest, AShotThatTheServerNeverGotStillCounts) {
    bootWith({});
    openMap();
    enter(1);
    missOnPurpose();
    finishShot();
    waitForTurn();
    server.cut();
    missOnPurpose();
    finishShot();
    waitForTurn();
    missOnPurpose();
    waitForRest();
    server.mend();
    reload();
    openMap();
    openChallenge(1);
    press("Play");
    waitAndPress("Resume");
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 3);
}

TEST_F(CampaignPlayTest, ARewindThatFailsOrIsDeclinedLeavesTheShotStanding) {
    bootWith({}, [](User& user) { user.globalProgress->premium = 3; });
    openMap();
    enter(1);
    server.refuseNext<ConsumeRewindCommand>("BUSY");
    missOnPurpose();
    waitAndPress("Rewind");
    waitAndPress("OK");
    EXPECT_TRUE(waitToSee("Rewind"));
    picture("campaign-rewind");
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 1);

    const Vec3 lay = table().cueBall()->position();
    missOnPurpose();
    waitAndPress("Rewind");
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 1);
    EXPECT_EQ(table().cueBall()->position(), lay);
    EXPECT_EQ(balances().premium, 1);

    missOnPurpose();
    waitAndPress("Rewind");
    waitForView(OOCModal);
    settle();
    pressBack();
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 2);
}

TEST_F(CampaignPlayTest, ACompletionThatFailsIsTriedAgainAndAReplayCanBePaused) {
    bootWith({});
    openMap();
    enter(1);
    playBestShot();
    waitForRest();
    server.refuseNext<UpdateActiveChallengeCommand>("BUSY");
    ASSERT_TRUE(waitToSee("couldn’t be sent"));
    waitAndPress("Retry");
    ASSERT_TRUE(waitToSee("Challenge complete!"));
    EXPECT_EQ(campaign().getTotalStarsEarned(), 3);

    waitAndPress("Retry");
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 0);
    pressBack();
    waitAndPress("Rules");
    waitForView(CampaignObjectivesModal);
    waitAndPress("OK");
    waitAndPress("Forfeit");
    backToMap();
    EXPECT_FALSE(campaign().activeChallenge);
    pressBack();
    waitForView(ModeSelectScreen);
    settle();
    pressBack();
    waitForView(MainMenuScreen);
}

TEST_F(CampaignPlayTest, APlayOrARetryThatFailsLeavesAWayOn) {
    bootWith({}, [](User& user) { user.cueballQuickSelectRules.reset(); });
    openMap();
    server.refuseNext<PlayChallengeCommand>("BUSY");
    openChallenge(1);
    const auto playUpToCueBall = [&] {
        settle();
        press(*findView(CampaignModalV2)->object().findChild("Frame/Actions/Play"));
        waitForView(EquipmentSelectModal);
        settle();
    };
    playUpToCueBall();
    pressBack();
    playUpToCueBall();
    press("Enter");
    waitAndPress("OK");
    playUpToCueBall();
    press("Enter");
    waitForTurn();

    server.refuseNext<PlayChallengeCommand>("BUSY");
    pressBack();
    waitAndPress("Retry");
    waitAndPress("OK");
    backToMap();
    EXPECT_FALSE(campaign().activeChallenge);
}

TEST_F(CampaignPlayTest, TheClockEndsATimedChallengeAlsoAfterARestart) {
    bootWith(std::vector(50, 1));
    openMap();
    enter(51);
    missOnPurpose();
    finishShot();
    frames(60 * 20);
    picture("campaign-timed");
    const float elapsed = ChallengeGameLogic::gameState()->challengeContext.elapsedTimeTaken;
    ASSERT_GT(elapsed, 19);
    GameModeManager::instance()->endCurrentGameMode();
    backToMap();
    openChallenge(51);
    press("Play");
    waitAndPress("Resume");
    waitForTurn();
    EXPECT_NEAR(ChallengeGameLogic::gameState()->challengeContext.elapsedTimeTaken, elapsed, 2);
    missOnPurpose();
    waitForView(CampaignModalV2, 60 * 70);
    EXPECT_TRUE(waitToSee("Out of time!"));
}

TEST_F(CampaignPlayTest, AShotThatEndsBehindThePauseMenuLeavesClockAndRewindWaiting) {
    bootWith(std::vector(50, 1));
    openMap();
    enter(51);
    missOnPurpose();
    pressBack();
    waitForView(InGamePauseMenu);
    waitForRest();
    frames(10);
    const float elapsed = ChallengeGameLogic::gameState()->challengeContext.elapsedTimeTaken;
    frames(60 * 20);
    EXPECT_EQ(ChallengeGameLogic::gameState()->challengeContext.elapsedTimeTaken, elapsed);
    waitAndPress("Resume");
    waitAndPress("Rewind");
    waitForTurn();
    EXPECT_EQ(shotsTaken(), 0);
}

TEST_F(CampaignPlayTest, NeitherRetryNorForfeitThrowsAWinAway) {
    bootWith({});
    openMap();
    enter(1);
    playBestShot();
    frames(5);
    pressBack();
    waitAndPress("Forfeit");
    ASSERT_TRUE(waitToSee("already decided"));
    waitAndPress("OK");
    waitAndPress("Retry");
    ASSERT_TRUE(waitToSee("Challenge complete!", 1200));
    EXPECT_EQ(campaign().getTotalStarsEarned(), 3);
}

TEST_F(CampaignPlayTest, TrophiesOpenTheNextLevel) {
    bootWith(std::vector(10, 1), [](User& user) {
        user.h2hUserData->tours.clear();
        for (const TourType type : {TourType::eightball, TourType::fastbreak})
            user.h2hUserData->getTour(type).getTourEntry(1).unlocked = true;
        user.campaignUserData->unlockedLevels = {{"c-1", {"c-1"}}, {"c-1-1", {"c-1-1"}}};
        user.campaignUserData->unlockedChallenges.erase("c-2-1-1");
    });
    openMap();
    ASSERT_TRUE(waitToSee("when you have won 20"));
    waitAndPress("Continue");
    settle();
    EXPECT_TRUE(sees("First Frames"));
    EXPECT_TRUE(sees("10"));
    EXPECT_FALSE(sees("12"));
    await(flow().loadHyperlink("challengemap/c-2-1-1"));
    ASSERT_TRUE(waitToSee("when you have won 20"));
    waitAndPress("Continue");
    settle();
    EXPECT_TRUE(sees("First Frames"));

    server.edit(player.id,
                [](User& user) { user.h2hUserData->getTour(TourType::eightball).getTourEntry(1).trophies = 20; });
    server.edit(player.id, [](User&) {});
    EXPECT_TRUE(campaign().unlockedChallenges.contains("c-2-1-1"));
    frames(10);
    openScreen(TourSelectionScreen);
    waitForView(CampaignLevelUnlockedModal);
    EXPECT_TRUE(sees("Harbour Lights"));
    EXPECT_TRUE(server.user(player.id).rewards->rewardsToClaim.empty());
}

TEST_F(CampaignPlayTest, ALinkAndTheWheelLeadToAChallenge) {
    bootWith(std::vector(14, 2));
    await(flow().loadHyperlink("challengemap/c-2-1-4"));
    waitForView(CampaignHomeScreen);
    settle();
    openChallenge(14);
    EXPECT_TRUE(sees("Far quay"));
    EXPECT_TRUE(sees("Power"));
    pressBack();
    settle();

    await(flow().loadHyperlink("challengemap/c-1-1-2"));
    EXPECT_TRUE(waitToSee("First Frames"));
    settle();

    openScreen(CampaignWheelScreen);
    press("15");
    EXPECT_TRUE(waitToSee("North shore"));
    settle();
    pressBack();
    settle();
    scrollTo("Next level");
    frames(60);
    picture("campaign-wheel-end");
    press("Next level");
    EXPECT_TRUE(waitToSee("Short Order"));
}

// The cue points at the first ball from the start, and the lesson has taught him to pull it and let go.
TEST_F(CampaignPlayTest, WhereTheFirstLevelAimsForHimAnOrdinaryStrokePotsAndLosesNothing) {
    bootWith({});
    openMap();
    enter(1);
    PhysicsManager& physics = *table().physicsManager;
    NewCueStickController& cue = *RuzuDuzuPlayer::mainPlayer()->cueStickController;
    cue.applyCueStickParameters(45, 30, 30);  // the House Cue
    for (const std::string id : {"c-1-1-1", "c-1-1-2", "c-1-1-4", "c-1-1-9", "c-1-1-10"}) {
        table().clearBalls(false);
        table().setupBalls(std::make_shared<GameLayout>(*await(service<CampaignServiceApi>().getLayout(id))), false,
                           false);
        cue.aimAtBall(*table().poolBalls[1], false).forget();
        for (const float power : {0.25f, 0.35f, 0.45f, 0.55f, 0.65f}) {
            const FImpulse stroke = cue.getPlayerImpulse(cue.cueSlider->forward(), cue.cueStickShotPoint(), power);
            const Vec3 from = table().cueBall()->position();
            const auto shot = await(physics.simulate(table().poolBalls, stroke, from, nullptr, true, {}).toPromise());
            const std::vector<BallMechanicalData>& balls = shot.results->ballsStateAfterShot;
            EXPECT_FALSE(balls[0].isInPocket()) << id << " at " << power;
            EXPECT_TRUE(std::ranges::any_of(balls, &BallMechanicalData::isInPocket)) << id << " at " << power;
        }
    }
}

TEST_F(CampaignPlayTest, EveryChallengeLiesWellAndItsRulesCanBeJudgedAndRead) {
    bootWith(std::vector(49, 1));
    openMap();
    enter(50);
    frames(120);
    picture("campaign-summit");
    for (const auto& config : service<CampaignServiceApi>().getCampaignChallenges()) {
        SCOPED_TRACE(config->id);
        const auto layout = std::make_shared<GameLayout>(
            *await(service<CampaignServiceApi>().getLayout(config->rules.ballGroupPrefab)));
        EXPECT_TRUE(LayoutAutoCorrector(*layout, *table().physicsManager).isValid());
        table().clearBalls(false);
        table().setupBalls(layout, false, false);
        ChallengeGameLogic logic(config->rules);
        logic.start(table().poolBalls, nullptr, {}, false);

        // No star with a full table, and all three for clearing it in one shot.
        ChallengeContext& context = ChallengeGameLogic::gameState()->challengeContext;
        const std::string rules[] = {config->rules.star1Rule, config->rules.star2Rule, config->rules.star3Rule};
        for (const std::string& rule : rules)
            EXPECT_FALSE(ChallengeExpressionEvaluator::didMeetRequirement(rule, context));
        context.startShot();
        for (const auto& ball : logic.orderedTargetBalls)
            context.currentShot().targetBallsPocketedIds.push_back(ball->id);
        for (const std::string& rule : rules)
            EXPECT_TRUE(ChallengeExpressionEvaluator::didMeetRequirement(rule, context));

        EXPECT_THAT(config->getDescription(), testing::StartsWith("Pot "));
        for (const int star : {1, 2, 3})
            EXPECT_THAT(config->getStarDescription(star), testing::MatchesRegex("Clear it [^{]*"));
    }
}
