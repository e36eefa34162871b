// Decides whether maintenance applies to this player. A limited one is held back until his head-to-head match is over.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/config/MaintenanceServiceApi.h"

struct MaintenanceTopic : GameServerTopic {
    explicit MaintenanceTopic(ServerProxy& proxy) : GameServerTopic(proxy, "maintenance") {}
    // What comes before the login counts after it.
    bool handleApplicationMessage(const Message& message) override;
};

class MaintenanceService : public FeatureService, public MaintenanceServiceApi {
public:
    // The function tells whether a head-to-head game mode is running; it still is when its match has been settled.
    explicit MaintenanceService(std::function<bool()> isInH2HGameMode = {})
        : isInH2HGameMode(std::move(isInH2HGameMode)) {}

    void updateMaintenanceStatus(std::optional<MaintenanceStatus> status, bool windowMismatch,
                                 bool passthroughUser) override;

private:
    bool isTemporaryExemptionActive() const;
    Task<> announceAfterMatch();
    void announceStatus(bool temporaryExemption) const;
    bool stateIs(MaintenanceState state) const { return maintenanceStatus && maintenanceStatus->state == state; }

    const std::function<bool()> isInH2HGameMode;
    std::optional<MaintenanceStatus> maintenanceStatus;
    bool windowMismatch = false, passthroughUser = false;
    bool waitsForEndOfMatch = false;
};
