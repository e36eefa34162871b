/*
 * Fetches this build's "conf.json" over HTTP and keeps the outcome, with the built-in server
 * address to fall back on. `findServer` locates the deployment and makes the service,
 * `fetchRuntimeConfig` starts or joins a load, and `load` fills the cache whether
 * `loadWithRetries` succeeds or not. The `retry` and `fatal` flags that `readConfig` sets on a
 * failure decide whether the request is repeated and which exception the caller sees.
 */
#include "game/online/config/RuntimeConfigService.h"

#include "engine/base/Log.h"
#include "engine/data/NumberText.h"
#include "engine/net/Http.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/online/config/Deployment.h"

namespace {

// Counted after the first try, so there are at most three requests. Three timeouts of 30 seconds
// and two pauses of 2 come to 94 seconds.
constexpr int maxRetries = 2;
constexpr float retryDelaySeconds = 2, timeoutSeconds = 30;

RuntimeConfig readConfig(const HttpResponse& response) {
    if (!response.error.empty()) throw ConfigFetchException("Connect failed", true, false);
    // A 503 gives 503 / 100 == 5 and is tried again. A 404 gives 4, so it is neither retried nor
    // fatal and becomes a `NonFatalException` at once.
    if (response.status != 200)
        throw ConfigFetchException("HTTP error " + std::to_string(response.status), response.status / 100 == 5, false);
    try {
        return fromJson<RuntimeConfig>(response.body, JsonSettings::standard, "conf.json");
    } catch (const JsonException& failure) {
        logError(failure.message());
        // Fatal and without a retry: `findServer` then returns null instead of going on with the
        // built-in values.
        throw ConfigFetchException("Error parsing JSON", false, true);
    }
}

}  // namespace

Task<std::shared_ptr<RuntimeConfigService>> RuntimeConfigService::findServer() {
    try {
        Deployment::locate();
        const auto service = makeOwner<RuntimeConfigService>(
            RuntimeConfigSetupData{deployment().gameServerURL, deployment().runtimeConfigUrlBase});
        try {
            co_await service->fetchRuntimeConfig();
        } catch (const NonFatalException&) {  // it goes by the built-in values
        }
        co_return service;
    } catch (const std::exception& failure) {
        logInfo(std::string("RuntimeConfigService: ") + failure.what());
        co_return nullptr;
    }
}

Promise<RuntimeConfigService::Config> RuntimeConfigService::fetchRuntimeConfig() {
    // Callers share the promise of a load that is still pending. A settled one, even a success, is
    // replaced by a new load.
    if (!lastLoad || !lastLoad->isPending()) lastLoad = load().toPromise();
    return *lastLoad;
}

Task<RuntimeConfigService::Config> RuntimeConfigService::load() {
    logInfo("RuntimeConfigService: loadRuntimeConfig");
    try {
        cachedConfig = co_await loadWithRetries();
    } catch (...) {
        logInfo("RuntimeConfigService: Boot Time Config Failed, Using BuildSettings values");
        // Set before the failure is passed on, so whoever catches it finds a usable config: the
        // built-in address, no manifest and no maintenance.
        cachedConfig = std::make_shared<RuntimeConfig>(RuntimeConfig{setupData.gameServerURL});
        throw;
    }
    logInfo("RuntimeConfigService: Boot Time Config Succeeded");
    co_return cachedConfig;
}

Task<RuntimeConfigService::Config> RuntimeConfigService::loadWithRetries() {
    for (int attempts = 0;; ++attempts) {
        try {
            co_return co_await requestRuntimeConfig();
        } catch (const ConfigFetchException& failure) {
            // `attempts` starts at 0, so the third failure has 2 >= 2 and is fatal even if its
            // kind could be retried.
            const bool isFatal = failure.fatal || attempts >= maxRetries;
            if (isFatal || !failure.retry) {
                logWarning(formatText("RuntimeConfigService: Failed to fetch runtime config: {0} fatal {1}",
                                      failure.message(), isFatal));
                if (isFatal) throw;
                throw NonFatalException(failure.message());
            }
            logInfo(formatText("RuntimeConfigService: Retrying runtime info request: # {0} {1}", attempts,
                               failure.message()));
        }
        co_await seconds(retryDelaySeconds, TimeKind::unscaled, lifeToken());
    }
}

Task<RuntimeConfigService::Config> RuntimeConfigService::requestRuntimeConfig() {
    const HttpRequest request{
        .url = formatText("{0}/{1}/{2}/{3}.{4}/conf.json", setupData.runtimeConfigUrlBase, setupData.bundleName,
                          ClientVersion::clientOs, setupData.generatedVersionString, setupData.buildNumber),
        .headers = {{"accept", "application/json"}, {"Cache-Control", "no-cache"}},
        .timeout = Duration::fromSeconds(timeoutSeconds)};
    const HttpResponse response = co_await sendHttp(request, *this, lifeToken())->response();
    // The service's life may have ended during the wait; the answer is then dropped.
    if (!isAlive()) throw CancelledException();
    const auto config = std::make_shared<RuntimeConfig>(readConfig(response));
    if (config->gameServerURL.empty()) config->gameServerURL = setupData.gameServerURL;
    co_return config;
}
