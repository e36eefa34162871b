/*
 * Takes in what reaches the server and runs the matching route in a transaction. Socket messages
 * enter at `handle`, and commands go on through `runCommand` and `carryOut`; HTTP enters at
 * `answer`; what time alone brings is done by `advance`, which returns how long the caller may
 * wait before the next round. `attempt` stands around this work and turns exceptions into
 * refusals, so one failed request doesn't stop the others. They share a clock that is kept from
 * running backwards.
 */
#include "server/core/Server.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/Guid.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/Envelopes.h"
#include "server/core/Identities.h"

namespace server {

namespace {

// Also how long chat lines are kept.
const Duration keptForRepeats = Duration::fromDays(30);
const Duration pauseAfterFailure = Duration::fromMinutes(1);
constexpr std::size_t longestId = 100;
constexpr int mostAtOnce = 2;  // of the users whose topics change, and of due documents; then callers get their turn

// Others get parts of what a client sends, inside of further records, and no reader takes more than 200 levels.
void requireShallow(std::string_view sent) {
    // The 100 arrays around it use up half of the 200 levels, which leaves 100 for the client.
    // Empty text passes, as an empty array remains.
    const std::string inside = std::string(100, '[').append(sent).append(100, ']');
    require(tryFromJson<RawJson>(inside).has_value(), "INVALID_REQUEST");
}

}  // namespace

// What has to be known of a message before its route reads it.
struct IncomingMessage {
    struct Command {
        std::string type, id;
        // Left unread, because only the command's route knows the type of its parameters.
        RawJson params;

        static void describe(TypeDescription<Command>& type) {
            type.field("type", &Command::type).field("id", &Command::id).field("params", &Command::params);
        }
    };
    std::string type, id;
    Command command;

    static void describe(TypeDescription<IncomingMessage>& type) {
        type.field("type", &IncomingMessage::type)
            .field("id", &IncomingMessage::id)
            .field("command", &IncomingMessage::command);
    }
};

void Routes::topic(std::string name, StateOf state, ViewOf viewOf) {
    // Behind a pointer, so that copies of the function below share one cache.
    const auto current = std::make_shared<std::map<std::string, TopicState>>();
    const auto shared = [state = std::move(state), viewOf, current](Transaction& tx, const User& user) {
        // Views whose edge has come are dropped, so the next lines compute them afresh.
        std::erase_if(*current, [&](const auto& view) { return tx.now() >= view.second.nextEdge; });
        TopicState& own = (*current)[viewOf(tx, user)];
        // Computed with whichever user comes first and then given to all of the same view, so the
        // state may depend on nothing of him but that view.
        if (!own.message) own = state(tx, user);
        return own;
    };
    topics.push_back({std::move(name), shared, false, viewOf});
}

void Routes::topic(std::string name, TopicState (*state)(Transaction&)) {
    // All users have the same view here, so one cached state serves them all.
    topic(
        std::move(name), [state](Transaction& tx, const User&) { return state(tx); },
        [](Transaction&, const User&) { return std::string(); });
}

Server::Server(ServerSettings given, const Features& addRoutes)
    : settings(std::move(given)), content(settings.contentFolder), database(settings.databaseFile) {
    if (settings.seed) random.seed(*settings.seed);
    // The routes come before the first transaction, or no feature would hear `ServerStarted`.
    addRoutes(routes, content, settings);
    // The newest time in the documents is the last known sign of life, and the clock goes on from
    // there even if the system's clock is behind it. A new database gives 0, the start of 1970.
    latestTime = instantOf(database.row("SELECT max(written) FROM documents")->number(0));
    steadyStart = latestTime - settings.steadyClock();
    transact([downSince = latestTime](Transaction& tx) { tx.raise(ServerStarted{downSince}); });
}

// A clock that was behind may be put right at any time, and then it counts again.
Instant Server::now() {
    const Instant time = settings.clock() + settings.later;
    const Duration steady = settings.steadyClock();
    // The start only moves forward. With a start of 100 s and 10 s on the steady clock it is 110
    // s; a system clock at 105 s would mean a start of 95 s and is ignored, one at 120 s moves the
    // start to 110 s.
    steadyStart = std::max(steadyStart, time - steady);
    // Cut to whole microseconds, as the database stores them, so that a time compares equal after
    // it was read back.
    return latestTime = instantOf(microsecondsOf(steadyStart + steady));
}

void Server::transact(const std::function<void(Transaction&)>& work, Session* caller) {
    Transaction tx(world(), now(), caller);
    work(tx);
    // Not reached if the work throws; then its changes are taken back.
    tx.commit();
}

std::optional<Refusal> Server::attempt(std::string_view what, const std::function<void()>& work) {
    try {
        work();
        // No refusal means success.
        return std::nullopt;
    } catch (const Refusal& refusal) {
        // Must be caught before the general case: a refusal is an expected answer, so it is passed
        // on as it is and not logged.
        return refusal;
    } catch (const std::exception& failure) {
        logError("The server failed at " + std::string(what) + ": " + failure.what());
        // The details stay in the log, and the client gets only the code.
        return Refusal("INTERNAL_ERROR");
    }
}

void Server::signIn(Session& session, const Query& opening, bool mayCreate) {
    const std::optional<AuthCredentials> credentials = credentialsIn(opening);
    if (!credentials) return;
    // A failure closes the socket. A session without a user would make the client forget its login.
    const std::optional<Refusal> failure = attempt("a sign-in", [&] {
        transact([&](Transaction& tx) {
            const std::optional<NetworkIdentity> identity = provenIdentity(tx, *credentials);
            // Neither missing nor unproven credentials are an error: the session just has no user,
            // and commands that need one are refused.
            if (!identity) return;
            session.identity = *identity;
            session.userId = ownerOf(tx, *identity).value_or("");
            if (!session.userId.empty() || !mayCreate) return;
            // Account and link are made in one transaction, so a failure leaves no account that
            // nobody can sign in to.
            session.userId = tx.addUser().id;
            linkIdentity(tx, *identity, session.userId);
        });
    });
    if (failure) throw *failure;
}

void Server::presenceChanged(const std::string& userId, Presence presence, Duration silence) {
    attempt("a change of presence", [&] {
        // The silence is taken off the present time, which gives the moment when the user was last
        // heard of.
        transact([&](Transaction& tx) { tx.raise(PresenceChanged{userId, presence, tx.now() - silence}); });
    });
}

void Server::handle(Session& session, std::string_view text) {
    const std::optional<Refusal> refusal = attempt("a message", [&] {
        const auto message = Routes::read<Message>(text);
        require(message.id.size() <= longestId && message.command.id.size() <= longestId, "INVALID_REQUEST");
        // Commands report their own refusals in their answer, so none comes back to be sent a
        // second time below.
        if (message.type == "ClientCommandRequest") return runCommand(session, message);
        const auto route = routes.messages.find(message.type);
        require(route != routes.messages.end(), "NOT_IMPLEMENTED");
        // Asked before the login, so that a replaced session learns the real reason.
        require(!session.isReplaced, "INVALID_SESSION_ID");
        require(session.isLoggedIn, "NOT_SIGNED_IN");
        require(text.size() <= CommandRules().longestParams, "TOO_LARGE");
        requireShallow(text);
        transact([&](Transaction& tx) { route->second(tx, text); }, &session);
    });
    if (refusal) sessions.sendError(session, *refusal);
}

void Server::runCommand(Session& session, const Message& request) {
    ClientCommandResponse answer;
    answer.id = newGuid();
    answer.commandMessageId = request.id;
    // Stays false until the route is found; earlier refusals go into the answer's own `exception`.
    bool resultRefuses = false;
    const std::optional<Refusal> refusal = attempt(request.command.type, [&] {
        const auto found = routes.commands.find(request.command.type);
        // On a server that isn't for developers their commands look as if they didn't exist.
        const bool isServed =
            found != routes.commands.end() && (settings.servesDevelopers || !found->second.rules.isForDevelopers);
        require(isServed, "NOT_IMPLEMENTED");
        const Routes::Command& route = found->second;
        require(!session.isReplaced, "INVALID_SESSION_ID");
        require(!route.rules.needsUser || !session.userId.empty(), "NOT_SIGNED_IN");
        resultRefuses = route.resultRefuses;
        require(request.command.params.text.size() <= route.rules.longestParams, "TOO_LARGE");
        requireShallow(request.command.params.text);
        carryOut(session, request, route, answer);
    });
    // After a success the answer was already handed to the commit in `carryOut`.
    if (!refusal) return;
    // The work may have filled parts of the answer before it failed, so they are emptied or
    // replaced.
    answer.sideband = {};
    answer.result.text = resultRefuses ? R"({"exception":)" + toJson(refusal->record()) + "}" : "";
    if (!resultRefuses) answer.exception = refusal->record();
    sessions.send(session, toJson(answer));
}

void Server::carryOut(Session& session, const Message& request, const Routes::Command& route,
                      ClientCommandResponse& answer) {
    const Message::Command& command = request.command;
    Transaction tx(world(), now(), &session);
    const auto earlier =
        database.row("SELECT result FROM answers WHERE user = ? AND commandId = ?", {session.userId, command.id});
    // A repeated command gets the stored result and its handler doesn't run again, so a client
    // that missed the answer can ask twice without, say, paying twice.
    answer.result.text = earlier ? earlier->text(0) : route.handler(tx, command.params.text);
    // An empty id stands for a result that is not to be remembered.
    tx.commit(&answer, route.rules.isRemembered ? command.id : "");
}

Reply Server::answer(const Query& query) {
    const std::string method = query.method == "HEAD" ? "GET" : query.method;
    const auto request = routes.requests.find({method, std::string(query.path())});
    if (request != routes.requests.end()) return answerRequest(request->second, query);

    Reply reply{.status = 404};
    // The first match wins in the order of registration, so a page for "/a/b" must be added before
    // one for "/a".
    const auto page = std::ranges::find_if(routes.pages, [&](const Routes::PageRoute& route) {
        return route.method == method && query.path().starts_with(route.pathStart);
    });
    if (page == routes.pages.end()) return reply;
    const std::optional<Refusal> refusal =
        attempt(page->pathStart, [&] { transact([&](Transaction& tx) { reply = page->handler(tx, query); }); });
    if (!refusal) return reply;
    const std::string code = refusal->record().errorCode;
    // The body is just the code; codes other than these two count as the caller's mistake.
    return {.status = code == "NOT_FOUND" ? 404 : code == "INTERNAL_ERROR" ? 500 : 400, .body = code};
}

Reply Server::answerRequest(const Routes::Handler& handler, const Query& query) {
    ServiceResponse response;
    response.serverTime = now();
    const std::optional<Refusal> refusal = attempt(query.path(), [&] {
        transact([&](Transaction& tx) {
            tx.callerAddress = query.callerAddress;
            response.result.text = handler(tx, query.body);
        });
    });
    if (refusal) {
        response.result = {};
        response.exception = refusal->record();
    }
    // Always status 200, since a refusal travels inside the envelope.
    return {200, "application/json", withOrigin(toJson(response), originOf(query))};
}

Duration Server::advance() {
    sessions.expire();
    Instant next = now() + Duration::fromSeconds(1);  // often enough for what expires
    int refreshed = 0;
    for (Session* session : sessions.connected()) {  // who comes back is due at once
        // With three sessions due, the third keeps its past edge, so the wait comes out as zero
        // and its turn is in the next round.
        if (session->nextEdge <= latestTime && refreshed++ < mostAtOnce) {
            // Cleared before the work, so that a refresh that fails isn't tried again in every
            // round.
            session->nextEdge = Instant::latest();
            attempt("a user's topics", [&] { transact([&](Transaction& tx) { tx.refresh(session->userId); }); });
        }
        next = std::min(next, session->nextEdge);
    }
    attempt("its timers", [&] {
        if (latestTime >= nextTidying) tidyUp();
        runDueDocuments();
        next = std::min(next, firstDue(database));
    });
    // The work above took time, so the next moment may have passed already; the wait is never
    // negative.
    return std::max(next - now(), Duration());
}

void Server::runDueDocuments() {
    for (int count = 0; count < mostAtOnce; ++count) {
        // Asked anew for each document, as the handler before may have changed what is due.
        const auto due =
            database.row("SELECT kind, id FROM documents WHERE due <= ? ORDER BY due LIMIT 1", {microsecondsOf(now())});
        if (!due) return;
        const std::string& kind = due->text(0);
        const std::string& id = due->text(1);
        // A kind without a handler throws at `at` and is put off like any other failure.
        if (!attempt("the due " + kind, [&] { transact([&](Transaction& tx) { routes.dues.at(kind)(tx, id); }); }))
            continue;
        // The failed transaction also took back the clearing of `due`. Without this delay the same
        // document would stay first in line and hold up those behind it.
        database.run("UPDATE documents SET due = ? WHERE kind = ? AND id = ?",
                     {microsecondsOf(now() + pauseAfterFailure), kind, id});
    }
}

void Server::tidyUp() {
    // Set first, so a failed tidying waits a day as well.
    nextTidying = latestTime + Duration::fromDays(1);
    const std::int64_t oldest = microsecondsOf(latestTime - keptForRepeats);
    // A command repeated after this is carried out again as a new one.
    database.run("DELETE FROM answers WHERE written < ?", {oldest});
    database.run("DELETE FROM chat WHERE written < ?", {oldest});
}

}  // namespace server
