/*
 * Builds the online services on one object and registers them with the service locator, so that a
 * test can add its own service on top. Configuration and login are replaced by ones that answer at
 * once with given values; the other services are the game's own. `signIn()` stores the credentials
 * and then asks the auth service to log in, and `destroy()` takes everything down again. Failures
 * and wished reloads are only collected, for the test to look at.
 */
#include "tests/support/LinkServices.h"

#include "game/app/GameTypes.h"
#include "game/core/events/SubscriptionNotifier.h"
#include "game/core/tasks/AutoPromiseTimer.h"
#include "game/online/accounts/AuthService.h"
#include "game/online/accounts/UserService.h"
#include "game/online/accounts/networks/Guest.h"
#include "game/online/config/GlobalDataService.h"
#include "game/online/config/MaintenanceService.h"
#include "game/online/config/RuntimeConfigServiceApi.h"
#include "game/online/config/VantelService.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/ConnectionService.h"
#include "game/online/net/RequestService.h"
#include "game/online/net/WebSocketDefereredActionHandler.h"

namespace {

// Answers from the cache and from a fetch with the same object, already resolved, so nothing has
// to wait for a configuration.
class GivenRuntimeConfig : public Owner, public RuntimeConfigServiceApi {
public:
    explicit GivenRuntimeConfig(std::string url) : config(new RuntimeConfig{std::move(url)}) {}
    Config getCachedRuntimeConfig() const override { return config; }
    bool isInMaintenanceMode() const override { return false; }
    Promise<Config> fetchRuntimeConfig() override { return Promise<Config>::resolved(config); }

private:
    const Config config;
};

}  // namespace

class LinkServices::GivenLogin : public GuestAuthProvider {
public:
    Promise<LoginResult> login(const std::optional<std::string>&, bool) override {
        // Reads the credentials at the time of the call, so they must be set before a login
        // begins.
        return Promise<LoginResult>::resolved(LoginResult::of(credentials));
    }
    AuthCredentials credentials;
};

LinkServices::LinkServices(std::string gameServerURL, std::vector<std::shared_ptr<AuthProvider>> networks)
    : givenLogin(makeOwner<GivenLogin>()), managers(createObject("Managers")) {
    registerGameTypes();
    managers->addComponent<EventBusRef>();
    managers->addComponent<EventHub>();
    managers->addComponent<SubscriptionNotifier>();
    managers->addComponent<AutoPromiseTimer>();
    managers->addComponent<WebSocketDefereredActionHandler>();
    // Must be there before the first `add()`, which registers with its instance.
    managers->addComponent<ServiceLocator>();

    // `add()` constructs a service before it registers it, so a constructor can find only the
    // services added above it. Keep the order when adding one.
    add<RuntimeConfigServiceApi, GivenRuntimeConfig>(std::move(gameServerURL));
    add<RequestServiceApi, RequestService>();
    // Has to happen before the auth service is made, as that gets the list as it is then. The
    // test's own networks come first.
    networks.push_back(givenLogin);
    // The callback only counts; no reload takes place.
    add<AuthServiceApi, AuthService>(
        AuthServiceSetupData{networks, "OldAuthState", [this](const auto&) { ++reloadsAsked; }});
    add<MaintenanceServiceApi, MaintenanceService>();
    add<ConnectionServiceApi, ConnectionService>();
    add<VantelServiceApi, VantelService>();
    add<GlobalDataServiceApi, GlobalDataService>();
    add<UserServiceApi, UserService>();

    subscribe<ServiceExceptionEvent>([this](const auto& event) { failures.push_back(event.failure); });
}

void LinkServices::signIn(std::optional<AuthCredentials> credentials) {
    AuthServiceApi& auth = service<AuthServiceApi>();
    // No credentials means signing out.
    if (!credentials) return auth.logout(true).done();
    givenLogin->credentials = std::move(*credentials);
    auth.login(SNID::ANONYMOUS_DEVICE).done();
}

void LinkServices::destroy() {
    // The services go first, while the locator still exists: it is a component of `managers`,
    // which is destroyed last. The `::` is needed because this method hides the free function of
    // the same name.
    ServiceLocator::instance()->destroyServices();
    FeatureService::destroy();
    ::destroy(managers.get());
}
