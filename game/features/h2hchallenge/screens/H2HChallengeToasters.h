// What the challenge tells by itself: the points of a match, a new multiplier, and what is left when it has ended.
#pragma once
#include "engine/async/Task.h"
#include "game/flow/api/Toasters.h"
#include "game/ui/framework/views/UIView.h"

class CurrencySpawnerController;
class H2HChallengePointMultiplierController;
class Text;

// Shows the multiplier moving from its previous step to the new one.
class H2HChallengeMultiplierUpdateToaster : public UIView, public IMultiplierToaster {
public:
    static void describe(TypeDescription<H2HChallengeMultiplierUpdateToaster>& type);
    // Raised by run: the first once the texts are filled, the second after the last wait.
    Event<> onShowToast, onHideToast;

    // Returns at once while run goes on by itself.
    void onShow(const H2HChallengeMultiplierNotificationEntry& entry) override { run(entry).forget(); }
    // True from the moment run accepts an entry until onHideToast has been raised.
    bool getIsShowing() const override { return isShowingUIToaster; }

private:
    // Takes the entry by value, since the coroutine outlives the reference given to onShow.
    Task<> run(H2HChallengeMultiplierNotificationEntry entry);

    Ref<Text> goalDescription;
    Ref<H2HChallengePointMultiplierController> h2hMultiplier;
    bool isShowingUIToaster = false;
};

// Shows the points of a match, with the multiplier applied in a second step if there is one.
class H2HChallengeProgressUpdateToaster : public UIView, public IChallengePointsToaster {
public:
    static void describe(TypeDescription<H2HChallengeProgressUpdateToaster>& type);
    Event<> onShowToast, onHideToast;

    void onShow(const H2HChallengeProgressNotificationEntry& entry) override { run(entry).forget(); }
    bool getIsShowing() const override { return isShowingUIToaster; }

private:
    // By value for the same reason as in the multiplier's toast.
    Task<> run(H2HChallengeProgressNotificationEntry entry);

    Ref<Text> goalDescription, goalMultiplier, currencyText;
    Ref<CurrencySpawnerController> currencySpawner;
    bool isShowingUIToaster = false;
};
