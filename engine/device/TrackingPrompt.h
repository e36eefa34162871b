// The system's question whether ads may follow the player from app to app. A desktop has no such question.
#pragma once
#include <string>

#include "engine/base/Event.h"

enum class TrackingStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED };
const char* trackingStatusName(TrackingStatus status);

class TrackingPrompt {
public:
    bool asks = false;  // as a phone would, once

    bool isNeeded() const { return asks && status() == TrackingStatus::NOT_DETERMINED; }
    TrackingStatus status() const;  // kept from run to run
    void request();                 // on the sheet, if it is needed
    void answer(TrackingStatus status);
    Event<TrackingStatus> onAnswered;

    std::string advertisingId;  // none on a desktop
};
