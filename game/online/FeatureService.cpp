/*
 * Ties a service to the event hub for as long as the service lives. Handlers are wrapped so that
 * they get the user or the data instead of the event, and publications are kept in a list and
 * found again by event type. Sideband handlers share a single hub subscription.
 */
#include "game/online/FeatureService.h"

#include "game/core/text/ClassName.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/SidebandDataUpdatedEvent.h"

// The hub takes a publisher whose life has ended for withdrawn.
void FeatureService::destroy() {
    endLife();
    // Comes after the end of life: `publish` and `republish` test `isAlive` first, so they return
    // before `publicationOf` could throw on the emptied list.
    publications.clear();
}

void FeatureService::onLogin(std::function<void(User&)> handler) {
    subscribe<UserLoginEvent>([handler = std::move(handler)](const UserLoginEvent& event) { handler(*event.user); });
}

void FeatureService::onGameData(std::function<void(const GlobalGameData&)> handler) {
    subscribe<GlobalDataServiceApi::DataUpdatedEvent>([handler = std::move(handler)](const auto& event) {
        if (event.data) handler(*event.data);
    });
}

void FeatureService::onSideband(std::function<void(User&, const SidebandData&)> handler) {
    // The first handler makes the list one long and subscribes; a second makes it two and returns
    // early, because the hub takes one subscription for each event type.
    sidebandHandlers.push_back(std::move(handler));
    if (sidebandHandlers.size() > 1) return;
    subscribe<SidebandDataUpdatedEvent>([this](const SidebandDataUpdatedEvent& event) {
        const std::shared_ptr<User> user = currentUser();
        if (!user || !event.sideband) return;
        for (const auto& handle : sidebandHandlers) handle(*user, *event.sideband);
    });
}

void FeatureService::after(Duration delay, std::function<void()> action) {
    const Task<> wait = seconds(static_cast<float>(delay.totalSeconds()), TimeKind::unscaled, lifeToken());
    wait.toPromise().done(*this, std::move(action));
}

std::shared_ptr<Owner> FeatureService::publicationOf(const std::type_info& event) const {
    for (const auto& [type, publication] : publications)
        if (type == event) return publication;
    throw Exception(shortClassName(typeid(*this)) + " hasn't said that it publishes " + shortClassName(event));
}
