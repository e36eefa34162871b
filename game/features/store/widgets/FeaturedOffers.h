// Which of the store's offers are advertised now, and for how long.
#pragma once
#include <memory>
#include <vector>

#include "engine/data/Duration.h"

struct FeaturedOffer;
struct StoreItemDefn;

std::vector<std::shared_ptr<FeaturedOffer>> activeFeaturedOffers();
bool shouldShowOffer(const FeaturedOffer& offer);
bool shouldShowStoreItemDefn(const StoreItemDefn* item);
Duration offerDuration(const FeaturedOffer& offer);  // that is left
