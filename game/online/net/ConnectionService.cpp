/*
 * Joins the game's events to the server proxy. New credentials are stored and start the proxy,
 * which calls back to `openingRequest` for the address and headers of its socket. Commands are
 * handed to the proxy with the result that their caller waits for, while failures, changes of
 * status and sideband records come back from it and are published as events. `destroy` stops the
 * proxy, and the destructor goes through it as well.
 */
#include "game/online/net/ConnectionService.h"

#include "engine/data/DateText.h"
#include "engine/data/Guid.h"
#include "engine/data/NumberText.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/accounts/AuthCredentialsUpdatedEvent.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/config/RuntimeConfigServiceApi.h"
#include "game/online/models/SidebandDataUpdatedEvent.h"
#include "game/online/models/User.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/GameServerProxy.h"

namespace {

// Held outside the service from its first use until `forgetBootTimeConfig`, so reconnections keep
// to the same server even if the cached config has changed meanwhile.
PerRun<std::shared_ptr<const RuntimeConfig>> bootTimeConfig;

std::string webSocketUrl() {
    if (!*bootTimeConfig) *bootTimeConfig = service<RuntimeConfigServiceApi>().getCachedRuntimeConfig();
    if (!*bootTimeConfig) throw Exception("Runtime config is null!");
    const std::string& server = (*bootTimeConfig)->gameServerURL;
    // Only the first four letters are replaced, so `http` becomes `ws` and `https` becomes `wss`.
    // An address with another scheme is kept. The path brings its own slash.
    return (server.starts_with("http") ? "ws" + server.substr(4) : server) + "/ws-api/";
}

std::string inMilliseconds(const SimpleMovingAverage& seconds) {
    // An average of 0.25 seconds gives 250.
    return toText(static_cast<float>(seconds.average() * 1000));
}

}  // namespace

// The id is made once per service, so each reconnection sends the same `Session-Id`.
ConnectionService::ConnectionService() : sessionID(newGuid()), proxy(createProxy()) {
    publishes<ServiceExceptionEvent>();
    publishes<SidebandDataUpdatedEvent>();
    publishes<ISidebandDataUpdatedEvent>();
    publishes<ConnectionStatusEvent>([this] { return ConnectionStatusEvent{{}, proxy->connected()}; });
    // The flag is ignored, because republishing asks the function above, which reads the state
    // from the proxy itself.
    proxy->connectionStatusChanged().add(*this, [this](bool) { republish<ConnectionStatusEvent>(); });

    subscribe<AuthCredentialsUpdatedEvent>([this](const auto& event) {
        // Stored before `startAs`, since `openingRequest` throws without them. Empty credentials
        // are stored too, but start nothing.
        authCredentials = event.authCredentials;
        if (authCredentials) proxy->startAs(*authCredentials);
    });
    subscribe<MaintenanceStatusUpdatedEvent>([this](const auto& event) { handleMaintenanceStatus(event); });
}

ConnectionService::~ConnectionService() { destroy(); }

void ConnectionService::run(std::shared_ptr<SerializableClientCommand> command, std::shared_ptr<PendingResult> result) {
    // Rejected at once, so that whoever waits for the result isn't left waiting.
    if (!isAlive()) return result->reject(std::make_exception_ptr(Exception("Connection not established")));
    proxy->runCommand(std::move(command), std::move(result));
}
void ConnectionService::keep(std::shared_ptr<SerializableClientCommand> command) {
    // Without a result to reject, the command is dropped silently here.
    if (isAlive()) proxy->keepCommand(std::move(command));
}

ServerProxy& ConnectionService::serverProxy() { return *proxy; }
void ConnectionService::stop() { proxy->stop(); }
void ConnectionService::pause() { proxy->pause(); }
Promise<> ConnectionService::resume() { return proxy->resume(); }

void ConnectionService::destroy() {
    FeatureService::destroy();
    proxy->stop();
}

void ConnectionService::forgetBootTimeConfig() { bootTimeConfig->reset(); }

// A stopped proxy may live on for a frame, but it opens no socket and delivers nothing.
std::shared_ptr<GameServerProxy> ConnectionService::createProxy() {
    // The callbacks hold `this` without owning it, so the proxy has to be stopped before the
    // service is gone.
    return makeOwner<GameServerProxy>(
        [this] { return openingRequest(); },
        GameServerProxy::Outlets{
            .requestFailed = [this](std::exception_ptr failure) { publish(ServiceExceptionEvent{{}, failure}); },
            .deliverSideband = [this](auto sideband) { return deliverSideband(std::move(sideband)); }});
}

// Built anew on each call, so a reconnection carries the current token, clock figures and user.
// Headers whose value is optional are left out when there is none.
WebSocketRequest ConnectionService::openingRequest() const {
    if (!authCredentials) throw Exception("No auth credentials provided");
    HttpHeaders headers;
    headers.set("network-id", authCredentials->networkName());
    if (authCredentials->networkUserId) headers.set("network-user-id", *authCredentials->networkUserId);
    headers.set("authorization", authCredentials->token);
    headers.set("Session-Id", sessionID);
    if (maintenanceWindowId) headers.set("maintenance-window-id", std::to_string(*maintenanceWindowId));
    headers.set("client-os", ClientVersion::clientOs);
    headers.set("client-version", ClientVersion::forHeaders());
    headers.set("client-time", toText(Instant::fromUnixSeconds(TimeUtil::now().unixSeconds())));
    headers.set("client-time-offset", inMilliseconds(TimeUtil::serverTimeOffsetMovingAverage()));
    headers.set("client-time-latency", inMilliseconds(TimeUtil::roundTripLatencyMovingAverage()));
    if (const auto user = currentUser(); user && !user->id.empty()) headers.set("client-userid", user->id);
    return {.url = webSocketUrl(), .headers = std::move(headers)};
}

Promise<> ConnectionService::deliverSideband(std::shared_ptr<SidebandData> sideband) {
    // The pointer is copied here and moved only on the next line; the other way round this event
    // would get an empty one.
    const SidebandDataUpdatedEvent first(sideband);
    const ISidebandDataUpdatedEvent second{{}, std::move(sideband)};
    publish(first);
    publish(second);
    // Completes when the listeners of both events are done, so the proxy can wait for them.
    return all(first.dispatchCompleted(), second.dispatchCompleted());
}

void ConnectionService::handleMaintenanceStatus(const MaintenanceStatusUpdatedEvent& event) {
    // A missing status counts as not limited, but a window mismatch alone is enough to publish the
    // failure. An exempt user gets none in either case.
    const bool isLimited = event.maintenanceStatus && event.maintenanceStatus->state == MaintenanceState::LIMITED;
    if (event.userExempt || !(event.windowMismatch || isLimited)) return;
    publish(ServiceExceptionEvent{{}, std::make_exception_ptr(RequestException(RequestErrorCode::MAINTENANCE_MODE))});
}
