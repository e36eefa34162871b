// Runs a command from the caller's call to its settled promise: result and sideband data are read on workers, then, in
// the order of the answers, the services get the sideband data and the caller his result.
#pragma once
#include "game/online/net/ServerProxy.h"

class CommandQueue;
class PendingResult;
class SerializableClientCommand;
struct AuthCredentials;
struct ClientCommandResponse;
struct SidebandData;

class GameServerProxy : public ServerProxy {
public:
    // Where the proxy's news go; the connection service publishes them.
    struct Outlets {
        std::function<void(std::exception_ptr)> requestFailed;
        std::function<Promise<>(std::shared_ptr<SidebandData>)> deliverSideband;  // resolves when all have had it
    };

    // With all registered topics.
    GameServerProxy(RequestSupplier requestSupplier, Outlets outlets);

    // Commands that his earlier run has left unanswered are sent again.
    void startAs(const AuthCredentials& credentials);
    void runCommand(std::shared_ptr<SerializableClientCommand> command, std::shared_ptr<PendingResult> result);
    void keepCommand(std::shared_ptr<SerializableClientCommand> command);

    // Neither fails. What can't be read is reported and gives none, so no user is changed by half.
    static Task<std::shared_ptr<SidebandData>> parseSidebandData(std::string text);
    Task<> handleSidebandData(std::shared_ptr<SidebandData> sideband);

protected:
    Task<> parseApplicationMessage(Message message) override;
    Task<> handleApplicationMessage(Message message) override;
    void handleRequestException(std::exception_ptr failure) override { outlets.requestFailed(std::move(failure)); }

private:
    void throwIfNecessary(const ClientCommandResponse& response);

    const Outlets outlets;
    const std::shared_ptr<CommandQueue> commandQueue;
    Promise<> lastDelivery = Promise<>::resolved();  // an answer without sideband data waits for what came before it
};
