/*
 * Looks up the names and pictures of users through a cache whose misses are gathered into batches,
 * so that a list of many users costs few commands. A lookup goes from the cache to the batch
 * loader and on to loadBatch, whose answer settles the waiting promises. The player's own info
 * takes another way: it is fetched or changed by separate commands, copied to where it is needed,
 * and announced by an event. Changes to his name or picture all end in takeChange, which keeps the
 * user and the cache in step.
 */
#include "game/features/friends/service/SocialUserService.h"

#include "game/features/friends/api/SocialUserCommands.h"
#include "game/online/CommandResults.h"
#include "game/online/models/User.h"

namespace {

constexpr int cachedMinutes = 60, mostCached = 1024, largestBatch = 10;
constexpr float batchDelay = 0.2f;

}  // namespace

SocialUserService::SocialUserService() {
    publishes<CurrentUserSocialInfoUpdatedEvent>();
    batches = makeOwner<BatchLoader<std::string, Info>>(
        [this](auto userIds, auto promise) { loadBatch(userIds, promise); }, batchDelay, largestBatch);
    socialUserCache = CacheBuilder<std::string, Info>()
                          .setMaxTimeToLive(Duration::fromMinutes(cachedMinutes))
                          .setMaxEntries(mostCached)
                          .setValueLoader([this](auto& userId, auto promise) { batches->load(userId, promise); })
                          .build();
}

Promise<> SocialUserService::fetchSocialUserInfos(const std::vector<std::string>& userIds) {
    std::vector<Promise<Info>> infos;
    for (const std::string& userId : userIds) infos.push_back(socialUserCache->get(userId));
    // Must follow the loop: the cache has then passed its misses to the loader, which can send
    // them without waiting for batchDelay. Users already cached cost no command.
    batches->sendNow();
    // Waits for every lookup and doesn't fail because one of them did, so the caller must not take
    // completion as proof that each user was found.
    return allSettled(infos);
}

void SocialUserService::loadBatch(const OrderedSet<std::string>& userIds,
                                  Promise<OrderedMap<std::string, Info>> promise) {
    const GetSocialUserInfoParams asked{{userIds.begin(), userIds.end()}};
    settle(promise, runCommand(GetSocialUserInfoCommand(asked)), [](const GetSocialUserInfoResult& answer) {
        OrderedMap<std::string, Info> infos;
        for (const auto& [userId, info] : answer.socialUsers) {
            // A user without info is left out of the map, so the loader gets no null for him.
            if (!info) continue;
            info->userId = userId;
            infos.set(userId, info);
        }
        return infos;
    });
}

Promise<SocialUserService::OwnInfo> SocialUserService::getMySocialUserInfo() {
    return runCommand(GetCurrentSocialUserInfoCommand())
        .then(*this, [this](const GetCurrentSocialUserInfoResult& answer) {
            if (const auto user = currentUser(); user && answer.socialUser) {
                answer.socialUser->userId = user->id;
                // Puts the fresh answer into the cache, so a lookup of his own id needn't ask
                // again. It is the same object that the event and the caller get.
                socialUserCache->set(user->id, answer.socialUser);
            }
            publish(CurrentUserSocialInfoUpdatedEvent{{}, answer.socialUser, answer.networkIdentity});
            return OwnInfo(answer.socialUser, answer.networkIdentity);
        });
}

Promise<SocialUserService::Info> SocialUserService::updateUserName(const std::string& name) {
    return takeChange(runCommand(UpdateUserNameCommand({name})));
}

Promise<SocialUserService::Info> SocialUserService::updateUserProfileImage(std::optional<Bytes> pngBytes,
                                                                           std::optional<std::string> stockImage) {
    return takeChange(runCommand(UpdateUserProfileImageCommand({std::move(pngBytes), std::move(stockImage)})));
}

Promise<SocialUserService::Info> SocialUserService::updateUserNameAndProfileImage(const std::string& name,
                                                                                  std::optional<Bytes> pngBytes,
                                                                                  std::optional<Bytes> imageHash) {
    return takeChange(runCommand(UpdateUserSocialsCommand({name, std::move(pngBytes), std::move(imageHash)})));
}

Promise<SocialUserService::Info> SocialUserService::takeChange(const Promise<UpdatedSocialInfoResult>& answer) {
    return answer.then(*this, [this](const UpdatedSocialInfoResult& result) {
        // Turns a refusal in the answer into a failed promise, before the user, the cache or any
        // listener is touched.
        if (result.exception) throw Exception(result.exception->errorCode);
        const auto user = currentUser();
        const Info& info = result.updatedSocialInfo;
        if (user && info) {
            info->userId = user->id;
            user->username = info->name;
            user->profilePicURL = info->imageUrl;
        }
        // Comes before the event, so a listener who looks the player up in response doesn't get
        // the old entry. The new info isn't put in its place; the next lookup loads it.
        if (user) invalidateSocialUserInfo(user->id);
        publish(CurrentUserSocialInfoUpdatedEvent{{}, info, result.networkIdentity});
        return info;
    });
}

Promise<SocialUserService::UserIds> SocialUserService::getFriendUserIds(SNID networkId,
                                                                        std::vector<std::string> socialNetworkUserIds) {
    // The member pointer picks the one field of the result that the promise delivers.
    return resultOf(*this, GetFriendUserIdsCommand({networkId, std::move(socialNetworkUserIds)}),
                    &GetFriendUserIdsResult::friendUserIds);
}
