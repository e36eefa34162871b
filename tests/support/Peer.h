// A second person in a test: he speaks the wire himself, without any of the client's services.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/types/Json.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"
#include "server/net/Host.h"

// One socket of a peer.
class PeerLine {
public:
    virtual ~PeerLine() = default;
    virtual void send(const std::string& frame) = 0;
    // None when nothing has come, or, for who waits, when nothing will.
    virtual std::optional<std::string> receive(bool waits) = 0;
    virtual bool isOpen() const = 0;
};

class Peer {
public:
    using Dialer = std::function<std::unique_ptr<PeerLine>(const server::Query& opening)>;

    // Opens a session as the guest of that token. `TestServer::peer` also logs him in.
    Peer(Dialer dialer, const std::string& token);

    const UserLoginResult& logIn();
    const std::string& id() const { return login.user->id; }
    // The socket is lost, and the session goes on with a new one.
    void cut() { line.reset(); }
    SessionStatus resume();
    // As after a start of the game: a new session and a new login.
    void restart();

    // Throws a ServiceApiException for a refusal in the envelope.
    template<class C>
    typename C::Result run(typename C::Params params = {}) {
        const ClientCommandResponse response = ask(textOf<C>(std::move(params)));
        if (response.exception) throw ServiceApiException(*response.exception);
        return fromJson<typename C::Result>(response.result.text);
    }
    // The code, wherever it travels; empty if the command was carried out.
    template<class C>
    std::string refusalOf(typename C::Params params = {}) {
        return codeOf(ask(textOf<C>(std::move(params))));
    }
    template<class C>
    static std::string textOf(typename C::Params params = {}) {
        C command;
        command.parameters = std::move(params);
        return toJson(command);
    }
    // A command as any text.
    ClientCommandResponse ask(const std::string& command);
    static std::string codeOf(const ClientCommandResponse& response);

    // Gives the message's id.
    std::string send(std::string topic, ApplicationMessage& message);
    void sendPayload(std::string payload);

    // Takes the messages of that class out of what has come.
    template<class M>
    std::vector<std::shared_ptr<M>> take() {
        std::vector<std::shared_ptr<M>> found;
        std::erase_if(received(), [&](const std::shared_ptr<ApplicationMessage>& message) {
            if (const auto wanted = std::dynamic_pointer_cast<M>(message)) return found.push_back(wanted), true;
            return false;
        });
        return found;
    }
    // All that has come and wasn't taken, in order; answers too, but not that of `run`.
    std::vector<std::shared_ptr<ApplicationMessage>>& received();

    server::Query opening;
    std::unique_ptr<PeerLine> line;  // null while cut
    UserLoginResult login;
    SidebandData sideband;  // of the last answer

private:
    SessionStatus connect();
    void handle(const std::string& frame);

    Dialer dialer;
    std::optional<std::string> sessionId;
    std::optional<int> lastReceived;
    int nextNumber = 0;
    std::vector<EncapsulatedMessage> unacknowledged;
    std::vector<std::shared_ptr<ApplicationMessage>> inbox;
};
