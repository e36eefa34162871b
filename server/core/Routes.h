// Which function answers what. Each feature adds its lines once, at the start; every handler runs in a transaction.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/ClientCommand.h"
#include "server/core/Refusal.h"
#include "server/net/Host.h"

struct User;

namespace server {

class Transaction;

struct CommandRules {
    bool needsUser = true;
    bool isRemembered = true;  // so that a repeat gets the same result; never for a result that holds a secret
    std::size_t longestParams = 256 << 10;
    bool isForDevelopers = false;  // refused unless the server was started for them
};

// What a user sees of a topic that shows state.
struct TopicState {
    std::shared_ptr<ApplicationMessage> message;
    Instant nextEdge = Instant::latest();  // when time alone will change it
    Duration pause = {};                   // between pushes of what others change; he gets the newest state after it
};

class Routes {
public:
    template<class C>
    void command(typename C::Result (*handler)(Transaction&, const typename C::Params&), CommandRules rules = {}) {
        const bool resultRefuses = requires(typename C::Result result) { result.exception; };
        commands[nameOf<C>()] = {byJson(handler), rules, resultRefuses};
    }

    // A message that the client sends on a topic, after his login.
    template<class M>
    void message(void (*handler)(Transaction&, const M&)) {
        messages[nameOf<M>()] = [handler](Transaction& tx, std::string_view text) { handler(tx, read<M>(text)); };
    }

    // Over HTTP, in the envelope of the API. It has no caller.
    template<class R>
    void request(typename R::Result (*handler)(Transaction&, const typename R::Params&)) {
        requests[{R::isPost ? "POST" : "GET", R::path}] = byJson(handler);
    }

    // Anything else over HTTP, whose path begins so. HEAD counts as GET.
    using Page = std::function<Reply(Transaction&, const Query&)>;
    void page(std::string method, std::string pathStart, Page handler) {
        pages.push_back({std::move(method), std::move(pathStart), std::move(handler)});
    }

    // Computed at login, when a document of the user's id changed and at its next edge; pushed when its text differs.
    void topic(std::string name, TopicState (*state)(Transaction&, const User&)) {
        topics.push_back({std::move(name), state, true});
    }
    // One that is the same for all users of whom `viewOf` says the same: once for each such view, and only at login, at
    // its edges and when his view has changed.
    using StateOf = std::function<TopicState(Transaction&, const User&)>;
    using ViewOf = std::string (*)(Transaction&, const User&);
    void topic(std::string name, StateOf state, ViewOf viewOf);
    // One that follows from the time alone: only at login and at its edges, and once for all users.
    void topic(std::string name, TopicState (*state)(Transaction&));

    // For a stored document whose `due` has come; that is cleared before the call.
    template<class D>
    void due(void (*handler)(Transaction&, D&)) {
        dues[D::kind] = [handler](auto& tx, const std::string& id) {
            D& document = need(tx.template find<D>(id));
            document.due.reset();
            handler(tx, document);
        };
    }

    template<class E>
    void on(void (*listener)(Transaction&, const E&)) {
        listeners.emplace(
            typeid(E), [listener](Transaction& tx, const void* event) { listener(tx, *static_cast<const E*>(event)); });
    }

private:
    friend class Server;
    friend class Transaction;

    using Handler = std::function<std::string(Transaction&, std::string_view params)>;
    struct Command {
        Handler handler;
        CommandRules rules;
        bool resultRefuses = false;  // it has an `exception` of its own
    };
    struct Topic {
        std::string name;
        StateOf state;
        bool dependsOnUser = false;
        ViewOf viewOf = nullptr;
    };
    struct PageRoute {
        std::string method, pathStart;
        Page handler;
    };

    template<class T>
    static std::string nameOf() {
        return std::string(SerializableClientCommand::nameOf(typeid(T)));
    }
    template<class T>
    static T read(std::string_view text) try {
        return fromJson<T>(text.empty() ? "{}" : text);
    } catch (const JsonException& failure) {
        const std::string place = failure.path().substr(0, 100);
        throw Refusal("INVALID_REQUEST", "Can't read " + (place.empty() ? "the request" : place));
    }
    template<class Result, class Params>
    static Handler byJson(Result (*handler)(Transaction&, const Params&)) {
        return
            [handler](Transaction& tx, std::string_view params) { return toJson(handler(tx, read<Params>(params))); };
    }

    std::map<std::string, Command> commands;
    std::map<std::string, std::function<void(Transaction&, std::string_view)>> messages;
    std::map<std::pair<std::string, std::string>, Handler> requests;
    std::vector<PageRoute> pages;
    std::vector<Topic> topics;
    std::map<std::string, std::function<void(Transaction&, const std::string& id)>> dues;
    std::multimap<std::type_index, std::function<void(Transaction&, const void*)>> listeners;
};

}  // namespace server
