/*
 * Fills in the report of a finished or failed download and decides whether a failure is fatal.
 */
#include "game/online/assets/DownloadInfo.h"

#include "game/core/time/TimeUtil.h"

// The seconds are computed from the members for start and completion, which the class declares,
// and so initialises, earlier.
AssetDownloadInfo::AssetDownloadInfo(const BundleDownloadProgressInfo& progress, std::string result)
    : numberOfBundlesDownloaded(progress.numBundlesToDownload),
      totalBytesDownloaded(progress.bytesDownloaded),
      downloadStartTime(progress.startTime),
      downloadCompleteTime(TimeUtil::now()),
      secondsRequiredToDownload((downloadCompleteTime - downloadStartTime).totalSeconds()),
      resultString(std::move(result)) {}

AssetDownloadInfo::AssetDownloadInfo(std::string message)
    : AssetDownloadInfo({.startTime = TimeUtil::now()}, std::move(message)) {}

BundleDownloadException::BundleDownloadException(const std::exception_ptr& inner, AssetDownloadInfo downloadInfo)
    : Exception(describeFailure(inner), inner), downloadInfo(std::move(downloadInfo)) {}

bool BundleDownloadException::isNonFatal() const {
    // `CannotConnectException` is itself a `NonFatalException`, so it has to be ruled out by name.
    return failureAs<NonFatalException>(inner()) && !failureAs<CannotConnectException>(inner());
}
