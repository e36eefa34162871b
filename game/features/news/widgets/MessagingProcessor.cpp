/*
 * Works out which messages are due for the current player and shows them as popups, one at a time.
 * processAllMessages starts processAll, which notes the screen on show, waits until the messaging
 * service is initialized, then asks getMOTDItems for one category after another and hands each
 * result to the coroutine for that category. getMOTDItems narrows the service's list by feature
 * unlock, category, channel, display time and the category's own condition in suits. Popups all go
 * through showPopup, which lets open ones close first and cancels the whole run if the player has
 * left the noted screen.
 */
#include "game/features/news/widgets/MessagingProcessor.h"

#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/text/Expression.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/news/api/NewsLoadData.h"
#include "game/features/news/api/TemplatePaths.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/FreeRewardWatchToEarnController.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/store/api/OfferLoadData.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/InterstitialItem.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

bool ProgressiveRewardExpressionHandler::didMeetRequirement(const std::string& expression, const User& user) {
    const auto answer = [&](const Expression& asked) -> std::optional<Expression::Value> {
        // Only these two calls get an answer; for anything else the empty result leaves the matter
        // to evaluate.
        if (asked.kind != Expression::Kind::call || (asked.name != "inCountry" && asked.name != "notInCountry"))
            return {};
        const bool isListed = std::ranges::any_of(asked.operands, [&](const Expression& country) {
            return country.kind == Expression::Kind::text && country.name == user.countryCodeIso2;
        });
        // One comparison serves both names. For a player in DE, inCountry('DE', 'AT') compares
        // true with true and notInCountry('US') compares false with false, so both hold.
        return isListed == (asked.name == "inCountry");
    };
    const Expression::Value result = Expression::parse(expression).evaluate(answer);
    if (const bool* const holds = std::get_if<bool>(&result)) return *holds;
    throw Exception("\"" + expression + "\" is neither true nor false");
}

namespace MessagingProcessor {

namespace {

using Category = MOTDMessageItem::Category;
using EndlessOffer = UserEndlessOffers::EndlessOfferEntry;

constexpr float secondsBetweenPopups = 0.3f;

MessagingServiceApi& messaging() { return service<MessagingServiceApi>(); }

bool isInStore(const std::string& storeItemId) {
    return service<StoreServiceApi>().getItemDefn(storeItemId) != nullptr;
}

// ---- which are due ----

bool isUnlocked(Category category) {
    // Offers of the moment need only the store's special offers, endless offers need both unlocks,
    // and the other kinds need only MOTDs.
    const bool isOffer = category == Category::ContextualOffer || category == Category::EndlessOffers;
    return (!isOffer || isFeatureUnlocked(CueSchoolUnlock::StoreSpecialOffers)) &&
           (category == Category::ContextualOffer || isFeatureUnlocked(CueSchoolUnlock::MOTDs));
}

bool canBeBought(const MOTDMessageItem& motd, const User& user) {
    if (!motd.contextualOffer) return false;
    const std::vector<std::string>& ids = motd.contextualOffer->storeItemIds;
    // An empty list of items fails here, since any_of over nothing is false.
    return std::ranges::any_of(ids, isInStore) &&
           std::ranges::any_of(ids, [&](const std::string& id) { return user.store->eligibleForContextualOffer(id); });
}

// A broken condition holds back its own message, and no other.
bool passesProgressiveRewardCheck(const MOTDMessageItem& motd, const User& user) {
    try {
        // A blank condition lets the player pass without being parsed. Parsing and evaluating both
        // happen inside the try, so an error in either counts as not met.
        return isBlank(motd.clientSideExpression) ||
               ProgressiveRewardExpressionHandler::didMeetRequirement(motd.clientSideExpression, user);
    } catch (const Exception&) {
        CrashManager::sendHandledCrashReport(std::current_exception());
        return false;
    }
}

bool suits(const MOTDMessageItem& motd, const User& user) {
    switch (motd.getMotdCategory()) {
        case Category::ContextualOffer:
            return canBeBought(motd, user);
        case Category::ProgressiveRewards:
            return passesProgressiveRewardCheck(motd, user);
        case Category::EndlessOffers:
            return true;
        default:
            const auto& season = user.rewardSeason->activeEntry;
            // Only a message with this link can be held back, and only once the active season's
            // pass is bought.
            return motd.link != "store/krell_pass/no_show" || !season || !season->boughtSeasonPass;
    }
}

std::vector<EndlessOffer> getEndlessOffers() {
    std::vector<EndlessOffer> offers = currentUser()->store->endlessOffers.getValidActiveEntries(isInStore);
    std::erase_if(offers,
                  [](const auto& offer) { return !offer.hasItemToPurchase() || offer.isExpired(TimeUtil::now()); });
    return offers;
}

std::vector<std::string> idsOf(const Motds& motds) {
    std::vector<std::string> ids;
    for (const auto& motd : motds) ids.push_back(motd->id);
    return ids;
}

// ---- showing them ----

Ref<UIView> shownScreen() { return layerOf(LayerType::Screen).getCurrentView(); }

// Cancelled when the player has gone on to another screen: the rest waits for his return.
Task<> waitForTurn(Ref<UIView> place) {
    co_await untilPopupsAreClosed(FlowManager::instance()->lifeToken());
    // Compared after the wait, because the player may have moved on while a popup was open. A
    // place without an id skips the check.
    if (place.id() && place.id() != shownScreen().id()) throw CancelledException();
}

// One that fails to open is passed over.
Task<> showPopup(Ref<UIView> place, std::string path, Box data) {
    const CancellationToken running = FlowManager::instance()->lifeToken();
    try {
        co_await FlowManager::instance()->loadFrontEndBackground();
        co_await waitForTurn(place);
        co_await runModal(std::move(path), std::move(data));
    } catch (const CancelledException&) {
        // Kept apart from other errors: a cancellation has to reach processAll and end the run,
        // not pass for a popup that failed.
        throw;
    } catch (const Exception&) {
        if (!running.isCancelled()) CrashManager::sendHandledCrashReport(std::current_exception());
    }
    // Unscaled time keeps the pause the same when game time is slowed or stopped. It follows a
    // failed popup too.
    co_await seconds(secondsBetweenPopups, TimeKind::unscaled, running);
}

// One that ends while an earlier one is shown is passed over.
Task<> processEndlessOffers(Ref<UIView> place, Motds motds) {
    if (motds.empty()) co_return;
    std::vector<std::string> announcedBy = idsOf(motds);
    const std::vector<EndlessOffer> atStart = getEndlessOffers();
    for (const EndlessOffer& planned : atStart) {
        // Read anew at each step, as an offer may run out or be bought up while an earlier popup
        // is open. The message ids go with the first popup only; the exchange leaves an empty list
        // for the later ones.
        const std::vector<EndlessOffer> open = getEndlessOffers();
        if (const EndlessOffer* offer = firstWhere(open, &EndlessOffer::endlessOfferId, planned.endlessOfferId))
            co_await showPopup(place, TemplatePaths::EndlessOffersScreen,
                               EndlessOffersLoadData{*offer, {}, std::exchange(announcedBy, {})});
    }
}

void startClock(PurchaseableInterstitialItem& item) {
    const Store::OfferState* const state = currentUser()->store->offers.find(item.storeItemId);
    // An expiration time already set is kept, so a second call on the same item doesn't move it.
    // An offer that started at 10:00 and lasts two hours ends at 12:00; without a start time the
    // two hours count from now.
    if (state && state->durationInStore && !item.expirationTime)
        item.expirationTime = state->storeStartTime.value_or(TimeUtil::now()) + state->durationInStore->toDuration();
}

Task<> processContextualOffers(Ref<UIView> place, Motds motds) {
    if (motds.empty()) co_return;
    // Waits before the update, so that no ids are sent for a player who has left the screen.
    // showPopup waits again, because the update itself takes time.
    co_await waitForTurn(place);
    FeaturedOfferLoadData offers;
    try {
        co_await messaging().updateMessagingState(idsOf(motds));
        for (const auto& motd : motds) {
            const auto& item = motd->contextualOffer->interstitialItem;
            if (!item) throw Exception("The offer of the message " + motd->id + " is of an unknown kind");
            startClock(*item);
            offers.storeItemIds.insert(offers.storeItemIds.end(), item->storeItemIds.begin(), item->storeItemIds.end());
        }
    } catch (const CancelledException&) {
        throw;
    } catch (const Exception&) {
        CrashManager::sendHandledCrashReport(std::current_exception());
        // This leaves processAll as well, so neither the rewards nor the slides follow in this
        // run.
        throw NonFatalException("Failed to load contextual offer modal.");
    }
    co_await showPopup(place, TemplatePaths::FeaturedOffersModal, offers);
}

Task<> processProgressiveRewards(Ref<UIView> place, Motds motds) {
    if (motds.empty() || !FreeRewardWatchToEarnController::canDisplayAds(true)) co_return;
    if (!co_await FreeRewardWatchToEarnController::areAdsAvailable()) co_return;
    for (const auto& motd : motds)
        co_await showPopup(place, TemplatePaths::ProgressiveRewardsModal, ProgressiveRewardsLoadData{motd});
}

Task<> processAll(Channel channel, bool bypassTimeCheck) {
    // Taken before the first wait, so that the later checks compare with the screen on which the
    // run began.
    const Ref<UIView> place = shownScreen();
    if (!messaging().isInitialized())
        co_await until([] { return messaging().isInitialized(); }, FlowManager::instance()->lifeToken());
    // Runs when a category's turn comes, not up front, so what the player did in the earlier
    // popups already counts.
    const auto due = [&](Category category) { return getMOTDItems(channel, bypassTimeCheck, category); };
    co_await processEndlessOffers(place, due(Category::EndlessOffers));
    co_await processContextualOffers(place, due(Category::ContextualOffer));
    co_await processProgressiveRewards(place, due(Category::ProgressiveRewards));
    const Motds slides = due(Category::Default);
    if (!slides.empty()) co_await showPopup(place, TemplatePaths::MOTDModal, MOTDLoadData{slides});
}

}  // namespace

bool passesTimeCheck(const MOTDMessageItem& messageItem, const User& user, bool bypassTimeCheck) {
    // Without a stored state or a next display time nothing holds the message back. At exactly
    // that time it still waits.
    const MessagingUserState* const state = user.messagingUserStates.find(messageItem.id);
    return bypassTimeCheck || !state || !state->nextDisplayTime || TimeUtil::now() > *state->nextDisplayTime;
}

Motds getMOTDItems(const Channel& channel, bool bypassTimeCheck, Category category) {
    if (!isUnlocked(category)) return {};
    const User& user = *currentUser();
    Motds motds = messaging().getMotds();
    // The order matters: suits comes last, so a condition is parsed, and its error reported, only
    // for a message that fits the category, the channel and the time.
    std::erase_if(motds, [&](const auto& motd) {
        return motd->getMotdCategory() != category || (channel && !holds(motd->channels, *channel)) ||
               !passesTimeCheck(*motd, user, bypassTimeCheck) || !suits(*motd, user);
    });
    // Messages of equal order stay as the service listed them; the other categories keep the
    // service's order throughout.
    if (category == Category::ContextualOffer || category == Category::ProgressiveRewards)
        std::ranges::stable_sort(motds, {}, &MOTDMessageItem::order);
    return motds;
}

bool hasAnyMessages() {
    return std::ranges::any_of(MOTDMessageItem::AllCategories,
                               [](Category category) { return !getMOTDItems({}, true, category).empty(); });
}

Promise<> processAllMessages(Channel channel, bool bypassTimeCheck) {
    if (!PoolFTUEManager::isTutorialFinished()) return Promise<>::resolved();
    return processAll(std::move(channel), bypassTimeCheck);
}

}  // namespace MessagingProcessor
