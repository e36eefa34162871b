/*
 * Wraps the scripted link so that a test sees only what is new. Three counters are positions in
 * the list of what the newest socket has sent, so they fit only as long as that socket stays the
 * newest. Commands have two of them: reading a command with takeCommands doesn't answer it, and
 * answerNext goes on from the oldest unanswered one whether or not it was read.
 */
#include "tests/support/ScriptedServiceTest.h"

#include "game/online/UserServiceApi.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/GlobalGameData.h"

void ScriptedServiceTest::logInWith(const std::string& userJson, const std::string& catalogueJson) {
    auto catalogue = *fromJson<JsonValue>(catalogueJson).as<JsonValue::Members>();
    catalogue.emplace_back("featureFlags", JsonValue(JsonValue::List()));
    service<GlobalDataServiceApi>().setData(JsonValue(catalogue).to<std::shared_ptr<GlobalGameData>>());
    connect();
    logIn(userJson);
    service<UserServiceApi>().finalizeLogin();
    // What the login sent counts as read and as answered: after 3 such commands both counters
    // stand at 3, and answerNext takes the fourth.
    commandsAnswered += takeCommands().size();
}

std::vector<JsonValue> ScriptedServiceTest::sent(bool onTopics, std::size_t from) {
    settle();
    std::vector<JsonValue> messages = sentCommands();
    // A message without a topic is a command.
    std::erase_if(messages, [&](const JsonValue& message) { return message["topic"].isNull() == onTopics; });
    return {messages.begin() + static_cast<std::ptrdiff_t>(from), messages.end()};
}

std::vector<std::string> ScriptedServiceTest::takeCommands() {
    std::vector<std::string> commands;
    for (const JsonValue& request : sent(false, commandsTaken))
        commands.push_back(text(request["command"]["type"]) + ' ' + toJson(request["command"]["params"]));
    commandsTaken += commands.size();
    return commands;
}

std::vector<JsonValue> ScriptedServiceTest::takeMessages() {
    const std::vector<JsonValue> messages = sent(true, messagesTaken);
    messagesTaken += messages.size();
    return messages;
}

void ScriptedServiceTest::answerNext(const std::string& resultJson) {
    // at(0) throws when no command is waiting.
    answer(sent(false, commandsAnswered++).at(0), R"("result":)" + resultJson);
    settle();
}

void ScriptedServiceTest::refuseNext() {
    answer(sent(false, commandsAnswered++).at(0), R"("exception":{"errorCode":"REFUSED"})");
    settle();
}

void ScriptedServiceTest::sideband(const std::string& json) {
    pushNow("user", "UserStateUpdatedMessage", R"("sideband":)" + json);
}

void ScriptedServiceTest::pushNow(const std::string& topic, const std::string& type, const std::string& members) {
    push(topic, type, members);
    settle();
}
