// A player's profile: who he is, his figures and badges, and what the viewer may do about him.
#pragma once
#include "engine/base/Event.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/ui/framework/NewestRequest.h"
#include "game/ui/framework/views/UIScreen.h"

class CorvaneCupStatsWidget;
struct GuildInfo;
class GuildSectionUIWidget;
class ProfilePicController;
struct SocialUserInfo;
class Text;
class TournamentHistoryController;
class TourStatsUIWidget;
struct UserSummary;
class WebImage;

// The pencil on his own profile; on another's a menu, or the report button alone.
class ProfileUserOptionsWidget : public Component {
public:
    static void describe(TypeDescription<ProfileUserOptionsWidget>& type);

    struct Actions {
        // All false means no button at all. actionsOf names these members in its initialiser, and
        // C++ wants them there in the order of this declaration.
        bool changeName = false, report = false, editMember = false, kick = false, invite = false;
        bool operator==(const Actions&) const = default;
    };
    // viewersClub may be null, which counts as having no club.
    static Actions actionsOf(const std::string& viewerId, const std::string& targetUserId,
                             const GuildInfo* viewersClub);

    void setData(const std::string& targetUserId, const GuildInfo* localUserGuildInfo);
    void onBtnPress() { isShowing ? hide() : show(); }
    void show();
    void hide();

private:
    Ref<Object> changeNameBtn, reportBtn, menuBtn, editMemberObject, inviteObject, kickObject;
    // Raised on each call of show and hide, even if the state doesn't change, so a listener must
    // bear repeats.
    Event<> onShow, onHide;
    // Changed by show and hide alone; onBtnPress goes by it to choose between them.
    bool isShowing = false;
};

class UserProfileModalController : public UIScreen {
public:
    static void describe(TypeDescription<UserProfileModalController>& type);
    using LoadData = UserProfileLoadData;
    static constexpr const char* GUILD_MEMBER_INVITE_LOCK = "GUILD_MEMBER_INVITE_LOCK";
    static constexpr const char* GUILD_MEMBER_KICK_LOCK = "GUILD_MEMBER_KICK_LOCK";

    // Throws NonFatalException if the load data holds an empty user id.
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

    void onTournamentHistory();
    void onGuildProfilePress();
    void onChangeNameImage();
    void handleReportUser();
    void handleGuildInvite() { invite().forget(); }
    void handleKickPlayer() { kick().forget(); }
    void guildMemberSettings();

private:
    // Sets socialUserInfo and userSummary, which the other methods take for granted.
    Task<> fetchPlayer();
    void showHeader();
    // May run several times at once; the newest call wins.
    Task<> updateUserOptions();
    Task<> updateGuildWidget();
    Task<> invite();
    Task<> kick();

    Ref<Text> usernameField, trophyField, divisionField;
    Ref<ProfilePicController> profilePic;
    Ref<WebImage> divisionIcon;
    Ref<ProfileUserOptionsWidget> optionsWidget;
    Ref<GuildSectionUIWidget> guildSectionUIWidget;
    Ref<TourStatsUIWidget> fastBreakTourStatsUIWidget, eightBallTourStatsUIWidget;
    Ref<CorvaneCupStatsWidget> corvaneCupStatsWidget;
    Ref<TournamentHistoryController> tournamentHistoryController;
    Event<> onHistorySectionOpen;

    // Whose profile this is, fixed in beginLoad; later steps read the id from here.
    LoadData request;
    std::shared_ptr<SocialUserInfo> socialUserInfo;
    // Null until fetchPlayer is through. kick changes it in place, so others who hold the same
    // pointer see that too.
    std::shared_ptr<UserSummary> userSummary;
    // Null before the first answer, without a club, and after a failed fetch.
    std::shared_ptr<GuildInfo> guildInfo;  // the viewer's club
    // Numbers the calls of updateUserOptions, so that an overtaken one can tell.
    NewestRequest newestOptions;
};
