// A player's picture, and two widgets around it. `views/ProfilePic` is the kit's avatar with the controller.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class Animator;
class GuildPicController;
class RectTransform;
struct SocialUserInfo;
class Text;
class WebImage;

class ProfilePicController : public Component {
public:
    static void describe(TypeDescription<ProfilePicController>& type);

    // Both resolve in any case, also when it has been given another player meanwhile.
    Promise<> setUserAndImage(const std::string& uid);
    Promise<> setUserAndImage(const SocialUserInfo& socialUserInfo);
    void reset();          // for a row that is used again
    void onButtonPress();  // opens his profile

    const std::string& userId() const { return shownUserId; }
    const std::string& imageUrl() const;
    bool isLocalUser() const;

    // The crest in its corner; it comes with the player by itself. None for an empty id.
    void setGuildPicWithGuildId(const std::string& id);
    void setShowGuildAvatar(bool show) { showGuildAvatar = show; }  // from the next player on

protected:
    void onFirstFrame() override;

private:
    Task<> lookUpAndShow(std::string uid);
    Task<> setImageInternal(std::string uid, std::string url);

    Ref<WebImage> profilePicImage;
    bool onMainMenu = false;
    std::string shownUserId;
    Ref<GuildPicController> guildPicController;
    bool showGuildAvatar = true;
    std::string guildId;
};

// Whose table it is.
class PlayingOnTableUIWidget : public Component {
public:
    static void describe(TypeDescription<PlayingOnTableUIWidget>& type);
    void setData(std::string titleText, const SocialUserInfo& socialUserInfo);
    void hideImmediately() { object().setActive(false); }

private:
    Ref<Text> titleTextField;
    Ref<WebImage> webImage;
};

// One side of a match that is being made.
class UserPicAndTrophy : public Component {
public:
    static void describe(TypeDescription<UserPicAndTrophy>& type);

    bool isSearching() const { return searching; }
    void setIsSearching(bool isSearching);
    int trophyAmount() const { return trophies; }
    void setTrophyCount(int count);
    void setUserDetails(const SocialUserInfo& socialUserInfo);

    Ref<RectTransform> userPhotoSquare, trophyContainerRect;
    Ref<ProfilePicController> userProfilePic;

private:
    Ref<Animator> profilePicAnimator;
    Ref<Text> trophiesText;
    bool searching = false;
    int trophies = 0;
};
