// Keeps the player's answer to the system's tracking prompt where the rest of the game can read it.
#pragma once
#include <optional>

#include "engine/device/TrackingPrompt.h"
#include "engine/scene/Component.h"

class AppleAppTrackingTransparency : public Component {
public:
    static std::optional<TrackingStatus> usersResponse();  // none before this manager is awake
    static bool isTrackingDenied() { return usersResponse() == TrackingStatus::DENIED; }
    static bool isTrackingAllowed();  // he has said yes, or the platform has no such prompt
    static bool needToShowATT();

    void OnAuthorizationRequestDone(TrackingStatus status);

protected:
    void onWake() override;
};
