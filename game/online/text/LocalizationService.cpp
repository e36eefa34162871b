/*
 * Brings tables of texts in by two ways: the answer to the subscription command goes back to the
 * caller, while a later push on the topic goes straight to the LocManager.
 */
#include "game/online/text/LocalizationService.h"

#include "engine/types/TypeDescription.h"
#include "game/online/config/LocData.h"

void LocDataUpdatedMessage::describe(TypeDescription<LocDataUpdatedMessage>& type) {
    type.variantOf<ApplicationMessage>("LocDataUpdatedMessage")
        .field("updatedLocData", &LocDataUpdatedMessage::updatedLocData);
}

LocalizationService::LocalizationService() {
    onPush<LocalizationTopic, LocDataUpdatedMessage>([](const LocDataUpdatedMessage& message) {
        // A push that comes while there is no LocManager is dropped. A message without a table is
        // passed on as null.
        if (LocManager* const texts = LocManager::instance())
            texts->applyCurrentUpdatedLocData(message.updatedLocData ? &*message.updatedLocData : nullptr);
    });
}

Promise<std::optional<LocFileData>> LocalizationService::startLocDataSubscription(std::string language,
                                                                                  std::int64_t userLocState) {
    return runCommand(StartLocDataSubscriptionCommand({std::move(language), userLocState}))
        .then(*this, [](const StartLocDataSubscriptionResult& answer) { return answer.updatedLocData; });
}
