/*
 * Measures load times as named splits on one stopwatch and sends them to the server. The
 * measurement is shared by the whole run and starts its clock when it is made. `split` appends an
 * entry, and `stop` adds a last one and closes the measurement; after that, splitting, pausing and
 * resuming do nothing until `reset` begins a new one.
 */
#include "game/online/config/TimingManager.h"

#include "engine/app/Application.h"
#include "engine/async/RealTime.h"
#include "engine/base/Log.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/net/ConnectionServiceApi.h"

namespace {

struct Measurement {
    Measurement() { stopwatch.start(); }

    TimingResults results{application().facts.deviceModel, application().facts.system};
    Stopwatch stopwatch;
    bool isStopped = false, isSent = false;
};
PerRun<Measurement> measurement;

}  // namespace

void SplitResult::describe(TypeDescription<SplitResult>& type) {
    type.name("SplitResult")
        .field("what", &SplitResult::what)
        .field("miliseconds", &SplitResult::miliseconds)
        .field("split", &SplitResult::split);
}

void TimingResults::describe(TypeDescription<TimingResults>& type) {
    type.name("TimingResults")
        .field("device", &TimingResults::device)
        .field("os", &TimingResults::os)
        .field("results", &TimingResults::results);
}

void ClientTimingInfoParams::describe(TypeDescription<ClientTimingInfoParams>& type) {
    type.name("ClientTimingInfoParams").field("results", &ClientTimingInfoParams::results);
}

// A new `Measurement` takes the old one's place: the splits are gone, the clock has started and
// both flags are false, so `dump` can send again.
void TimingManager::reset() {
    *measurement = {};
    logInfo("TimingManager load-times - reset");
}

void TimingManager::split(const std::string& name) {
    if (measurement->isStopped) return;
    std::vector<SplitResult>& splits = measurement->results.results;
    const auto now = static_cast<std::int64_t>(measurement->stopwatch.elapsed().totalMilliseconds());
    // `miliseconds` counts from the start and `split` from the entry before: entries at 120 and
    // 300 get splits of 120 and 180. The first has no predecessor, so both numbers are equal.
    splits.push_back({name, now, now - (splits.empty() ? 0 : splits.back().miliseconds)});
}

void TimingManager::pause() {
    if (measurement->isStopped) return;
    logInfo("TimingManager load-times - pause");
    measurement->stopwatch.stop();
}

void TimingManager::resume() {
    if (measurement->isStopped) return;
    logInfo("TimingManager load-times - resume");
    measurement->stopwatch.start();
}

std::optional<TimingResults> TimingManager::stop(const std::string& name) {
    if (measurement->isStopped) return std::nullopt;
    logInfo("TimingManager load-times - stop");
    // This must come before the flag is set, because `split` ignores a stopped measurement.
    split(name);
    measurement->isStopped = true;
    return measurement->results;
}

void TimingManager::dump() {
    // After an earlier `stop` this changes nothing, so that one's last split stands.
    stop("stop");
    auto* const connection = ServiceLocator::safeGetService<ConnectionServiceApi>();
    // The connection is tested first: without one the flag stays false and a later call can still
    // send. With one, the exchange sets the flag and returns its old value, so a second call sends
    // nothing.
    if (connection && !std::exchange(measurement->isSent, true))
        connection->runCommand(ClientTimingInfoCommand({measurement->results}));
}
