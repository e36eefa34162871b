// Opens the connection when there are credentials, tells the server on every socket who is calling, and publishes what
// comes of it: the connection's state, its failures, and all sideband data.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/accounts/AuthCredentials.h"

class GameServerProxy;
struct MaintenanceStatusUpdatedEvent;

class ConnectionService : public FeatureService, public ConnectionServiceApi {
public:
    ConnectionService();
    ~ConnectionService() override;

    void run(std::shared_ptr<SerializableClientCommand> command, std::shared_ptr<PendingResult> result) override;
    void keep(std::shared_ptr<SerializableClientCommand> command) override;
    ServerProxy& serverProxy() override;
    void stop() override;
    void pause() override;
    Promise<> resume() override;
    void setMaintenanceWindowId(std::int64_t id) override { maintenanceWindowId = id; }
    void destroy() override;

    // The server's address is that of the first connection, also after a reload. This is for a server that has moved.
    static void forgetBootTimeConfig();

private:
    std::shared_ptr<GameServerProxy> createProxy();
    WebSocketRequest openingRequest() const;
    Promise<> deliverSideband(std::shared_ptr<SidebandData> sideband);
    void handleMaintenanceStatus(const MaintenanceStatusUpdatedEvent& event);

    const std::string sessionID;
    const std::shared_ptr<GameServerProxy> proxy;
    std::optional<AuthCredentials> authCredentials;
    std::optional<std::int64_t> maintenanceWindowId;
};
