/*
 * Keeps the player's answer about tracking as a number in the preferences and asks on the sheet
 * while there is none.
 */
#include "engine/device/TrackingPrompt.h"

#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "engine/scene/TemplateNames.h"

static constexpr const char* statusKey = "device.tracking";

const char* trackingStatusName(TrackingStatus status) {
    // Indexed by the enum's value, so the order must match its declaration.
    constexpr const char* names[] = {"NOT_DETERMINED", "RESTRICTED", "DENIED", "AUTHORIZED"};
    return names[static_cast<int>(status)];
}

TrackingStatus TrackingPrompt::status() const {
    const int stored = preferences().getInt(statusKey);
    // A stored number outside 0 to 3 counts as not determined, so the question may come again.
    const bool isKnown = stored >= 0 && stored <= static_cast<int>(TrackingStatus::AUTHORIZED);
    return isKnown ? static_cast<TrackingStatus>(stored) : TrackingStatus::NOT_DETERMINED;
}

void TrackingPrompt::request() {
    if (!isNeeded()) return;
    device().sheet.show(
        {.text = templateText("device.ask-tracking"),
         .buttons = {templateText("device.allow"), templateText("device.refuse")}},
        [this](int button) { answer(button == 0 ? TrackingStatus::AUTHORIZED : TrackingStatus::DENIED); });
}

void TrackingPrompt::answer(TrackingStatus status) {
    preferences().setInt(statusKey, static_cast<int>(status));
    onAnswered.raise(status);
}
