// Between the server and the table of a tournament's round. The server's events come when the network brings them, and
// wait here until the driver is ready for them; each finished simulation is reported as a shot.
#pragma once
#include <deque>

#include "game/features/tournaments/api/TournamentMatchSession.h"
#include "game/features/tournaments/api/TournamentServiceApi.h"
#include "game/flow/modes/SoloGameModeDriver.h"

class TournamentGameManager;
class TournamentPoolEngineManagerAdapter;

class TournamentEventsProcessor : public SoloGameModeDriver {
public:
    static void describe(TypeDescription<TournamentEventsProcessor>& type);
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;

protected:
    // To the service's present play, of which what has happened so far is told again.
    void subscribeToEvents();
    void cleanup() override;

    // Takes the oldest that fits out of the queue; the others keep their order.
    template<class E>
    Task<std::shared_ptr<E>> waitForEvent(std::function<bool(const E&)> fits) {
        const auto isWanted = [&](const std::shared_ptr<TournamentMatchEvent>& event) {
            const auto* const known = dynamic_cast<const E*>(event.get());
            return known && fits(*known);
        };
        co_await waitUntil([&] { return std::ranges::any_of(queuedEvents, isWanted); });
        const auto found = std::ranges::find_if(queuedEvents, isWanted);
        const auto event = std::static_pointer_cast<E>(*found);
        queuedEvents.erase(found);
        co_return event;
    }
    virtual void onShotRefused() = 0;
    TournamentGameManager& tournamentGameManager() const;

    Ref<TournamentPoolEngineManagerAdapter> tournamentPoolEngineManager;
    std::shared_ptr<TournamentMatchSession> matchSession;  // as of the last event

private:
    void queue(std::shared_ptr<TournamentMatchEvent> event);

    std::deque<std::shared_ptr<TournamentMatchEvent>> queuedEvents;
};
