// How the game's last runs ended, as a text for the server's log.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace AppExitInfo {

enum class ExitReason {
    Unknown,
    ExitSelf,
    Signaled,
    LowMemory,
    Crash,
    CrashNative,
    ANR,
    InititalizationFailure,
    PermissionChange,
    ExcessiveResourceUsage,
    UserRequested,
    UserStopped,
    DependencyDied,
    Other,
    Freezer,
    PackageStateChange,
    PackageUpdated
};

struct ExitInfo {
    ExitReason reason{};
    std::string description;
    std::int64_t timestamp = 0;  // milliseconds since 1970
};

struct NewExits {
    std::string logString;
    std::int64_t timestampToStore = 0;
};

bool supportsApplicationExitInfoAPI();
std::vector<ExitInfo> getRecentExitInfos();
// None when no exit is newer than the one that was recorded.
std::optional<NewExits> getLogString(const std::string& lastRecordedTimestamp, const std::vector<ExitInfo>& exitInfos);

}  // namespace AppExitInfo
