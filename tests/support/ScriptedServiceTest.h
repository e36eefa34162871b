// For the tests of one service's own logic: the scripted link, connected, with a word for each of the server's moves.
#pragma once
#include "game/online/Current.h"
#include "tests/support/ScriptedLinkTest.h"

class ScriptedServiceTest : public ScriptedLinkTest {
protected:
    // The whole login, up to its event. The catalogue needs no "featureFlags".
    void logInWith(const std::string& userJson, const std::string& catalogueJson = "{}");
    static User& user() { return *currentUser(); }

    // ---- what the client has sent since it was last asked ----

    std::vector<std::string> takeCommands();  // each as its name and its parameters
    std::vector<JsonValue> takeMessages();    // on topics

    // ---- the server's part; all events are delivered when these return ----

    void answerNext(const std::string& resultJson = "{}");  // the oldest command that waits
    void refuseNext();
    void sideband(const std::string& json);
    void pushNow(const std::string& topic, const std::string& type, const std::string& members);

    // The message of a rejected promise, which then counts as handled.
    template<class T>
    std::string failureOf(const Promise<T>& promise) {
        promise.fail(*link, [] {});
        return promise.state() == PromiseState::rejected ? describeFailure(promise.failure()) : "not rejected";
    }
    // Fills with the events of the hub, or of the bus, from now on. Once for each type.
    template<class E>
    const std::vector<E>& listenTo() {
        const auto events = std::make_shared<std::vector<E>>();
        link->subscribe<E>([events](const E& event) { events->push_back(event); });
        settle();
        return *events;
    }

private:
    std::vector<JsonValue> sent(bool onTopics, std::size_t from);

    std::size_t commandsTaken = 0, commandsAnswered = 0, messagesTaken = 0;
};
