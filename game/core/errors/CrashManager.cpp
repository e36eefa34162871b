#include "game/core/errors/CrashManager.h"

#include "engine/base/Exception.h"
#include "engine/base/Log.h"

void CrashManager::init(const LoadData& loadData) {
    logInfo(loadData.dontEnable ? "CrashManager: disabled as requested" : "CrashManager: reports go to the log");
}

void CrashManager::leaveBreadcrumb(std::string_view breadcrumb, bool reportAsError) {
    if (breadcrumb.empty()) return;
    const std::string line = "BreadCrumb:" + std::string(breadcrumb);
    reportAsError ? logError(line) : logInfo(line);
}

void CrashManager::fatalException(const std::exception_ptr& exception) {
    leaveBreadcrumb("fatalException. but not Force quitting app anymore, exception: '" +
                    (exception ? describeFailure(exception) : "") + "'");
    sendHandledCrashReport(exception);
}

void CrashManager::sendHandledCrashReport(const std::exception_ptr& exception) {
    if (exception) logException(exception);
}

void CrashManager::stoppingGame() { leaveBreadcrumb("CrashManager: Stopping"); }
