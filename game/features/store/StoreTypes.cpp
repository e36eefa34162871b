#include "engine/types/TypeDescription.h"
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/features/store/api/StoreTopic.h"

void registerStoreTypes() {
    registerType<StoreItemsUpdatedMessage>();
    registerTopic<StoreTopic>();
    registerType<PurchaseItemCommand>();
    registerType<PrePurchaseItemCommand>();
    registerType<FulfillRealMoneyPurchasedItemCommand>();
    registerType<AuthenticateXsollaUserCommand>();
}
