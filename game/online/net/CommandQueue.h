// The commands that wait to be sent and those that wait for their answer. At most eight are under way, and no user
// transaction leaves while another is. Those of a match leave first, whatever else waits. Persistent ones are kept in
// the preferences until they are answered, and sent again after a restart. Nothing times out: a lost connection is the
// transport's affair.
#pragma once
#include <list>
#include <unordered_map>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "game/online/net/ClientCommand.h"

class PendingResult;
class ServerProxy;
struct SidebandData;

class CommandQueue : public Owner {
public:
    static constexpr int MAX_ACTIVE_COMMANDS = 8;
    static constexpr const char* RESEND_COMMANDS_KEY = "RESEND_COMMANDS";
    static constexpr const char* accountKey = "RESEND_COMMANDS_ACCOUNT";  // whose they are

    using Command = std::shared_ptr<SerializableClientCommand>;
    struct CommandNode {
        Command command;
        std::shared_ptr<PendingResult> result;  // none for a command of an earlier run: nobody waits for it

        // The answer, between its parsing and its turn.
        bool isAnswered = false;
        std::shared_ptr<SidebandData> sideband = nullptr;
        std::exception_ptr failure = nullptr;
    };
    using Node = std::shared_ptr<CommandNode>;

    explicit CommandQueue(ServerProxy& serverProxy);

    // Who signs in, by any name that stays his; before the session begins. The first time, what he has left unanswered
    // is queued again, and what another player has left is dropped.
    void setAccount(std::string name);
    void queueCommand(Command command, std::shared_ptr<PendingResult> result);
    void keepCommand(Command command);  // see `ConnectionServiceApi::keep`

    // By the id of the message that carried the command; none for one that isn't under way.
    Node findActive(const std::string& messageId) const;
    // The answer's turn has come: the command is forgotten, and makes room for the next.
    Node finish(const std::string& messageId);

private:
    Task<> loadAndQueuePersistentCommands();
    void processQueue();
    bool canRunCommand(const SerializableClientCommand& command) const;
    Task<> saveAndProcessQueue();

    const Ref<ServerProxy> serverProxy;
    std::list<Node> pendingCommands;
    std::unordered_map<std::string, Node> activeCommands;
    std::vector<Command> persistentCommands;
    Command keptCommand;  // stored with them
    std::string account;
    bool hasLoaded = false;  // nothing is stored or sent before: what the last run has left goes first
};
