/*
 * Runs the connection as a state machine around one socket. Callbacks of the socket are deferred,
 * incoming frames are parsed on a worker and acted on in order, and outgoing ones take the same
 * way back through sendQueue. An attempt begins with the first socket opened and ends with a
 * session, a failure or a disconnect, however many sockets it takes. forgetSocket raises
 * socketSerial, by which late callbacks, timers and worker results notice that their socket is
 * gone. Session id, checkpoint, sequence numbers and pendingAckQueue survive it, so
 * establishSession can go on where the last socket ended.
 */
#include "game/online/net/TransportLayer.h"

#include "engine/async/Task.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/NumberText.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/WebSocketDefereredActionHandler.h"

namespace {

// All in seconds.
constexpr float pingInterval = 15, pingTimeout = 15;
// Handed to the socket with its request, while the pair above times the PingMessages that this
// class sends itself.
constexpr float websocketPingInterval = 2.5f, websocketPingTimeout = 7.5f;
constexpr float connectTimeout = 30, resumeTimeout = 15;
constexpr float waitForReadyDelay = 1, delayAfterError = 2;
constexpr double longestBreak = 120;  // while the game runs, it has a session again or has given up by then

constexpr std::size_t maxConnectionLogs = 100;

WebSocketDefereredActionHandler* actionHandler() { return WebSocketDefereredActionHandler::instance(); }

void publishClockSample(Duration offset, Duration latency) {
    if (auto* const bus = EventBusRef::instance())
        bus->eventBus().publish(ServerTimeOffsetUpdatedEvent{offset, latency});
}

}  // namespace

// A frame on its way to or from a worker.
struct TransportLayer::Frame {
    std::string text = "";
    std::shared_ptr<const TransportLayerMessage> message = nullptr;
    std::exception_ptr failure = nullptr;
};

TransportLayer::TransportLayer(RequestSupplier requestSupplier, MessageHandler messageHandler,
                               FailureHandler requestExceptionHandler)
    : requestSupplier(std::move(requestSupplier)),
      messageHandler(std::move(messageHandler)),
      requestExceptionHandler(std::move(requestExceptionHandler)) {}

void TransportLayer::start() {
    if (!std::exchange(enabled, true)) log("Starting connection");
    openSocket();  // also when enabled: the last opening may have failed for want of credentials
}

void TransportLayer::stop() {
    enabled = false;
    // Dropped without being settled; failAttempt therefore takes its own copy before it stops the
    // layer.
    resumed.reset();
    disconnect("Stopping connection");
}

void TransportLayer::pause() {
    if (std::exchange(paused, true)) return;
    // Read before disconnect clears hasSession. It is or-ed in, so that a second pause before the
    // session is back doesn't wipe out the first; only establishSession resets it.
    wasPausedInSession |= hasSession;
    disconnect("Pausing connection");
}

Promise<> TransportLayer::resume() {
    if (std::exchange(paused, false)) {
        log("Resuming connection");
        openSocket();
    }
    // Nothing to wait for when a session is there or the layer isn't enabled. Callers during one
    // attempt share one promise.
    if (!isAttempting) return Promise<>::resolved();
    if (!resumed) resumed.emplace();
    return *resumed;
}

bool TransportLayer::closeSocket() {
    if (!webSocket || !webSocket->isOpen()) return false;
    // The socket isn't forgotten here: its onClosed callback leads to handleSocketClosed, which
    // opens the next one.
    webSocket->close();
    return true;
}

void TransportLayer::sendEncapsulatedMessage(std::shared_ptr<ApplicationMessage> message) {
    // Queued first and kept until acknowledged. Without a session nothing is written now;
    // establishSession does it later.
    EncapsulatedMessage& carrier = pendingAckQueue.emplace_back();
    carrier.sequenceNumber = nextSequenceNumber++;
    carrier.applicationMessage = std::move(message);
    if (hasSession) write(carrier);
}

// ---- the socket ----

void TransportLayer::openSocket() {
    // Allows one socket at a time, so timers and repeated starts may call this freely.
    if (!enabled || paused || webSocket || !actionHandler()) return;
    WebSocketRequest request = requestSupplier();
    request.pingInterval = Duration::fromSeconds(websocketPingInterval);
    request.silenceTimeout = Duration::fromSeconds(websocketPingTimeout);
    webSocket = openWebSocket(std::move(request), socketCallbacks());
    // Further sockets within an attempt don't restart its 30 seconds.
    if (!isAttempting) beginAttempt();
}

void TransportLayer::openSocketAfter(float seconds) {
    after(seconds, onThisSocket([this] { openSocket(); }));
}

WebSocketCallbacks TransportLayer::socketCallbacks() {
    // Holds the serial of the moment the socket is opened. An action runs later, and only if that
    // socket hasn't been forgotten by then.
    const auto defer = [self = Ref(this), serial = socketSerial](std::function<void()> action) {
        WebSocketDefereredActionHandler::queueDeferredAction([self, serial, action = std::move(action)] {
            if (self && self->socketSerial == serial) action();
        });
    };
    return {.onOpen = [=, this] { defer([this] { handleSocketOpened(); }); },
            .onText =
                [=, this](std::string text) {
                    // Dropped before noteSignOfLife, so heartbeats don't move lastHeardAt.
                    if (text == "X") return;  // a heartbeat
                    defer([this, text = std::move(text)]() mutable {
                        receiveQueue.push_back(std::move(text));
                        // After the other frames of this moment, so that they are read together.
                        if (receiveQueue.size() == 1)
                            WebSocketDefereredActionHandler::queueDeferredAction(
                                onThisSocket([this] { processReceiveQueue(); }));
                    });
                },
            .onClosed =
                [=, this](int code, std::string reason) {
                    defer([=, this] {
                        log(formatText("Websocket closed: {0} {1}", code, reason));
                        // Only noted here. If frames are waiting or being read, actOn comes back
                        // to processReceiveQueue after them, and the closure is handled once the
                        // queue is empty.
                        closeCode = code;
                        processReceiveQueue();
                    });
                },
            .onError = [=, this](std::string reason) { defer([=, this] { handleSocketException(reason); }); },
            .onPong = [=, this] { defer([this] { noteSignOfLife(); }); }};
}

void TransportLayer::forgetSocket() {
    // From here on, everything deferred for the old socket is stale. That is why the two busy
    // flags can be cleared while a job is still on a worker: its result is dropped by the serial.
    ++socketSerial;
    webSocket.reset();
    sendQueue.clear();
    receiveQueue.clear();
    closeCode.reset();
    isWriting = isReading = false;
    server.reset();
    pendingPing.reset();
    // Raised last, so a listener that calls back into the layer finds the old socket's state
    // already cleared.
    if (std::exchange(hasSession, false)) sessionEstablishedChanged.raise(false);
}

void TransportLayer::disconnect(const char* logText) {
    if (webSocket) log(logText);
    isAttempting = false;
    lastException = nullptr;
    resumeSessionDeadline.reset();
    // Must come before forgetSocket, which drops the pointer. The closure that follows carries the
    // old serial and is ignored, so it doesn't reconnect.
    closeSocket();
    forgetSocket();
}

void TransportLayer::handleSocketOpened() {
    // On the very first connection all three are empty; later they name the session to resume and
    // the last message received.
    ClientInitMessage init;
    init.sessionId = sessionId;
    init.checkpoint = checkpoint;
    init.ackSequenceNumber = lastReceivedSequenceNumber;
    write(init);
}

void TransportLayer::handleSocketClosed(int code) {
    if (code == WebSocket::messageTooBig) {  // the next socket would be sent the same message
        stop();
        return report(std::make_exception_ptr(Exception("A message was too large")));
    }
    // Comes before the reopening is scheduled: onThisSocket takes the present serial, and an
    // earlier one would make the action stale.
    forgetSocket();
    // A deadline is set only after a NOT_READY answer, and then the next try waits a second.
    // Otherwise it follows at once, but outside this call.
    resumeSessionDeadline ? openSocketAfter(waitForReadyDelay) : postToMain(onThisSocket([this] { openSocket(); }));
}

void TransportLayer::handleSocketException(std::string reason) {
    if (reason.empty()) reason = "Unknown socket error";
    log("Socket exception: " + reason);
    // Becomes the cause in the failure if the attempt runs out of time.
    lastException = std::make_exception_ptr(Exception(reason));
    forgetSocket();
    openSocketAfter(delayAfterError);
}

// ---- the attempt to get a session: it spans all sockets that this takes ----

void TransportLayer::beginAttempt() {
    isAttempting = true;
    // The number tells attempts apart. If attempt 1 succeeds after 5 seconds and attempt 2 begins
    // at 20, the first timer fires at 30, holds 1, sees 2 and leaves the new attempt alone.
    after(connectTimeout, [this, serial = ++attemptSerial] {
        if (serial == attemptSerial) failAttempt(RequestErrorCode::BACKEND_UNAVAILABLE, lastException);
    });
}

void TransportLayer::failAttempt(RequestErrorCode code, std::exception_ptr cause) {
    // Also covers a timer whose attempt has ended without a new one having begun.
    if (!isAttempting) return;
    const auto failure = std::make_exception_ptr(RequestException(code, std::move(cause)));
    // Copied because stop resets the member. The promise is rejected last, when the layer is
    // stopped and the handler has been told.
    const auto waiting = resumed;
    stop();
    requestExceptionHandler(failure);
    if (waiting) waiting->reject(failure);
}

void TransportLayer::handleServerInit(const ServerInitMessage& init) {
    switch (init.sessionStatus) {
        case SessionStatus::CREATED:
        case SessionStatus::RESUMED:
            return establishSession(init);
        case SessionStatus::NOT_READY:
            return waitUntilServerIsReady();
        case SessionStatus::NOT_FOUND:
            return loseSession();
    }
}

void TransportLayer::establishSession(const ServerInitMessage& init) {
    sessionId = init.sessionId;
    checkpoint = init.checkpoint;
    server = init.serverId;
    // Comes before the pending messages are written, so that those the server already has aren't
    // sent again.
    if (init.ackSequenceNumber) acknowledged(*init.ackSequenceNumber);
    write(StartMessage());
    sendPing();
    // hasSession is still false here if the session is new. A listener that sends a message on the
    // event below thus queues it behind these, and the numbers stay in order.
    for (const EncapsulatedMessage& pending : pendingAckQueue) write(pending);
    wasPausedInSession = false;
    resumeSessionDeadline.reset();
    const bool endsAttempt = std::exchange(isAttempting, false);
    if (!std::exchange(hasSession, true)) sessionEstablishedChanged.raise(true);
    if (!endsAttempt) return;

    const bool isResumed = init.sessionStatus == SessionStatus::RESUMED;
    // A rough first sample that ignores the travel time; the pong to the ping above brings a
    // measured one.
    if (isResumed) publishClockSample(init.timestamp - TimeUtil::systemNow(), Duration::zero());
    log(isResumed ? "Connection resumed" : "Initial connection established");
    if (const auto waiting = std::exchange(resumed, {})) waiting->resolve();
}

void TransportLayer::waitUntilServerIsReady() {
    const Instant now = TimeUtil::now();
    // Set by the first NOT_READY only, so repeated answers share the same 15 seconds. Closing the
    // socket then leads to a new one after a second.
    if (!resumeSessionDeadline) resumeSessionDeadline = now + Duration::fromSeconds(resumeTimeout);
    if (now > *resumeSessionDeadline) return loseSession();
    closeSocket();
}

// After a pause, or when the whole device has slept, that is nothing to tell the player.
void TransportLayer::loseSession() {
    // Measured from the last sign of life within a session: 300 seconds of silence exceed the 120
    // and count as sleep.
    const bool hasSlept = lastHeardAt && (TimeUtil::systemNow() - *lastHeardAt).totalSeconds() > longestBreak;
    failAttempt(wasPausedInSession || hasSlept ? RequestErrorCode::SESSION_EXPIRED
                                               : RequestErrorCode::SESSION_NOT_FOUND);
}

// ---- writing and reading ----

template<class M>
void TransportLayer::write(M message) {
    // Without a socket the message is dropped. Application messages aren't lost by that, as
    // pendingAckQueue keeps them.
    if (!webSocket) return;
    // Stamps the copy, so a pending message gets a fresh time with each sending.
    message.timestamp = TimeUtil::now();
    sendQueue.push_back(std::make_shared<const M>(std::move(message)));
    processSendQueue();
}

void TransportLayer::processSendQueue() {
    // While a job is out, new messages gather in sendQueue and go with the next one, which keeps
    // their order.
    if (isWriting || sendQueue.empty() || !actionHandler()) return;
    isWriting = true;
    // The job takes the messages with it, so the worker touches no member of the layer.
    const auto writeAll = [messages = std::exchange(sendQueue, {})] {
        std::vector<Frame> frames(messages.size());
        for (std::size_t i = 0; i < frames.size(); ++i) {
            try {
                frames[i].text = writeFrame(*messages[i]);
            } catch (...) {
                // Kept with its frame, so one message that can't be written doesn't hold up the
                // others.
                frames[i].failure = std::current_exception();
            }
        }
        return frames;
    };
    runOnPool(writeAll, actionHandler()->lifeToken())
        .toPromise()
        .done(*this, [this, serial = socketSerial](const std::vector<Frame>& frames) {
            for (const Frame& frame : frames) {
                // Checked before each frame, because reporting a failure calls out to a handler
                // that may stop the layer and so drop webSocket.
                if (serial != socketSerial) return;
                frame.failure ? report(frame.failure) : webSocket->send(frame.text);
            }
            isWriting = false;
            processSendQueue();
        });
}

void TransportLayer::processReceiveQueue() {
    if (isReading || !actionHandler()) return;
    if (receiveQueue.empty()) return closeCode ? handleSocketClosed(*closeCode) : void();
    isReading = true;
    auto readAll = [texts = std::exchange(receiveQueue, {})] {
        std::vector<Frame> frames(texts.size());
        for (std::size_t i = 0; i < frames.size(); ++i) {
            try {
                frames[i].message = readFrame(texts[i]);
            } catch (...) {
                frames[i].failure = std::current_exception();
            }
        }
        return frames;
    };
    runOnPool(std::move(readAll), actionHandler()->lifeToken())
        .toPromise()
        .done(*this, [this, serial = socketSerial](const std::vector<Frame>& frames) {
            if (serial != socketSerial) return;
            if (!randomMessageDelayOn) return actOn(frames);
            // isReading stays true during the delay, so a later batch can't overtake this one.
            after(Random().range(minDelaySeconds, maxDelaySeconds), onThisSocket([this, frames] { actOn(frames); }));
        });
}

void TransportLayer::actOn(std::vector<Frame> frames) {
    const Serial serial = socketSerial;
    for (const Frame& frame : frames) {
        try {
            frame.failure ? report(frame.failure) : processMessage(*frame.message);
        } catch (...) {
            // A frame that fails is reported, and those after it are still processed.
            report(std::current_exception());
        }
        // A message may have ended its socket, for instance through failAttempt. The remaining
        // frames belonged to it, and isReading may already stand for the next one.
        if (serial != socketSerial) return;
    }
    isReading = false;
    processReceiveQueue();
}

void TransportLayer::processMessage(const TransportLayerMessage& message) {
    if (const auto* const carrier = dynamic_cast<const EncapsulatedMessage*>(&message)) {
        AckMessage ack;
        // Noted and acknowledged before the handler runs: the ack tells of receipt, even if the
        // handling then throws.
        lastReceivedSequenceNumber = ack.ackSequenceNumber = carrier->sequenceNumber;
        write(ack);
        messageHandler(carrier->applicationMessage);
    } else if (const auto* const ack = dynamic_cast<const AckMessage*>(&message)) {
        acknowledged(ack->ackSequenceNumber);
    } else if (const auto* const ping = dynamic_cast<const PingMessage*>(&message)) {
        PongMessage pong;
        pong.pingId = ping->pingId;
        pong.pingReceivedTime = TimeUtil::now();
        write(pong);
    } else if (const auto* const pong = dynamic_cast<const PongMessage*>(&message)) {
        handlePong(*pong);
    } else if (const auto* const init = dynamic_cast<const ServerInitMessage*>(&message)) {
        handleServerInit(*init);
    }
    // Comes after the handling, so that the server's init, which sets hasSession, already counts.
    noteSignOfLife();
}

void TransportLayer::noteSignOfLife() {
    // Outside a session the old time stays, because loseSession measures the break from it.
    if (hasSession) lastHeardAt = TimeUtil::systemNow();
}

void TransportLayer::acknowledged(int sequenceNumber) {
    // Sequence numbers rise along the queue, so one number settles all up to it: with 4, 5 and 6
    // pending, 5 leaves only 6.
    while (!pendingAckQueue.empty() && pendingAckQueue.front().sequenceNumber <= sequenceNumber)
        pendingAckQueue.pop_front();
}

// ---- pings and the server's clock ----

void TransportLayer::sendPing() {
    PingMessage& ping = pendingPing.emplace();
    ping.pingId = nextPingId++;
    ping.systemClockTimestamp = TimeUtil::systemNow();
    write(ping);
    // Bound to the ping's id, not to the socket. Ids count on across sockets, so a late timer
    // can't hit a newer ping.
    after(pingTimeout, [this, id = ping.pingId] {
        if (!pendingPing || pendingPing->pingId != id) return;
        log("Ping timeout");
        pendingPing.reset();
        closeSocket();
    });
}

void TransportLayer::handlePong(const PongMessage& pong) {
    // A pong for a ping that was given up or replaced is ignored.
    if (!pendingPing || pendingPing->pingId != pong.pingId) return;
    const Instant sent = std::exchange(pendingPing, {})->systemClockTimestamp, back = TimeUtil::systemNow();
    // Say the server's clock is 1000 ms ahead, each way takes 40 and the server holds the ping for
    // 10. Sent at 0, it is received at 1040, answered at 1050 and back at 90. The sum is 1040 +
    // 960 = 2000, and half of it is the offset of 1000. The latency is 90 - 10 = 80, both ways
    // together. Ways of unequal length shift the offset by half their difference.
    const Duration bothWays = (pong.pingReceivedTime - sent) + (pong.timestamp - back);
    publishClockSample(Duration::fromNanoseconds(bothWays.wholeMilliseconds() / 2 * 1'000'000),
                       (back - sent) - (pong.timestamp - pong.pingReceivedTime));
    // Counted from the pong, so pings don't overlap on a slow line.
    after(pingInterval, onThisSocket([this] {
              if (!pendingPing) sendPing();
          }));
}

// ---- small tools ----

void TransportLayer::after(float delay, std::function<void()> action) {
    // Without the handler the action is dropped, not run at once.
    if (!actionHandler()) return;
    Task<>(seconds(delay, TimeKind::unscaled, actionHandler()->lifeToken())).toPromise().done(*this, std::move(action));
}

// Does nothing once the present socket, or the present lack of one, has been given up.
std::function<void()> TransportLayer::onThisSocket(std::function<void()> action) const {
    return [self = Ref(this), serial = socketSerial, action = std::move(action)] {
        if (self && self->socketSerial == serial) action();
    };
}

void TransportLayer::report(const std::exception_ptr& failure) {
    // Non-fatal failures are only reported; the others also reach the owner, wrapped as a request
    // error.
    if (failureAs<NonFatalException>(failure)) return reportFailure(FailureKind::task, failure, "TransportLayer");
    logError("TransportLayer: Exception: " + describeFailure(failure));
    requestExceptionHandler(unknownRequestError(failure));
}

void TransportLayer::log(std::string text) {
    logInfo("Connection: " + text);
    logs.push_back({TimeUtil::now(), std::move(text)});
    if (logs.size() > maxConnectionLogs) logs.pop_front();
}
