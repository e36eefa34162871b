// What the device remembers of the player: which endless offers he has seen.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"

class PlayerPreferences {
public:
    static constexpr const char* ENDLESS_OFFERS_KEY = "ENDLESS_OFFERS";
    static PlayerPreferences& get();

    const OrderedSet<std::string>& getViewedEndlessOffers();
    void updateViewedEndlessOffer(const std::string& viewedEndlessOfferID);
    void purgeExpiredEndlessOffers(const std::vector<std::string>& activeOfferIDs);

private:
    void store();
    std::optional<OrderedSet<std::string>> endlessOffers;  // none until it is read
};
