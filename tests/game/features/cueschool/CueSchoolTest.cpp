// The cue school as a new player climbs it: by matches, by skipping, and past what is still locked.
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/online/accounts/OwnFlags.h"
#include "tests/support/ContentCopy.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Standings.h"

namespace {

class SkippingAllowed {
public:
    explicit SkippingAllowed(TestServer& server) {
        content.change("settings", "{", R"({"cueSchoolEnableSkip": true,)");
        server.settings.contentFolder = content.folder;
        server.restart();
    }

private:
    const ContentCopy content;
};

class CueSchoolTest : public GameTest {
protected:
    void finishTiers(int count) {
        for (int tier = 0; tier < count; ++tier) endMatch(server, player.id, 0);
        headless.run(0.1f);
    }
    void enterSchool() {
        waitAndPress("School");
        waitForView(TemplatePaths::CueSchoolScreen);
    }
};

TEST_F(CueSchoolTest, ALockedFeatureSaysHowFarItIsAndOpensWithItsTier) {
    const SkippingAllowed here(server);
    boot();
    waitAndPress("Tables");
    waitForView(TemplatePaths::CueSchoolFeatureLocked);
    EXPECT_TRUE(sees("0/7"));
    pressBack();

    enterSchool();
    waitAndPress("Skip");
    waitAndPress("Yes");
    ASSERT_TRUE(waitToSee("Claim"));
    EXPECT_TRUE(isFeatureUnlocked(CueSchoolUnlock::FreeRewards));
    EXPECT_FALSE(isFeatureUnlocked(CueSchoolUnlock::Solo));
    EXPECT_TRUE(sees("12%"));

    pressBack();
    waitForView(TemplatePaths::MainMenuScreen);
    ASSERT_TRUE(waitToSee("A reward waits"));
    EXPECT_TRUE(sees("New"));
    picture("home-cue-school-reward");
    waitAndPress("Free");
    EXPECT_TRUE(hasOwnFlag("CueSchool.FreeRewards"));
}

TEST_F(CueSchoolTest, NewFeaturesAreMarkedOnceTheLessonIsOver) {
    replaceTemplate(TemplatePaths::MainMenuScreen, R"(object Menu
  RectTransform  anchor=fill
  UIScreen
  use cueschool/Badge  cueSchoolUnlock=CueBalls)");
    boot("beginner", [](User& user) { user.clientSettings->isTutorialFinished = false; });
    finishTiers(1);
    EXPECT_FALSE(sees("New"));
    await(PoolFTUEManager::instance()->markTutorialAndAllRemainingStepsComplete());
    EXPECT_TRUE(waitToSee("New"));
}

TEST_F(CueSchoolTest, AFinishedTierIsAnnouncedAndItsRewardIsPaidOnce) {
    boot();
    finishTiers(4);
    const Promise<> announced = flow().processEndMatchResults("cueSchool.4", {});
    waitForView(TemplatePaths::CueSchoolFeatureUnlocked);
    ASSERT_TRUE(waitToSee("1/1"));
    EXPECT_TRUE(sees("Battles"));
    press("Continue");
    await(announced);

    await(service<RewardServiceApi>().claimGlobalRewardGrants({1, 2, 3}, GrantReason::cueSchoolTierComplete));
    enterSchool();
    const std::int64_t before = coins();
    const int claims = server.count<ClaimGlobalRewardGrantsCommand>();
    server.delay(Duration::fromSeconds(0.5));
    waitAndPress("Claim");
    tryPress("Claim");
    waitForView(TemplatePaths::OpenMysteryRewards);
    EXPECT_EQ(server.count<ClaimGlobalRewardGrantsCommand>(), claims + 1);
    EXPECT_GE(coins(), before + 50);
    reload();  // while the case stands on its stage
}

TEST(CueSchoolServer, EachMatchIsAStepWonOrLostAndOnlyTheActiveTierIsSkipped) {
    TestServer server;
    const SkippingAllowed here(server);
    MatchPeer winner(server.peer()), loser(server.peer());
    winner.join(), loser.join();
    ASSERT_EQ(winner.response() + loser.response(), "matchmatch");
    loser.act(loser.action<UserForfeitMatchAction>());
    for (const MatchPeer* peer : {&winner, &loser}) {
        const User user = server.user(peer->id());
        EXPECT_EQ(user.cueSchool->completedItemIds, std::vector<std::string>{"cueSchool.1"});
        EXPECT_EQ(user.cueSchool->activeItemId, "cueSchool.2");
    }
    EXPECT_EQ(winner.refusalOf<SkipCueSchoolItemCommand>({"cueSchool.5"}), "NOT_THE_ACTIVE_TIER");
    EXPECT_EQ(winner.refusalOf<SkipCueSchoolItemCommand>({"cueSchool.1"}), "");
    EXPECT_EQ(server.user(winner.id()).cueSchool->activeItemId, "cueSchool.2");
}

}  // namespace
