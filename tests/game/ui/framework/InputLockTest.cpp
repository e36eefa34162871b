/*
 * Checks how named input locks block taps, when the spinner appears and goes, and how locks are
 * set aside and brought back. The fixture opens a screen with one button. Its two helpers observe
 * what a player would: whether a press reaches the button, and whether the lock screen shows.
 * Locks are taken either through the static manager, by key, or through an InputLock object that
 * gives its lock back on release() or at the end of its scope.
 */
#include "engine/canvas/Button.h"
#include "game/ui/framework/locks/InputLockController.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/support/UITest.h"

using testing::ElementsAre;

namespace {

class InputLockTest : public UITest {
protected:
    InputLockTest() {
        addTemplate("Shop", "object Shop\n  RectTransform\n  UIScreen\n  object Buy\n    Graphic\n    Button");
        openScreen("Shop");
    }
    // Compares the click count before and after a press, so earlier clicks do not matter and it
    // can be called repeatedly within a test.
    bool takesTaps() {
        const Button& buy = find<Button>("/UI/Canvas/Screen/Shop/Buy");
        const int before = buy.onClick.raisedCount();
        tryPress(buy.object());
        return buy.onClick.raisedCount() > before;
    }
    bool showsSpinner() { return find<InputLockController>("LockScreen").isLockVisible(); }
};

TEST_F(InputLockTest, AShortWaitBlocksTapsWithoutASpinner) {
    {
        const InputLock lock("PURCHASE_LOCK");
        EXPECT_FALSE(takesTaps());
        EXPECT_FALSE(showsSpinner());
    }
    frames();
    EXPECT_TRUE(takesTaps());
}

TEST_F(InputLockTest, ASpinnerThatHasAppearedStaysForASecondAlsoWhileTheGameStandsStill) {
    gameClock().timeScale = 0;
    InputLockManager::addLock("PURCHASE_LOCK");
    // The same key is added twice but removed once below, and isLocked() is then false: a key is
    // held or not held, it is not counted.
    InputLockManager::addLock("PURCHASE_LOCK");
    headless.run(0.25f);
    EXPECT_TRUE(showsSpinner());
    InputLockManager::removeLock("PURCHASE_LOCK");
    EXPECT_FALSE(InputLockManager::isLocked());
    pictureAfter(0.6f, "lock-spinner");
    // About 0.85 s after the lock was taken the key is long gone, yet the visible spinner still
    // blocks taps. A further 0.2 s ends both.
    EXPECT_FALSE(takesTaps());
    headless.run(0.2f);
    EXPECT_FALSE(showsSpinner());
    EXPECT_TRUE(takesTaps());
}

TEST_F(InputLockTest, TheSpinnerGoesWithItsLockWhileAnotherIsHeld) {
    InputLock loud("LOGIN_LOCK");
    // LockVisual::none blocks taps without asking for a spinner, so after the loud lock is
    // released only the blocking remains.
    const InputLock quiet("QUIET_LOCK", LockVisual::none);
    headless.run(0.3f);
    loud.release();
    frames();
    EXPECT_FALSE(showsSpinner());
    EXPECT_FALSE(takesTaps());
}

TEST_F(InputLockTest, StoredLocksReturnUnlessTheyWereReleased) {
    InputLockManager::addLock("KEPT_LOCK");
    InputLock released("RELEASED_LOCK");
    InputLockManager::storeLockAndUnlock();
    EXPECT_TRUE(takesTaps());
    // Releasing a lock while it is stored also strikes it from the store, so the restore brings
    // back KEPT_LOCK only and joins it with the lock added in the meantime.
    released.release();
    InputLockManager::addLock("LATER_LOCK");
    InputLockManager::restoreStoredLocks();
    EXPECT_THAT(InputLockManager::locks(), ElementsAre("KEPT_LOCK", "LATER_LOCK"));
    InputLockManager::removeAllLocks();
    EXPECT_TRUE(takesTaps());
}

}  // namespace
