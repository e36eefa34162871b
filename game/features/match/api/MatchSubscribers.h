// Who listens to the events of which match.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "game/core/collections/Collections.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchServiceApi.h"

class MatchSubscribers {
public:
    bool has(const std::string& matchId) const { return byMatch.contains(matchId); }

    // Returns whether he is the match's first.
    bool add(const std::string& matchId, const Owner& subscriber, MatchServiceApi::EventHandler handler) {
        const bool isFirst = !has(matchId);
        byMatch[matchId].push_back({&subscriber, std::move(handler)});
        return isFirst;
    }

    // Returns whether he was its last.
    bool remove(const std::string& matchId, const Owner& subscriber) {
        std::vector<Subscriber>* const subscribers = byMatch.find(matchId);
        if (!subscribers) return false;
        std::erase_if(*subscribers,
                      [&](const Subscriber& each) { return !each.owner || each.owner.get() == &subscriber; });
        return subscribers->empty() && byMatch.erase(matchId);
    }

    // Each subscriber gets the events of his match in one list.
    void deliver(const MatchEvents& events) const {
        OrderedMap<std::string, MatchEvents> grouped;
        for (const auto& event : events) grouped[event->matchId].push_back(event);
        for (const auto& [matchId, ownEvents] : grouped) {
            // A copy: subscribers come and go within a delivery.
            for (const Subscriber& subscriber : getOrDefault(byMatch, matchId))
                if (subscriber.owner) subscriber.handler(ownEvents);
        }
    }

private:
    struct Subscriber {
        Ref<const Owner> owner;
        MatchServiceApi::EventHandler handler;
    };
    OrderedMap<std::string, std::vector<Subscriber>> byMatch;
};
