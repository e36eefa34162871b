// The features' toasts, as `UINotificationManager` feeds them. Each is a view that its layer keeps for the whole run
// and never loads: it is told what to show, comes, and goes by itself.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/features/season/api/AchievementUserData.h"

struct FriendMatchLobby;
struct SocialUserInfo;

class IToaster {
public:
    virtual ~IToaster() = default;
    virtual bool getIsShowing() const = 0;  // from being told until it has gone; no other toast comes meanwhile
};

struct MissionsNotificationEntry {
    std::string id;  // the group's, "-" and the step's index
    UserAchievement::Item item;
    float previousProgress = 0, newProgress = 0;
};
class IMissionToaster : public IToaster {
public:
    virtual void onShow(const MissionsNotificationEntry& entry) = 0;
};

struct H2HChallengeMultiplierNotificationEntry {
    H2HChallengeUserData::Entry item;
    int previousMultiplierIndex = 0;
};
class IMultiplierToaster : public IToaster {
public:
    virtual void onShow(const H2HChallengeMultiplierNotificationEntry& entry) = 0;
};

struct H2HChallengeProgressNotificationEntry {
    int previousProgress = 0, newProgress = 0;  // a match's points before and after the multiplier
    float multiplier = 1;
};
class IChallengePointsToaster : public IToaster {
public:
    virtual void onShow(const H2HChallengeProgressNotificationEntry& entry) = 0;
};

class IGuildPointsToaster : public IToaster {
public:
    virtual void setData(int points) = 0;
};

class IFriendOnlineToaster : public IToaster {
public:
    virtual void onShow(const SocialUserInfo& socialUserInfo) = 0;
};

class IFriendChallengeToaster : public IToaster {
public:
    virtual void onShow(std::shared_ptr<FriendMatchLobby> lobby) = 0;
};
