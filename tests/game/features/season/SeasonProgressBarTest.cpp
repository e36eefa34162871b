// The bar of the season fills stage by stage.
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/widgets/SeasonProgressBarController.h"
#include "tests/support/GameTest.h"

namespace {

// A season of six stages of 80 points.
RewardSeasonUserData seasonAt(int stage, int points) {
    RewardSeasonUserData data;
    auto& season = data.activeEntry.emplace(RewardSeasonUserData::Entry());
    season.config = std::make_shared<RewardSeasonConfig>();
    for (int number = 0; number < 6; ++number) {
        // Stages count from 0, so seasonAt(3, 20) unlocks 0, 1 and 2 and puts the 20 points
        // towards the next.
        season.stages.push_back({.unlocked = number < stage, .stage = number});
        auto& config = season.config->stages.emplace_back();
        config.stage = number;
        config.pointsRequired = 80;
    }
    data.points = points;
    return data;
}

using SeasonProgressBarTest = GameTest;

TEST_F(SeasonProgressBarTest, PointsFillEachStageOnTheirWayButWaitWhileTheyFly) {
    boot("veteran");
    auto& bar = *open("views/SeasonProgress").getComponent<SeasonProgressBarController>();
    int rankUps = 0;
    bar.onRankUp.add(bar, [&] { ++rankUps; });
    bar.updateSeasonProgress(seasonAt(1, 30), true);
    EXPECT_TRUE(waitToSee("30/80"));

    bar.SetAutoStartFillAnim(false);
    // With the automatic start off, the new state is only remembered: three seconds later the bar
    // still shows the old one, until startFillAnim() is called.
    bar.updateSeasonProgress(seasonAt(3, 20), false);
    headless.run(3);
    EXPECT_TRUE(sees("30/80"));
    bar.startFillAnim();
    headless.run(3);
    EXPECT_TRUE(sees("20/80"));
    // From stage 1 to stage 3 the bar passes two ends, and each is reported once.
    EXPECT_EQ(rankUps, 2);

    bar.updateSeasonProgress(seasonAt(6, 0), false);
    EXPECT_TRUE(waitToSee("Complete!"));
    // No active entry means that there is no season to show.
    bar.updateSeasonProgress({}, false);
    EXPECT_TRUE(waitToSee("Unavailable"));
}

}  // namespace
