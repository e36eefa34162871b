/*
 * Takes the user updates that the server pushes and hands their sideband data to the game server
 * proxy. Parsing must come first, because the handler passes on what the parser stored in the
 * message.
 */
#include "game/online/accounts/UserTopic.h"

#include "game/online/accounts/UserCommands.h"
#include "game/online/net/GameServerProxy.h"

Task<> UserTopic::parseApplicationMessage(Message message) {
    // The text is moved out, so the message can be parsed once; from then on only the parsed form
    // counts.
    if (auto* const update = dynamic_cast<UserStateUpdatedMessage*>(message.get()))
        update->parsedSidebandData = co_await GameServerProxy::parseSidebandData(std::move(update->sideband.text));
}

bool UserTopic::handleApplicationMessage(const Message& message) {
    const auto* const update = dynamic_cast<const UserStateUpdatedMessage*>(message.get());
    if (update) dynamic_cast<GameServerProxy&>(serverProxy).handleSidebandData(update->parsedSidebandData).forget();
    // A message of another type gives a null pointer and so false: it wasn't handled here.
    return update;
}
