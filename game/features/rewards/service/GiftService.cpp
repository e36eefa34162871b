/*
 * Replaces the user's gift record with whatever the server's sideband brings, tells subscribers,
 * and wakes up again when the next pending gift can be claimed. Login and new sideband data both
 * lead to awaitNextGift(), which rearms itself after it fires. Sending and accepting share one
 * command, told apart by a flag in exchange(), which also reports the outcome to analytics before
 * the caller gets it.
 */
#include "game/features/rewards/service/GiftService.h"

#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

GiftService::GiftService() {
    publishesOfUser<UserGiftDataUpdatedEvent>(
        [](User& user) { return UserGiftDataUpdatedEvent{{}, user.giftUserData}; });
    onLogin([this](User&) { awaitNextGift(); });
    onSideband(&SidebandData::giftUserData, [this](User& user, const auto& gifts) {
        user.giftUserData = gifts;
        republish<UserGiftDataUpdatedEvent>();
        awaitNextGift();
    });
}

void GiftService::awaitNextGift() {
    std::optional<Instant> soonest;
    // Strictly later than now, so that a gift that has just come due is not picked again. With
    // gifts due in 10 and 30 minutes it wakes after 10, republishes, then waits the other 20. With
    // none ahead it stops until a login or new data.
    for (const GiftEntry& gift : currentUser()->giftUserData->pendingGifts)
        if (gift.claimTime > TimeUtil::now() && (!soonest || gift.claimTime < *soonest)) soonest = gift.claimTime;
    if (!soonest) return;
    after(*soonest - TimeUtil::now(), [this] {
        republish<UserGiftDataUpdatedEvent>();
        awaitNextGift();
    });
}

bool GiftService::isEligibleForInitialGift(const std::string& friendId) const {
    const GiftUserData& gifts = *currentUser()->giftUserData;
    return !gifts.sentInitialGiftUserIds.contains(friendId) && !gifts.acceptedGiftTimestamps.contains(friendId) &&
           !firstWhere(gifts.pendingGifts, &GiftEntry::senderUserId, friendId);
}

Promise<GiftService::Results> GiftService::sendInitialGifts(const std::vector<std::string>& friendUserIds) {
    return exchange(true, friendUserIds);
}

Promise<GiftService::Results> GiftService::acceptAndSend(const std::vector<std::string>& friendUserIds) {
    return exchange(false, friendUserIds);
}

Promise<GiftService::Results> GiftService::exchange(bool initialSend, const std::vector<std::string>& friendUserIds) {
    return runCommand(AcceptAndSendGiftsCommand({initialSend, friendUserIds}))
        .then(*this, [initialSend,
                      count = static_cast<int>(friendUserIds.size())](const AcceptAndSendGiftsResult& answer) {
            const Results& results = answer.giftResults;
            // The first result stands for the whole batch in analytics; -1 goes out when there are
            // no results or the first holds no sent gift.
            const auto sent = results.empty() ? std::nullopt : results.begin()->second.sentGift;
            postAnalytics(
                AnalyticsName::GIFT_INTERACTION,
                {{AnalyticsKey::ACTION, initialSend ? AnalyticsWord::SEND_AND_REQUEST : AnalyticsWord::ACCEPT_AND_SEND},
                 {AnalyticsKey::GIFT_AMOUNT, sent ? sent->coins : -1},
                 {AnalyticsKey::GIFT_TYPE, AnalyticsWord::VIRTUAL},
                 {AnalyticsKey::FRIENDS_COUNT, count}});
            return results;
        });
}
