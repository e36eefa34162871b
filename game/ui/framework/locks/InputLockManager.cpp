/*
 * Blocks the player's input while locks are held and shows a spinner when the wait lasts. Taking a
 * lock opens a locked period, with the lock screen up and a clock running. Releasing one takes it
 * off the lists, and a later frame that finds none left ends the period. Locks taken before the
 * lock screen has loaded are kept and take effect once it has. An `InputLock` owns one lock by its
 * ticket, while `addLock` and `removeLock` go by key.
 */
#include "game/ui/framework/locks/InputLockManager.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/locks/InputLock.h"
#include "game/ui/framework/locks/InputLockController.h"

void InputLockManager::describe(TypeDescription<InputLockManager>& type) {
    type.name("InputLockManager")
        .base<Component>()
        .field("showVisualWaitTime", &InputLockManager::showVisualWaitTime)
        .field("visualHoldTime", &InputLockManager::visualHoldTime)
        .field("inputLockView", &InputLockManager::inputLockView);
}

std::uint64_t InputLockManager::take(std::string key, bool showVisual, const Owner* holder) {
    static std::uint64_t lastTicket = 0;
    InputLockManager* const self = instance();
    if (!self) return 0;
    // Tickets start at 1, so 0 is free to mean that an `InputLock` holds nothing.
    const std::uint64_t ticket = ++lastTicket;
    self->held.push_back({std::move(key), showVisual, holder ? holder->life() : nullptr, ticket});
    self->beginLockedPeriod();
    return ticket;
}

template<class Matches>
void InputLockManager::release(Matches matches) {
    if (instanceInvalid()) return;
    std::erase_if(instance()->held, matches);
    // Stored locks go too, or `restoreStoredLocks` would bring back one that has been released in
    // the meantime.
    std::erase_if(instance()->stored, matches);
}

void InputLockManager::addLock(const std::string& key, bool showVisual) {
    const auto isSame = [&](const Lock& lock) { return lock.key == key && !lock.isOrphan(); };
    // A key that is already held isn't added again. Locks of `InputLock` objects may share a key,
    // as each has its own ticket.
    if (instanceValid() && std::ranges::none_of(instance()->held, isSame)) take(key, showVisual, nullptr);
}

void InputLockManager::removeLock(const std::string& key) {
    release([&](const Lock& lock) { return lock.key == key; });
}

void InputLockManager::removeAllLocks() {
    // Ends the period at once, without waiting for the spinner's hold time.
    if (isLocked()) instance()->endLockedPeriod();
    release([](const Lock&) { return true; });
}

std::vector<std::string> InputLockManager::locks() {
    std::vector<std::string> keys;
    if (instanceInvalid() || !instance()->isInitialized) return keys;
    for (const Lock& lock : instance()->held)
        if (!lock.isOrphan() && !std::ranges::count(keys, lock.key)) keys.push_back(lock.key);
    return keys;
}

bool InputLockManager::hasLock(const std::string& key) { return std::ranges::count(locks(), key) > 0; }

// Stays true while a spinner outlasts the last lock.
bool InputLockManager::isBlockingInput() { return instanceValid() && instance()->lockElapsedSeconds.has_value(); }

void InputLockManager::storeLockAndUnlock() {
    InputLockManager* const self = instance();
    if (!self) return;
    if (isLocked()) self->endLockedPeriod();
    self->stored.insert(self->stored.end(), self->held.begin(), self->held.end());
    self->held.clear();
}

void InputLockManager::restoreStoredLocks() {
    InputLockManager* const self = instance();
    if (!self) return;
    self->held.insert(self->held.begin(), self->stored.begin(), self->stored.end());
    self->stored.clear();
    if (isLocked()) self->beginLockedPeriod();
}

void InputLockManager::beginLockedPeriod() {
    if (!isInitialized || !inputLockView) return;
    // A further lock doesn't restart the clock, so the wait for the spinner counts from the start
    // of the period.
    if (!lockElapsedSeconds) lockElapsedSeconds = 0;
    if (!inputLockView->isLocked()) inputLockView->activateLockScreen();
}

void InputLockManager::endLockedPeriod() {
    lockElapsedSeconds.reset();
    if (inputLockView) inputLockView->hide();
}

void InputLockManager::onFrame() {
    // Locks whose holder is gone are dropped first, so they can't keep the screen up.
    std::erase_if(held, [](const Lock& lock) { return lock.isOrphan(); });
    if (!inputLockView) return;
    if (lockElapsedSeconds) {
        *lockElapsedSeconds += gameClock().unscaledDeltaTime();
        updateLockScreen();
    } else if (!isInitialized && inputLockView->loadState() == UIView::LoadState::DONE_LOADING) {
        isInitialized = true;
        if (!held.empty()) beginLockedPeriod();
    }
}

// A spinner that has appeared stays for a while, so that it never only flashes. It gives way at once to a view that
// opens next, which takes a lock without a spinner.
void InputLockManager::updateLockScreen() {
    const bool isWanted = std::ranges::any_of(held, &Lock::showVisual);
    const bool isShown = inputLockView->isLockVisible();
    // Both times count from the start of the period. With a wait of 1 second and a hold of 0.5, a
    // spinner shown at 1 stays until 1.5 if the locks end at 1.2, but goes at once if they end at
    // 3. If they end at 0.8, it never appears.
    const bool mayGo = *lockElapsedSeconds >= showVisualWaitTime + visualHoldTime;
    if (held.empty()) {
        if (!isShown || mayGo) endLockedPeriod();
    } else if (isWanted && !isShown && *lockElapsedSeconds >= showVisualWaitTime) {
        inputLockView->showLockVisual();
    } else if (!isWanted && isShown) {
        // Only the spinner goes; the remaining locks keep the screen up.
        inputLockView->hideLockVisual();
    }
}

InputLock::InputLock(std::string key, LockVisual visual)
    : ticket(InputLockManager::take(std::move(key), visual == LockVisual::spinner, nullptr)) {}

InputLock::InputLock(const Owner& holder, std::string key, LockVisual visual)
    : ticket(InputLockManager::take(std::move(key), visual == LockVisual::spinner, &holder)) {}

InputLock& InputLock::operator=(InputLock&& other) noexcept {
    // The ticket is taken out before the own lock is released, so assigning an object to itself
    // keeps its lock.
    const std::uint64_t taken = std::exchange(other.ticket, 0);
    release();
    ticket = taken;
    return *this;
}

void InputLock::release() {
    // The ticket is cleared first, so a second call, or the destructor after an explicit release,
    // does nothing.
    if (const std::uint64_t own = std::exchange(ticket, 0))
        InputLockManager::release([own](const InputLockManager::Lock& lock) { return lock.ticket == own; });
}
