/*
 * Turns the device's records of how earlier runs ended into one line for the log.
 * getRecentExitInfos copies the records, and getLogString picks those newer than a stored
 * timestamp. The caller has to keep the new timestamp and pass it in next time, or the same exits
 * are reported again.
 */
#include "game/core/errors/AppExitInfo.h"

#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "game/core/time/TimeUtil.h"

namespace AppExitInfo {

// The place in the list is the reason's number, so the order is fixed: 3 gives "LowMemory", while
// 17, past the end, gives "17".
static std::string nameOf(ExitReason reason) {
    constexpr const char* names[] = {"Unknown",
                                     "ExitSelf",
                                     "Signaled",
                                     "LowMemory",
                                     "Crash",
                                     "CrashNative",
                                     "ANR",
                                     "InititalizationFailure",
                                     "PermissionChange",
                                     "ExcessiveResourceUsage",
                                     "UserRequested",
                                     "UserStopped",
                                     "DependencyDied",
                                     "Other",
                                     "Freezer",
                                     "PackageStateChange",
                                     "PackageUpdated"};
    const auto number = static_cast<std::size_t>(reason);
    return number < std::size(names) ? names[number] : std::to_string(number);
}

bool supportsApplicationExitInfoAPI() { return device().exitReasons.isSupported; }

std::vector<ExitInfo> getRecentExitInfos() {
    std::vector<ExitInfo> infos;
    for (const ExitReasons::Record& record : device().exitReasons.records)
        infos.push_back({static_cast<ExitReason>(record.reason), record.description, record.timestamp});
    return infos;
}

std::optional<NewExits> getLogString(const std::string& lastRecordedTimestamp, const std::vector<ExitInfo>& exitInfos) {
    std::int64_t recorded = 0;
    // Text that is no number, as before the first report, counts as 0.
    if (!parseNumber(lastRecordedTimestamp, recorded)) recorded = 0;
    NewExits news;
    int count = 0;
    for (const ExitInfo& exit : exitInfos) {
        // An equal timestamp counts as reported. With 500 stored, exits at 400, 500 and 700 give
        // one entry, and 700 is to be stored.
        if (exit.timestamp <= recorded) continue;
        news.timestampToStore = std::max(news.timestampToStore, exit.timestamp);
        const std::string time = TimeUtil::instantToSimpleISO8601Format(Instant::fromUnixMilliseconds(exit.timestamp));
        news.logString += formatText("{0}. ExitTime: {1}; Reason: {2}; Description: {3} \t", ++count, time,
                                     nameOf(exit.reason), exit.description);
    }
    // Nothing new: the caller's stored timestamp stays valid.
    if (count == 0) return std::nullopt;
    news.logString += "++++++++++";
    return news;
}

}  // namespace AppExitInfo
