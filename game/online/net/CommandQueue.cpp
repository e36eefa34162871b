/*
 * Decides when a command goes to the server and stores the persistent ones. `queueCommand` puts a
 * command into `pendingCommands`, `processQueue` moves it to `activeCommands` under the id of the
 * request that carries it, and `finish` takes it out by that id and starts another pass. Nothing
 * is sent until the load that the first `setAccount` starts has ended. Changes to the persistent
 * list go through `saveAndProcessQueue`, which waits for the save before its own pass.
 */
#include "game/online/net/CommandQueue.h"

#include <algorithm>

#include "engine/async/AsyncSemaphore.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/preferences/Preferences.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/JsonService.h"
#include "game/online/net/ServerProxy.h"
#include "game/online/net/ShortSequence.h"

namespace {

using Commands = std::vector<CommandQueue::Command>;
constexpr const char *key = CommandQueue::RESEND_COMMANDS_KEY, *accountKey = CommandQueue::accountKey;

// One load or save at a time, also between the queue before a reload and the one after it.
struct Storage {
    AsyncSemaphore turn{1};
};
PerRun<Storage> storage;

// The two keys go together: `load` would take a list without an owner for the current account's.
void forgetStored() {
    preferences().deleteKey(key);
    preferences().deleteKey(accountKey);
}

// Both parameters are taken by value, because the coroutine goes on after its caller has returned
// and a reference could dangle.
Task<> save(Commands commands, std::string account) {
    const auto permit = co_await storage->turn.enter();
    try {
        if (commands.empty()) {
            forgetStored();
        } else {
            // The text is finished before either key is touched, so a serialization that throws
            // leaves the former list in place.
            const std::string text = co_await JsonService::serializeAsync(commands);
            preferences().setString(key, text);
            preferences().setString(accountKey, account);
        }
        preferences().save();
    } catch (const Exception& failure) {
        // The failure ends here, so `saveAndProcessQueue` still goes on to send.
        logError("Exception when trying to save PersistentCommands: " + failure.message());
    }
}

Task<Commands> load(std::string account) {
    const auto permit = co_await storage->turn.enter();
    if (!preferences().has(key)) co_return {};
    if (preferences().getString(accountKey, account) != account) {
        forgetStored();
        co_return {};
    }
    // The list is taken whole or not at all: a JSON error or a single null entry leads to
    // `forgetStored`. `processQueue` dereferences each command, so a null must not get through.
    try {
        Commands commands = co_await JsonService::deserializeAsync<Commands>(preferences().getString(key));
        if (!commands.empty() && std::ranges::count(commands, nullptr) == 0) co_return commands;
    } catch (const JsonException&) {
    }
    forgetStored();
    co_return {};
}

}  // namespace

CommandQueue::CommandQueue(ServerProxy& serverProxy) : serverProxy(&serverProxy) {}

void CommandQueue::setAccount(std::string name) {
    // Only the change from an empty name starts a load; later calls just change the owner that the
    // next save writes.
    if (std::exchange(account, std::move(name)).empty()) loadAndQueuePersistentCommands().forget();
}

Task<> CommandQueue::loadAndQueuePersistentCommands() {
    const Commands loaded = co_await load(account);
    hasLoaded = true;
    // Has to be asked before the insertion below, which would make the list non-empty by itself.
    const bool othersCameMeanwhile = !persistentCommands.empty();
    persistentCommands.insert(persistentCommands.begin(), loaded.begin(), loaded.end());
    // Backwards, because each goes to the front: with A and B loaded and C waiting, B and then A
    // are pushed, which gives A, B, C.
    for (auto command = loaded.rbegin(); command != loaded.rend(); ++command)
        pendingCommands.push_front(Node(new CommandNode{*command, nullptr}));
    // Persistent commands queued during the load were not stored then, so they are written now,
    // together with the loaded ones.
    othersCameMeanwhile ? saveAndProcessQueue().forget() : processQueue();
}

void CommandQueue::queueCommand(Command command, std::shared_ptr<PendingResult> result) {
    const auto comesBefore = [](const Node& node) { return node->command->isOfMatch(); };
    // A match command goes behind the last one of its kind, or to the front if there is none: M2
    // added to M1, X, Y gives M1, M2, X, Y.
    const auto place = command->isOfMatch()
                           ? std::find_if(pendingCommands.rbegin(), pendingCommands.rend(), comesBefore).base()
                           : pendingCommands.end();
    pendingCommands.insert(place, Node(new CommandNode{command, std::move(result)}));
    if (!command->isPersistent()) return processQueue();
    persistentCommands.push_back(std::move(command));
    keptCommand = nullptr;
    saveAndProcessQueue().forget();
}

// The command is stored but not put into `pendingCommands`, so this run doesn't send it; a later
// one that loads it does. There is one place: a second call replaces the first, and the next
// persistent command clears it.
void CommandQueue::keepCommand(Command command) {
    keptCommand = std::move(command);
    saveAndProcessQueue().forget();
}

CommandQueue::Node CommandQueue::findActive(const std::string& messageId) const {
    const auto found = activeCommands.find(messageId);
    return found == activeCommands.end() ? nullptr : found->second;
}

CommandQueue::Node CommandQueue::finish(const std::string& messageId) {
    const Node node = findActive(messageId);
    if (!node) return nullptr;
    activeCommands.erase(messageId);
    // `std::erase` returns how many it removed, so the store is rewritten only if the command was
    // a persistent one.
    std::erase(persistentCommands, node->command) ? saveAndProcessQueue().forget() : processQueue();
    return node;
}

Task<> CommandQueue::saveAndProcessQueue() {
    if (hasLoaded) {
        // A copy, since the member may change while the save is awaited.
        Commands stored = persistentCommands;
        if (keptCommand) stored.push_back(keptCommand);
        co_await save(std::move(stored), account);
    }
    processQueue();
}

// All are chosen before any is sent, so one pass may send several user transactions.
void CommandQueue::processQueue() {
    if (!serverProxy || !hasLoaded) return;
    ShortSequence<std::list<Node>::iterator> ready;
    const int room = MAX_ACTIVE_COMMANDS - static_cast<int>(activeCommands.size());
    bool doesMatchWait = false;  // a shot that has to wait holds back what he did after it
    for (auto node = pendingCommands.begin(); node != pendingCommands.end() && ready.count() < room; ++node) {
        const SerializableClientCommand& command = *(*node)->command;
        // With a transaction under way, a match transaction M1 waits, a concurrent match command
        // M2 behind it is held back too, and a concurrent command outside the match still leaves.
        if (canRunCommand(command) && !(doesMatchWait && command.isOfMatch()))
            ready.add(node);
        else
            doesMatchWait |= command.isOfMatch();
    }

    // Erasing from a `std::list` leaves the other iterators valid, so those gathered in `ready`
    // can be used one after another.
    for (const auto& node : ready) {
        const auto request = std::make_shared<ClientCommandRequest>();
        request->command = (*node)->command;
        serverProxy->sendApplicationMessage(request);
        // The id is read after the send, as a message gets a new one each time that it is sent,
        // and the answer is looked up by it.
        activeCommands[request->id] = *node;
        pendingCommands.erase(node);
    }
}

bool CommandQueue::canRunCommand(const SerializableClientCommand& command) const {
    // Persistent commands count as transactions too.
    const auto isTransaction = [](const auto& active) { return active.second->command->isUserTransaction(); };
    return !command.isUserTransaction() || std::ranges::none_of(activeCommands, isTransaction);
}
