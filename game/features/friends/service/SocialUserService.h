// Other players' profiles come in batches and are kept for an hour; the player's own is fetched at the login.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/FeatureService.h"

// Named here only inside a Promise in a declaration, so this header can do without the full type.
struct UpdatedSocialInfoResult;

class SocialUserService : public FeatureService, public SocialUserServiceApi {
public:
    SocialUserService();

    Promise<OwnInfo> getMySocialUserInfo() override;
    // Reads the same cache that invalidateSocialUserInfo works on, so a profile known to have
    // changed has to be invalidated before it is asked for again.
    Promise<Info> getSocialUserInfo(const std::string& userId) override { return socialUserCache->get(userId); }
    Promise<> fetchSocialUserInfos(const std::vector<std::string>& userIds) override;
    Promise<Info> updateUserName(const std::string& name) override;
    // Either argument may be absent, and the signature does not forbid giving both.
    Promise<Info> updateUserProfileImage(std::optional<Bytes> pngBytes, std::optional<std::string> stockImage) override;
    Promise<Info> updateUserNameAndProfileImage(const std::string& name, std::optional<Bytes> pngBytes,
                                                std::optional<Bytes> imageHash) override;
    Promise<UserIds> getFriendUserIds(SNID networkId, std::vector<std::string> socialNetworkUserIds) override;
    void invalidateSocialUserInfo(const std::string& userId) override { socialUserCache->invalidate(userId); }

private:
    // Returns nothing: the profiles, keyed by user id, go out through the promise, which is taken
    // by value.
    void loadBatch(const OrderedSet<std::string>& userIds, Promise<OrderedMap<std::string, Info>> promise);
    Promise<Info> takeChange(const Promise<UpdatedSocialInfoResult>& answer);

    std::shared_ptr<BatchLoader<std::string, Info>> batches;
    std::shared_ptr<ICache<std::string, Info>> socialUserCache;
};
