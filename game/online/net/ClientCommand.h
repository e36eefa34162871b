// What a service asks of the game server. One more command is two records, a name, and a line in its feature's
// `<Name>Types.cpp`:
//
//     struct JoinGuildCommand : ClientCommand<JoinGuildParams, JoinGuildResult> {
//         using ClientCommand::ClientCommand;
//     };
//     registerType<JoinGuildCommand>();
//
// It travels under the name of its class. Its parameters are written on a worker, perhaps again after a lost
// connection: records that they point to must not change any more.
#pragma once
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/types/Described.h"

// The parameters of a command that has none, and the result of one that returns nothing.
struct Empty {
    static void describe(TypeDescription<Empty>&) {}
};

enum class CommandKind {
    userTransaction,  // waits while another of its kind is under way
    concurrent,       // no user transaction: runs beside all others
    persistent        // a user transaction that is stored until it is answered, and sent again after a restart
};

class SerializableClientCommand {
public:
    static void describe(TypeDescription<SerializableClientCommand>& type);
    virtual ~SerializableClientCommand() = default;

    bool isUserTransaction() const { return kind() != CommandKind::concurrent; }
    bool isPersistent() const { return kind() == CommandKind::persistent; }
    // What he does in a match, and the subscriptions, behind which the server expects it: they leave before all else
    // that waits, in their order.
    virtual bool isOfMatch() const { return false; }
    std::string_view name() const { return nameOf(typeid(*this)); }
    static std::string_view nameOf(const std::type_info& command);  // its "type"
    std::string toString() const;                                   // without parameters: they may hold secrets

    std::string id;  // by which the server knows a command that it has carried out already

protected:
    SerializableClientCommand();
    virtual CommandKind kind() const = 0;
};

template<class K, class V = Empty, CommandKind commandKind = CommandKind::userTransaction>
class ClientCommand : public SerializableClientCommand {
public:
    using Params = K;
    using Result = V;

    ClientCommand() = default;
    explicit ClientCommand(K parameters) : parameters(std::move(parameters)) {}

    template<class C>
    static void describe(TypeDescription<C>& type) {
        type.template variantOf<SerializableClientCommand>(nameOf(typeid(C))).field("params", &C::parameters);
    }

    K parameters{};

protected:
    CommandKind kind() const final { return commandKind; }
};
