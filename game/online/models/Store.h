// The player's side of the store: what he has bought and spent, and the offers that are open to him.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/data/Period.h"
#include "engine/types/Described.h"
#include "game/features/store/api/PurchaseContext.h"
#include "game/features/store/api/WebStorePurchaseGrant.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/StoreItemDefn.h"

// activeEntries holds the offers as they were read; getValidActiveEntries gives the ones fit to
// show, for which the caller supplies the test of whether an item is known.
struct UserEndlessOffers {
    static void describe(TypeDescription<UserEndlessOffers>& type);

    // Items that are bought one after the other.
    struct EndlessOfferEntry {
        static void describe(TypeDescription<EndlessOfferEntry>& type);
        struct MetaData {
            static void describe(TypeDescription<MetaData>& type);
            std::string logoImageUrl, backgroundImageUrl, iconImageUrl;
        };

        std::string endlessOfferId;
        // storeItemIds is the whole chain and itemsPurchased the part already bought; the count
        // below rests on that.
        std::vector<std::string> itemsPurchased, storeItemIds;
        Instant startTime, endTime;
        MetaData metadata;  // its pictures may be paths alone: load those below

        std::string logoImageUrl() const;
        std::string backgroundImageUrl() const;
        std::string iconImageUrl() const;
        bool hasItemToPurchase() const { return numRemainingPurchasableItems() > 0; }
        // Compares lengths, not ids: with 5 items and 2 bought, 3 remain. The signed sizes matter,
        // because if more were bought than are listed the result is negative and
        // hasItemToPurchase() is false, where unsigned sizes would wrap to a huge number.
        int numRemainingPurchasableItems() const {
            return static_cast<int>(std::ssize(storeItemIds) - std::ssize(itemsPurchased));
        }
        // The end itself counts as expired, in line with the sales, which are also off at their
        // end time. startTime plays no part here.
        bool isExpired(Instant now) const { return endTime <= now; }
        bool isViewed() const;  // on this device
    };

    std::vector<EndlessOfferEntry> activeEntries;

    // The offers of which the store knows every item; the others are logged.
    std::vector<EndlessOfferEntry> getValidActiveEntries(
        const std::function<bool(const std::string& storeItemId)>& isDefined) const;
};

struct Store {
    static void describe(TypeDescription<Store>& type);

    // The progress of one contextual offer; Store::eligibleForContextualOffer asks it for
    // isActive().
    struct OfferState {
        static void describe(TypeDescription<OfferState>& type);
        enum class EligibilityState { READY, ACTIVE, WAITING_FOR_RESET };
        friend void describe(EnumDescription<EligibilityState>& type);

        // Starts as READY, the first enumerator and so the one with value zero. Putting another
        // value first would change this default.
        EligibilityState eligibilityState{};
        // Each time is absent until it is known, so check it before use.
        std::optional<Instant> timeBecameEligible, storeStartTime, timeBought;
        std::optional<Period> durationInStore;

        bool isReady() const { return eligibilityState == EligibilityState::READY; }
        bool isActive() const { return eligibilityState == EligibilityState::ACTIVE; }
        bool isWaitingForReset() const { return eligibilityState == EligibilityState::WAITING_FOR_RESET; }
    };
    struct RealMoneyPurchase {
        static void describe(TypeDescription<RealMoneyPurchase>& type);
        std::string storeItemId;
        Instant date;
    };

    OrderedMap<std::string, OfferState> offers;  // by store item id, as are the other maps
    UserEndlessOffers endlessOffers;
    float totalSpentInUSD = 0, totalRefundedInUSD = 0;
    float totalCharegebacksInUSD = 0;  // "totalChargebacksInUSD" in JSON
    float totalChargebackReversalsInUSD = 0;
    OrderedMap<std::string, int> itemsPurchased;
    // Counted by card type, not by store item id.
    OrderedMap<CardType, int> dailyCuesPurchased;
    std::vector<RealMoneyPurchase> realMoneyPurchases;
    // Held by pointer so that a variant such as DailyCueStoreItemDefn keeps its own members. Null
    // entries are removed after reading.
    std::vector<std::shared_ptr<StoreItemDefn>> timedStoreItems;
    std::vector<std::shared_ptr<WebStorePurchaseGrant>> webStorePurchaseGrants;
    // As a set, it holds a receipt id once however often it is added.
    OrderedSet<std::string> receiptIds;
    OrderedMap<std::string, PurchaseContext> purchaseContext;

    bool eligibleForContextualOffer(const std::string& storeItemId) const;
    // Relies on afterRead having dropped null entries, which would otherwise count as grants.
    bool hasWebStoreGrantsToClaim() const { return !webStorePurchaseGrants.empty(); }

private:
    // Called through the description after reading, not by users of the store. Code that fills the
    // two pointer lists in another way has to keep nulls out itself.
    void afterRead();
};
