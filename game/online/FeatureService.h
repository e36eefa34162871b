// What all services have in common. A service says in its constructor what it publishes and what it listens to;
// `destroy` ends all of it, with every handler that still waits. Made by `makeOwner`.
//
//     GiftService::GiftService() {
//         publishesOfUser<GiftsEvent>([](User& user) { return GiftsEvent{{}, user.giftUserData}; });
//         onSideband(&SidebandData::giftUserData, [this](User& user, const auto& gifts) {
//             user.giftUserData = gifts;
//             republish<GiftsEvent>();
//         });
//     }
#pragma once
#include <optional>
#include <typeindex>

#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/online/Current.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/ServerProxy.h"

struct SidebandData;

class FeatureService : public Owner, public ServiceLocator::IDestroy {
public:
    // A service with more to let go of overrides it, and calls this one.
    void destroy() override;

protected:
    // ---- the others ----

    // Throws when there is none. Asked at the moment of need, so the order of building hardly matters.
    template<class C>
    static Promise<typename C::Result> runCommand(C command) {
        return service<ConnectionServiceApi>().runCommand(std::move(command));
    }
    template<class Topic>
    static Topic& topic() {
        return service<ConnectionServiceApi>().serverProxy().getTopic<Topic>();
    }

    // ---- publishing: each of these four makes the service the one publisher of E. They differ in what a late
    // subscriber is told. ----

    // What `howThingsStand` gives: an event, an optional one or a vector of them.
    template<class E, class F>
    void publishes(F howThingsStand) {
        addPublication<E>().howThingsStand = [howThingsStand = std::move(howThingsStand)] {
            return asEvents<E>(howThingsStand());
        };
    }
    // The same of the user; nothing before the login.
    template<class E, class F>
    void publishesOfUser(F howThingsStand) {
        publishes<E>([howThingsStand = std::move(howThingsStand)] {
            const std::shared_ptr<User> user = currentUser();
            return user ? asEvents<E>(howThingsStand(*user)) : std::vector<E>();
        });
    }
    // The event that was published last, if there was one.
    template<class E>
    void publishesLatest() {
        addPublication<E>().keepsLatest = true;
    }
    // Nothing.
    template<class E>
    void publishes() {
        addPublication<E>();
    }

    // Delivered by the hub, later in the frame or in the next one; dropped after `destroy`.
    template<class E>
    void publish(E event) {
        if (isAlive()) publication<E>()->publish(std::move(event));
    }
    // Tells all subscribers what a late one would be told.
    template<class E>
    void republish() {
        if (!isAlive()) return;
        for (E& event : publication<E>()->generateInitialStateEvents(nullptr)) publish(std::move(event));
    }
    // On the bus: delivered inside this call, and never replayed.
    template<class E>
    static void announce(const E& event) {
        if (auto* const bus = EventBusRef::instance()) bus->eventBus().publish(event);
    }

    // ---- listening ----

    // To the hub, once for each type of event; or to the bus where E is no `EventHubEvent`.
    template<class E>
    void subscribe(std::function<void(const E&)> handler) {
        if constexpr (std::is_base_of_v<EventHubEvent, E>) {
            EventHub::instance()->subscribe<E>(*this, std::move(handler));
        } else {
            EventBusRef::instance()->eventBus().subscribe<E>(*this, std::move(handler));
        }
    }
    void onLogin(std::function<void(User&)> handler);
    void onGameData(std::function<void(const GlobalGameData&)> handler);  // whenever a new one has come

    // For all sideband data that comes while there is a user. Several handlers run in the order in which they were
    // given.
    void onSideband(std::function<void(User&, const SidebandData&)> handler);
    // Only when this slice is there. The handler gets the user, and the slice's pointer or the value of its optional.
    template<class Slice, class F>
    void onSideband(Slice SidebandData::* slice, F handler) {
        onSideband([slice, handler = std::move(handler)](User& user, const SidebandData& sideband) {
            const Slice& given = sideband.*slice;
            if (!given) return;
            if constexpr (requires { given.has_value(); }) {
                handler(user, *given);
            } else {
                handler(user, given);
            }
        });
    }
    // For the messages of class M that the server pushes on that topic. The connection service must be there.
    template<class Topic, class M, class F>
    void onPush(F handler) {
        topic<Topic>().template on<M>(*this, std::move(handler));
    }

    // ---- waiting ----

    // For the loaders of caches: `promise` gets what `convert` makes of the answer, or the failure of either.
    template<class V, class Answer, class F>
    void settle(Promise<V> promise, const Promise<Answer>& answer, F convert) {
        answer.then(*this, std::move(convert))
            .done(
                *this, [promise](const V& value) { promise.resolve(value); },
                [promise](std::exception_ptr failure) { promise.reject(failure); });
    }
    // Runs in the first frame after so much real time, unless the service has ended.
    void after(Duration delay, std::function<void()> action);

private:
    template<class E>
    class Publication;

    template<class E, class Given>
    static std::vector<E> asEvents(Given given) {
        if constexpr (std::is_same_v<Given, std::vector<E>>) {
            return given;
        } else {
            std::optional<E> event = std::move(given);
            return event ? std::vector<E>{std::move(*event)} : std::vector<E>();
        }
    }
    template<class E>
    Publication<E>& addPublication() {
        const auto added = makeOwner<Publication<E>>();
        added->channel = EventHub::instance()->registerPublisher<E>(*added);
        publications.emplace_back(typeid(E), added);
        return *added;
    }
    template<class E>
    std::shared_ptr<Publication<E>> publication() const {
        return std::static_pointer_cast<Publication<E>>(publicationOf(typeid(E)));
    }
    std::shared_ptr<Owner> publicationOf(const std::type_info& event) const;

    std::vector<std::pair<std::type_index, std::shared_ptr<Owner>>> publications;
    std::vector<std::function<void(User&, const SidebandData&)>> sidebandHandlers;
};

template<class E>
class FeatureService::Publication final : public Owner, public EventHubPublisher<E> {
public:
    void publish(E event) {
        if (keepsLatest) latest = std::vector<E>{event};
        channel->publishEvent(std::move(event));
    }
    std::vector<E> generateInitialStateEvents(const E*) override { return howThingsStand ? howThingsStand() : latest; }

    std::shared_ptr<EventHubChannel<E>> channel;
    std::function<std::vector<E>()> howThingsStand;
    bool keepsLatest = false;
    std::vector<E> latest;
};
