/*
 * Runs the services that get their settings from the server against scripted replies, and checks
 * what is asked for, how often, and what is left when a reply fails. A test queues HTTP answers or
 * pushes messages over the link, lets simulated time pass, and then reads the requests, the
 * promises and the popups. Nothing moves between those steps by itself, so an expectation placed
 * before settle() or run() sees the state before the reply.
 */
#include "game/core/errors/NonFatalException.h"
#include "game/online/config/BootService.h"
#include "game/online/config/BuildVersionsService.h"
#include "game/online/config/RuntimeConfigService.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

using testing::ElementsAre;
using ConfigServices = ScriptedLinkTest;

TEST_F(ConfigServices, TheRuntimeConfigurationIsFetchedOrTheBuiltInServerIsUsed) {
    const std::string good = R"({"GameServerURL":"https://live"})";
    // Connection failures and the 502 and 503 answers are tried up to three times. A 404 or a body
    // that is not JSON ends it at once. The same 404 is non-fatal as a first answer but fatal as
    // the third. An object without the address is no failure and leaves the built-in server in
    // use.
    const struct {
        std::deque<HttpResponse> answers;
        std::size_t requests;
        std::string outcome, server;
    } cases[] = {
        {{{.status = 502}, {.status = 200, .body = good}}, 2, "", "https://live"},
        {{{.status = 200, .body = "{}"}}, 1, "", "https://built-in"},
        {{}, 3, "fatal Connect failed", "https://built-in"},
        {{{.status = 503}, {.status = 503}, {.status = 503}}, 3, "fatal HTTP error 503", "https://built-in"},
        {{{.status = 404}}, 1, "HTTP error 404", "https://built-in"},
        {{{.status = 503}, {.status = 503}, {.status = 404}}, 3, "fatal HTTP error 404", "https://built-in"},
        {{{.status = 200, .body = "<html>"}}, 1, "fatal Error parsing JSON", "https://built-in"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.outcome);
        network->answers = each.answers;
        network->requests.clear();
        const auto service =
            makeOwner<RuntimeConfigService>(RuntimeConfigSetupData{"https://built-in", "https://files"});
        std::string outcome;
        // Fetched twice before any time passes: the single request below shows that the second
        // call joins the first.
        service->fetchRuntimeConfig();
        service->fetchRuntimeConfig().fail(*link, [&](std::exception_ptr failure) {
            outcome = (failureAs<NonFatalException>(failure) ? "" : "fatal ") + describeFailure(failure);
        });
        // The wait before a second attempt is longer than 1.9 seconds. The 8 seconds that follow
        // are enough for the rest of the attempts.
        headless.run(1.9f);
        EXPECT_EQ(network->requests.size(), 1u);
        headless.run(8);
        EXPECT_EQ(network->requests.size(), each.requests);
        EXPECT_EQ(outcome, each.outcome);
        EXPECT_EQ(service->getCachedRuntimeConfig()->gameServerURL, each.server);
    }
    EXPECT_EQ(network->requests[0].url, "https://files/com.tavrix.corvanepoola/android/1.02.03.100200/conf.json");
}

TEST_F(ConfigServices, BootConfigurationAndVersionsAreNotAskedForTwice) {
    auto& boot = link->add<BootServiceApi, BootService>();
    answerRequestsWith(R"({"customBootScreen":"winter.png"})");
    boot.getBootConfig().done();
    EXPECT_FALSE(boot.getCachedBootConfig());
    connect();
    // value() is read with no settle() in between, so the promise must already be resolved from
    // what is held. The versions below are checked the same way.
    EXPECT_EQ(boot.getBootConfig().value().customBootBackgroundScreen, "winter.png");

    auto& versions = link->add<BuildVersionsServiceApi, BuildVersionsService>();
    versions.getBuildVersions().done();
    settle();
    answer(sentCommands().at(0), R"("result":{"serverMajorVersion":"2","serverMinorVersion":"14"})");
    settle();
    const BuildVersions known = versions.getBuildVersions().value();
    // The client's version comes from the application, the server's from the two numbers in the
    // reply.
    EXPECT_EQ(known.clientVersion() + ' ' + known.serverVersion(), "1.2.3 2.14");
}

TEST_F(ConfigServices, APushReplacesTheWholeRemoteConfiguration) {
    auto& vantel = service<VantelServiceApi>();
    std::vector<int> seen;
    link->subscribe<VantelUpdatedEvent>(
        [&](const auto& event) { seen.push_back(event["a"].intVal + event["b"].intVal); });
    // Asked for before there is any configuration, so this promise has to wait for the first one
    // to arrive.
    const auto first = vantel.getFilteredConfigs();
    answerRequestsWith(R"({"a":{"intVal":1}})");
    vantel.fetchConfigsPreAuthenticated().done();
    vantel.fetchConfigsPreAuthenticated().done();
    connect();
    EXPECT_EQ(first.value().size(), 1u);
    push("vantel", "VantelConfigUpdatedMessage", R"("vantelConfigs":{"b":{"intVal":20}})");
    settle();
    EXPECT_THAT(seen, ElementsAre(1, 20));
    EXPECT_EQ(network->requests.size(), 1u);
}

TEST_F(ConfigServices, MaintenanceStopsThoseWhoAreNotExempt) {
    // LIMITED stops a player at once, or, during a match, as soon as it is over. The two flags
    // each spare a player in a match from that. STRICT and SCHEDULED stop nobody without
    // windowMismatch; with it, the popup comes at once, for STRICT even in the middle of a match.
    const struct {
        std::string state, flags;
        bool inMatch;
        std::size_t atOnce, afterMatch;  // popups
    } cases[] = {
        {"LIMITED", "", false, 1, 0},
        {"LIMITED", "", true, 0, 1},
        {"LIMITED", R"(,"passthroughUser":true)", true, 0, 0},
        {"LIMITED", R"(,"windowMismatch":true)", true, 0, 0},
        {"STRICT", "", false, 0, 0},
        {"STRICT", R"(,"windowMismatch":true)", true, 1, 0},
        {"SCHEDULED", "", false, 0, 0},
        {"SCHEDULED", R"(,"windowMismatch":true)", false, 1, 0},
    };
    connect();
    // A message without a status, and before the login, raises nothing yet. The popup comes with
    // the login.
    push("maintenance", "MaintenanceStatusUpdatedMessage", R"("windowMismatch":true)");
    settle();
    EXPECT_TRUE(link->failures.empty());
    logIn();
    EXPECT_THAT(takeErrorCodes(), ElementsAre(RequestErrorCode::MAINTENANCE_MODE));

    auto& match = currentUser()->h2hUserData->activeMatch;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.state + each.flags);
        if (each.inMatch) match = H2HUserData::ActiveMatchData{};
        push("maintenance", "MaintenanceStatusUpdatedMessage",
             R"("maintenanceStatus":{"state":")" + each.state + "\"}" + each.flags);
        settle();
        EXPECT_EQ(takeErrorCodes().size(), each.atOnce);
        // Ends the match, which is when a popup that was held back has to appear. Where there was
        // no match this changes nothing, and a second popup would be a mistake.
        match.reset();
        settle();
        EXPECT_EQ(takeErrorCodes().size(), each.afterMatch);
    }
}

}  // namespace
