/*
 * Takes an answer to a command through two stages that share the queue's node for that command.
 * `parseApplicationMessage` finds the node, reads the result and sideband data, and stores the
 * sideband data or the failure in it. `handleApplicationMessage` takes the node out of the queue
 * and settles the caller's promise from what was stored, so it must run after the first stage has
 * ended. Messages of other kinds pass through both without effect.
 */
#include "game/online/net/GameServerProxy.h"

#include "engine/data/Digest.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/models/SidebandData.h"
#include "game/online/net/CommandQueue.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/JsonService.h"
#include "game/online/net/PendingResult.h"
#include "game/online/net/RequestException.h"

namespace {

// A shorter result is read in less time than its way to a worker would take.
constexpr std::size_t longestResultOnMainThread = 100;

// A read that throws does so at the caller's `co_await`, whichever branch ran. A text of 100
// characters is still read at once, one of 101 goes to the pool, and the lambda owns text and
// result for as long as the worker needs them.
Task<> parseResult(std::shared_ptr<PendingResult> result, std::string text) {
    if (text.size() <= longestResultOnMainThread) {
        result->read(text);
    } else {
        co_await runOnPool([result, text = std::move(text)] { result->read(text); });
    }
}

}  // namespace

GameServerProxy::GameServerProxy(RequestSupplier requestSupplier, Outlets outlets)
    : ServerProxy(std::move(requestSupplier)),
      outlets(std::move(outlets)),
      commandQueue(makeOwner<CommandQueue>(*this)) {
    // The list is read once, here: a topic registered later is missing from this proxy.
    for (const TopicMaker make : registeredTopics()) addTopic(make(*this));
}

void GameServerProxy::startAs(const AuthCredentials& credentials) {
    // A digest, since a guest's name is his secret.
    commandQueue->setAccount(
        hexText(sha256(bytesOf(credentials.networkName() + credentials.networkUserId.value_or("")))));
    // Comes after `setAccount`, so that the queue knows whose commands it holds before the link
    // runs.
    start();
}

void GameServerProxy::runCommand(std::shared_ptr<SerializableClientCommand> command,
                                 std::shared_ptr<PendingResult> result) {
    commandQueue->queueCommand(std::move(command), std::move(result));
}
void GameServerProxy::keepCommand(std::shared_ptr<SerializableClientCommand> command) {
    commandQueue->keepCommand(std::move(command));
}

Task<> GameServerProxy::parseApplicationMessage(Message message) {
    auto* const response = dynamic_cast<ClientCommandResponse*>(message.get());
    const auto node = response ? commandQueue->findActive(response->commandMessageId) : nullptr;
    // Nothing is read when the id is unknown or nobody waits for the result. `std::exchange` marks
    // the node at the first answer, so a second one with the same id can't write into a result
    // that is already being read.
    if (!node || !node->result || std::exchange(node->isAnswered, true)) co_return;
    try {
        // Comes first, so that a refused command has neither its result nor its sideband data
        // read.
        throwIfNecessary(*response);
        const auto sideband = parseSidebandData(std::move(response->sideband.text));
        co_await parseResult(node->result, std::move(response->result.text));
        // Reached only if the result could be read. Otherwise the node keeps the failure and no
        // sideband data.
        node->sideband = co_await sideband;
    } catch (...) {
        // Kept instead of thrown, so that the caller is rejected only when this answer has its
        // turn.
        node->failure = std::current_exception();
    }
}

Task<> GameServerProxy::handleApplicationMessage(Message message) {
    const auto* const response = dynamic_cast<const ClientCommandResponse*>(message.get());
    const auto node = response ? commandQueue->finish(response->commandMessageId) : nullptr;
    if (!node || !node->result) co_return;
    if (node->failure) co_return node->result->reject(node->failure);
    // Before `resolve`, so that the caller's continuation finds the services already up to date.
    co_await handleSidebandData(node->sideband);
    node->result->resolve();
}

void GameServerProxy::throwIfNecessary(const ClientCommandResponse& response) {
    // An answer passes only with a result and without an exception. If both are missing, the
    // failure made below has the code `SERVICE_ERROR`.
    if (!response.result.text.empty() && !response.exception) return;
    const std::exception_ptr failure = RequestException::createFromServiceException(response.exception);
    // Published at once, while the answer is still being parsed; the caller gets the wrapped
    // failure later, from `handleApplicationMessage`.
    handleRequestException(failure);
    throw NonFatalException("Handled RequestException", failure);
}

Task<std::shared_ptr<SidebandData>> GameServerProxy::parseSidebandData(std::string text) {
    try {
        if (!text.empty())
            co_return co_await JsonService::deserializeAsync<std::shared_ptr<SidebandData>>(std::move(text));
    } catch (...) {
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
    co_return nullptr;
}

Task<> GameServerProxy::handleSidebandData(std::shared_ptr<SidebandData> sideband) {
    try {
        // Without new data the member still holds the previous delivery, and the wait below is for
        // that one. A failed delivery is reported and goes no further, so the caller still gets
        // his result.
        if (sideband) lastDelivery = outlets.deliverSideband(std::move(sideband));
        co_await lastDelivery;
    } catch (...) {
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
}
