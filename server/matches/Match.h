// What all kinds of match share: their description, their tickets, who listens, and the road of actions and events. A
// kind keeps a document of its own under the match's id, and hears of subscriptions and actions as events.
#pragma once
#include <memory>
#include <string>

#include "engine/types/Described.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Transaction.h"

struct User;

namespace server {

struct Match {
    static void describe(TypeDescription<Match>& type);
    static constexpr const char* kind = "match";
    std::string id;
    MatchInfo info;

    // Null if he doesn't play in it.
    const MatchPlayerInfo* player(const std::string& userId) const {
        return firstWhere(info.players, &MatchPlayerInfo::userId, userId);
    }
};

// The caller now listens. What he is sent first is a snapshot, never a history.
struct MatchSubscribed {
    const Match& match;
};

// The caller acts for himself or for a computer player of the match.
struct MatchActionCame {
    const Match& match;
    std::shared_ptr<UserMatchAction> action;
    bool& isProcessed;
};

// Stores it under a new id, with a chat, and gives each person in it a ticket whose token is that id.
Match& openMatch(Transaction& tx, MatchInfo info);

// A session that has it gets the match's events.
inline std::string channelOfMatch(const std::string& matchId) { return "events:" + matchId; }
inline std::string matchOfChannel(const std::string& channel) { return channel.substr(channel.find(':') + 1); }

// Nobody aims and no ball rolls in less than half a second. It counts from the table's beginning: what was played
// during a cut comes all at once.
inline bool isTimeFor(int shots, Duration sinceBegin) { return sinceBegin >= Duration::fromSeconds(0.5) * shots; }

// Events that travel in one message.
class Batch {
public:
    Batch(Transaction& tx, std::string matchId, const char* topic = "match")
        : tx(tx), matchId(std::move(matchId)), topic(topic) {}

    template<class E>
    E& add() {
        const auto event = std::make_shared<E>();
        event->matchId = matchId;
        event->timestamp = tx.now();
        events.push_back(event);
        return *event;
    }
    // The event shares the action.
    void addAction(std::shared_ptr<UserMatchAction> action);
    // Only if he listens.
    void sendTo(const std::string& userId);

private:
    Transaction& tx;
    const std::string matchId;
    const char* const topic;
    MatchEvents events;
};

}  // namespace server
