// An item of the store: its prices, what it gives and how it is shown.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/data/LocalDateTime.h"
#include "engine/types/Described.h"
#include "game/features/store/api/PurchaseContext.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardInstance.h"

enum class StickerColor { yellow, blue, orange };

struct SaleItemDefn {
    static void describe(TypeDescription<SaleItemDefn>& type);
    int percentOff = 0;
    int percentMore = 0;  // of the reward
    std::optional<Instant> startTime, endTime;
};

struct StoreItemDefn {
    static void describe(TypeDescription<StoreItemDefn>& type);
    virtual ~StoreItemDefn() = default;

    struct MetaData {
        static void describe(TypeDescription<MetaData>& type);

        // One of the things that the item's card shows.
        struct ItemInfo {
            static void describe(TypeDescription<ItemInfo>& type);
            enum class ItemType {
                Cues,
                CueBalls,
                Virtual,
                Premium,
                Tickets,
                TicketsH2H,
                TicketsBattle,
                TicketsTournament,
                RewardSeasonPoints,
                CheckpointChallengeToken,
                LuckyShots,
                Table
            };
            friend void describe(EnumDescription<ItemType>& type);

            std::optional<ItemType> itemType;
            std::string cueBallId;
            int quantity = 0;
            std::optional<BagType> bagType;
            std::string tableId;
            bool useMaxTour = false;
            int tour = 0;

            int getTour(int highestUnlockedTour) const { return useMaxTour ? highestUnlockedTour : tour; }
        };

        std::vector<ItemInfo> items;
        std::optional<float> itemWidth;
        std::string itemTitleColor, itemQuantityColor, timerTitleColor, timerColor;
        bool hidden = false;
        std::string iconImageUrl, headerImageUrl, foregroundImageUrl;
        std::string stickerLabel, stickerColor;
        std::string specialOfferGroup;
        std::optional<int> specialOfferGroupOrder;
        std::string titleLoc, descLoc, badgeLoc;
        bool origHidden = false;  // not in JSON: `hidden` as the server sent it

        StickerColor getColorOfSticker() const;
    };

    std::string id;
    std::string firstPartyId;  // in the platform's store
    std::string storeItemId, storeItemType;
    std::vector<CurrencyPrice> preSaleCosts;  // "costs" in JSON
    std::string rewardId;
    std::vector<std::string> rewardIds;
    MetaData metadata;
    std::optional<RewardInstance> rewardInstance;
    std::optional<OffsetDateTime> expirationDT;
    int purchaseLimit = 0;
    std::optional<SaleItemDefn> saleItem;

    // Not in JSON. As the item is read they tell of no sale: whoever receives, shows or sells it calls `applySaleData`.
    std::vector<CurrencyPrice> costs;
    bool hasDiscountedCost = false, hasAdditionalReward = false;
    std::optional<PurchaseContext> purchaseContext;

    void applySaleData(Instant now);
    static bool saleItemInDate(const std::optional<SaleItemDefn>& sale, Instant now);
    float firstPrice() const { return costs.empty() ? 0 : costs.front().price; }
    bool isRealMoneyItem() const;
    bool isEndlessOffer() const { return storeItemType == "endlessOffer"; }
    // Under which its purchases are counted.
    virtual const std::string& getPurchaseLimitItemId() const { return storeItemId; }

private:
    void afterRead();
};

struct DailyCueStoreItemDefn : StoreItemDefn {
    static void describe(TypeDescription<DailyCueStoreItemDefn>& type);
    std::string cueId;
    CardType cardType{};

    const std::string& getPurchaseLimitItemId() const override { return cueId; }
};
