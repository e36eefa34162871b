// The way to the game server: commands, and the topics on which it pushes.
#pragma once
#include "game/online/net/PendingResult.h"

class ServerProxy;

class ConnectionServiceApi {
public:
    virtual ~ConnectionServiceApi() = default;

    // Settles in the order of the answers, after all services have had the answer's sideband data. An error of the
    // server rejects with a `NonFatalException` around a `RequestException`; the player is told of it elsewhere.
    template<std::derived_from<SerializableClientCommand> C>
    Promise<typename C::Result> runCommand(C command) {
        const auto result = std::make_shared<PendingResultOf<typename C::Result>>();
        run(std::make_shared<C>(std::move(command)), result);
        return result->promise;
    }
    virtual void run(std::shared_ptr<SerializableClientCommand> command, std::shared_ptr<PendingResult> result) = 0;
    // Stores what is to be sent only later. The next persistent command takes its place; should the game end before
    // that, this one is sent after the restart.
    virtual void keep(std::shared_ptr<SerializableClientCommand> command) = 0;

    virtual ServerProxy& serverProxy() = 0;
    virtual void stop() = 0;  // for good
    virtual void pause() = 0;
    virtual Promise<> resume() = 0;                            // resolves when there is a session again
    virtual void setMaintenanceWindowId(std::int64_t id) = 0;  // sent with every later connection
};
