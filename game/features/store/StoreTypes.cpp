#include "engine/types/TypeDescription.h"
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/features/store/screens/OutOfCurrencyModals.h"

void registerStoreTypes() {
    registerType<StoreItemsUpdatedMessage>();
    registerTopic<StoreTopic>();
    registerType<PurchaseItemCommand>();
    registerType<PrePurchaseItemCommand>();
    registerType<FulfillRealMoneyPurchasedItemCommand>();
    registerType<AuthenticateXsollaUserCommand>();
    registerType<OOCModalController>();
    registerType<OOTModalController>();
}
