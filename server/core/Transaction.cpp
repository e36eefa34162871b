/*
 * Carries one step of the server from BEGIN to COMMIT. Documents are read from the database when
 * first asked for and kept in a map, so that handlers share and change the same objects. The
 * commit compares each with its stored text, writes what differs, and derives the topics and
 * sidebands of users who have a session. Deriving may load further users, whose listeners change
 * more documents, so storing and deriving alternate until nobody is left. Letters wait in lists
 * until COMMIT has succeeded; if anything throws before it, the destructor rolls back and they are
 * never sent.
 */
#include "server/core/Transaction.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Digest.h"
#include "engine/data/Guid.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/net/Envelopes.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/core/Sideband.h"

namespace server {

namespace {

constexpr const char* userKind = "user";

std::string letterText(ApplicationMessage& message, std::string topic) {
    message.id = newGuid();
    message.topic = std::move(topic);
    return toJson(message);
}

std::vector<std::string> firstColumn(const std::vector<Database::Row>& rows) {
    std::vector<std::string> texts;
    for (const Database::Row& row : rows) texts.push_back(row.text(0));
    return texts;
}

}  // namespace

// Ticks are tenths of a microsecond, and a part of one is rounded up: 11 ticks become 2
// microseconds, which read back as 20 ticks. So a stored due time is never earlier than the one in
// the document.
std::int64_t microsecondsOf(Instant time) { return (time.unixTicks() + 9) / 10; }
Instant instantOf(std::int64_t microseconds) { return Instant::fromUnixTicks(microseconds * 10); }

// With nothing due it gives the latest instant, so a caller can compare the result without a
// special case.
Instant firstDue(Database& database) {
    const auto first = database.row("SELECT due FROM documents WHERE due IS NOT NULL ORDER BY due LIMIT 1");
    return first ? instantOf(first->number(0)) : Instant::latest();
}

// The map is made at the first call, because `isListed` adds to it while statics are still being
// initialised, in no fixed order between source files. Users are entered here; other kinds add
// themselves.
std::map<std::string, DocumentForm>& documentForms() {
    static std::map<std::string, DocumentForm> all = {{userKind, documentForm<User>}};
    return all;
}

// The count of changes is taken before BEGIN, so that the commit can tell whether this transaction
// has written anything.
Transaction::Transaction(const World& world, Instant now, Session* caller)
    : world(world), time(now), caller(caller), changesAtStart(world.database.changes()) {
    database().run("BEGIN");
}

Transaction::~Transaction() { database().rollBack(); }

// Absence is remembered too: an id without a row gets an entry with neither text nor value, and
// isn't queried again. References to entries stay valid while others are added, as a map doesn't
// move its nodes.
Transaction::Document& Transaction::load(const std::string& kind, const std::string& id, const DocumentForm& form) {
    if (const auto known = documents.find({kind, id}); known != documents.end()) return known->second;
    Document document{form};
    if (const auto row = database().row("SELECT json FROM documents WHERE kind = ? AND id = ?", {kind, id})) {
        document.stored = row->text(0);
        document.value = form.make();
        try {
            readJson(form.type, document.value.get(), *document.stored, JsonSettings::standard, kind + " " + id);
        } catch (const JsonException& failure) {
            // Thrown before the entry is added to the map, so a later load of the same document
            // reads and fails again instead of finding it absent.
            const std::string fault = "A stored document is damaged: " + failure.message();
            // For the caller himself the server has failed: if he weren't there, his device would sign him out.
            if (kind != userKind || (caller && caller->userId == id)) throw Exception(fault);
            logError(fault);
            document.stored.reset(), document.value.reset();  // others go on without him, and it isn't overwritten
        }
    }
    return documents.emplace(std::pair(kind, id), std::move(document)).first->second;
}

// What it reads stays loaded for the handlers that follow. Users read this way aren't announced
// with `UserLoaded`; only `findUser` does that.
bool Transaction::canRead(const std::string& id, std::string_view kind) try {
    for (const auto& [each, form] : documentForms())
        if (kind.empty() || kind == each) load(each, id, form);
    return true;
} catch (const Exception& failure) {
    logError(failure.message());
    return false;
}

// The object is kept until the transaction ends, since handlers may still hold references to it.
// The empty value makes `storeChanges` delete the row.
void Transaction::discard(Document& document) { discarded.push_back(std::exchange(document.value, nullptr)); }

std::vector<std::string> Transaction::idsOf(std::string_view kind) {
    return firstColumn(database().rows("SELECT id FROM documents WHERE kind = ? ORDER BY rowid", {kind}));
}

// His stored text is noted before the listeners run. Their changes therefore count as differences
// for his client, and a listener that looks him up again doesn't raise the event a second time.
User* Transaction::findUser(const std::string& id) {
    const Document& document = load(userKind, id, formOf<User>());
    auto* const user = static_cast<User*>(document.value.get());
    if (user && document.stored && usersAsLoaded.emplace(id, *document.stored).second) raise(UserLoaded{*user});
    return user;
}

// With seed 7 and a counter at 0, the id is the MD5 of "7 1", written as a guid. The counter
// outlives the transaction, so a rollback doesn't give numbers back.
std::string Transaction::newId() {
    const auto& seed = settings().seed;
    return seed ? guidText(md5(bytesOf(std::to_string(*seed) + " " + std::to_string(++world.idsMade)))) : newGuid();
}

// There is no stored text yet, so `findUser` wouldn't announce him; both events are raised here,
// creation first, so that listeners to the second find him furnished. The missing text also makes
// the commit insert him.
User& Transaction::addUser() {
    const auto user = std::make_shared<User>();
    user->id = newId();
    user->dateJoined = time;
    load(userKind, user->id, formOf<User>()).value = user;
    raise(UserCreated{*user});
    raise(UserLoaded{*user});
    return *user;
}

// Listeners hear of it first, while his records can still be read. Loaded documents are emptied so
// that the commit doesn't write them back; the statements also reach those that were never loaded.
// His session is dismissed only after COMMIT.
void Transaction::deleteUser(const std::string& id) {
    raise(UserDeleted{user(id)});
    for (auto& [key, document] : documents) {
        if (key.second == id) discard(document);
    }
    database().run("DELETE FROM documents WHERE id = ?", {id});
    database().run("DELETE FROM identities WHERE user = ?", {id});
    database().run("DELETE FROM answers WHERE user = ?", {id});
    database().run("DELETE FROM pictures WHERE owner = ?", {id});
    database().run("DELETE FROM chat WHERE user = ?", {id});
    deleted.insert(id);
}

// Listeners run inside this transaction, and an exception from one ends the step. The event is
// only lent for the call.
void Transaction::raise(std::type_index type, const void* event) {
    const auto [first, last] = world.routes.listeners.equal_range(type);
    for (auto listener = first; listener != last; ++listener) listener->second(*this, event);
}

// During a login the caller counts as logged in already, though his session is marked so only
// after COMMIT. Otherwise he would get no topics with his first answer.
Session* Transaction::sessionOf(const std::string& userId) {
    Session* const session = world.sessions.ofUser(userId);
    return session && (session->isLoggedIn || (isLogin && session == caller)) ? session : nullptr;
}

bool Transaction::isOnline(const std::string& userId) {
    const Session* const session = sessionOf(userId);
    return session && session->isConnected();
}

std::vector<std::string> Transaction::loggedInUsers() {
    std::vector<std::string> ids;
    for (const Session* session : world.sessions.withUser()) {
        if (sessionOf(session->userId)) ids.push_back(session->userId);
    }
    return ids;
}

void Transaction::send(const std::string& userId, std::string topic, ApplicationMessage& message) {
    if (Session* const session = sessionOf(userId)) queued.push_back({session, letterText(message, std::move(topic))});
}

// The text is made once, so all receivers get the same message id.
void Transaction::publish(const std::string& channel, std::string topic, ApplicationMessage& message) {
    const std::string text = letterText(message, std::move(topic));
    for (Session* session : world.sessions.withUser()) {
        if (session->channels.contains(channel)) queued.push_back({session, text});
    }
}

// An edge can only bring the next waking forward. One that isn't in the future is ignored.
void Transaction::wakeAt(const std::string& userId, Instant edge) {
    Session* const session = world.sessions.ofUser(userId);
    if (session && edge > time) session->nextEdge = std::min(session->nextEdge, edge);
}

// The flag comes first, because `sessionOf` needs it to find him while the listeners run.
void Transaction::logIn() {
    isLogin = true;
    refresh(userId());
    raise(UserLoggedIn{user()});
}

void Transaction::commit(ClientCommandResponse* answer, const std::string& commandId) {
    std::vector<Letter> topics, sidebands;
    // Each user is derived once, so the loop ends. It leaves only after a pass of storing, so what
    // the last topic changed is written too.
    for (std::set<std::string> derived;;) {  // a topic may load a user, who catches up and so changes documents
        storeChanges();
        const auto next = std::ranges::find_if(
            refreshed, [&](const std::string& id) { return !derived.contains(id) && sessionOf(id); });
        if (next == refreshed.end()) break;
        deriveTopics(*derived.insert(*next).first, topics);
    }
    // Sidebands compare stored texts, so they wait until the last document is stored.
    for (const auto& [id, text] : usersAsLoaded) deriveSideband(id, answer, sidebands);
    // Only the result is kept, without the sideband. A command that wrote nothing leaves no row.
    if (answer && !commandId.empty() && database().changes() != changesAtStart) {
        database().run("INSERT INTO answers VALUES(?, ?, ?, ?)",
                       {userId(), commandId, microsecondsOf(time), answer->result.text});
    }
    // Written out before COMMIT, so that a failure here still undoes the step.
    const std::string answerText = answer ? toJson(*answer) : "";
    database().run("COMMIT");

    if (isLogin) caller->isLoggedIn = true;
    for (auto& [session, pushed] : pushedTopics) {
        for (const auto& [name, topic] : pushed) wakeAt(session->userId, topic.nextEdge);
        session->pushedTopics = std::move(pushed);
    }
    if (answer) world.sessions.send(*caller, answerText);
    // After the answer come topics, then sidebands, then what handlers have queued.
    for (std::vector<Letter>* letters : {&topics, &sidebands, &queued}) {
        for (Letter& letter : *letters) world.sessions.send(*letter.to, std::move(letter.text));
    }
    for (const std::string& id : deleted) world.sessions.dismiss(id, "ACCOUNT_DELETED");
}

void Transaction::storeChanges() {
    for (auto& [key, document] : documents) {
        const auto& [kind, id] = key;
        // A document is compared again only if more users have caught up since. If the first pass
        // ends with 3 users and a topic loads a fourth, all are compared once more; otherwise they
        // are skipped.
        if (std::exchange(document.comparedAfter, usersAsLoaded.size()) == usersAsLoaded.size()) continue;
        // Raised before the text is made, so that what listeners change is stored with it.
        if (kind == userKind && document.value) raise(UserToBeStored{*static_cast<User*>(document.value.get())});
        std::optional<std::string> text;
        if (document.value) text = writeJson(document.form.type, document.value.get(), JsonSettings::standard);
        // Also true when both are missing: a document that was looked for and not found, or made
        // and removed within this step, costs no statement.
        if (text == document.stored) continue;
        if (text) {
            const std::optional<Instant> due = document.form.due(document.value.get());
            database().run(
                "INSERT INTO documents VALUES(?1, ?2, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET due = ?3, written = ?4, "
                "json = ?5",
                {kind, id, due ? Database::Value(microsecondsOf(*due)) : Database::Value(), microsecondsOf(time),
                 *text});
        } else {
            database().run("DELETE FROM documents WHERE kind = ? AND id = ?", {kind, id});
        }
        // What he has set himself, and no service hears of, changes no topic.
        const bool isOwnSetting =
            kind == userKind && text && document.stored && !concernsClient(*document.stored, *text);
        // The next pass compares with this text, and the sideband is derived from it.
        document.stored = std::move(text);
        if (!isOwnSetting) refresh(id);
    }
}

void Transaction::deriveTopics(const std::string& userId, std::vector<Letter>& letters) {
    const User* const user = findUser(userId);
    if (!user) return;
    Session* const session = sessionOf(userId);
    if (!session->isConnected()) {  // when he is back he gets them at once, as they are then
        session->nextEdge = time;
        return;
    }
    // Works on a copy, which replaces the session's own only after COMMIT. At his login the caller
    // starts with an empty one, as his client has nothing yet.
    std::map<std::string, PushedTopic>& pushed = pushedTopics[session];
    if (!isLogin || session != caller) pushed = session->pushedTopics;
    for (const Routes::Topic& topic : world.routes.topics) {
        PushedTopic& last = pushed[topic.name];
        std::string view = topic.viewOf ? topic.viewOf(*this, *user) : "";
        if (!topic.dependsOnUser && time < last.nextEdge && view == last.view) continue;
        const TopicState state = topic.state(*this, *user);
        // Id and topic belong to the letter, not to the content; a fresh id would make every
        // digest differ.
        state.message->id.clear();
        state.message->topic.reset();
        const std::size_t digest = std::hash<std::string>()(toJson(*state.message));
        if (digest != last.digest) {
            // With a pause of 5 seconds and the last letter at second 10, a change at second 13
            // waits until 15. The old digest stays, so the change is still noticed then. The
            // caller doesn't wait.
            if (session != caller && time < last.time + state.pause) {
                last.nextEdge = last.time + state.pause;
                continue;
            }
            letters.push_back({session, letterText(*state.message, topic.name)});
            last.time = time;
        }
        // The time stays that of the last letter sent, also when the content was the same.
        last = {digest, state.nextEdge, std::move(view), last.time};
    }
}

void Transaction::deriveSideband(const std::string& userId, ClientCommandResponse* answer,
                                 std::vector<Letter>& letters) {
    Session* const session = sessionOf(userId);
    const Document& document = documents.at({userKind, userId});
    // At his login the caller gets the whole user, so differences would only repeat it.
    if (!session || (isLogin && session == caller) || !document.value || document.stored == usersAsLoaded[userId])
        return;
    const std::string sideband = sidebandBetween(usersAsLoaded[userId], *document.stored);
    if (sideband.empty()) return;
    // The caller's changes travel in his answer; other users, and a caller without an answer, get
    // a message.
    if (answer && session == caller) {
        answer->sideband.text = sideband;
    } else {
        UserStateUpdatedMessage message;
        message.sideband.text = sideband;
        letters.push_back({session, letterText(message, "user")});
    }
}

}  // namespace server
