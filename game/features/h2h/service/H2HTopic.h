// The topic on which matches are made. One request for a match waits at a time.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"

struct JoinH2HMatchRequest;
struct JoinH2HMatchResponse;
struct MatchInfo;

class H2HTopic : public GameServerTopic {
public:
    explicit H2HTopic(ServerProxy& proxy) : GameServerTopic(proxy, "h2h") {}
    ~H2HTopic() override { abandonJoin(); }

    Promise<std::shared_ptr<MatchInfo>> joinMatch(std::shared_ptr<JoinH2HMatchRequest> request);
    // The join goes on waiting for the server's answer.
    void cancelMatch();
    // Rejects the join that waits, for when no answer can come any more.
    void abandonJoin();
    void rejectRematch(const std::string& matchId);

    bool handleApplicationMessage(const Message& message) override;

private:
    struct PendingJoin {
        std::string requestId;
        Promise<std::shared_ptr<MatchInfo>> promise;
    };

    void answerJoin(const JoinH2HMatchResponse& response);

    std::optional<PendingJoin> pendingJoin;
};
