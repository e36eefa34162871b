/*
 * Turns failures and milestones into log lines and passes some of the failures on to the device's
 * crash reporting. init stores the settings and starts that service; afterwards the shared
 * reporter's started flag and the time of its last report decide whether a failure is sent or just
 * logged. fatalException ends in the same path as a handled failure.
 */
#include "game/core/errors/CrashManager.h"

#include <cmath>

#include "engine/async/MainQueue.h"
#include "engine/base/PerRun.h"
#include "engine/device/Device.h"
#include "game/core/time/TimeUtil.h"

namespace {

constexpr double throttleSeconds = 120;

struct Reporter {
    CrashManager::LoadData loadData;
    bool isStarted = false;
    Instant lastNonFatalException;
};
PerRun<Reporter> reporter;  // other threads post their reports to the main one

void clearPII(CrashReport& report) {
    report.userId.clear();
    report.userName.clear();
    report.device.clear();
}

// Called back by the reporting that init starts. It reads loadData at the time of the call, so a
// manifest ID set after init is included.
bool completeReport(CrashReport& report) {
    const CrashManager::LoadData& data = reporter->loadData;
    report.metadata["buildInfo"] = {{"buildNumber", data.buildNumber}, {"manifestNumber", data.loadedManifestID}};
    if (data.clearAllPersonalInfo) clearPII(report);
    return true;
}

bool passesThrottle() {
    if (reporter->loadData.dontThrottleNonFatalReports) return true;
    const Instant now = TimeUtil::now();  // may jump back, when the server's time comes
    // The absolute value lets reports through after the clock jumps back. With the last one at
    // 1000 s and now at 400 s, -600 counts as 600 and passes; the bare difference would block
    // until 1120 s.
    if (std::abs((now - reporter->lastNonFatalException).totalSeconds()) < throttleSeconds) return false;
    reporter->lastNonFatalException = now;
    return true;
}

}  // namespace

void CrashManager::init(const LoadData& loadData) {
    // Stored before the start, because completeReport reads it.
    reporter->loadData = loadData;
    reporter->isStarted = !loadData.dontEnable;
    if (loadData.dontEnable) return logInfo("CrashManager: disabled as requested");
    logInfo("CrashManager: initializing");
    device().crashReports.start(loadData.crashManagerEnvironment, completeReport);
}

void CrashManager::setUsername(const std::string& userId, const std::string& userName) {
    leaveBreadcrumb("CrashManager: Setting username");
    if (reporter->isStarted) device().crashReports.setUser(userId, userName);
}

void CrashManager::setAssetManifestID(int loadedManifestID) { reporter->loadData.loadedManifestID = loadedManifestID; }

void CrashManager::stoppingGame() {
    leaveBreadcrumb("CrashManager: Stopping");
    reporter->isStarted = false;
}

void CrashManager::leaveBreadcrumb(std::string_view breadcrumb, bool reportAsError) {
    if (breadcrumb.empty()) return;
    const std::string line = "BreadCrumb:" + std::string(breadcrumb);
    reportAsError ? logError(line) : logInfo(line);
}

// Title "Load", type Request and parameter id=7 give "[Request][Load][(id,7)]". A type outside the
// table is shown as "Log".
void CrashManager::leaveBreadcrumb(std::string_view title, CrashLogType type, const Parameters& parameters) {
    constexpr std::size_t mostCharacters = 3584;
    constexpr const char* names[] = {"Navigation", "Request", "Process", "Log", "User", "State", "Error", "Manual"};
    const auto number = static_cast<std::size_t>(type);
    if (title.empty()) title = "EMPTY";
    std::string line = std::string("[") + (number < std::size(names) ? names[number] : "Log") + "][";
    line += std::string(title) + "][";
    std::size_t count = title.size();
    for (const auto& [key, value] : parameters) {
        // Checked before a parameter is added, so the one that crosses the limit still goes in
        // whole and the line can end up longer.
        if (count > mostCharacters) break;
        line += "(" + key + "," + value.value_or("<null>") + ")";
        count += key.size() + value.value_or("").size();
    }
    leaveBreadcrumb(line + "]");
}

void CrashManager::fatalException(const std::exception_ptr& exception) {
    leaveBreadcrumb("fatalException. but not Force quitting app anymore, exception: '" +
                    (exception ? describeFailure(exception) : "") + "'");
    sendHandledCrashReport(exception);
}

// The log has every failure: a developer at the terminal must not miss one to the throttle.
void CrashManager::sendHandledCrashReport(const std::exception_ptr& exception) try {
    if (!exception) return;
    // The reporter's state has no lock, so other threads hand the work over; the captured pointer
    // keeps the exception alive until then.
    if (!isMainThread()) return postToMain([exception] { sendHandledCrashReport(exception); });
    logException(exception);
    // The flag is tested first, since passesThrottle records the time and would use up the two
    // minutes for a report that isn't sent.
    if (!reporter->isStarted || !passesThrottle()) return;
    leaveBreadcrumb("CrashManager: sending a non-fatal exception");
    device().crashReports.notify(exception);
} catch (...) {
    logError("sendHandledCrashReport failed to send!");
}
