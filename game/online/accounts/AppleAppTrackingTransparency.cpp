/*
 * Stores the tracking status for the run when the component wakes, and again when the prompt is
 * answered; the answer is also logged and sent to analytics. The questions whether tracking is
 * allowed and whether to show the prompt go to the device instead, so they don't depend on the
 * component being awake.
 */
#include "game/online/accounts/AppleAppTrackingTransparency.h"

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/device/Device.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"

namespace {

PerRun<std::optional<TrackingStatus>> response;

void note(const std::string& what, const char* value) {
    logInfo("AppleAppTrackingTransparencyManager: " + what + ": " + value);
}

}  // namespace

std::optional<TrackingStatus> AppleAppTrackingTransparency::usersResponse() { return *response; }

bool AppleAppTrackingTransparency::isTrackingAllowed() {
    const TrackingPrompt& prompt = device().tracking;
    // An undecided status counts as a yes only where the platform doesn't ask: NOT_DETERMINED
    // gives true with `asks` false, and false with `asks` true.
    const TrackingStatus status = prompt.status();
    return status == TrackingStatus::AUTHORIZED || (status == TrackingStatus::NOT_DETERMINED && !prompt.asks);
}

bool AppleAppTrackingTransparency::needToShowATT() { return device().tracking.isNeeded(); }

void AppleAppTrackingTransparency::onWake() {
    TrackingPrompt& prompt = device().tracking;
    *response = prompt.status();
    note("Initial authorization status", trackingStatusName(prompt.status()));
    prompt.onAnswered.add(*this, [this](TrackingStatus status) { OnAuthorizationRequestDone(status); });
}

void AppleAppTrackingTransparency::OnAuthorizationRequestDone(TrackingStatus status) {
    *response = status;
    note("AuthorizationStatus", trackingStatusName(status));
    note("IDFA", device().tracking.advertisingId.empty() ? "none" : "present");
    postAnalytics(AnalyticsName::IOS_ATT, {{AnalyticsKey::AUTHORIZATION_STATUS, trackingStatusName(status)}});
}
