// The session and its commands, against a server that says what the test wants.
#include "engine/data/Base64.h"
#include "engine/data/DateText.h"
#include "engine/data/Gzip.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/online/config/VantelService.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/User.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum RequestErrorCode;

struct Note {
    static void describe(TypeDescription<Note>& type) { type.field("text", &Note::text); }
    std::string text;
};
// Of the default kind: such commands wait for each other, so the next leaves only when the one
// before is answered.
struct PayCommand : ClientCommand<Note, Note> {
    using ClientCommand::ClientCommand;
};
// Waits for no other command, only for one of the eight places under way.
struct AskCommand : ClientCommand<Note, Note, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
// Kept in the preferences until it is answered, so it outlives a reload.
struct KeptCommand : ClientCommand<Note, Empty, CommandKind::persistent> {
    using ClientCommand::ClientCommand;
};

class Connection : public ScriptedLinkTest {
protected:
    Connection() {
        // A stored command is read back by its type name, which has to be registered for that.
        registerType<PayCommand>();
        registerType<AskCommand>();
        registerType<KeptCommand>();
    }

    ConnectionServiceApi& connection() { return service<ConnectionServiceApi>(); }
    template<class C>
    auto run(std::string note) {
        return link->runCommand(C({std::move(note)}));
    }
    std::string sentNotes() {
        // Settling first lets queued commands leave. The notes are those sent on the current
        // socket, so after a reconnect only the repeated ones show.
        settle();
        std::string notes;
        for (const JsonValue& request : sentCommands()) notes += text(request["command"]["params"]["text"]);
        return notes;
    }
};

TEST_F(Connection, OpensWithTheCredentialsAndNamesTheUserOnceThereIsOne) {
    settle();
    EXPECT_THAT(network->sockets, IsEmpty());
    connect();
    const HttpHeaders first = socket().request.headers;
    EXPECT_EQ(socket().request.url, "wss://server.test/base/ws-api/");
    EXPECT_EQ(first.find("network-id"), "ANONYMOUS_DEVICE");
    EXPECT_EQ(first.find("network-user-id"), "device");
    EXPECT_EQ(first.find("authorization"), "secret");
    EXPECT_EQ(first.find("client-version"), "1.2.3.100200");
    // Before the login there is no user to name.
    EXPECT_FALSE(first.find("client-userid") || first.find("maintenance-window-id"));

    logIn();
    socket().close();
    settle();
    EXPECT_EQ(socket().request.headers.find("client-userid"), "u1");
    EXPECT_EQ(socket().request.headers.find("maintenance-window-id"), "0");
    EXPECT_EQ(socket().request.headers.find("Session-Id"), first.find("Session-Id"));
}

TEST_F(Connection, AResumedSessionGetsExactlyWhatTheServerLacks) {
    // Queued before there are credentials; once sent, they carry the sequence numbers 0 to 3.
    for (const char* note : {"a", "b", "c", "d"}) run<AskCommand>(note);
    signIn();
    handshake("CREATED", R"(,"checkpoint":7)");
    EXPECT_EQ(sentNotes(), "abcd");
    socket().receive(R"({"type":"AckMessage","ackSequenceNumber":0})");
    for (int i = 0; i < 3; ++i) push("vantel", "VantelConfigUpdatedMessage", R"("vantelConfigs":{})");
    socket().close();  // counts after the frames before it
    settle();

    // The server acknowledges up to 1, so a and b are done and c, with number 2, is the first to
    // be sent again. In the other direction the client has had the pushes 0 to 2 and reports 2,
    // together with the checkpoint of the first handshake.
    handshake("RESUMED", R"(,"ackSequenceNumber":1)");
    const JsonValue init = sentFrames("ClientInitMessage").at(0);
    EXPECT_EQ(text(init["sessionId"]), "s1");
    EXPECT_EQ(init["checkpoint"].to<int>(), 7);
    EXPECT_EQ(init["ackSequenceNumber"].to<int>(), 2);
    EXPECT_THAT(socket().sent.at(1), testing::HasSubstr("StartMessage"));
    EXPECT_EQ(sentNotes(), "cd");
    EXPECT_EQ(sentFrames("EncapsulatedMessage").at(0)["sequenceNumber"].to<int>(), 2);
}

TEST_F(Connection, GivesUpThirtySecondsAfterItsFirstTry) {
    signIn();
    // 14 rounds of 2.1 seconds are 29.4 seconds: each opens one more socket, which makes 15 with
    // the first, and the limit is not yet reached. The last socket is left without an answer, and
    // the 5 seconds below pass the limit.
    for (int i = 0; i < 14; ++i) {
        socket().fail("refused");
        headless.run(2.1f);
    }
    EXPECT_EQ(network->sockets.size(), 15u);
    EXPECT_THAT(link->failures, IsEmpty());
    headless.run(5);
    EXPECT_EQ(describeFailure(failureAs<Exception>(link->failures.at(0))->inner()), "refused");
    EXPECT_THAT(takeErrorCodes(), ElementsAre(BACKEND_UNAVAILABLE));
    EXPECT_EQ(network->sockets.size(), 15u);
}

TEST_F(Connection, AServerThatStaysUnreadyHasLostTheSession) {
    connect();
    socket().close();
    settle();
    const Instant start = TimeUtil::now();
    // The bound on sockets ends the loop should the connection go on trying without ever failing.
    // Steps of one second make the end inexact, hence the tolerance of 1.5 below.
    while (link->failures.empty() && network->sockets.size() < 30) {
        handshake("NOT_READY");
        headless.run(1);
    }
    EXPECT_NEAR((TimeUtil::now() - start).totalSeconds(), 17, 1.5);
    EXPECT_THAT(takeErrorCodes(), ElementsAre(SESSION_NOT_FOUND));
}

TEST_F(Connection, ASessionThatIsGoneAfterAPauseHasExpired) {
    connect();
    connection().pause();
    const Promise<> resumed = connection().resume();
    resumed.fail(*link, [] {});
    handshake("NOT_FOUND");
    // After a pause a missing session counts as SESSION_EXPIRED, not SESSION_NOT_FOUND, and the
    // promise of resume() fails with the same code.
    EXPECT_EQ(failureAs<RequestException>(resumed.failure())->errorCode, SESSION_EXPIRED);
    EXPECT_THAT(takeErrorCodes(), ElementsAre(SESSION_EXPIRED));
}

TEST_F(Connection, ASessionThatIsGoneAfterTheDeviceHasSleptHasExpired) {
    connect();
    // The wall clock jumps an hour while no frames run, as when a device sleeps. That works like a
    // pause: NOT_FOUND then means expired.
    headless.setWallTime(TimeUtil::systemNow() + Duration::fromHours(1));
    socket().fail("reset");
    headless.run(2.1f);
    handshake("NOT_FOUND");
    EXPECT_THAT(takeErrorCodes(), ElementsAre(SESSION_EXPIRED));
}

TEST_F(Connection, ALongPauseBetweenTwoTriesIsNoFailure) {
    signIn();
    socket().fail("refused");
    settle();
    connection().pause();
    // 60 seconds are twice the limit for connecting, but paused time does not count towards it.
    headless.run(60);
    const Promise<> resumed = connection().resume();
    EXPECT_TRUE(resumed.isPending());
    handshake("CREATED");
    EXPECT_EQ(resumed.state(), PromiseState::resolved);
    EXPECT_THAT(link->failures, IsEmpty());
}

TEST_F(Connection, OpensAgainWhenCredentialsComeBack) {
    connect();
    link->signIn(std::nullopt);
    settle();
    socket().close();
    settle();
    // Losing the socket without credentials is reported once; a new one is opened by the next
    // sign-in.
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    signIn();
    EXPECT_EQ(network->sockets.size(), 2u);

    link->signIn(std::nullopt);
    socket().fail("refused");  // the same between two tries of one attempt
    headless.run(3);
    EXPECT_EQ(headless.takeFailures().size(), 1u);
    signIn();
    EXPECT_EQ(network->sockets.size(), 3u);
}

TEST_F(Connection, PongsSetTheClockAndAMissingOneEndsTheSocket) {
    connect();
    // A server clock one hour ahead, which TimeUtil::now() takes over while systemNow() stays with
    // the device: the difference is 3600 seconds.
    const std::string serverTime = toText(TimeUtil::systemNow() + Duration::fromHours(1));
    socket().receive(R"({"type":"PongMessage","pingId":0,"pingReceivedTime":")" + serverTime + R"(","timestamp":")" +
                     serverTime + "\"}");
    socket().receive(R"({"type":"PingMessage","pingId":41})");
    headless.run(29);
    EXPECT_NEAR((TimeUtil::now() - TimeUtil::systemNow()).totalSeconds(), 3600, 0.1);
    EXPECT_EQ(sentFrames("PongMessage").at(0)["pingId"].to<int>(), 41);
    // The first ping was answered above, the second is not. After 29 seconds the socket is still
    // given time; at 31 it has been replaced.
    EXPECT_EQ(sentFrames("PingMessage").size(), 2u);
    EXPECT_EQ(network->sockets.size(), 1u);
    headless.run(2);
    EXPECT_EQ(network->sockets.size(), 2u);
}

TEST_F(Connection, OnlyFramesAboveTheLimitAreCompressed) {
    const auto request = std::make_shared<ClientCommandRequest>();
    const auto command = std::make_shared<AskCommand>();
    request->command = command;
    EncapsulatedMessage carrier;
    carrier.applicationMessage = request;
    // An 'a' is one byte in JSON, so padding by the difference brings the frame to exactly 102,400
    // bytes, which still goes plain. The carrier shares the command, so the one letter added below
    // lengthens its frame too and tips it over.
    command->parameters.text.assign(102'400 - writeFrame(carrier).size(), 'a');
    EXPECT_EQ(writeFrame(carrier).size(), 102'400u);

    command->parameters.text += 'a';
    const auto frame = fromJson<JsonValue>(writeFrame(carrier));
    EXPECT_EQ(text(frame["format"]), "BASE64_GZIP");
    EXPECT_EQ(gunzip(fromBase64(text(frame["payload"]))), toJson(request));
}

TEST_F(Connection, EightCommandsAreUnderWayAndTransactionsWaitForEachOther) {
    connect();
    run<PayCommand>("A");
    run<PayCommand>("B");
    for (const char* note : {"1", "2", "3", "4", "5", "6", "7", "8"}) run<AskCommand>(note);
    // A and 1 to 7 take the eight places. B was queued before the numbers but waits for A without
    // taking a place, so the answer to 1 lets 8 go; only the answer to A releases B.
    EXPECT_EQ(sentNotes(), "A1234567");
    answer(sentCommands()[1], R"("result":{})");
    EXPECT_EQ(sentNotes(), "A12345678");
    answer(sentCommands()[0], R"("result":{})");
    EXPECT_EQ(sentNotes(), "A12345678B");
}

TEST_F(Connection, WhatBelongsToAMatchLeavesFirstInItsOrder) {
    const auto act = [&](std::shared_ptr<UserMatchAction> action) {
        link->runCommand(ProcessUserMatchActionCommand({std::move(action)}));
    };
    connect();
    run<PayCommand>("A");
    for (const char* note : {"1", "2", "3", "4", "5", "6", "7", "8", "9"}) run<AskCommand>(note);
    run<PayCommand>("B");
    act(std::make_shared<H2HCallShotAction>());
    act(std::make_shared<H2HUserShotTakenAction>());
    act(std::make_shared<UserShotReadyAction>());
    settle();
    // Each pair is the index of the command answered and what leaves next. The called shot goes
    // ahead of 8. The shot taken has to wait for A, and the ready action stays behind it to keep
    // the match's order, so 8 gets the next place. A's answer releases the shot taken before B,
    // and then the ready action goes. B still waits, now for the shot taken, so 9 is last.
    const std::pair<int, std::string> answeredAndNext[] = {
        {1, "H2HCallShotAction"}, {2, "8"}, {0, "H2HUserShotTakenAction"}, {3, "UserShotReadyAction"}, {4, "9"}};
    for (const auto& [answered, next] : answeredAndNext) {
        answer(sentCommands().at(answered), R"("result":{})");
        settle();
        const JsonValue params = sentCommands().back()["command"]["params"];
        EXPECT_EQ(text(params["action"].isNull() ? params["text"] : params["action"]["type"]), next);
    }
}

TEST_F(Connection, AnswersSettleInTheirOrderEachAfterItsSidebandData) {
    connect();
    logIn();
    std::vector<std::string> seen;
    const auto note = [&](const Note& result) {
        // The first letter of the answer with the pins the user has at that moment, which shows
        // what sideband data was applied by then.
        seen.push_back(result.text.substr(0, 1) + std::to_string(currentUser()->numberOfPinsEarned));
    };
    run<AskCommand>("a").done(*link, note);
    run<AskCommand>("b").done(*link, note);
    run<AskCommand>("c").done(*link, note);
    settle();

    headless.setWorkers(WorkerMode::held);
    // Index 0 is what the login sent, so b is answered before a. The second answer to a must be
    // ignored: its 9 never shows. c brings no sideband data and sees the 3 of the push before it.
    answer(sentCommands()[2], R"("sideband":{"pinsEarned":1},"result":{"text":")" + std::string(200, 'b') + "\"}");
    answer(sentCommands()[1], R"("sideband":{"pinsEarned":2},"result":{"text":"a"})");
    answer(sentCommands()[1], R"("sideband":{"pinsEarned":9},"result":{"text":"again"})");
    push("user", "UserStateUpdatedMessage", R"("sideband":{"pinsEarned":3})");
    answer(sentCommands()[3], R"("result":{"text":"c"})");
    for (int round = 0; round < 20; ++round) {  // the youngest job first
        frames(3);
        // Runs one held job at most, trying the highest index first, so that jobs finish out of
        // order and the order of the answers has to be restored.
        for (int index = 8; index >= 0 && !runHeldJob(index); --index) {
        }
    }
    EXPECT_THAT(seen, ElementsAre("b1", "a2", "c3"));
}

TEST_F(Connection, AnAnswerThatIsWrongFailsItsOwnCommandAndChangesNothing) {
    // An exception outweighs a result and its sideband data. Sideband data is applied whole or not
    // at all: in the last row pinsEarned is readable but globalProgress is not, so the pins stay 0
    // while the command still resolves.
    const struct {
        std::string members;
        PromiseState outcome;
        std::vector<RequestErrorCode> shown;
    } cases[] = {
        {R"("result":{},"exception":{"errorCode":"UPGRADE_REQUIRED"},"sideband":{"pinsEarned":5})",
         PromiseState::rejected,
         {UPGRADE_REQUIRED}},
        {R"("exception":{"errorCode":"USER_SUSPENDED","message":"no date"})", PromiseState::rejected, {USER_SUSPENDED}},
        {R"("exception":{"errorCode":"maintenance_mode"})", PromiseState::rejected, {SERVICE_ERROR}},
        {R"("result":null)", PromiseState::rejected, {SERVICE_ERROR}},
        {R"("result":[1],"sideband":{"pinsEarned":5})", PromiseState::rejected, {}},
        {R"("result":{},"sideband":{"pinsEarned":5,"globalProgress":"much"})", PromiseState::resolved, {}},
    };
    connect();
    logIn();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.members);
        const Promise<Note> result = run<PayCommand>("x");
        result.fail(*link, [] {});
        settle();
        answer(sentCommands().back(), each.members);
        settle();
        EXPECT_EQ(result.state(), each.outcome);
        // A failure that was shown is a NonFatalException; the unreadable result [1] rejects
        // without being shown.
        EXPECT_EQ(failureAs<NonFatalException>(result.failure()) != nullptr, !each.shown.empty());
        EXPECT_EQ(takeErrorCodes(), each.shown);
        EXPECT_EQ(currentUser()->numberOfPinsEarned, 0);
    }
}

TEST_F(Connection, AFrameThatIsWrongIsReportedAndTheNextOneCounts) {
    const std::string carrier = R"({"type":"EncapsulatedMessage","sequenceNumber":0,"payload":)";
    // The last of these nests 100,000 arrays, which has to be reported like the others and must
    // not exhaust the stack.
    const std::string wrongFrames[] = {
        "",
        "x",
        "null",
        "[]",
        R"({"type":"AckMessage","ackSeq)",
        R"({"type":"AckMessage","ackSequenceNumber":{}})",
        R"({"type":"GreetingMessage"})",
        R"({"type":"InitMessage"})",
        carrier + "null}",
        carrier + R"("H4sIAAAA","format":"BASE64_GZIP"})",
        carrier + R"({"type":"VantelConfigUpdatedMessage","topic":"vantel","vantelConfigs":7}})",
        carrier + R"({"type":"VantelConfigUpdatedMessage","topic":"weather"}})",
        carrier + std::string(100'000, '[') + std::string(100'000, ']') + '}',
    };
    connect();
    for (const std::string& frame : wrongFrames) {
        socket().receive(frame);
        settle();
        EXPECT_THAT(takeErrorCodes(), ElementsAre(UNKNOWN_ERROR)) << frame.substr(0, 200);
    }
    socket().receive("X");
    // An unknown message type on a known topic is no failure, and the wrong frames before do not
    // keep the config below from arriving.
    push("vantel", "MessageOfALaterVersion", R"("news":1)");
    push("vantel", "VantelConfigUpdatedMessage", R"("vantelConfigs":{"on":{"boolVal":true}})");
    settle();
    EXPECT_THAT(link->failures, IsEmpty());
    EXPECT_TRUE(service<VantelServiceApi>().getCachedFilteredConfigs()->at("on").boolVal);
}

TEST_F(Connection, AMessageThatIsTooLargeIsNotFetchedAgainAndAgain) {
    connect();
    socket().closeWith(WebSocket::messageTooBig);
    headless.run(5);
    EXPECT_THAT(takeErrorCodes(), ElementsAre(UNKNOWN_ERROR));
    // A new connection could be sent the same message again, so none is opened.
    EXPECT_EQ(network->sockets.size(), 1u);
}

TEST_F(Connection, ErrorsOfTheServerAndOfATopicsListenerAreShown) {
    connect();
    link->topic<VantelTopic>().on<VantelConfigUpdatedMessage>(*link, [](const auto&) { throw Exception("no"); });
    push("vantel", "VantelConfigUpdatedMessage", R"("vantelConfigs":{})");
    deliver(R"({"type":"ServerErrorMessage","exception":{"errorCode":"INVALID_SESSION_ID"}})");
    settle();
    // A listener that throws does not keep the next message from being handled.
    EXPECT_THAT(takeErrorCodes(), ElementsAre(UNKNOWN_ERROR, INVALID_SESSION_ID));
}

TEST_F(Connection, APersistentCommandIsKeptUnderItsIdUntilItIsAnswered) {
    connect();
    run<KeptCommand>("k");
    run<PayCommand>("lost");
    settle();
    const JsonValue command = sentCommands().at(0)["command"];
    EXPECT_EQ(text(command["type"]), "KeptCommand");

    reload();
    // Queued before the connection is back, yet it leaves after the kept command. The one called
    // lost is not persistent and does not return, which makes two.
    run<PayCommand>("next");
    connect();
    ASSERT_EQ(sentCommands().size(), 2u);
    EXPECT_EQ(sentCommands()[0]["command"], command) << "what follows may depend on it";
    // An exception is an answer as well: the command is forgotten, and no failure is shown for it.
    answer(sentCommands()[0], R"("exception":{"errorCode":"TOO_LATE"})");
    settle();
    EXPECT_FALSE(preferences().has("RESEND_COMMANDS"));
    EXPECT_THAT(link->failures, IsEmpty());
}

TEST_F(Connection, WhatIsKeptIsSentAfterARestartUnlessItsSuccessorWas) {
    const auto keep = [&](const char* note) { connection().keep(std::make_shared<KeptCommand>(Note{note})); };
    connect();
    keep("a");
    run<KeptCommand>("b");
    settle();
    answer(sentCommands().at(0), R"("result":{})");
    keep("c");
    // keep() stores without sending. a is dropped because b, a later command of its type, was
    // sent; c came after b and remains for the restart.
    EXPECT_EQ(sentNotes(), "b");
    reload();
    connect();
    EXPECT_EQ(sentNotes(), "c");
}

TEST_F(Connection, APersistentCommandIsNeverSentForAnotherPlayer) {
    connect();
    run<KeptCommand>("k");
    settle();
    reload();
    // The kept command belongs to the credentials it was run under; for others it is deleted and
    // not merely held back.
    link->signIn(AuthCredentials{SNID::ANONYMOUS_DEVICE, "another device", "another secret"});
    settle();
    handshake("CREATED");
    EXPECT_THAT(sentCommands(), IsEmpty());
    EXPECT_FALSE(preferences().has("RESEND_COMMANDS"));
}

TEST_F(Connection, StoredCommandsThatCannotBeReadAreDropped) {
    // An unknown type, a text cut short, a null entry and a blank. Each has to be removed, or it
    // would be met again at the next start.
    for (const char* stored : {R"([{"type":"ForgottenCommand"}])", R"([{"type":"KeptCom)", "[null]", " "}) {
        preferences().setString("RESEND_COMMANDS", stored);
        reload();
        connect();
        EXPECT_THAT(sentCommands(), IsEmpty()) << stored;
        EXPECT_FALSE(preferences().has("RESEND_COMMANDS")) << stored;
    }
}

TEST_F(Connection, AReloadInTheMiddleOfAnAnswerLeavesNothingBehind) {
    // The reload comes after 0 to 4 frames, to catch the answer at different points of its
    // handling.
    for (int framesBefore = 0; framesBefore < 5; ++framesBefore) {
        connect();
        run<KeptCommand>("k");
        settle();
        // The last command is the new one; one kept from the round before may have been sent ahead
        // of it.
        answer(sentCommands().back(), R"("result":{},"sideband":{"pinsEarned":1})");
        frames(framesBefore);
        // Expires only if no job or callback of the old session still holds the proxy.
        const std::weak_ptr<Owner> proxy = connection().serverProxy().weak_from_this();
        reload();
        settle();
        EXPECT_TRUE(proxy.expired()) << framesBefore;
    }
}

}  // namespace
