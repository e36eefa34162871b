// Making sure that the player has what a round costs, and letting him choose his cue ball for it.
#include "game/core/errors/NonFatalException.h"
#include "game/features/inventory/api/EquipmentSelect.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/store/api/StoreExceptions.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/tournaments/service/TournamentService.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/locks/InputLockManager.h"

namespace {

constexpr const char* paymentLock = "PROCESS_TOURNAMENT_PAYMENT";

std::exception_ptr givenUp(const char* why) { return std::make_exception_ptr(NonFatalException(why)); }

}  // namespace

// A free round is done here, without a purchase and without the equipment screen, even if that was
// asked for. Otherwise the payment is secured first, and the screen opens only after that has
// succeeded.
Promise<> TournamentService::processTournamentPayment(CurrencyPrice currencyPrice, bool showEquipScreenBeforeEntry) {
    if (isRoundFreeForUser(currencyPrice)) return Promise<>::resolved();
    const Promise<> secured = securePayment(currencyPrice);
    if (!showEquipScreenBeforeEntry) return secured;
    return secured.then(*this, [this, currencyPrice] { return confirmEquipment(currencyPrice); });
}

Promise<> TournamentService::securePayment(const CurrencyPrice& price) {
    if (price.currency == CurrencyType::RealMoney) {
        const auto token = getStoreItem(price.price);
        if (!token)
            return Promise<>::rejected(
                std::make_exception_ptr(StoreException(StoreException::ErrorCode::INVALID_ITEM)));
        // Input stays locked while the store works. The lock is set after the item check, so the
        // early rejection has nothing to undo, and finally takes it off whether the purchase
        // succeeds or fails. The empty last step drops the store's answer to leave a plain
        // Promise<>.
        InputLockManager::addLock(paymentLock, true);
        return service<StoreServiceApi>()
            .purchaseItem(token, price.currency, price.price)
            .finally(*this, [] { InputLockManager::removeLock(paymentLock); })
            .then(*this, [] {});
    }
    if (price.currency != CurrencyType::TicketsTournament)
        return FlowManager::instance()->attemptDeductCurrency({price});
    // Tickets are just counted here and none is taken: a price of 2 passes with 2 tickets, while
    // with 1 the player is told and the promise is rejected afterwards.
    if (price.price <= static_cast<float>(currentUser()->globalProgress->ticketsTournament))
        return Promise<>::resolved();
    return tellPlayer("tournaments.warning.out-of-tokens-body", "tournaments.warning.out-of-tokens-title")
        .continueWith(*this, [] { return Promise<>::rejected(givenUp("Out of tournament tokens")); });
}

// Cue balls can be bought there, so a price in coins or gems is secured once more.
Promise<> TournamentService::confirmEquipment(const CurrencyPrice& price) {
    // Settled by whichever callback the screen calls; both callbacks and the chain below refer to
    // this one promise.
    const Promise<> entered(*this);
    const EquipmentSelectLoadData choice{[entered] { entered.resolve(); },
                                         [entered] { entered.reject(givenUp("The equipment was not confirmed")); }};
    const auto secureAgain = [this, price] {
        // A real-money purchase is complete by now, and securing it again would buy the item
        // twice.
        return price.currency == CurrencyType::RealMoney ? Promise<>::resolved() : securePayment(price);
    };
    return UIManager::instance()
        ->loadViewIntoLayer(TemplatePaths::EquipmentSelectModal, LayerType::Popups, choice)
        .then(*this, [this, entered, secureAgain](const Ref<UIView>& modal) {
            // The modal stays open until the second securing is over, and is dismissed on failure
            // as well.
            return entered.then(*this, secureAgain).finally(*this, [modal] { dismissIfOpen(modal); });
        });
}
