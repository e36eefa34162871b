// The client's own link against the test server, with the faults that it offers.
#include "engine/data/Duration.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/RequestException.h"
#include "tests/support/HeadlessTest.h"
#include "tests/support/LinkServices.h"
#include "tests/support/TestServer.h"

namespace {

// Joins the real client link to a server in the same process. Both run on the headless clock, so
// delays and cuts happen at exact moments.
class RealClientTest : public HeadlessTest {
protected:
    RealClientTest() : HeadlessTest({.workers = WorkerMode::immediate}) {}

    void SetUp() override {
        frames();
        // The link needs its credentials before the login, which is the first command to use them.
        link->signIn(AuthCredentials{SNID::ANONYMOUS_DEVICE, me.token, me.token});
        ASSERT_TRUE(headless.runUntil(users().loginUser({})));
    }
    // The link goes before the base class clears up. The frames after it let work that was already
    // queued run out while the client still exists.
    void TearDown() override {
        link->destroy();
        link.reset();
        frames();
        HeadlessTest::TearDown();
    }

    UserServiceApi& users() { return service<UserServiceApi>(); }
    void giveCoins() {
        server.edit(me.id, [](User& user) { user.globalProgress->virtualCoins += 100; });
    }

    // The order of these members matters: the server needs the headless client, the user needs the
    // server, and the link comes last and so is destroyed first.
    TestServer server{headless};
    const TestUser me = server.makeUser();
    std::shared_ptr<LinkServices> link = makeOwner<LinkServices>();
};

TEST_F(RealClientTest, ACommandAndAPushSurviveEveryKindOfCut) {
    server.delay(Duration::fromMilliseconds(300));
    for (const auto how : {TestServer::Cut::closed, TestServer::Cut::silent}) {
        // The value changes from round to round, so a command that got lost can't pass on what the
        // round before had left.
        const bool allows = how == TestServer::Cut::closed;
        const auto answered = users().updateTargetedAdsConsentState(allows, false);
        // At 0.3 seconds each way the command arrives at 0.3 and its answer would at 0.6, so 0.45
        // lies between the two.
        headless.run(0.45f);  // it has arrived, its answer hasn't
        server.cut(how);
        // Given during the cut, so this push can't be delivered until the line is mended.
        giveCoins();
        headless.run(20);
        EXPECT_TRUE(answered.core()->isPending());
        server.mend();
        ASSERT_TRUE(headless.runUntil(answered));
        headless.run(1);
        EXPECT_EQ(users().getUser()->targetedAdsConsentState->allow, allows);
        EXPECT_EQ(*users().getUser()->globalProgress, *server.user(me.id).globalProgress);
    }
    // One for each of the two rounds: the command was carried across the cut without being run
    // again.
    EXPECT_EQ(server.count<UpdateTargetedAdsConsentStateCommand>(), 2);
    EXPECT_THAT(link->failures, testing::IsEmpty());
}

// BUSY comes back inside the command's result and concerns one call, so the second succeeds.
// MAINTENANCE_MODE is a failure of the request instead and ends up among the link's failures.
TEST_F(RealClientTest, ARefusalOfTheTestTravelsWhereTheServersWould) {
    server.refuseNext<GetConnectedNetworkIdentitiesCommand>("BUSY");
    std::vector<std::string> codes;
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(headless.runUntil(link->runCommand(GetConnectedNetworkIdentitiesCommand())
                                          .then(*link, [&](const NetworkIdentitiesResult& result) {
                                              codes.push_back(result.exception ? result.exception->errorCode : "");
                                          })));
    }
    EXPECT_THAT(codes, testing::ElementsAre("BUSY", ""));

    server.refuseNext<UpdateStageCommand>("MAINTENANCE_MODE");
    link->runCommand(UpdateStageCommand({"late"})).done();
    ASSERT_TRUE(headless.runUntil([&] { return !link->failures.empty(); }));
    EXPECT_EQ(failureAs<RequestException>(link->failures[0])->errorCode, RequestErrorCode::MAINTENANCE_MODE);
    // The refusal came before the command had any effect.
    EXPECT_FALSE(server.user(me.id).ftueStages.contains("late"));
    frames(2);
    headless.takeFailures();
}

// Unlike a cut, a restart leaves no session to resume, and the client has to be told so instead of
// waiting.
TEST_F(RealClientTest, ARestartOfTheServerEndsTheSession) {
    server.restart();
    ASSERT_TRUE(headless.runUntil([&] { return !link->failures.empty(); }));
    EXPECT_EQ(failureAs<RequestException>(link->failures[0])->errorCode, RequestErrorCode::SESSION_NOT_FOUND);
}

}  // namespace
