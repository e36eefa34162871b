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
constexpr const char* key = CommandQueue::RESEND_COMMANDS_KEY;

// One load or save at a time, also between the queue before a reload and the one after it.
struct Storage {
    AsyncSemaphore turn{1};
};
PerRun<Storage> storage;

Task<> save(Commands commands) {
    const auto permit = co_await storage->turn.enter();
    try {
        if (commands.empty()) {
            preferences().deleteKey(key);
        } else {
            const std::string text = co_await JsonService::serializeAsync(commands);
            preferences().setString(key, text);
        }
        preferences().save();
    } catch (const Exception& failure) {
        logError("Exception when trying to save PersistentCommands: " + failure.message());
    }
}

Task<Commands> load() {
    const auto permit = co_await storage->turn.enter();
    if (!preferences().has(key)) co_return {};
    try {
        Commands commands = co_await JsonService::deserializeAsync<Commands>(preferences().getString(key));
        if (!commands.empty() && std::ranges::count(commands, nullptr) == 0) co_return commands;
    } catch (const JsonException&) {
    }
    preferences().deleteKey(key);
    co_return {};
}

}  // namespace

CommandQueue::CommandQueue(ServerProxy& serverProxy) : serverProxy(&serverProxy) {}

Task<> CommandQueue::loadAndQueuePersistentCommands() {
    const Commands loaded = co_await load();
    if (loaded.empty()) co_return;
    const bool storedOthersMeanwhile = !persistentCommands.empty();
    persistentCommands.insert(persistentCommands.begin(), loaded.begin(), loaded.end());
    for (const Command& command : loaded) pendingCommands.push_back(Node(new CommandNode{command, nullptr}));
    storedOthersMeanwhile ? saveAndProcessQueue().forget() : processQueue();
}

void CommandQueue::queueCommand(Command command, std::shared_ptr<PendingResult> result) {
    pendingCommands.push_back(Node(new CommandNode{command, std::move(result)}));
    if (!command->isPersistent()) return processQueue();
    persistentCommands.push_back(std::move(command));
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
    std::erase(persistentCommands, node->command) ? saveAndProcessQueue().forget() : processQueue();
    return node;
}

Task<> CommandQueue::saveAndProcessQueue() {
    co_await save(persistentCommands);
    processQueue();
}

// All are chosen before any is sent, so one pass may send several user transactions.
void CommandQueue::processQueue() {
    if (!serverProxy) return;
    ShortSequence<std::list<Node>::iterator> ready;
    const int room = MAX_ACTIVE_COMMANDS - static_cast<int>(activeCommands.size());
    for (auto node = pendingCommands.begin(); node != pendingCommands.end() && ready.count() < room; ++node)
        if (canRunCommand(*(*node)->command)) ready.add(node);

    for (const auto& node : ready) {
        const auto request = std::make_shared<ClientCommandRequest>();
        request->command = (*node)->command;
        serverProxy->sendApplicationMessage(request);
        activeCommands[request->id] = *node;
        pendingCommands.erase(node);
    }
}

bool CommandQueue::canRunCommand(const SerializableClientCommand& command) const {
    const auto isTransaction = [](const auto& active) { return active.second->command->isUserTransaction(); };
    return !command.isUserTransaction() || std::ranges::none_of(activeCommands, isTransaction);
}
