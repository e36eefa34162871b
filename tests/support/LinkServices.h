// The hub, the link, the global data and the user service without boot and screens: the ground on which a test puts the
// service that it is about. The test gives the credentials, or sign-in networks of its choice.
#pragma once
#include "game/online/FeatureService.h"
#include "game/online/accounts/AuthCredentials.h"

class AuthProvider;

class LinkServices : public FeatureService {
public:
    // The runtime configuration names this server without being fetched.
    explicit LinkServices(std::string gameServerURL = "http://server.test",
                          std::vector<std::shared_ptr<AuthProvider>> networks = {});

    template<class Api, class Service, class... A>
    Service& add(A&&... arguments) {
        const auto made = makeOwner<Service>(std::forward<A>(arguments)...);
        ServiceLocator::instance()->registerService<Api>(made);
        return *made;
    }
    using FeatureService::runCommand;
    using FeatureService::subscribe;
    using FeatureService::topic;

    void signIn(std::optional<AuthCredentials> credentials);  // the connection opens with the next frames
    void destroy() override;  // as a reload does; the next ones can be made a frame later

    std::vector<std::exception_ptr> failures;  // that would have been shown to the player

    int reloadsAsked = 0;  // by the auth service

private:
    class GivenLogin;
    const std::shared_ptr<GivenLogin> givenLogin;
    Ref<Object> managers;
};
