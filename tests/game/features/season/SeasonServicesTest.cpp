#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/season/service/AchievementService.h"
#include "game/features/season/service/RewardSeasonService.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;

using SeasonServicesTest = ScriptedServiceTest;

TEST_F(SeasonServicesTest, ASeasonWaitsForItsConfiguration) {
    link->add<RewardSeasonServiceApi, RewardSeasonService>();
    logInWith("{}");
    const auto& updates = listenTo<UserRewardSeasonDataUpdatedEvent>();
    sideband(R"({"rewardSeason": {"points": 5, "activeEntry": {"seasonId": "s2"}}})");
    EXPECT_THAT(updates, IsEmpty());
    EXPECT_EQ(user().rewardSeason->points, 0);

    pushNow("rewardseason", "RewardSeasonDataUpdatedMessage",
            R"("updatedRewardSeasonData": {"currentConfig": {"id": "s2"}})");
    ASSERT_THAT(updates, SizeIs(1));
    EXPECT_EQ(user().rewardSeason->points, 5);
    EXPECT_TRUE(user().rewardSeason->activeEntry->config);
}

TEST_F(SeasonServicesTest, MissionsWaitForAConfigurationWithAllTheirSteps) {
    link->add<AchievementServiceApi, AchievementService>();
    logInWith(R"({"achievements": {"activeAchievements": {"old": {}}}})");
    const auto& updates = listenTo<UserAchievementDataUpdatedEvent>();
    sideband(R"({"achievements": {"activeAchievements": {"m": {"items": [{}, {}]}}}})");
    pushNow("achievement", "AchievementDataUpdatedMessage",
            R"("updatedAchievementData": {"configs": [{"id": "m", "items": [{}]}]})");
    EXPECT_THAT(updates, IsEmpty());

    pushNow("achievement", "AchievementDataUpdatedMessage",
            R"("updatedAchievementData": {"completedConfigs": [{"id": "m", "items": [{}, {"action": "pot"}]}]})");
    ASSERT_THAT(updates, SizeIs(1));
    EXPECT_EQ(user().achievements->activeAchievements.at("m").items[1].config->action, "pot");
}

}  // namespace
