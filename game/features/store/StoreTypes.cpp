/*
 * Makes the store's types known to the type system from one place: its message and topic, the
 * commands sent to the server, and the components of its screens, modals and widgets. It holds no
 * state and does nothing but register.
 */
#include "engine/types/TypeDescription.h"
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/features/store/screens/EndlessOffersScreenController.h"
#include "game/features/store/screens/OutOfCurrencyModals.h"
#include "game/features/store/screens/PurchaseModals.h"
#include "game/features/store/screens/SpecialOfferStoreItemController.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/features/store/screens/StoreScreenController.h"
#include "game/features/store/screens/StoreSections.h"
#include "game/features/store/widgets/EndlessOffersWidget.h"
#include "game/features/store/widgets/StoreBadgeController.h"

// A list kept by hand: a type that is added to the store needs its header above and a line of its
// own here.
void registerStoreTypes() {
    registerType<StoreItemsUpdatedMessage>();
    // The topic has its own kind of registration, unlike the message before it.
    registerTopic<StoreTopic>();
    // Commands are listed without their Params and Result structs, which carry a describe of their
    // own.
    registerType<PurchaseItemCommand>();
    registerType<PrePurchaseItemCommand>();
    registerType<FulfillRealMoneyPurchasedItemCommand>();
    registerType<AuthenticateXsollaUserCommand>();
    registerType<StoreScreenController>();
    registerType<StoreSectionController>();
    registerType<SpecialOfferSectionsController>();
    registerType<SeasonPassSectionController>();
    registerType<StoreItemController>();
    registerType<StoreChestController>();
    registerType<StoreCurrencyController>();
    registerType<SpecialOfferStoreItemController>();
    registerType<ConfirmPurchaseModalController>();
    registerType<BuyCueModalController>();
    registerType<FeaturedOfferModalController>();
    registerType<EndlessOffersScreenController>();
    registerType<EndlessOfferItemController>();
    // This and the next line name two different types, one singular and one plural; neither is a
    // repetition.
    registerType<EndlessOffersWidget>();
    registerType<EndlessOffersWidgets>();
    registerType<StoreBadgeController>();
    registerType<OOCModalController>();
    registerType<OOTModalController>();
}
