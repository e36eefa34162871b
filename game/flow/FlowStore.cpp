/*
 * Checks whether the player can pay a set of fees and, if not, asks what to buy and leads him to
 * the store. attemptDeductCurrency and isCurrencyAvailable both go round the same loop: work out
 * what is short, ask, visit the store, work it out again. Their promises resolve once the balances
 * cover the fees; no balance is lowered in this code. A modal or newly loaded store view that
 * closes unanswered rejects its promise, which ends the loop and reaches the caller.
 */
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/UserServiceApi.h"
#include "game/ui/framework/UIManager.h"

namespace {

bool asksFor(const FlowManager::Fees& fees, CurrencyType currency) {
    return std::ranges::find(fees, currency, &CurrencyPrice::currency) != fees.end();
}

// Premium and Tickets have sections of their own; any other currency leads to the coins.
StoreLoadData requestFor(const CurrencyPrice& fee, Ref<UIView> fromView = {}) {
    const StoreSection section = fee.currency == CurrencyType::Premium   ? StoreSection::PREMIUM
                                 : fee.currency == CurrencyType::Tickets ? StoreSection::TICKETS
                                                                         : StoreSection::COINS;
    return {.startingSection = section, .currencyInNeed = fee, .fromView = fromView};
}

// The exception ends the askUntilAffordable task, and attemptDeductCurrency passes it on as the
// rejection of its result.
[[noreturn]] void explainAndRefuse(const std::string& textsKey, const char* reason) {
    UIManager::instance()->openGenericPopup(localized(textsKey + "-title"), localized(textsKey + "-body"), true,
                                            GenericModalData::EntryMood::Neutral, false);
    throw NonFatalException(reason);
}

// The order decides. Missing Tickets end the check at once, so a need for both Tickets and
// TicketsH2H goes on to the modal, while TicketsH2H alone is refused. Premium is refused only when
// the store doesn't sell cash.
void refuseWhatIsNotSold(const FlowManager::Fees& inNeed) {
    if (asksFor(inNeed, CurrencyType::Tickets)) return;
    if (asksFor(inNeed, CurrencyType::TicketsH2H))
        explainAndRefuse("tour-select.not-enough-h2h-tickets", "Cannot buy h2h tickets");
    if (asksFor(inNeed, CurrencyType::TicketsTournament))
        explainAndRefuse("tournaments.warning.out-of-tokens", "Cannot buy tournament tickets");
    if (asksFor(inNeed, CurrencyType::Premium) && !service<StoreServiceApi>().sellsCash())
        explainAndRefuse("ooc.cash-not-sold", "Cannot buy cash");
}

// A view that fails to load, or is closed from outside, can't answer any more.
template<class T>
void rejectUnlessAnswered(const Owner& owner, const ViewPromise& load, const Promise<T>& answer) {
    // A null view counts as closed already. The view may also close after a purchase, so this
    // relies on the promise keeping its first result.
    load.then(owner, [](const Ref<UIView>& view) { return view ? all(view->closed()) : Promise<>::resolved(); })
        .done(
            owner, [answer] { answer.reject(std::make_exception_ptr(NonFatalException("Closed without a purchase"))); },
            [answer](std::exception_ptr failure) { answer.reject(failure); });
}

}  // namespace

// Returns the fees that exceed the balance, unchanged: with 200 coins in hand, a fee of 500 comes
// back as 500, not as the 300 that are short. A price equal to the balance is affordable, and
// RealMoney never counts as missing.
FlowManager::Fees FlowManager::getCurrencyInNeed(const Fees& fees) {
    const UserServiceApi& users = service<UserServiceApi>();
    Fees inNeed;
    for (const CurrencyPrice& fee : fees)
        if (fee.currency != CurrencyType::RealMoney && fee.price > static_cast<double>(users.getCurrency(fee.currency)))
            inNeed.push_back(fee);
    return inNeed;
}

Promise<> FlowManager::attemptDeductCurrency(const Fees& fees) { return attemptDeductCurrency(fees, {}); }

Promise<> FlowManager::attemptDeductCurrency(const Fees& fees, PaymentOptions options) {
    // A caller that passed its own promise gets that one settled and returned; otherwise a new one
    // is made.
    const Promise<> result = options.attemptPurchasePromise.value_or(Promise<>(*this));
    // Must be done before options is moved into the task below, and tells the caller early that
    // something is short.
    if (options.noCurrencyPromise && !getCurrencyInNeed(fees).empty()) options.noCurrencyPromise->resolve();
    askUntilAffordable(fees, std::move(options), result)
        .toPromise()
        .done(*this, [result] { result.resolve(); }, [result](std::exception_ptr failure) { result.reject(failure); });
    return result;
}

Task<> FlowManager::askUntilAffordable(Fees fees, PaymentOptions options, Promise<> result) {
    const Ref<UIView> storeView = dynamic_cast<UIView*>(options.storeView);  // it may go while he is asked
    // The need is worked out anew each round, since one purchase may cover only part of it: short
    // of coins and tickets, a player who buys enough coins is next asked about tickets alone.
    // fromView and storeLocation serve the first round only, because options is then emptied;
    // storeView was copied out and serves them all.
    for (Fees inNeed; !(inNeed = getCurrencyInNeed(fees)).empty(); options = {}) {
        // Reported before the refusal below, so the caller hears of the shortage even when nothing
        // can be bought against it.
        result.reportProgress(PURCHASE_PROMISE_OOC_REPORT);
        refuseWhatIsNotSold(inNeed);
        const StoreLoadData request = requestFor(co_await askWhatToBuy(inNeed), options.fromView);
        co_await whileAlive(options.storeLocation ? openStore(request, *options.storeLocation)
                                                  : openStore(request, dynamic_cast<IStoreScreen*>(storeView.get())));
    }
}

Promise<> FlowManager::isCurrencyAvailable(const Fees& fees, LayerType oocStoreLocation) {
    const Fees inNeed = getCurrencyInNeed(fees);
    if (inNeed.empty()) return doNothing();
    // Checks again after each purchase, so the promise resolves only when nothing is short. A
    // rejection skips this step and ends the round trip.
    return displayOutOfCurrencyModal(inNeed, oocStoreLocation).then(*this, [=, this] {
        return isCurrencyAvailable(fees, oocStoreLocation);
    });
}

// One round only: it asks and opens the store, but doesn't look at the balances before or after.
Promise<> FlowManager::displayOutOfCurrencyModal(const Fees& requiredCurrencies, LayerType storeLocationToUse) {
    return askWhatToBuy(requiredCurrencies).toPromise().then(*this, [=, this](const CurrencyPrice& fee) {
        return openStore(requestFor(fee), storeLocationToUse);
    });
}

Task<CurrencyPrice> FlowManager::askWhatToBuy(Fees currenciesInNeed) {
    // Tickets among the needs choose OOTModal even if other currencies are short too. The choice
    // must come before the list is moved into data.
    const char* const path =
        asksFor(currenciesInNeed, CurrencyType::Tickets) ? TemplatePaths::OOTModal : TemplatePaths::OOCModal;
    const OOCLoadData data{std::move(currenciesInNeed), Promise<CurrencyPrice>(*this)};
    rejectUnlessAnswered(*this, UIManager::instance()->loadViewIntoLayer(path, LayerType::Popups, data),
                         data.currencyToPurchasePromise);
    co_return co_await whileAlive(data.currencyToPurchasePromise);
}

Promise<> FlowManager::openStore(StoreLoadData request, IStoreScreen* storeView) {
    // The view passed in goes first, then a store among the popups, then one on the Screen layer.
    // If none is found, visitStore brings up the modal.
    if (!storeView) storeView = layerOf(LayerType::Popups).getView<IStoreScreen>();
    if (!storeView) storeView = layerOf(LayerType::Screen).getView<IStoreScreen>();
    // Without a starting section an open store is passed over and the modal is used.
    return visitStore(request, request.startingSection ? storeView : nullptr);
}

Promise<> FlowManager::openStore(StoreLoadData request, LayerType storeLocation) {
    // Popups forces the modal even if the store is open as a screen. Other locations use the store
    // on the Screen layer and fall back to the modal when there is none.
    const bool wantsModal = storeLocation == LayerType::Popups;
    return visitStore(std::move(request), wantsModal ? nullptr : layerOf(LayerType::Screen).getView<IStoreScreen>());
}

Promise<> FlowManager::visitStore(StoreLoadData request, IStoreScreen* openStoreScreen) {
    // Travels inside the request to whichever store view serves it, and is the one thing the
    // returned promise waits for.
    const Promise<std::shared_ptr<StoreItemDefn>> purchase(*this);
    request.purchasePromise = purchase;
    UILayer& popups = layerOf(LayerType::Popups);
    if (openStoreScreen) {
        openStoreScreen->serve(std::move(request));
    } else if (UIView* const cached = popups.getCachedView(TemplatePaths::StoreScreenModal)) {
        // A cached modal is moved to the last place among its siblings before it loads: with 4
        // children, that is index 3.
        cached->object().setSiblingIndex(popups.object().childCount() - 1);
        rejectUnlessAnswered(*this, popups.loadView(cached, std::move(request)), purchase);
    } else {
        rejectUnlessAnswered(*this, popups.addView(TemplatePaths::StoreScreenModal, std::move(request)), purchase);
    }
    // Drops the purchased item and keeps only success or failure, because callers check the
    // balances themselves.
    return all(purchase);
}
