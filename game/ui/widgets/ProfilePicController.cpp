/*
 * Shows a player's picture with the crest of his guild, alone or within a match-making panel. The
 * controller remembers the id it was last given, and a lookup that ends later compares itself with
 * that id before it touches anything, so a reused row doesn't take on the data of an earlier
 * player. Built-in bots get their bundled picture, others their address or the default one. The
 * match-making panel passes its player on to a controller, while the table widget sets a picture
 * directly.
 */
#include "game/ui/widgets/ProfilePicController.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/scene/RectTransform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/GuildPicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

static std::string pictureOrDefault(const std::string& url) {
    return url.empty() ? UserInfoManager::UNKNOWN_IMAGE : url;
}

void ProfilePicController::describe(TypeDescription<ProfilePicController>& type) {
    type.name("ProfilePicController")
        .base<Component>()
        .field("profilePicImage", &ProfilePicController::profilePicImage, required)
        .field("guildPicController", &ProfilePicController::guildPicController)
        .field("showGuildAvatar", &ProfilePicController::showGuildAvatar)
        .field("onMainMenu", &ProfilePicController::onMainMenu)
        .operation("onButtonPress", &ProfilePicController::onButtonPress);
}

Promise<> ProfilePicController::setUserAndImage(const std::string& uid) {
    // Only a change of player clears the row. Asking again for the same one keeps his picture and
    // crest while the lookup runs.
    if (uid != shownUserId) reset();
    shownUserId = uid;
    // An empty id skips the lookup, which would reject it, and ends with the default picture.
    return uid.empty() ? setImageInternal(uid, "") : lookUpAndShow(uid);
}

Promise<> ProfilePicController::setUserAndImage(const SocialUserInfo& socialUserInfo) {
    // The id is set before anything else, so that a lookup still under way for another player
    // finds a different id and gives up.
    shownUserId = socialUserInfo.userId;
    setGuildPicWithGuildId(socialUserInfo.guildId);
    return setImageInternal(socialUserInfo.userId, socialUserInfo.imageUrl);
}

Task<> ProfilePicController::lookUpAndShow(std::string uid) {
    // A cancelled lookup comes back as a result to be tested and doesn't throw here.
    const auto info = co_await orCancelled(UserInfoManager::instance()->getSocialUserInfoData(uid).toTask());
    // Both the component and its player may have changed during the wait. If A was asked for and
    // then B, A's answer finds B in shownUserId and is dropped.
    if (!isAlive() || shownUserId != uid || info.isCancelled()) co_return;
    setGuildPicWithGuildId((*info.value)->guildId);
    co_await setImageInternal(uid, (*info.value)->imageUrl);
}

void ProfilePicController::setGuildPicWithGuildId(const std::string& id) {
    if (!guildPicController) return;
    // The id is kept even when the crest is hidden, since the guild event below compares against
    // it.
    guildId = id;
    const bool isShown = showGuildAvatar && !id.empty();
    guildPicController->object().setActive(isShown);
    // A hidden crest is reset too, so that the last guild's picture isn't left in it.
    isShown ? guildPicController->setImageWithGuildId(id).done() : guildPicController->reset();
}

void ProfilePicController::onFirstFrame() {
    // Without a crest there is nothing to keep up to date, so no subscription is made.
    if (!guildPicController || EventHub::instanceInvalid()) return;
    EventHub::instance()->subscribe<GuildUserDataUpdatedEvent>(*this, [this](const GuildUserDataUpdatedEvent& event) {
        if (!event.guildUserData || !isLocalUser()) return;
        // No active guild counts as an empty id. A local player who leaves his guild thus differs
        // from the stored id, and his crest is hidden.
        const std::string own = event.guildUserData->activeGuild.value_or("");
        if (own != guildId) setGuildPicWithGuildId(own);
    });
}

Task<> ProfilePicController::setImageInternal(std::string uid, std::string url) {
    // A bot's picture is a bundled resource and not a web address, so it takes the other way of
    // loading, and the given url is ignored.
    if (const auto bot = UserInfoManager::getBotInfoIfIsBot(uid))
        co_await profilePicImage->setResourceImageDefaultOnFail(bot->picturePath);
    else
        co_await profilePicImage->setImageUrl(pictureOrDefault(url));
}

void ProfilePicController::reset() {
    // Clearing the id makes a lookup under way drop its answer. Setting the default picture below
    // does the same for a picture that is still loading.
    shownUserId.clear();
    setGuildPicWithGuildId("");
    profilePicImage->setToDefaultImage();
}

void ProfilePicController::onButtonPress() {
    // After a reset, or for an empty id, there is no profile to open.
    if (shownUserId.empty()) return;
    postEnterMenu("PROFILE");
    openModal(TemplatePaths::UserProfileModal, UserProfileLoadData{shownUserId, onMainMenu});
}

const std::string& ProfilePicController::imageUrl() const { return profilePicImage->imageUrl; }

bool ProfilePicController::isLocalUser() const {
    // False while nobody is signed in, and for an empty row.
    return !shownUserId.empty() && currentUser() && currentUser()->id == shownUserId;
}

void PlayingOnTableUIWidget::describe(TypeDescription<PlayingOnTableUIWidget>& type) {
    type.name("PlayingOnTableUIWidget")
        .base<Component>()
        .field("titleTextField", &PlayingOnTableUIWidget::titleTextField, required)
        .field("webImage", &PlayingOnTableUIWidget::webImage, required)
        .operation("hideImmediately", &PlayingOnTableUIWidget::hideImmediately);
}

void PlayingOnTableUIWidget::setData(std::string titleText, const SocialUserInfo& socialUserInfo) {
    titleTextField->setText(std::move(titleText));
    webImage->setImageUrl(pictureOrDefault(socialUserInfo.imageUrl)).done();
}

void UserPicAndTrophy::describe(TypeDescription<UserPicAndTrophy>& type) {
    type.name("UserPicAndTrophy")
        .base<Component>()
        .field("profilePicAnimator", &UserPicAndTrophy::profilePicAnimator)
        .field("userPhotoSquare", &UserPicAndTrophy::userPhotoSquare)
        .field("trophyContainerRect", &UserPicAndTrophy::trophyContainerRect)
        .field("userProfilePic", &UserPicAndTrophy::userProfilePic, required)
        .field("trophiesText", &UserPicAndTrophy::trophiesText, required);
}

void UserPicAndTrophy::setIsSearching(bool isSearching) {
    // The flag is kept apart from the animator, which is optional, so isSearching answers without
    // one.
    searching = isSearching;
    if (profilePicAnimator) profilePicAnimator->setBool("search", searching);
}

void UserPicAndTrophy::setTrophyCount(int count) {
    // The plain number is kept because the label holds only its localized text.
    trophies = count;
    trophiesText->setText(localizedNumber(count));
}

void UserPicAndTrophy::setUserDetails(const SocialUserInfo& socialUserInfo) {
    userProfilePic->setUserAndImage(socialUserInfo).done();
}
