#include "engine/device/Script.h"

#include <thread>

#include "engine/async/MainQueue.h"
#include "engine/async/Task.h"
#include "engine/async/Wait.h"

namespace {
class Lifetime : public Owner {};
}  // namespace

StandIn::StandIn() : lifetime(makeOwner<Lifetime>()) {}

void StandIn::note(std::string call) {
    constexpr std::size_t kept = 500;
    // At 1000 calls the older 500 go at once, which spares moving the list at each call.
    if (history.size() == 2 * kept) history.erase(history.begin(), history.begin() + kept);
    history.push_back(std::move(call));
}

static Task<> deliverLate(float delay, std::function<void()> settle) {
    co_await seconds(delay, TimeKind::unscaled);
    settle();
}

void deliverAnswer(AnswerTiming timing, std::function<void()> settle) {
    // The join makes the main thread wait until the other one has settled the answer.
    if (timing.fromAnotherThread) settle = [onThatThread = std::move(settle)] { std::thread(onThatThread).join(); };
    timing.lateSeconds > 0 ? deliverLate(timing.lateSeconds, std::move(settle)).forget()
                           : postToMain(std::move(settle));
}
