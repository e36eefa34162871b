// The game server. It has no thread and no socket of its own: it takes requests and frames, and is told to advance.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/base/Random.h"
#include "engine/data/Instant.h"
#include "server/catalogue/Catalogue.h"
#include "server/core/Database.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/ServerSettings.h"
#include "server/core/Sessions.h"
#include "server/core/Transaction.h"
#include "server/net/Host.h"

struct ClientCommandResponse;

namespace server {

struct IncomingMessage;

class Server final : public Host, private Sessions::Listener {
public:
    using Features = std::function<void(Routes&, const Catalogue&, const ServerSettings&)>;
    // Throws, in one sentence, for a catalogue or a database that it can't use.
    Server(ServerSettings settings, const Features& addRoutes);

    Reply answer(const Query& query) override;
    void opened(Socket& socket, const Query& opening) override { sessions.opened(socket, opening); }
    void received(Socket& socket, std::string_view frame) override { sessions.received(socket, frame); }
    void closed(Socket& socket) override { sessions.closed(socket); }
    Duration advance() override;

    // Never runs back, not even from one start to the next.
    Instant now() override;
    const Catalogue& catalogue() const { return content; }
    // What the work throws is passed on, and nothing has happened.
    void transact(const std::function<void(Transaction&)>& work, Session* caller = nullptr);

private:
    using Message = IncomingMessage;

    void signIn(Session& session, const Query& opening, bool mayCreate) override;
    void handle(Session& session, std::string_view text) override;
    void presenceChanged(const std::string& userId, Presence presence, Duration silence) override;

    void runCommand(Session& session, const Message& request);
    void carryOut(Session& session, const Message& request, const Routes::Command& route,
                  ClientCommandResponse& answer);
    Reply answerRequest(const Routes::Handler& handler, const Query& query);
    void runDueDocuments();
    void tidyUp();
    // What the work threw, as it may be told; failures of the server itself go to the log.
    std::optional<Refusal> attempt(std::string_view what, const std::function<void()>& work);
    World world() { return {settings, content, routes, database, sessions, random, idsMade}; }

    const ServerSettings settings;
    const Catalogue content;
    Routes routes;
    Database database;
    Sessions sessions{*this};
    Random random;
    int idsMade = 0;
    Instant steadyStart;  // the server's time when the steady clock stood at zero
    Instant latestTime, nextTidying;
};

}  // namespace server
