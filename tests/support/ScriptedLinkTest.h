// The real link and a test that plays the server, frame by frame.
#pragma once
#include "engine/types/JsonValue.h"
#include "game/online/net/RequestException.h"
#include "tests/support/HeadlessTest.h"
#include "tests/support/LinkServices.h"
#include "tests/support/ScriptedNetwork.h"

class ScriptedLinkTest : public HeadlessTest {
protected:
    ScriptedLinkTest();

    void settle() { frames(8); }  // until the client has done all that it does without waiting
    void signIn();
    void connect();  // signs in and creates a session
    // Takes the newest socket; `members` follow the status in the server's init message.
    void handshake(const std::string& status, const std::string& members = "");
    void reload();

    ScriptedSocket& socket() const { return *network->sockets.back(); }
    std::vector<JsonValue> sentFrames(const std::string& type) const;  // on the newest socket
    std::vector<JsonValue> sentCommands() const;                       // each with its request around it
    static std::string text(const JsonValue& value) { return value.to<std::string>(); }

    // Each takes JSON.
    void deliver(const std::string& payload);
    void answer(const JsonValue& request, const std::string& members);
    void push(const std::string& topic, const std::string& type, const std::string& members);
    void answerRequestsWith(const std::string& result) { network->answerNext(200, R"({"result":)" + result + '}'); }
    void logIn(const std::string& user = R"({"id":"u1"})");

    std::vector<RequestErrorCode> takeErrorCodes();

    const std::shared_ptr<ScriptedNetwork> network = ScriptedNetwork::install();
    std::shared_ptr<LinkServices> link = makeOwner<LinkServices>("https://server.test/base");

private:
    int nextSequenceNumber = 0;
};
