// One step of the server: all of it happens or none. Handlers change documents in place and queue messages; the commit
// stores what differs, and only then does anything leave.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Random.h"
#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "game/online/models/User.h"
#include "game/online/net/ApplicationMessage.h"
#include "server/catalogue/Catalogue.h"
#include "server/core/Database.h"
#include "server/core/Refusal.h"
#include "server/core/ServerSettings.h"
#include "server/core/Sessions.h"

struct ClientCommandResponse;

namespace server {

class Routes;

// What outlives a transaction.
struct World {
    const ServerSettings& settings;
    const Catalogue& catalogue;
    const Routes& routes;
    Database& database;
    Sessions& sessions;
    Random& random;
    int& idsMade;
};

struct DocumentForm {
    const ValueType& type;
    std::shared_ptr<void> (*make)();
    std::optional<Instant> (*due)(const void*);
};
template<class D>
constexpr DocumentForm documentForm{valueType<D>(), []() -> std::shared_ptr<void> { return std::make_shared<D>(); },
                                    []([[maybe_unused]] const void* value) -> std::optional<Instant> {
                                        if constexpr (requires { &D::due; }) return static_cast<const D*>(value)->due;
                                        return std::nullopt;
                                    }};
// That of each kind, so that a test can make a document of it and read all that an earlier server has left.
std::map<std::string, DocumentForm>& documentForms();
template<class D>
inline const bool isListed = documentForms().emplace(D::kind, documentForm<D>).second;

class Transaction {
public:
    Transaction(const World& world, Instant now, Session* caller);
    Transaction(const Transaction&) = delete;
    ~Transaction();

    std::string callerAddress;  // of who asks by HTTP

    Instant now() const { return time; }
    const ServerSettings& settings() const { return world.settings; }
    const Catalogue& catalogue() const { return world.catalogue; }
    Database& database() { return world.database; }
    Random& random() { return world.random; }
    // For a new record. Racks follow from the ids of matches, so a server with a seed makes the same ones again; else
    // nobody can guess them.
    std::string newId();

    // The caller; these refuse where there is none.
    Session& session() { return need(caller, "NOT_SIGNED_IN"); }
    const std::string& userId() { return session().userId; }
    User& user() { return user(userId()); }

    // Computer players aren't stored: `Population` knows them. Whose record can't be read isn't there for others.
    User* findUser(const std::string& id);
    User& user(const std::string& id) { return need(findUser(id), "UNKNOWN_USER"); }
    User& addUser();
    // With his identities, pictures and all documents of his id.
    void deleteUser(const std::string& id);

    // A document is a described record with a `static constexpr const char* kind`, an `id`, and perhaps an optional
    // instant `due`. What only the server knows of a user is a document of his id. References last as long as the
    // transaction.
    template<class D>
    D* find(const std::string& id) {
        return static_cast<D*>(load(D::kind, id, formOf<D>()).value.get());
    }
    template<class D>
    D& open(const std::string& id) {
        Document& document = load(D::kind, id, formOf<D>());
        if (!document.value) document.value = std::make_shared<D>();
        D& value = *static_cast<D*>(document.value.get());
        value.id = id;
        return value;
    }
    template<class D>
    void remove(const D& value) {
        discard(load(D::kind, value.id, formOf<D>()));
    }
    // False, with a line in the log, when a document of that id can't be read: of that kind, or of any.
    bool canRead(const std::string& id, std::string_view kind = {});
    // The ids of documents that were stored before this transaction, oldest first.
    std::vector<std::string> idsOf(std::string_view kind);

    template<class E>
    void raise(const E& event) {
        raise(typeid(E), &event);
    }

    // The session of a user who is logged in, even if it is cut; null otherwise.
    Session* sessionOf(const std::string& userId);
    bool isOnline(const std::string& userId);
    std::vector<std::string> loggedInUsers();  // also those who are cut
    // Who has no session misses it.
    void send(const std::string& userId, std::string topic, ApplicationMessage& message);
    // To all whose session has this channel.
    void publish(const std::string& channel, std::string topic, ApplicationMessage& message);
    // Computes his topics anew, though no document of his id has changed.
    void refresh(const std::string& userId) { refreshed.insert(userId); }
    // If he is online then, he is loaded at that time and catches up. To be said whenever he is loaded.
    void wakeAt(const std::string& userId, Instant edge);
    // The caller gets the whole user with this answer, and only changes from now on.
    void logIn();

    // The answer goes to the caller; under `commandId` it is kept for a repeat, if anything was written.
    void commit(ClientCommandResponse* answer = nullptr, const std::string& commandId = "");

private:
    struct Document {
        DocumentForm form;
        std::optional<std::string> stored = {};
        std::shared_ptr<void> value = {};
        std::optional<std::size_t> comparedAfter = {};  // so many users had caught up when it was last stored
    };
    struct Letter {
        Session* to;
        std::string text;
    };

    template<class D>
    static const DocumentForm& formOf() {
        if constexpr (requires { D::kind; }) static_cast<void>(isListed<D>);
        return documentForm<D>;
    }
    Document& load(const std::string& kind, const std::string& id, const DocumentForm& form);
    void discard(Document& document);
    void raise(std::type_index type, const void* event);
    void storeChanges();
    void deriveTopics(const std::string& userId, std::vector<Letter>& letters);
    void deriveSideband(const std::string& userId, ClientCommandResponse* answer, std::vector<Letter>& letters);

    const World world;
    const Instant time;
    Session* const caller;
    const std::int64_t changesAtStart;
    bool isLogin = false;
    std::map<std::pair<std::string, std::string>, Document> documents;
    std::vector<std::shared_ptr<void>> discarded;
    std::map<std::string, std::string> usersAsLoaded;
    std::set<std::string> refreshed, deleted;
    std::map<Session*, std::map<std::string, PushedTopic>> pushedTopics;
    std::vector<Letter> queued;
};

// As the database keeps times.
std::int64_t microsecondsOf(Instant time);
Instant instantOf(std::int64_t microseconds);
// When the next stored document falls due. Whatever fell due before is done.
Instant firstDue(Database& database);

}  // namespace server
