// Where failures and milestones are reported, from any thread. Nothing here throws.
#pragma once
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CrashManager {
public:
    struct LoadData {
        std::string platformInitString;  // the reporting service's key, from the settings; never logged
        std::string crashManagerEnvironment;
        int buildNumber = 0, loadedManifestID = 0;
        bool dontThrottleNonFatalReports = false, clearAllPersonalInfo = false, dontEnable = false;
    };
    enum class CrashLogType { Navigation, Request, Process, Log, User, State, Error, Manual };
    using Parameters = std::vector<std::pair<std::string, std::optional<std::string>>>;

    // These four on the main thread.
    static void init(const LoadData& loadData);
    static void setUsername(const std::string& userId, const std::string& userName);
    static void setAssetManifestID(int loadedManifestID);
    static void stoppingGame();

    // A line of the log; a report holds the last ones.
    static void leaveBreadcrumb(std::string_view breadcrumb, bool reportAsError = false);
    static void leaveBreadcrumb(std::string_view title, CrashLogType type, const Parameters& parameters);
    // For what nobody handled. The game goes on all the same.
    static void fatalException(const std::exception_ptr& exception);
    // For a failure that was caught where it happened. Of both kinds together one in two minutes is sent.
    static void sendHandledCrashReport(const std::exception_ptr& exception);
};
