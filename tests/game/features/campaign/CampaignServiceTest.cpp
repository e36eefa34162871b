/*
 * Pins down the order in which the campaign service sends its commands, and the text keys chosen
 * for challenge rules and level locks. The service tests log in to a scripted server, call the
 * service, then read what went out with takeCommands(), which also empties the list. A call made
 * while an earlier command is unanswered waits its turn, so answerNext() and refuseNext() move the
 * queue along. The text tests need no server and run plain tables of cases.
 */
#include "engine/preferences/Preferences.h"
#include "game/features/campaign/api/ChallengeTexts.h"
#include "game/features/campaign/service/CampaignService.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class CampaignServiceTest : public ScriptedServiceTest {
protected:
    // The campaign member is initialised before this body runs, so the service is already
    // registered when the login data with the challenge "running" arrives.
    CampaignServiceTest() { logInWith(R"({"campaign": {"activeChallenge": {"id": "running"}}})"); }
    CampaignServiceApi& campaign = link->add<CampaignServiceApi, CampaignService>();
};

TEST_F(CampaignServiceTest, WhatWaitsIsDroppedWhenTheChallengeIsGoneByItsTurn) {
    campaign.saveActiveChallengeProgress({}, 3, {}, "cueball_2").done();
    const Promise<> completed = campaign.completeChallenge(3);
    campaign.resumeChallenge().done();
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("saveProgress")));
    // The challenge vanishes while completeChallenge() still waits behind saveProgress. When its
    // turn comes it resolves without sending anything, and resumeChallenge goes out next.
    sideband(R"({"campaign": {}})");
    answerNext();
    EXPECT_EQ(completed.state(), PromiseState::resolved);
    EXPECT_THAT(takeCommands(), ElementsAre(HasSubstr("resumeChallenge")));
}

TEST_F(CampaignServiceTest, AShotThatAnEarlierBuildHasKeptIsSentOnce) {
    // A kept shot is sent only if its attemptId is the active challenge's id. "given up" yields
    // two plain resumes; "running" yields saveProgress ahead of the first resume and nothing extra
    // on the second.
    for (const std::string attempt : {"given up", "running"}) {
        preferences().setString(user().id + ".unsaved-challenge-shot",
                                R"({"attemptId": ")" + attempt + R"(", "update": {"updateType": "saveProgress",
                                    "progressData": {"context": {"shotStats": [{}]}, "ballMechStates": []}}})");
        for (int time = 0; time < 2; ++time) {
            campaign.resumeChallenge().done();
            answerNext();
        }
    }
    const auto resume = HasSubstr("resumeChallenge");
    EXPECT_THAT(takeCommands(), ElementsAre(resume, resume, HasSubstr("saveProgress"), resume, resume));
}

TEST_F(CampaignServiceTest, ARefusedForfeitIsTakenBackAndHoldsNothingUp) {
    const Promise<> forfeit = campaign.forfeitChallenge();
    campaign.consumeRewind().done();
    // The forfeit counts at once, before the server has answered, which is why a refusal has to
    // undo it.
    EXPECT_TRUE(campaign.isForfeited());
    refuseNext();
    EXPECT_NE(failureOf(forfeit), "not rejected");
    EXPECT_FALSE(campaign.isForfeited());
    EXPECT_THAT(takeCommands(), ElementsAre(StartsWith("ForfeitChallenge"), StartsWith("ConsumeRewind")));
}

// Without a table of texts, a text is its key.
TEST(ChallengeTexts, RulesChooseTheirSentence) {
    // Keys are the prefix plus one part per rule: five shots add "-shots", and a count of 1 picks
    // the singular "clear-yellow-ball". With no part to add, the prefix loses its dash and gives
    // "k". A rule that can't be parsed comes back unchanged.
    const struct {
        const char* rule;
        int shots, seconds;
        bool isDescription;
        const char* key;
    } cases[] = {{"clearTargets(3) && noObstaclesHit()", 5, 0, true, "k-clear-x-target-balls-shots-no-obstacles"},
                 {"clearExplodingBalls(2) && clearTarget() && inOrder()", 0, 0, true,
                  "k-clear-x-exploding-balls-and-target-ball-in-order"},
                 {"clearYellows(1)", 0, 0, true, "k-clear-yellow-ball"},
                 {"maxShots(1)", 5, 0, false, "k-shot"},
                 {"maxShots(2)", 0, 0, false, "k"},
                 {"hideTime()", 0, 60, false, "k"},
                 {"hideTime()", 0, 60, true, "k-clear-table-time"},
                 {"maxShots(", 5, 0, false, "maxShots("}};
    for (const auto& [rule, shots, seconds, isDescription, key] : cases)
        EXPECT_EQ(ChallengeExpressionEvaluator::getLocString("k-", rule, shots, seconds, isDescription), key) << rule;

    // Tour trophies and total trophies have a sentence each; a condition on wins has none and is
    // returned as written.
    const std::pair<const char*, const char*> locks[] = {{"tourTrophies(3) >= 250", "campaign.level-unlockDesc"},
                                                         {"totalTrophies >= 20", "campaign.level-unlockDesc2"},
                                                         {"wins(3) > 1", "wins(3) > 1"}};
    for (const auto& [rule, key] : locks)
        EXPECT_EQ(ExpressionFormatter::getCampaignUnlockDescription(rule, User()), key);
}

}  // namespace
