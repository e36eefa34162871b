/*
 * Turns transport messages into JSON frames and back, and tells the JSON layer which fields and
 * variant names they have. An application message travels as a JSON text of its own inside an
 * EncapsulatedMessage: writeFrame fills that payload before it writes the frame, and readFrame
 * parses it after the frame. Both run on a worker for TransportLayer and report trouble by
 * throwing. The describe functions fix the names used in the JSON, while the toString functions
 * serve readable output only.
 */
#include "game/online/net/TransportMessages.h"

#include "engine/data/Base64.h"
#include "engine/data/Gzip.h"
#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "engine/types/EnumName.h"
#include "game/core/text/ClassName.h"
#include "game/core/time/TimeUtil.h"

namespace {

template<class Family>
std::shared_ptr<Family> readMessage(std::string_view text, const char* source) {
    auto message = fromJson<std::shared_ptr<Family>>(text, JsonSettings::standard, source);
    // A JSON null parses to an empty pointer; throwing here lets readFrame and its callers use the
    // result unchecked.
    if (!message) throw JsonException(source, 1, "", "expected a message, found null");
    return message;
}

}  // namespace

std::string writeFrame(const TransportLayerMessage& message) {
    const auto* const carrier = dynamic_cast<const EncapsulatedMessage*>(&message);
    if (!carrier) return toJson(message);
    // Works on a copy, as the message is const. The caller's carrier keeps its payload and format
    // as they were.
    EncapsulatedMessage filled = *carrier;
    filled.payload.text = toJson(filled.applicationMessage);
    std::string frame = toJson(filled);
    // Counts the whole frame in UTF-16 units, not in bytes: a euro sign is one unit but three
    // bytes in UTF-8. A frame of exactly the limit still goes out plain.
    if (utf16Length(frame) <= MAX_OUTGOING_MESSAGE_LENGTH) return frame;
    // The compressed text is put in as a quoted JSON string, so the payload is valid JSON in both
    // formats. The length isn't checked again afterwards.
    filled.payload.text = toJson(base64(gzip(filled.payload.text)));
    // Must change together with the text, since it tells the receiver how to undo it.
    filled.payloadFormat = EncapsulatedMessage::PayloadFormat::BASE64_GZIP;
    return toJson(filled);
}

std::shared_ptr<TransportLayerMessage> readFrame(std::string_view text) {
    auto message = readMessage<TransportLayerMessage>(text, "frame");
    // Other messages are complete after the first step. A carrier without a readable payload makes
    // the whole frame fail.
    if (auto* const carrier = dynamic_cast<EncapsulatedMessage*>(message.get()))
        carrier->applicationMessage = readMessage<ApplicationMessage>(carrier->payload.text, "payload");
    return message;
}

TransportLayerMessage::~TransportLayerMessage() = default;

void TransportLayerMessage::describe(TypeDescription<TransportLayerMessage>& type) {
    type.field("timestamp", &TransportLayerMessage::timestamp);
}

std::string TransportLayerMessage::toString() const {
    // typeid of the object gives its actual class, so subclasses that build on this text show
    // their own name.
    return shortClassName(typeid(*this)) + ": (timestamp=" + TimeUtil::instantToPreciseFormat(timestamp) + ')';
}

// Has no variant name itself; only the client's and the server's form can stand as a frame.
void InitMessage::describe(TypeDescription<InitMessage>& type) {
    type.base<TransportLayerMessage>()
        .field("sessionId", &InitMessage::sessionId)
        .field("checkpoint", &InitMessage::checkpoint)
        .field("ackSequenceNumber", &InitMessage::ackSequenceNumber);
}

void ClientInitMessage::describe(TypeDescription<ClientInitMessage>& type) {
    type.base<InitMessage>().variantOf<TransportLayerMessage>("ClientInitMessage");
}

// These texts stand in the JSON, so they must stay as the server knows them even if an enumerator
// is renamed.
void describe(EnumDescription<SessionStatus>& type) {
    using enum SessionStatus;
    type.value("CREATED", CREATED)
        .value("RESUMED", RESUMED)
        .value("NOT_READY", NOT_READY)
        .value("NOT_FOUND", NOT_FOUND);
}

void ServerInitMessage::describe(TypeDescription<ServerInitMessage>& type) {
    type.base<InitMessage>()
        .variantOf<TransportLayerMessage>("ServerInitMessage")
        .field("sessionStatus", &ServerInitMessage::sessionStatus)
        .field("serverId", &ServerInitMessage::serverId);
}

std::string ServerInitMessage::toString() const {
    // serverId is optional, and a missing one is printed as <null>.
    return InitMessage::toString() +
           formatText("(sessionStatus={0})(serverId={1})", enumName(sessionStatus), serverId.value_or("<null>"));
}

void StartMessage::describe(TypeDescription<StartMessage>& type) {
    type.variantOf<TransportLayerMessage>("StartMessage");
}

void describe(EnumDescription<EncapsulatedMessage::PayloadFormat>& type) {
    using enum EncapsulatedMessage::PayloadFormat;
    type.value("DEFAULT", DEFAULT).value("BASE64_GZIP", BASE64_GZIP);
}

// applicationMessage is left out on purpose of the format: it travels only as the payload's text.
// The field payloadFormat is called "format" in the JSON.
void EncapsulatedMessage::describe(TypeDescription<EncapsulatedMessage>& type) {
    type.variantOf<TransportLayerMessage>("EncapsulatedMessage")
        .field("sequenceNumber", &EncapsulatedMessage::sequenceNumber)
        .field("payload", &EncapsulatedMessage::payload)
        .field("format", &EncapsulatedMessage::payloadFormat);
}

std::string EncapsulatedMessage::toString() const {
    return TransportLayerMessage::toString() +
           formatText("(seqNum={0})(appMessage={1})", sequenceNumber,
                      applicationMessage ? applicationMessage->toString() : "<null>");
}

void AckMessage::describe(TypeDescription<AckMessage>& type) {
    type.variantOf<TransportLayerMessage>("AckMessage").field("ackSequenceNumber", &AckMessage::ackSequenceNumber);
}

std::string AckMessage::toString() const {
    return TransportLayerMessage::toString() + formatText("(seqNum={0})", ackSequenceNumber);
}

// systemClockTimestamp isn't listed as a field here. TransportLayer reads it from its own pending
// ping, which it finds by the id in the pong.
void PingMessage::describe(TypeDescription<PingMessage>& type) {
    type.variantOf<TransportLayerMessage>("PingMessage").field("pingId", &PingMessage::pingId);
}

std::string PingMessage::toString() const {
    return TransportLayerMessage::toString() + formatText("(systemClockTimestamp={0})(pingId={1})",
                                                          TimeUtil::instantToPreciseFormat(systemClockTimestamp),
                                                          pingId);
}

// pingReceivedTime and the message's timestamp are the two server times from which handlePong
// works out offset and latency.
void PongMessage::describe(TypeDescription<PongMessage>& type) {
    type.variantOf<TransportLayerMessage>("PongMessage")
        .field("pingId", &PongMessage::pingId)
        .field("pingReceivedTime", &PongMessage::pingReceivedTime);
}

std::string PongMessage::toString() const {
    return TransportLayerMessage::toString() +
           formatText("(pingReceivedTime={0})(pingId={1})", TimeUtil::instantToPreciseFormat(pingReceivedTime), pingId);
}
