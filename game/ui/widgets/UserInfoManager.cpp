/*
 * Turns a user id into a name and a picture that can be shown at once. Ids of built-in bots are
 * answered from the tables below, others by the social user service, with a placeholder when that
 * fails. lookUp does this work, and lookUpWithPicture adds a limited wait for the download. A list
 * can call fetchNames beforehand to ask for all its rows together.
 */
#include "game/ui/widgets/UserInfoManager.h"

#include "engine/async/Wait.h"
#include "engine/data/NumberText.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NameUtil.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/assets/AssetManager.h"

namespace {

const UserInfoManager::BotInfo ftueBotInfoData{"Coach Maud", "Images/bot-photos/maud"};
const UserInfoManager::BotInfo introBotsData[] = {
    {"Benny", "Images/bot-photos/benny"}, {"Ilse", "Images/bot-photos/ilse"},   {"Tomaso", "Images/bot-photos/tomaso"},
    {"Priya", "Images/bot-photos/priya"}, {"Odile", "Images/bot-photos/odile"}, {"Kwame", "Images/bot-photos/kwame"}};

// Unscaled time lets the limit run out even while the game's time is slowed or stopped.
Promise<> afterSeconds(float patience) { return Task<>(seconds(patience, TimeKind::unscaled)); }

std::shared_ptr<SocialUserInfo> profile(std::string userId, std::string name, std::string imageUrl) {
    const auto info = std::make_shared<SocialUserInfo>();
    info->userId = std::move(userId);
    info->name = std::move(name);
    info->imageUrl = std::move(imageUrl);
    return info;
}

}  // namespace

std::optional<UserInfoManager::BotInfo> UserInfoManager::getBotInfoIfIsBot(std::string_view uid) {
    if (isFtueBot(uid)) return ftueBotInfoData;
    if (!uid.starts_with(introBotPrefix)) return {};
    int number = 0;
    // A suffix that is no number makes the id an ordinary one, which is then looked up at the
    // service.
    if (!parseNumber(uid.substr(introBotPrefix.size()), number)) return {};
    const auto count = std::ssize(introBotsData);
    // Wraps any number into the table, negative ones included, as % keeps the sign. With six bots,
    // 8 gives index 2, Tomaso, and -1 gives (-1 + 6) % 6 = 5, Kwame.
    return introBotsData[(number % count + count) % count];
}

Promise<> UserInfoManager::fetchNames(std::vector<std::string> userIds) {
    // Empty ids and built-in bots have nothing to fetch.
    std::erase_if(userIds, [](const std::string& id) { return id.empty() || getBotInfoIfIsBot(id); });
    return race<void>({service<SocialUserServiceApi>().fetchSocialUserInfos(userIds), afterSeconds(0.5f)});
}

Task<UserInfoManager::Info> UserInfoManager::lookUp(std::string userId) {
    if (userId.empty()) throw NonFatalException("invalid user id");
    if (const auto bot = getBotInfoIfIsBot(userId)) co_return profile(userId, bot->name, bot->picturePath);

    Info info;
    try {
        // A copy is taken because the name and picture are changed below, which must not alter the
        // service's own object.
        info = std::make_shared<SocialUserInfo>(*co_await service<SocialUserServiceApi>().getSocialUserInfo(userId));
    } catch (const Exception&) {
        info = profile(userId, UNKNOWN_NAME, "");
    }
    // The manager may have gone during the wait; the caller then gets a cancellation.
    if (!isAlive()) throw CancelledException();
    info->name = NameUtil::trimToLength(info->name);
    if (info->imageUrl.empty()) info->imageUrl = UNKNOWN_IMAGE;
    co_return info;
}

Task<UserInfoManager::Info> UserInfoManager::lookUpWithPicture(std::string userId) {
    const Info info = co_await lookUp(userId);
    // The placeholder and the bots' pictures are bundled, so there is no download to wait for.
    const bool isOwnPicture = info->imageUrl != UNKNOWN_IMAGE && !getBotInfoIfIsBot(userId);
    if (!isOwnPicture || AssetManager::instance()->isTextureCachedOnDisk(info->imageUrl)) co_return info;
    const Promise<std::shared_ptr<Texture>> picture = AssetManager::instance()->loadTexture(info->imageUrl);
    // allSettled lets a failed download end the wait like a finished one, so a broken picture
    // doesn't fail the lookup.
    co_await race<void>({allSettled(std::vector{picture}), afterSeconds(2)});
    co_return info;
}
