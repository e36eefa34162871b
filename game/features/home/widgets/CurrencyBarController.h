// The balances at the top of the menus, and the player's picture. Awards fly into its counters, which can be held
// still until they have arrived.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "game/features/store/api/StoreLoadData.h"

class CurrencyCustomizerWidgetController;
class CurrencySpawnerController;
class RectTransform;
class Text;
class UserPicAndTrophy;

// One balance of the bar.
class CurrencyBarCounter : public Component {
public:
    static void describe(TypeDescription<CurrencyBarCounter>& type);
    void countTo(std::int64_t amount);  // the first amount shows at once
    Promise<> playGain(RectTransform* origin, std::int64_t value);
    void localizeText();

private:
    Ref<Text> quantityText;
    Ref<CurrencySpawnerController> spawner;
    std::optional<std::int64_t> shown;
    Tween counting;
};

class CurrencyBarController : public Component {
public:
    static void describe(TypeDescription<CurrencyBarController>& type);
    static std::string currencyTextFormatter(std::int64_t value);

    Event<> animateIn, animateOut;

    Promise<> animateCurrencyUI(RectTransform* origin, std::int64_t value, CurrencyType currencyType);
    void disableUIUpdates() { disableCurrencyUIUpdates = true; }
    void enableUIUpdates();
    void forceUpdate() { updateCurrenciesUI(true); }
    void localizeText();  // numbers are written as in the player's language
    void display(bool enable) { (enable ? animateIn : animateOut).raise(); }

    void onAddCoins() { openStoreAt(StoreSection::COINS); }
    void onAddPremium() { openStoreAt(StoreSection::PREMIUM); }
    void onAddTickets();

    void updateCurrenciesUI(bool force);
    void updateTimerUIElements();
    void updateTrophies();

protected:
    void onFirstFrame() override;

private:
    void openStoreAt(StoreSection section);
    void followLuckyShots();
    void updateCashDoor();

    Ref<CurrencyBarCounter> premium, coins, tickets;
    Ref<Text> ticketsTimerText;
    Ref<UserPicAndTrophy> userPicAndTrophy;
    Ref<CurrencyCustomizerWidgetController> customizerWidgetController;
    bool disableCurrencyUIUpdates = false;
    int totalLuckyShots = 0;
};
