// The frames of the socket: handshake, numbered carriers of application messages, acknowledgements and clock pings.
#pragma once
#include "engine/data/Instant.h"
#include "engine/types/JsonValue.h"
#include "game/online/net/ApplicationMessage.h"

struct TransportLayerMessage {
    static void describe(TypeDescription<TransportLayerMessage>& type);
    virtual ~TransportLayerMessage() = 0;
    virtual std::string toString() const;  // for logs

    Instant timestamp;  // the sender's clock when he wrote the frame
};

struct InitMessage : TransportLayerMessage {
    static void describe(TypeDescription<InitMessage>& type);

    std::optional<std::string> sessionId;
    std::optional<int> checkpoint;         // the server's; the client only hands it back
    std::optional<int> ackSequenceNumber;  // the last message that the sender has of the other side
};

struct ClientInitMessage : InitMessage {
    static void describe(TypeDescription<ClientInitMessage>& type);
};

enum class SessionStatus { CREATED, RESUMED, NOT_READY, NOT_FOUND };
void describe(EnumDescription<SessionStatus>& type);

struct ServerInitMessage : InitMessage {
    static void describe(TypeDescription<ServerInitMessage>& type);
    std::string toString() const override;

    SessionStatus sessionStatus = SessionStatus::CREATED;
    std::optional<std::string> serverId;
};

// The client is ready for the session's messages.
struct StartMessage : TransportLayerMessage {
    static void describe(TypeDescription<StartMessage>& type);
};

struct EncapsulatedMessage : TransportLayerMessage {
    enum class PayloadFormat { DEFAULT, BASE64_GZIP };
    friend void describe(EnumDescription<PayloadFormat>& type);
    static void describe(TypeDescription<EncapsulatedMessage>& type);
    std::string toString() const override;

    int sequenceNumber = 0;
    RawJson payload;
    PayloadFormat payloadFormat = PayloadFormat::DEFAULT;
    std::shared_ptr<ApplicationMessage> applicationMessage;  // what the payload says; not in JSON
};

// The server's covers all numbers up to this one.
struct AckMessage : TransportLayerMessage {
    static void describe(TypeDescription<AckMessage>& type);
    std::string toString() const override;

    int ackSequenceNumber = 0;
};

struct PingMessage : TransportLayerMessage {
    static void describe(TypeDescription<PingMessage>& type);
    std::string toString() const override;

    Instant systemClockTimestamp;  // the device's clock when the ping was made; not in JSON
    int pingId = 0;
};

struct PongMessage : TransportLayerMessage {
    static void describe(TypeDescription<PongMessage>& type);
    std::string toString() const override;

    int pingId = 0;
    Instant pingReceivedTime;
};

// In UTF-16 units; the payload of a longer frame is compressed.
constexpr std::size_t MAX_OUTGOING_MESSAGE_LENGTH = 102'400;

// The client's way to write and read frames, from any thread. Reading throws for all that is no frame, and takes every
// payload as plain JSON.
std::string writeFrame(const TransportLayerMessage& message);
std::shared_ptr<TransportLayerMessage> readFrame(std::string_view text);
