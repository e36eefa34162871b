// Owns the one socket to the game server and makes a reliable stream of it: application messages are numbered, kept
// until the server has acknowledged them, and sent again on the next socket. It reconnects by itself, measures the
// server's clock, and gives up with a `RequestException` when there is no session for 30 seconds.
#pragma once
#include <deque>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/net/WebSocket.h"
#include "game/online/net/ConnectionLogEntry.h"
#include "game/online/net/RequestException.h"
#include "game/online/net/TransportMessages.h"

class TransportLayer : public Owner {
public:
    using RequestSupplier = std::function<WebSocketRequest()>;
    using MessageHandler = std::function<void(std::shared_ptr<ApplicationMessage>)>;
    using FailureHandler = std::function<void(std::exception_ptr)>;

    // For developers who want to feel a bad line: received messages are held back for a random time.
    static inline bool randomMessageDelayOn = false;
    static inline float minDelaySeconds = 0.25f, maxDelaySeconds = 0.75f;

    TransportLayer(RequestSupplier requestSupplier, MessageHandler messageHandler,
                   FailureHandler requestExceptionHandler);

    // What isn't acknowledged, and the session's id, outlive all four. Starting and resuming throw what the supplier of
    // the request throws.
    void start();
    void stop();
    void pause();
    Promise<> resume();  // settles with the attempt to connect, if one is under way
    bool closeSocket();  // false when none is open; the layer then reconnects

    void sendEncapsulatedMessage(std::shared_ptr<ApplicationMessage> message);

    bool sessionEstablished() const { return hasSession; }
    Event<bool> sessionEstablishedChanged;
    const std::optional<std::string>& serverId() const { return server; }
    const std::optional<Instant>& lastHeard() const { return lastHeardAt; }  // in a session, by the device's clock
    const std::deque<ConnectionLogEntry>& connectionLogs() const { return logs; }

private:
    // Sockets and attempts are counted: what comes late for an earlier one is recognised by its number.
    using Serial = unsigned;
    struct Frame;

    void openSocket();
    void openSocketAfter(float seconds);
    WebSocketCallbacks socketCallbacks();
    void forgetSocket();
    void disconnect(const char* logText);
    void handleSocketOpened();
    void handleSocketClosed(int code);
    void handleSocketException(std::string reason);

    void beginAttempt();
    void failAttempt(RequestErrorCode code, std::exception_ptr cause = {});
    void handleServerInit(const ServerInitMessage& init);
    void establishSession(const ServerInitMessage& init);
    void waitUntilServerIsReady();
    void loseSession();

    template<class M>
    void write(M message);
    void processSendQueue();
    void processReceiveQueue();
    void actOn(std::vector<Frame> frames);
    void processMessage(const TransportLayerMessage& message);
    void noteSignOfLife();
    void acknowledged(int sequenceNumber);

    void sendPing();
    void handlePong(const PongMessage& pong);

    void after(float seconds, std::function<void()> action);
    std::function<void()> onThisSocket(std::function<void()> action) const;
    void report(const std::exception_ptr& failure);
    void log(std::string text);

    const RequestSupplier requestSupplier;
    const MessageHandler messageHandler;
    const FailureHandler requestExceptionHandler;
    bool enabled = false, paused = false;

    std::shared_ptr<WebSocket> webSocket;
    Serial socketSerial = 0;
    std::exception_ptr lastException;
    // Frames are written and read on a worker, all that wait in one job and one job at a time.
    std::vector<std::shared_ptr<const TransportLayerMessage>> sendQueue;
    std::vector<std::string> receiveQueue;
    std::optional<int> closeCode;  // the closure counts after the frames that came before it
    bool isWriting = false, isReading = false;

    Serial attemptSerial = 0;
    bool isAttempting = false;
    std::optional<Promise<>> resumed;
    bool wasPausedInSession = false;
    std::optional<Instant> resumeSessionDeadline;

    bool hasSession = false;
    std::optional<Instant> lastHeardAt;
    std::optional<std::string> sessionId, server;
    std::optional<int> checkpoint, lastReceivedSequenceNumber;
    int nextSequenceNumber = 0;
    std::deque<EncapsulatedMessage> pendingAckQueue;

    int nextPingId = 0;
    std::optional<PingMessage> pendingPing;
    std::deque<ConnectionLogEntry> logs;
};
