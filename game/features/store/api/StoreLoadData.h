// What the store, and the modals that lead a player to it, are opened with.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/base/Ref.h"
#include "game/online/models/CurrencyPrice.h"

class UIView;
struct StoreItemDefn;

enum class StoreSection {
    DAILY_CUES,
    BAGS,
    CUE_BALLS,
    PREMIUM,
    COINS,
    TICKETS,
    SPECIAL_OFFER,
    WATCH_AND_EARN,
    CORVANE_PASS
};

struct StoreLoadData {
    std::optional<StoreSection> startingSection = {};
    std::optional<CurrencyPrice> currencyInNeed = {};
    // The store resolves it with what was bought, and rejects it when it closes without a purchase.
    std::optional<Promise<std::shared_ptr<StoreItemDefn>>> purchasePromise = {};
    Ref<UIView> fromView = {};
    std::optional<std::string> startingStoreId = {};
};

class IStoreScreen {
public:
    virtual ~IStoreScreen() = default;
    // For a store that is open already: goes to the section, and takes over the fee and the promise.
    virtual void serve(StoreLoadData request) = 0;
};

// What the modals are opened with for a player who is out of coins, cash or tickets.
struct OOCLoadData {
    std::vector<CurrencyPrice> currenciesInNeed;
    // Resolved with the fee whose currency he wants to buy; rejected when he closes the modal.
    Promise<CurrencyPrice> currencyToPurchasePromise = {};
};
