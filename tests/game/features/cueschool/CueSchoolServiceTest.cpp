#include "game/features/cueschool/service/CueSchoolService.h"
#include "game/features/rewards/service/RewardService.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

class CueSchoolServiceTest : public ScriptedServiceTest {
protected:
    CueSchoolServiceTest() {
        logInWith("{}", R"({"cueSchoolGroups": {"g": [{"id": "a", "h2hRequired": 1, "unlocks": ["Battles"]},
            {"id": "b", "h2hRequired": 5, "unlocks": ["Battles", "CueBalls"]}]}})");
    }
    void place(const std::string& members) {
        sideband(R"({"cueSchool": {"enabled": true, "group": "g", )" + members + "}}");
    }

    RewardServiceApi& rewards = link->add<RewardServiceApi, RewardService>();
    CueSchoolServiceApi& school = link->add<CueSchoolServiceApi, CueSchoolService>();
};

TEST_F(CueSchoolServiceTest, TheFirstTierThatListsAFeatureOpensIt) {
    const std::pair<const char*, bool> cases[] = {{R"("activeItemId": "a", "itemProgress": 1)", false},
                                                  {R"("completedItemIds": ["a"])", true},
                                                  {R"("skippedItemIds": ["a"])", true},
                                                  {R"("completedItemIds": ["b"])", false},
                                                  {R"("enabled": false)", true},
                                                  {R"("group": "unknown")", true}};
    for (const auto& [members, isOpen] : cases) {
        place(members);
        EXPECT_EQ(school.isUnlocked(CueSchoolUnlock::Battles), isOpen) << members;
        EXPECT_TRUE(school.isUnlocked(CueSchoolUnlock::Guild)) << members;
    }
    place(R"("skippedItemIds": ["a"], "activeItemId": "b", "itemProgress": 3)");
    EXPECT_EQ(school.getProgress(CueSchoolUnlock::CueBalls), (Pair{4, 6}));
    EXPECT_EQ(school.getProgress(), (Pair{4, 0}));
    EXPECT_FALSE(user().isCueballQuickSelectEnabled("h2h"));
}

TEST_F(CueSchoolServiceTest, ItIsOverOnlyWhenTheLastRewardIsClaimed) {
    const auto& updates = listenTo<CueSchoolUpdatedEvent>();
    sideband(R"({"cueSchool": {"enabled": true, "group": "g", "completedItemIds": ["b", "a"]}, "rewardsAdded": [
        {"type": "CueSchoolRewardGrant", "grantId": 1, "reason": "cueSchoolTierComplete", "cueSchoolRewardDefn": {"itemId": "b"}},
        {"type": "CueSchoolRewardGrant", "grantId": 2, "reason": "cueSchoolTierComplete", "cueSchoolRewardDefn": {"itemId": "a"}}]})");
    EXPECT_TRUE(school.isCueSchoolComplete());
    EXPECT_FALSE(updates.back().completeAndClaimed);
    EXPECT_FALSE(school.canDisplay(CueSchoolUnlock::LuckyShot));
    EXPECT_EQ(school.getLatestNotShownCueSchoolRewardGrant()->grantId, 1);

    rewards.claimGlobalRewardGrants({1, 2}, GrantReason::cueSchoolTierComplete).done();
    answerNext();
    EXPECT_TRUE(updates.back().completeAndClaimed);
    EXPECT_TRUE(school.canDisplay(CueSchoolUnlock::LuckyShot));
}

}  // namespace
