/*
 * Loads a player's profile and fills its sections, then serves the actions of the viewer.
 * beginLoad settles whose profile it is and makes fetchPlayer a load dependency, so afterLoad can
 * use the player's info and summary without tests. Two clubs are fetched afterwards without
 * holding up the screen: the player's own for the club section, and the viewer's, which decides
 * the option buttons and is fetched again on club events. Code that goes on after a wait checks
 * isAlive before it touches the screen.
 */
#include "game/features/profiles/screens/UserProfileModalController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/guilds/api/GuildLoadData.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/guilds/widgets/GuildUtils.h"
#include "game/features/h2h/widgets/TourWidgets.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/features/profiles/screens/ProfileStats.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/tournaments/widgets/TournamentHistory.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Profile = UserProfileModalController;

// None without a club, and when it can't be fetched.
Task<std::shared_ptr<GuildInfo>> fetchClub(std::string guildId) {
    // guildId is taken by value because the coroutine outlives the call, and kick can clear the
    // summary's id while a fetch is still waiting.
    if (guildId.empty()) co_return nullptr;
    try {
        co_return co_await GuildUtils::guildService().getGuildInfo(guildId);
    } catch (const Exception&) {
        co_return nullptr;
    }
}

}  // namespace

// ---- what the viewer may do ----

void ProfileUserOptionsWidget::describe(TypeDescription<ProfileUserOptionsWidget>& type) {
    using C = ProfileUserOptionsWidget;
    type.name("ProfileUserOptionsWidget")
        .base<Component>()
        .field("changeNameBtn", &C::changeNameBtn, required)
        .field("reportBtn", &C::reportBtn, required)
        .field("menuBtn", &C::menuBtn, required)
        .field("editMemberObject", &C::editMemberObject, required)
        .field("inviteObject", &C::inviteObject, required)
        .field("kickObject", &C::kickObject, required)
        .field("onShow", &C::onShow)
        .field("onHide", &C::onHide)
        .operation("onBtnPress", &C::onBtnPress)
        .operation("hide", &C::hide);
}

// Works out the rights from ids and club data alone, without touching a button. On one's own
// profile the answer is changeName and nothing else, club or no club.
ProfileUserOptionsWidget::Actions ProfileUserOptionsWidget::actionsOf(const std::string& viewerId,
                                                                      const std::string& targetUserId,
                                                                      const GuildInfo* viewersClub) {
    if (targetUserId == viewerId) return {.changeName = true};
    const GuildInfo::GuildMember* const viewer = viewersClub ? viewersClub->getGuildMember(viewerId) : nullptr;
    // No action at all, not even report, for a viewer who isn't in the given club, for an empty
    // id, or for an id that contains botPrefix at any position.
    if (!viewer || targetUserId.empty() || targetUserId.find(UserInfoManager::botPrefix) != targetUserId.npos)
        return {};
    const GuildInfo::GuildMember* const target = viewersClub->getGuildMember(targetUserId);
    // Strictly higher: members of equal role can't edit or kick each other. It is false as well
    // when the target isn't in the viewer's club.
    const bool outranks = target && viewer->role > target->role;
    const bool isInvited = firstWhere(viewersClub->invitations, &GuildInfo::PendingMembership::userId, targetUserId);
    // Edit and kick need the target in the club, invite needs him outside it, so the menu holds
    // either the first two or the last. An invitation still pending also rules out another.
    return {.report = true,
            .editMember = outranks && viewer->canChangeMemberRole(),
            .kick = outranks && viewer->canKickMember(),
            .invite = !target && !isInvited && viewer->canInviteMembers()};
}

void ProfileUserOptionsWidget::setData(const std::string& targetUserId, const GuildInfo* localUserGuildInfo) {
    // The viewer is always the current user; the club passed in has to be his, not that of the
    // player shown.
    const Actions actions = actionsOf(currentUser()->id, targetUserId, localUserGuildInfo);
    const bool hasMenu = actions.editMember || actions.kick || actions.invite;
    changeNameBtn->setActive(actions.changeName);
    // The button for reporting alone gives way to the menu as soon as the menu has an entry. An
    // ordinary member without further rights sees just this button on another's profile.
    reportBtn->setActive(actions.report && !hasMenu);
    menuBtn->setActive(hasMenu);
    editMemberObject->setActive(actions.editMember);
    kickObject->setActive(actions.kick);
    inviteObject->setActive(actions.invite);
    // Closes a menu that may be open when a refresh takes its last entry away. With entries left,
    // it stays as it was.
    if (!hasMenu) hide();
}

void ProfileUserOptionsWidget::show() {
    isShowing = true;
    onShow.raise();
}

void ProfileUserOptionsWidget::hide() {
    isShowing = false;
    onHide.raise();
}

// ---- the profile ----

void UserProfileModalController::describe(TypeDescription<UserProfileModalController>& type) {
    type.name("UserProfileModalController")
        .base<UIScreen>()
        .field("usernameField", &Profile::usernameField, required)
        .field("profilePic", &Profile::profilePic, required)
        .field("trophyField", &Profile::trophyField, required)
        .field("divisionField", &Profile::divisionField, required)
        .field("divisionIcon", &Profile::divisionIcon, required)
        .field("optionsWidget", &Profile::optionsWidget, required)
        .field("guildSectionUIWidget", &Profile::guildSectionUIWidget, required)
        .field("fastBreakTourStatsUIWidget", &Profile::fastBreakTourStatsUIWidget, required)
        .field("eightBallTourStatsUIWidget", &Profile::eightBallTourStatsUIWidget, required)
        .field("corvaneCupStatsWidget", &Profile::corvaneCupStatsWidget, required)
        .field("tournamentHistoryController", &Profile::tournamentHistoryController, required)
        .field("onHistorySectionOpen", &Profile::onHistorySectionOpen)
        .operation("onTournamentHistory", &Profile::onTournamentHistory)
        .operation("onGuildProfilePress", &Profile::onGuildProfilePress)
        .operation("onChangeNameImage", &Profile::onChangeNameImage)
        .operation("handleReportUser", &Profile::handleReportUser)
        .operation("handleGuildInvite", &Profile::handleGuildInvite)
        .operation("handleKickPlayer", &Profile::handleKickPlayer)
        .operation("guildMemberSettings", &Profile::guildMemberSettings);
}

void UserProfileModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const LoadData* const given = data.as<LoadData>();
    // Copied now, because given points into data, which is moved away below. Without load data the
    // profile is the viewer's own.
    request = given ? *given : LoadData{currentUser()->id, true};
    if (request.userId.empty()) throw NonFatalException("No user for the user profile.");
    // Shows the club section as loading; updateGuildWidget ends that with its result, and may do
    // so well after the screen has opened.
    guildSectionUIWidget->startLoading();
    // Ties the opening of the screen to the fetch, since afterLoad dereferences both of its
    // results.
    addLoadDependency(fetchPlayer().toPromise());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

Task<> UserProfileModalController::fetchPlayer() {
    const auto info = UserInfoManager::instance()->getSocialUserInfoData(request.userId);
    const auto summary = service<UserServiceApi>().getUserSummary(request.userId);
    // Waits for both requests together; the members are set only after that, so one isn't filled
    // without the other.
    co_await all(info, summary);
    socialUserInfo = info.value();
    userSummary = summary.value();
}

void UserProfileModalController::afterLoad() {
    UIScreen::afterLoad();
    showHeader();
    // Finds the panels by their base class: a new ProfilePanel among the children is filled
    // without a change here. The widgets below need other data and are called by name.
    for (ProfilePanel* const panel : object().getComponentsInChildren<ProfilePanel>(true)) panel->setData(*userSummary);
    // A copy, so that whatever the lookups with [] may add for a tour without figures stays out of
    // the shared summary.
    auto tours = userSummary->tourStats;
    fastBreakTourStatsUIWidget->setData(tours[TourType::fastbreak]);
    eightBallTourStatsUIWidget->setData(tours[TourType::eightball]);
    corvaneCupStatsWidget->setData(request.userId, *userSummary, *socialUserInfo);
    if (request.startOnTournamentHistory) onTournamentHistory();
    // Neither club is waited for, so a slow or failed fetch doesn't keep the rest of the profile
    // from showing.
    updateGuildWidget().forget();
    updateUserOptions().forget();
    // A change to a club can alter the viewer's rights while the profile is open, so the buttons
    // are worked out anew.
    subscribe<UserGuildUpdatedEvent>([this](const auto&) { updateUserOptions().forget(); });
    subscribe<GuildUserDataUpdatedEvent>([this](const auto&) { updateUserOptions().forget(); });
}

void UserProfileModalController::showHeader() {
    // The name is another player's own text and is shown as it stands, without being read as
    // markup.
    usernameField->setLiteralText(socialUserInfo->name);
    profilePic->setUserAndImage(*socialUserInfo).done();
    profilePic->setGuildPicWithGuildId(userSummary->guildId);  // the newer word
    trophyField->setText(localizedNumber(userSummary->getAllTourTrophies()));
    const auto division = service<LeagueServiceApi>().getDivisionById(userSummary->division);
    // Has to stay last in the header: an unknown division ends the method and leaves icon and text
    // as they were.
    if (!division) return;
    divisionIcon->setResourceImageDefaultOnFail("Images/divisions/division_" + std::to_string(division->id)).done();
    divisionField->setText(division->getDivisionName());
}

Task<> UserProfileModalController::updateUserOptions() {
    // Events can start several of these at once. If a second begins while the first still waits,
    // the first finds its number outdated and stops, so a late answer can't overwrite a newer one.
    const int own = newestOptions.begin();
    const auto club = co_await fetchClub(GuildUtils::activeGuildId());
    if (!isAlive() || !newestOptions.is(own)) co_return;
    // Stored in the same step as the buttons are set, so that guildMemberSettings looks in the
    // very club from which the rights were worked out.
    guildInfo = club;
    optionsWidget->setData(request.userId, guildInfo.get());
}

Task<> UserProfileModalController::updateGuildWidget() {
    // The player's club, not the viewer's. Without one, the section gets null and shows its result
    // at once.
    const auto club = co_await fetchClub(userSummary->guildId);
    if (isAlive()) guildSectionUIWidget->setData(club.get(), request.userId);
}

// ---- actions ----

void UserProfileModalController::onTournamentHistory() {
    // Also called from afterLoad when the profile is to start on the history; it needs the loaded
    // summary.
    onHistorySectionOpen.raise();
    tournamentHistoryController->setData(userSummary);
}

void UserProfileModalController::onGuildProfilePress() {
    // Tested before the club, so that the lock is explained even on the profile of a player
    // without one.
    if (!isFeatureUnlocked(CueSchoolUnlock::Guild)) return explainLock(CueSchoolUnlock::Guild).done();
    if (userSummary->guildId.empty()) return;
    openModal(TemplatePaths::GuildSummary, GuildSummaryLoadData{userSummary->guildId});
}

void UserProfileModalController::onChangeNameImage() {
    openModal(TemplatePaths::SettingsScreen);
    dismiss();
}

void UserProfileModalController::handleReportUser() {
    // Passes the id without a chat line, so the report carries no context.
    openModal(TemplatePaths::ReportUserModal, ReportUserLoadData{request.userId});
}

void UserProfileModalController::guildMemberSettings() {
    // Both members must be in guildInfo, as they are dereferenced below. actionsOf grants
    // editMember only after finding both there.
    const GuildInfo::GuildMember *const target = guildInfo->getGuildMember(request.userId),
                                        *const viewer = guildInfo->getGuildMember(currentUser()->id);
    openModal(TemplatePaths::GuildMemberSettings, GuildMemberSettingsLoadData{*target, *viewer});
}

Task<> UserProfileModalController::invite() {
    const InputLock lock = lockInput(GUILD_MEMBER_INVITE_LOCK);
    // The toast appears only if the service answers true. The buttons aren't touched here; they
    // change when one of the events from afterLoad arrives.
    if (co_await GuildUtils::guildService().inviteToGuild(request.userId)) showToast("guilds.team-invite-sent");
}

Task<> UserProfileModalController::kick() {
    // The name is escaped because it is set into a longer text, where its characters could
    // otherwise count as markup.
    GenericModalData question{localized("common.are-you-sure"),
                              localized("guilds.boot-message-name", {{"name", Text::escape(socialUserInfo->name)}}),
                              true, GenericModalData::EntryMood::Neutral};
    question.addButton("BOOT", localized("guilds.boot-button")).buttonTemplate = "widgets/DangerButton";
    // Any answer other than the button's id leaves the member in the club. The profile may also
    // have been closed while the question was open.
    if (co_await UIManager::instance()->openGenericPopup(question) != "BOOT" || !isAlive()) co_return;
    try {
        // Taken after the question, which itself needs input, and released with the try block,
        // before a refusal is shown.
        const InputLock lock = lockInput(GUILD_MEMBER_KICK_LOCK);
        co_await GuildUtils::guildService().kickGuildMember(request.userId);
    } catch (const Exception& refusal) {
        co_return showProblem(refusal).done();
    }
    if (!isAlive()) co_return;
    // Clears the id in the loaded summary instead of fetching it again. updateGuildWidget then
    // finds no club, and onGuildProfilePress has nothing to open.
    userSummary->guildId.clear();
    profilePic->setGuildPicWithGuildId("");
    updateGuildWidget().forget();
}
