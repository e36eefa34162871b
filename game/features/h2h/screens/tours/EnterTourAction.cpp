/*
 * Takes the player from a press on a tour's card to the loading screen of the match, as a chain of
 * coroutines. doEnterTour may put the fast-break rules in between, deductCurrencyAndLoadMatch then
 * goes with or without the cue-ball modal, and both ways meet in enter and loadMatch. setData has
 * to come first, as the steps read data and friendUserId. The card can be destroyed during a wait,
 * so what follows a wait or a callback first asks isAlive or a Ref.
 */
#include "game/features/h2h/screens/tours/EnterTourAction.h"

#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/widgets/Checkout.h"
#include "game/online/Current.h"
#include "game/online/accounts/OwnFlags.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

void EnterTourAction::describe(TypeDescription<EnterTourAction>& type) {
    type.name("EnterTourAction")
        .base<Component>()
        .operation("enterTourCoins", &EnterTourAction::enterTourCoins)
        .operation("enterTourToken", &EnterTourAction::enterTourToken);
}

void EnterTourAction::setData(std::shared_ptr<H2HConfigItem> config, std::optional<std::string> friendId) {
    data = std::move(config);
    friendUserId = std::move(friendId);
    // The config is shared, so its other holders see these rules too. Flags not named here fall
    // back to their defaults.
    if (data->tourType == TourType::fastbreak) data->rules = {.call8Ball = true};
}

// Before his first match in a fast-break tour the player reads its rules.
void EnterTourAction::doEnterTour(CurrencyType currency) {
    // Tour 3 gets the flag fast-break-tour-3-rule-viewed, so reading the rules of one tour does
    // not count for the next.
    const std::string hasReadRules = formatText("fast-break-tour-{0}-rule-viewed", data->tour);
    if (data->tourType != TourType::fastbreak || editableClientSettings().flags.contains(hasReadRules))
        return deductCurrencyAndLoadMatch(currency);
    const auto goOn = [self = Ref<EnterTourAction>(this)](CurrencyType chosen) {
        if (self) self->deductCurrencyAndLoadMatch(chosen);
    };
    openModal(TemplatePaths::FastBreakRules, FastBreakRulesLoadData{data, currency, goOn});
    // The rules count as read once the modal has been asked for, whether or not the player then
    // goes on.
    raiseOwnFlag(hasReadRules);
}

void EnterTourAction::deductCurrencyAndLoadMatch(CurrencyType currency) {
    // Coins and tokens share this lock: while one entry is under way, a press on either button
    // does nothing. The finally below opens it again after success and failure alike.
    if (std::exchange(enterTourSafetyLock, true)) return;
    const bool choosesCueBall = currentUser()->isCueballQuickSelectEnabled(enumName(data->tourType));
    (choosesCueBall ? chooseCueBall(currency) : enter(currency))
        .toPromise()
        .finally(*this, [this] { enterTourSafetyLock = false; })
        .done();
}

CurrencyPrice EnterTourAction::feeIn(CurrencyType currency) const {
    const int fee =
        currency == CurrencyType::TicketsH2H ? data->tokenCost : data->getCoinCost(friendUserId.has_value());
    return {static_cast<float>(fee), currency};
}

// He may visit the store first. False also when the card is gone by then.
Task<bool> EnterTourAction::canPay(CurrencyType currency) {
    // isAlive stands on the right so that it is asked after the wait, during which the card may
    // have gone.
    co_return co_await canAfford(feeIn(currency)) && isAlive();
}

// Ends when the modal has closed. Its Enter may come several times: a refused fee gives the button back.
Task<> EnterTourAction::chooseCueBall(CurrencyType currency) {
    if (!co_await canPay(currency)) co_return;
    // Enter runs on its own while this coroutine waits for the modal to close, so the safety lock
    // stays shut as long as the modal is open.
    const EquipmentSelectLoadData choice{.onEnter = [self = Ref<EnterTourAction>(this), currency] {
        if (self) self->enter(currency).forget();
    }};
    equipmentModal = co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::EquipmentSelectModal,
                                                                       LayerType::Popups, choice);
    if (equipmentModal) co_await equipmentModal->closed();
}

Task<> EnterTourAction::enter(CurrencyType currency) {
    if (!co_await canPay(currency)) {
        // Where the cue-ball step was skipped there is no modal, and the cast of a null pointer
        // gives null.
        if (auto* const modal = dynamic_cast<IEquipmentSelectModal*>(equipmentModal.get()))
            modal->setEnterButtonInteractable(true);
        co_return;
    }
    dismissIfOpen(equipmentModal);
    co_await loadMatch(currency);
}

Task<> EnterTourAction::loadMatch(CurrencyType currency) {
    const bool isFastBreak = data->tourType == TourType::fastbreak;
    // Held until the coroutine ends, so each return below also gives the input back.
    const InputLock lock(*this, isFastBreak ? "FASTBREAK_TOUR_ACTION_LOCK" : "EIGHTBALL_TOUR_ACTION_LOCK",
                         friendUserId ? LockVisual::spinner : LockVisual::none);
    LoadingVsMatchLoadData match{
        .h2hConfigItem = data, .currencyType = currency, .tourType = data->tourType, .friendId = friendUserId};
    if (friendUserId) {
        try {
            // The lobby comes before the screen because its id travels there in match.
            match.userLobbyId =
                co_await service<H2HServiceApi>().initiateFriendMatch(data, *friendUserId, feeIn(currency), "");
        } catch (const Exception&) {
            co_return;  // the card can be pressed again
        }
    }
    if (!isAlive()) co_return;
    postAnalytics(AnalyticsName::H2H_TOUR_SELECT_ENTER,
                  {{AnalyticsKey::MODE, isFastBreak ? AnalyticsMode::H2H_FASTBREAK : AnalyticsMode::H2H_EIGHTBALL},
                   {AnalyticsKey::LEVEL, data->tour}});
    try {
        co_await UIManager::instance()->loadViewIntoLayer(TemplatePaths::LoadingVsMatch, LayerType::Screen, match);
    } catch (const Exception& problem) {
        // A handler may not contain co_await, so the message is started with done() and not waited
        // for.
        showProblem(problem).done();
    }
}
