#include "engine/types/TypeDescription.h"
#include "game/features/store/api/StoreTopic.h"

void registerStoreTypes() {
    registerType<StoreItemsUpdatedMessage>();
    registerTopic<StoreTopic>();
}
