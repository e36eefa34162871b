// What the modals of offers are opened with.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/online/models/Store.h"

// For the offers of a message: no id, and the items of all its interstitials in their order.
struct FeaturedOfferLoadData {
    std::string featuredOfferId;
    std::vector<std::string> storeItemIds;
    std::string cueBallToEquip = {};
};

class IEndlessOfferWidget {
public:
    virtual ~IEndlessOfferWidget() = default;
    virtual void onExitingEndlessOfferScreen(const UserEndlessOffers::EndlessOfferEntry& entry) = 0;
};

struct EndlessOffersLoadData {
    UserEndlessOffers::EndlessOfferEntry endlessOfferEntry;
    Ref<Component> screenSource = {};       // an `IEndlessOfferWidget`
    std::vector<std::string> motdIds = {};  // the messages that announced it; they count as handled
};
