/*
 * Speaks the client's side of the wire protocol for a test: it shakes hands, numbers what it sends
 * and keeps it until the server has acknowledged it. `connect` opens or resumes a session,
 * `sendPayload` is the way out for commands and messages, and `handle` sorts what comes in. Frames
 * are read only within `connect`, `ask` and `received`, so nothing arrives between those calls.
 * The session's id, the last number received and the unacknowledged messages outlive a lost
 * socket.
 */
#include "tests/support/Peer.h"

#include "engine/base/Exception.h"
#include "engine/data/Guid.h"
#include "engine/types/JsonValue.h"
#include "game/online/config/ClientVersion.h"

Peer::Peer(Dialer dialer, const std::string& token) : dialer(std::move(dialer)) {
    opening.target = server::Host::socketPath;
    opening.headers = {{"host", "server.test"},
                       {"network-id", "ANONYMOUS_DEVICE"},
                       {"network-user-id", token},
                       {"authorization", token},
                       {"client-version", ClientVersion::forHeaders()}};
    connect();
}

SessionStatus Peer::connect() {
    // Drops the old socket before dialling; the assignment alone would open the new one while the
    // old still lived.
    line.reset();
    line = dialer(opening);
    ClientInitMessage init;
    init.sessionId = sessionId;
    init.ackSequenceNumber = lastReceived;
    line->send(toJson(init));
    const std::optional<std::string> frame = line->receive(true);
    if (!frame) throw Exception("The server doesn't answer the handshake.");
    const auto answer = fromJson<ServerInitMessage>(*frame);
    // Returns before the start message and before anything is sent again; the unacknowledged
    // messages are kept.
    if (answer.sessionStatus == SessionStatus::NOT_FOUND) return answer.sessionStatus;
    sessionId = answer.sessionId;
    line->send(toJson(StartMessage()));
    for (const EncapsulatedMessage& carrier : unacknowledged) {
        // Sends again what the server hasn't got: if it has acknowledged 4, then of 3, 4 and 5
        // only 5 goes out. The entries stay listed until an AckMessage covers them.
        if (carrier.sequenceNumber > answer.ackSequenceNumber) line->send(toJson(carrier));
    }
    return answer.sessionStatus;
}

SessionStatus Peer::resume() { return connect(); }

void Peer::restart() {
    // Without the old id and numbers `connect` asks for a new session, and nothing of the old one
    // is sent again.
    sessionId.reset();
    lastReceived.reset();
    unacknowledged.clear();
    inbox.clear();
    connect();
    logIn();
}

const UserLoginResult& Peer::logIn() { return login = run<UserLoginCommand>(); }

void Peer::sendPayload(std::string payload) {
    // Kept before it is sent. While the peer is cut this is all that happens, and the next
    // `connect` sends it.
    EncapsulatedMessage& carrier = unacknowledged.emplace_back();
    carrier.sequenceNumber = nextNumber++;
    carrier.payload.text = std::move(payload);
    if (line) line->send(toJson(carrier));
}

std::string Peer::send(std::string topic, ApplicationMessage& message) {
    message.id = newGuid();
    message.topic = std::move(topic);
    sendPayload(toJson(message));
    return message.id;
}

ClientCommandResponse Peer::ask(const std::string& command) {
    const std::string id = newGuid();
    // The command is pasted in unparsed, so a test can send text that no command class would
    // produce.
    sendPayload(R"({"type":"ClientCommandRequest","id":")" + id + R"(","command":)" + command + "}");
    while (const std::optional<std::string> frame = line ? line->receive(true) : std::nullopt) {
        handle(*frame);
        // A frame adds at most one message, at the back, so looking there is enough. Other
        // messages that come meanwhile stay in the inbox for `take`.
        const auto answer = inbox.empty() ? nullptr : std::dynamic_pointer_cast<ClientCommandResponse>(inbox.back());
        if (!answer || answer->commandMessageId != id) continue;
        inbox.pop_back();
        sideband = fromJson<SidebandData>(answer->sideband.text.empty() ? "{}" : answer->sideband.text);
        return *answer;
    }
    throw Exception("The server doesn't answer " + command.substr(0, 80));
}

std::string Peer::codeOf(const ClientCommandResponse& response) {
    // A refusal travels either in the envelope or inside the result; the envelope is looked at
    // first.
    if (response.exception) return response.exception->errorCode;
    const auto result = fromJson<JsonValue>(response.result.text);
    const auto* const code = result["exception"]["errorCode"].as<std::string>();
    return code ? *code : "";
}

std::vector<std::shared_ptr<ApplicationMessage>>& Peer::received() {
    while (const std::optional<std::string> frame = line ? line->receive(false) : std::nullopt) handle(*frame);
    return inbox;
}

void Peer::handle(const std::string& frame) {
    const std::shared_ptr<TransportLayerMessage> message = readFrame(frame);
    if (const auto* ack = dynamic_cast<AckMessage*>(message.get())) {
        // An acknowledgement covers all numbers up to its own: 5 removes 3, 4 and 5.
        std::erase_if(unacknowledged,
                      [&](const auto& carrier) { return carrier.sequenceNumber <= ack->ackSequenceNumber; });
    } else if (const auto* carrier = dynamic_cast<EncapsulatedMessage*>(message.get())) {
        inbox.push_back(carrier->applicationMessage);
        AckMessage ack;
        // The number is also remembered for the next handshake, which tells the server how far
        // this peer has got.
        lastReceived = ack.ackSequenceNumber = carrier->sequenceNumber;
        line->send(toJson(ack));
    }
}
