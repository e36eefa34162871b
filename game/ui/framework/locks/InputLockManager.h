// Keeps the named input locks and shows the lock screen while there is one. Prefer a scoped `InputLock`; `addLock` is
// for a lock that one class takes and another one releases.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "game/core/startup/ComponentSingleton.h"

class InputLockController;

class InputLockManager : public ComponentSingleton<InputLockManager> {
public:
    static void describe(TypeDescription<InputLockManager>& type);

    // Without a manager nothing is locked. Keys aren't counted: one release frees a key, whoever took it.
    static void addLock(const std::string& key, bool showVisual = true);
    static void removeLock(const std::string& key);
    static void removeAllLocks();

    // Locks that were taken before the lock screen had loaded count from then on.
    static bool hasLock(const std::string& key);
    static bool isLocked() { return !locks().empty(); }
    static bool errorIfLocked() { return isLocked(); }
    static std::vector<std::string> locks();  // in the order taken

    // Gives the player his input back for a while. A lock that is released in between doesn't return.
    static void storeLockAndUnlock();
    static void restoreStoredLocks();

    static bool isBlockingInput();  // also while a spinner outlasts its lock

protected:
    void onFrame() override;

private:
    friend class InputLock;
    struct Lock {
        std::string key;
        bool showVisual;
        std::shared_ptr<const Life> holder;  // may be none
        std::uint64_t ticket;

        bool isOrphan() const { return holder && !holder->isAlive(); }
    };

    static std::uint64_t take(std::string key, bool showVisual, const Owner* holder);
    template<class Matches>
    static void release(Matches matches);
    void beginLockedPeriod();
    void endLockedPeriod();
    void updateLockScreen();

    float showVisualWaitTime = 0.2f, visualHoldTime = 0.8f;
    Ref<InputLockController> inputLockView;
    std::vector<Lock> held, stored;
    std::optional<float> lockElapsedSeconds;  // real time, since the first of the locks that followed each other
    bool isInitialized = false;
};
