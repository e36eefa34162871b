/*
 * Plays the server in a conversation with the real link: it writes JSON by hand into the newest
 * scripted socket and parses what the client put there. signIn has to come before handshake, which
 * needs the socket that signing in opens. After that deliver numbers and wraps each message, and
 * answer and push build theirs on it. None of these three lets frames pass, so a test settles
 * before it looks at the effect.
 */
#include "tests/support/ScriptedLinkTest.h"

#include "engine/data/DateText.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/UserServiceApi.h"

ScriptedLinkTest::ScriptedLinkTest() : HeadlessTest({.workers = WorkerMode::immediate}) { frames(); }

void ScriptedLinkTest::signIn() {
    link->signIn(AuthCredentials{SNID::ANONYMOUS_DEVICE, "device", "secret"});
    settle();
}

void ScriptedLinkTest::connect() {
    signIn();
    handshake("CREATED");
}

void ScriptedLinkTest::handshake(const std::string& status, const std::string& members) {
    socket().accept();
    settle();
    // Goes bare, without the numbered envelope, so it uses up no sequence number.
    socket().receive(R"({"type":"ServerInitMessage","sessionId":"s1","timestamp":")" + toText(TimeUtil::systemNow()) +
                     R"(","sessionStatus":")" + status + '"' + members + '}');
    settle();
}

void ScriptedLinkTest::reload() {
    // The scripted network and nextSequenceNumber outlive the link, so the numbers go on where
    // they were.
    link->destroy();
    frames();
    link = makeOwner<LinkServices>("https://server.test/base");
    frames();
}

std::vector<JsonValue> ScriptedLinkTest::sentFrames(const std::string& type) const {
    std::vector<JsonValue> found;
    for (const std::string& sent : socket().sent)
        if (const auto frame = fromJson<JsonValue>(sent); text(frame["type"]) == type) found.push_back(frame);
    return found;
}

std::vector<JsonValue> ScriptedLinkTest::sentCommands() const {
    std::vector<JsonValue> requests;
    for (const JsonValue& frame : sentFrames("EncapsulatedMessage")) requests.push_back(frame["payload"]);
    return requests;
}

void ScriptedLinkTest::deliver(const std::string& payload) {
    socket().receive(R"({"type":"EncapsulatedMessage","sequenceNumber":)" + std::to_string(nextSequenceNumber++) +
                     R"(,"payload":)" + payload + '}');
}

void ScriptedLinkTest::answer(const JsonValue& request, const std::string& members) {
    // toJson keeps the quotes of a text id. `members` must not be empty, as a comma stands before
    // it.
    deliver(R"({"type":"ClientCommandResponse","commandMessageId":)" + toJson(request["id"]) + ',' + members + '}');
}

void ScriptedLinkTest::push(const std::string& topic, const std::string& type, const std::string& members) {
    deliver(R"({"type":")" + type + R"(","topic":")" + topic + R"(",)" + members + '}');
}

void ScriptedLinkTest::logIn(const std::string& user) {
    service<UserServiceApi>().loginUser({}).done();
    settle();
    answer(sentCommands().back(), R"("result":{"user":)" + user + '}');
    settle();
}

std::vector<RequestErrorCode> ScriptedLinkTest::takeErrorCodes() {
    std::vector<RequestErrorCode> codes;
    // Empties the link's list, so that a failure is reported once.
    for (const auto& failure : std::exchange(link->failures, {}))
        codes.push_back(failureAs<RequestException>(failure)->errorCode);
    return codes;
}
