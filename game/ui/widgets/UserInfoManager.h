// A name and a picture for any user id, always fit to be shown: the built-in bots have their own, long names are cut,
// and a lookup that fails gives a placeholder.
#pragma once
#include <optional>
#include <vector>

#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/features/friends/api/SocialUserInfo.h"

class UserInfoManager : public ComponentSingleton<UserInfoManager> {
public:
    static constexpr std::string_view botPrefix = "bot:", introBotPrefix = "bot:intro:", ftueBotUserId = "bot:ftue:1:1";
    static constexpr const char *UNKNOWN_IMAGE = "Images/UserPhotoDefault", *UNKNOWN_NAME = "JOHN DOE";

    struct BotInfo {
        std::string name, picturePath;
    };
    // Knows the tutorial's opponent and the intro bots; the server knows the other bots as it knows players.
    static std::optional<BotInfo> getBotInfoIfIsBot(std::string_view uid);
    static bool isFtueBot(std::string_view uid) { return uid == ftueBotUserId; }

    using Info = std::shared_ptr<SocialUserInfo>;  // the caller's own copy; rejected only for an empty id

    // Gives the picture two seconds to come: its host is anybody's, and a match may wait for this.
    Promise<Info> getSocialUserInfoData(const std::string& userId) { return lookUpWithPicture(userId); }
    // Doesn't wait for the picture.
    Promise<Info> getName(const std::string& userId) { return lookUp(userId); }
    // Fetches the names of all rows of a list that is about to show. It waits for half a second at most: later names
    // come later.
    static Promise<> fetchNames(std::vector<std::string> userIds);

private:
    Task<Info> lookUp(std::string userId);
    Task<Info> lookUpWithPicture(std::string userId);
};
