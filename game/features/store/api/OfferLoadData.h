// What the modal of a featured offer is opened with.
#pragma once
#include <string>
#include <vector>

struct FeaturedOfferLoadData {
    std::string featuredOfferId;
    std::vector<std::string> storeItemIds;
    std::string cueBallToEquip = {};
};
