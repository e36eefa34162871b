// Where failures and milestones are reported. Nothing here throws.
#pragma once
#include <exception>
#include <string>
#include <string_view>

class CrashManager {
public:
    struct LoadData {
        std::string platformInitString;  // the reporting service's key, from the settings; never logged
        std::string crashManagerEnvironment;
        int buildNumber = 0, loadedManifestID = 0;
        bool dontThrottleNonFatalReports = false, clearAllPersonalInfo = false, dontEnable = false;
    };

    static void init(const LoadData& loadData);
    static void leaveBreadcrumb(std::string_view breadcrumb, bool reportAsError = false);
    // For what nobody handled. The game goes on all the same.
    static void fatalException(const std::exception_ptr& exception);
    // For a failure that was caught where it happened.
    static void sendHandledCrashReport(const std::exception_ptr& exception);
    static void stoppingGame();
};
