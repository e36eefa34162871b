/*
 * Keeps the list of messages that the server pushes, and publishes it again at each push and
 * whenever the user's message states change. A push names the full order but needn't bring every
 * message, so handleMessages fills the gaps from the list it already has. Marking and claiming
 * only send commands. The lookups read the kept list and find nothing before the first push.
 */
#include "game/features/news/service/MessagingService.h"

#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/news/api/MessagingCommands.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/online/CommandResults.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/PictureAddress.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

MessagingService::MessagingService() {
    // Before the first push there is no event to give. An empty list is something else: it is
    // published, and clears what the listeners show.
    publishes<MessagingUpdatedEvent>(
        [this] { return messagesCache ? std::optional(MessagingUpdatedEvent{{}, *messagesCache}) : std::nullopt; });
    publishesLatest<DLCManifestUpdatedEvent>();
    // The messages stay the same here, but they are published again so that listeners can look at
    // the new states.
    onSideband(&SidebandData::messagingUserState, [this](User& user, const auto& states) {
        user.messagingUserStates = states;
        republish<MessagingUpdatedEvent>();
    });
    onPush<MessagingTopic, MessagesUpdatedMessage>(
        [this](const MessagesUpdatedMessage& update) { handleMessages(update); });
    onPush<MessagingTopic, DLCManifestUpdatedMessage>(
        [this](const DLCManifestUpdatedMessage&) { publish(DLCManifestUpdatedEvent()); });
}

// The new list follows the pushed order, and a message not named in it falls out. With A and B
// kept, a push of the order C, A that brings only C gives C, A.
void MessagingService::handleMessages(const MessagesUpdatedMessage& update) {
    std::vector<std::shared_ptr<MessageItem>> messages;
    for (const std::string& id : update.orderedIds) {
        std::shared_ptr<MessageItem> message;
        if (const auto* const updated = update.updatedMessages.find(id)) message = *updated;
        // Reached also when the push has an entry for the id but the entry is null.
        if (!message && messagesCache) message = firstWhere(*messagesCache, &MessageItem::id, id);
        if (!message) throw Exception("The list of messages names one that never came: " + id);
        messages.push_back(message);
    }
    // Replaced only when the new list is complete: the loop still reads the old one, and if it
    // throws, the old one stays whole.
    messagesCache = std::move(messages);
    prefetchPictures();
    republish<MessagingUpdatedEvent>();
}

// Call it only once messagesCache is set, as it is read unchecked. Nothing is fetched without an
// asset manager or while messages of the day are still locked for the player.
void MessagingService::prefetchPictures() const {
    AssetManager* const assets = AssetManager::instance();
    if (!assets || messagesCache->empty() || !isFeatureUnlocked(CueSchoolUnlock::MOTDs)) return;
    for (const auto& message : *messagesCache) {
        assets->prefetchTextureIfNeeded(securedPictureAddress(message->imageURL));  // as WebImage will ask for them
        assets->prefetchTextureIfNeeded(securedPictureAddress(message->iconURL));
    }
}

Promise<> MessagingService::updateMessagingState(const std::vector<std::string>& messageIds) {
    return completionOf(*this, UpdateMessagingStateCommand({messageIds}));
}

Promise<GrantRewardsResponse> MessagingService::claimNewsRewardItem(const std::string& messageId) {
    return runCommand(ClaimRewardMessageItemCommand({messageId}))
        .then(*this, [](const ClaimRewardMessageItemResult& answer) {
            // A copy, since the answer is const and null grants have to be dropped before callers
            // go through the list.
            MessageRewards rewards = answer.grantRewardsResponse;
            dropNulls(rewards.rewardsToClaim);
            return GrantRewardsResponse{rewards.rewardsToClaim, rewards.rewardedItems};
        });
}

// Keeps the order of the server's list. No list yet and a list without such messages both give an
// empty result.
std::vector<MessagingService::Motd> MessagingService::getMotds() const {
    if (!messagesCache) return {};
    std::vector<Motd> motds;
    for (const auto& message : *messagesCache)
        if (Motd motd = std::dynamic_pointer_cast<MOTDMessageItem>(message)) motds.push_back(std::move(motd));
    return motds;
}

// The first message in the server's order that offers the item wins. Its state is empty if the
// user has none for it yet; if no message offers the item, the result is empty as a whole.
MessagingService::OfferState MessagingService::getContextualOfferState(const User& user,
                                                                       const std::string& storeItemId) const {
    for (const Motd& motd : getMotds()) {
        if (!motd->contextualOffer || !holds(motd->contextualOffer->storeItemIds, storeItemId)) continue;
        const MessagingUserState* const state = user.messagingUserStates.find(motd->id);
        return {state ? std::optional(*state) : std::nullopt, motd};
    }
    return {};
}
