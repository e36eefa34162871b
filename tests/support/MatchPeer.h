// A peer at a head-to-head table: joins, acts, and tells the events that he got as one line.
#pragma once
#include <string>

#include "engine/base/Exception.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/online/models/ModelEnums.h"
#include "tests/support/Peer.h"
#include "tests/support/TestServer.h"

class MatchPeer : public Peer {
public:
    explicit MatchPeer(Peer peer) : Peer(std::move(peer)) {}

    void join(const std::string& matchConfigId = "eightball-1", CurrencyType currency = CurrencyType::Virtual,
              const std::string& checkpointChallengeId = "");
    void joinLobby(const std::string& lobbyId);
    void askRematch();
    // "match", the code of a refusal, or "waiting". A match becomes his `info`.
    std::string response();
    // Subscribes, and says that the table is loaded.
    void sitDown();

    template<class A>
    A action(int shotIndex = 0, const std::string& userId = "") {
        A made;
        made.userId = userId.empty() ? id() : userId;
        made.matchId = info.id;
        if constexpr (requires { made.shotIndex; }) made.shotIndex = shotIndex;
        return made;
    }
    // Its balls roll for 2 s. Who goes on has pocketed one.
    H2HUserShotTakenAction shot(int shotIndex, H2HShotResult result, const std::string& userId = "");
    template<class A>
    bool act(const A& action) {
        return run<ProcessUserMatchActionCommand>({std::make_shared<A>(action)}).processed;
    }

    // Since the last call: "shot done | input(other 0 hand)". Messages are divided by "|". What he is told of his own
    // connection is left out.
    std::string events();
    // The last of them.
    template<class E>
    const E& last() const {
        for (auto event = seen.rbegin(); event != seen.rend(); ++event) {
            if (const auto* found = dynamic_cast<const E*>(event->get())) return *found;
        }
        throw Exception("No such event has come.");
    }

    MatchInfo info;

private:
    void sendJoin(JoinH2HMatchRequest request);
    std::string wordFor(const MatchEvent& event) const;

    MatchEvents seen;
};
