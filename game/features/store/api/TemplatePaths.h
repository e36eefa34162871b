/*
 * Adds the store's screens and modals to the shared TemplatePaths namespace, as compile-time
 * constants that name the template to open.
 */
#pragma once
#include "game/ui/framework/TemplatePaths.h"

namespace TemplatePaths {

constexpr Path StoreScreen = "Prefabs/Screens/ui_pool_store";
constexpr Path StoreScreenModal = "Prefabs/Modals/ui_pool_modal_store";
constexpr Path OOCModal = "Prefabs/Modals/ui_pool_modal_outOfCurrency";
constexpr Path OOTModal = "Prefabs/Modals/ui_pool_modal_tickets";
constexpr Path PurchaseConfirmationModal = "Prefabs/Modals/ui_pool_modal_purchase";
constexpr Path PurchasedItemModal = "Prefabs/Modals/ui_pool_modal_purchasedItem";
constexpr Path SpecialOffersModal = "Prefabs/Modals/ui_pool_modal_specialOffers";
constexpr Path FeaturedOffersModal = "Prefabs/Modals/ui_pool_modal_featured_offers";
// Called a screen here, but its template lies under Modals, so a search by folder must look there.
constexpr Path EndlessOffersScreen = "Prefabs/Modals/ui_pool_modal_gamifiedOffers";

}  // namespace TemplatePaths
