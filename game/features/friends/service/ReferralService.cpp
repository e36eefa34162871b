/*
 * Stores the referral data that comes with server answers in the user and announces it, and sends
 * the ids of referred users as a command.
 */
#include "game/features/friends/service/ReferralService.h"

#include "game/features/friends/api/FriendCommands.h"
#include "game/online/CommandResults.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

ReferralService::ReferralService() {
    publishesOfUser<ReferralUserDataUpdatedEvent>(
        [](User& user) { return ReferralUserDataUpdatedEvent{{}, user.referralUserData}; });
    onSideband(&SidebandData::referralUserData, [this](User& user, const auto& referrals) {
        // Stored first, because republish builds the event from the user's field and would
        // otherwise send the old data.
        user.referralUserData = referrals;
        republish<ReferralUserDataUpdatedEvent>();
    });
}

Promise<> ReferralService::sendReferUsers(const std::vector<std::string>& userIdsReferred) {
    return completionOf(*this, ReferUsersCommand({userIdsReferred}));
}
