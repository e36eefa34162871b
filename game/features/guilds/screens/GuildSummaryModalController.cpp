/*
 * Shows a club in two steps and acts on its button. fill shows the summary first, then fetches the
 * full GuildInfo, on which the member list and the button depend; until that is there, showMembers
 * and setMainButton do nothing. The look of the button and the effect of a click both come from
 * guildSummaryActionFor, so they follow the same rules. Leaving, joining and applying send a
 * request and tell of failure, while the subscriptions in afterLoad bring the screen up to date.
 */
#include "game/features/guilds/screens/GuildSummaryModalController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/guilds/api/GuildLoadData.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/GuildPicController.h"

using namespace GuildUtils;
using Action = GuildSummaryAction;
using JoinMode = GuildSettings::GuildJoinMode;

// The first case that fits wins, so the order matters: a member can leave whatever else holds, a
// club without members offers nothing, and someone in another club is told so even if this one is
// closed. user must carry guildUserData, and leagueUserData once divisions are compared.
GuildSummaryAction guildSummaryActionFor(const GuildInfo& guild, const User& user) {
    const GuildUserData& own = *user.guildUserData;
    if (own.activeGuild == guild.id) return Action::leave;
    if (guild.members.empty()) return Action::none;
    if (own.activeGuild) return Action::alreadyInClub;
    if (guild.joinMode == JoinMode::CLOSED) return Action::none;
    // With a minimum of 5, a player whose best division is 4 is refused and one who has reached 5
    // passes. This precedes the look at his applications, so an applicant who falls short gets
    // requirementsNotMet too.
    if (guild.minimumJoinDivisionId > user.leagueUserData->maxDivisionIdReached) return Action::requirementsNotMet;
    if (guild.joinMode == JoinMode::PUBLIC) return Action::join;
    const bool hasApplied = firstWhere(own.applications, &GuildUserData::PendingApplication::guildId, guild.id);
    return hasApplied ? Action::alreadyApplied : Action::apply;
}

void GuildSummaryModalController::describe(TypeDescription<GuildSummaryModalController>& type) {
    using C = GuildSummaryModalController;
    type.name("GuildSummaryModalController")
        .base<UIScreen>()
        .field("listToggle", &C::listToggle, required)
        .field("location", &C::location, required)
        .field("logoPreview", &C::logoPreview, required)
        .field("divisionIcon", &C::divisionIcon, required)
        .field("nameField", &C::nameField, required)
        .field("membersField", &C::membersField, required)
        .field("establishedField", &C::establishedField, required)
        .field("levelRequirementField", &C::levelRequirementField, required)
        .field("divisionField", &C::divisionField, required)
        .field("descriptionField", &C::descriptionField, required)
        .field("profileButton", &C::profileButton, required)
        .field("profileButtonText", &C::profileButtonText, required)
        .field("guildMemberListController", &C::guildMemberListController, required)
        .field("onLoading", &C::onLoading)
        .field("onNotLoading", &C::onNotLoading)
        .field("onNoData", &C::onNoData)
        .field("onSetupLeaveButton", &C::onSetupLeaveButton)
        .field("onSetupStandardButton", &C::onSetupStandardButton)
        .field("onRequirementsNotMet", &C::onRequirementsNotMet)
        .operation("retry", &C::retry)
        .operation("onMainButton", &C::onMainButton);
}

// ---- filling ----

void GuildSummaryModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<GuildSummaryLoadData>();
    guildId = data.guildSummary ? data.guildSummary->id : data.guildId;
    listToggle->onValueChanged.add(whileLoaded(), [this](bool) { showMembers(); });
    subscribe<UserGuildUpdatedEvent>([this](const UserGuildUpdatedEvent& event) {
        // Without a summary fill fetches both parts again. No onLoading is raised, so the old data
        // stays in view meanwhile.
        if (event.guildData && event.guildData->guildId == guildId) fill().forget();
    });
    subscribe<GuildUserDataUpdatedEvent>([this](const auto&) { setMainButton(); });
    onLoading.raise();
    fill(data.guildSummary).forget();
}

void GuildSummaryModalController::retry() {
    onLoading.raise();
    fill().forget();
}

Task<> GuildSummaryModalController::fill(GuildServiceApi::Summary summary) {
    // Each wait below is followed by require, since a newer fill may have begun; without it an old
    // answer could replace a newer one.
    const int request = newest.begin();
    try {
        if (!summary) summary = co_await guildService().getGuildSummary(guildId);
        newest.require(*this, request);
        showSummary(*summary);
        const GuildServiceApi::Info info = co_await guildService().getGuildInfo(guildId);
        newest.require(*this, request);
        showInfo(info);
    } catch (const ServiceApiException& refusal) {
        // isAlive comes first, because newest belongs to this screen and must not be read once it
        // is gone.
        if (!isAlive() || !newest.is(request)) co_return;
        // An empty GuildInfo has no members, so the list empties and no way to join is offered.
        // Other errors raise onNoData just when no GuildInfo has arrived yet; a failed update
        // leaves the members and the button as they were.
        if (refusal.errorCode == "NOT_FOUND")
            showInfo(std::make_shared<GuildInfo>());  // it has ended
        else if (!guildInfo)
            onNoData.raise();
    } catch (const Exception&) {
        if (isAlive() && newest.is(request) && !guildInfo) onNoData.raise();
    }
}

void GuildSummaryModalController::showSummary(const GuildSummary& summary) {
    const auto least = service<LeagueServiceApi>().getDivisionById(summary.minimumDivisionId);
    location->setLocation(summary.location);
    logoPreview->setImageUrl(summary.logo).done();
    nameField->setLiteralText(summary.name);
    membersField->setText(memberCountOf(summary.memberCount));
    establishedField->setText(summary.memberCount > 0 ? shortDateOf(summary.createdTime) : "-");  // "-" for one that has ended
    levelRequirementField->setText(least ? least->getDivisionName() : "-");
    divisionField->setText(GuildServiceApi::getLocalizedGuildDivisionName(summary.leagueDivision));
    divisionIcon->setSprite(GuildServiceApi::getGuildDivisionSprite(summary.leagueDivision));
    std::string description = LocManager::getStringFromJson(summary.description);
    std::ranges::replace(description, '\n', ' ');
    descriptionField->setLiteralText(isBlank(description) ? localized("guilds.profile-no-description") : description);
}

void GuildSummaryModalController::showInfo(const GuildServiceApi::Info& info) {
    // Must be set first, as both calls below return at once without it.
    guildInfo = info;
    showMembers();
    setMainButton();
    onNotLoading.raise();
}

void GuildSummaryModalController::showMembers() {
    // A toggle moved before the data arrives is not lost: showInfo calls this again, and the
    // toggle is read then.
    if (!guildInfo) return;
    guildMemberListController->setData(*guildInfo,
                                       listToggle->isOn() ? MemberSortBy::allTime : MemberSortBy::currentSeason,
                                       loadData<GuildSummaryLoadData>().guildLeagueSeasonId);
}

// ---- the button ----

void GuildSummaryModalController::setMainButton() {
    if (!guildInfo) return;
    const Action action = guildSummaryActionFor(*guildInfo, *currentUser());
    // A private club is asked, others are joined. A player who is in another club sees the plain
    // word for joining in both cases.
    const bool asks = guildInfo->joinMode == JoinMode::PRIVATE && action != Action::alreadyInClub;
    (action == Action::leave ? onSetupLeaveButton : onSetupStandardButton).raise();
    // Raised after onSetupStandardButton, so that its listeners can change what that one has set
    // up.
    if (action == Action::requirementsNotMet) onRequirementsNotMet.raise();
    profileButton->object().setActive(action != Action::none);
    // alreadyApplied and alreadyInClub leave the button usable, so that a click can tell the
    // player why he cannot join.
    profileButton->setInteractable(action != Action::requirementsNotMet);
    profileButtonText->setText(localized(action == Action::leave ? "common.leave"
                                         : asks                  ? "guilds.send-join-request"
                                                                 : "common.join"));
}

void GuildSummaryModalController::onMainButton() {
    // Reckons the action anew, so the click follows the user data of this moment, not those for
    // which the button was drawn. guildInfo must have arrived by now.
    switch (guildSummaryActionFor(*guildInfo, *currentUser())) {
        case Action::leave:
            return leave().forget();
        case Action::join:
            return join().forget();
        case Action::apply:
            return apply().forget();
        case Action::alreadyApplied:
            return showNotice("guilds.error-already-applied-to-join");
        case Action::alreadyInClub:
            return showNotice("guilds.error-leave-club-to-join-another");
        case Action::requirementsNotMet:
            return showNotice("guilds.join-error.requirements-not-met");
        case Action::none:
            return;
    }
}

Task<> GuildSummaryModalController::leave() {
    const bool isPresident = guildInfo->getGuildMemberRole(currentUser()->id) == GuildRole::PRESIDENT;
    // The stem of two keys, such as guilds.leave-president-title and guilds.leave-president-body.
    const std::string keys = isPresident ? "guilds.leave-president" : "guilds.leave-club";
    GenericModalData question{localized(keys + "-title"), localized(keys + "-body"), true,
                              GenericModalData::EntryMood::Neutral};
    question.addButton("leave", localized("common.leave")).buttonTemplate = "widgets/DangerButton";
    // An answer other than leave ends it here. The popup may stay open for long, so the screen may
    // be gone by the time it closes.
    if (co_await UIManager::instance()->openGenericPopup(question) != "leave" || !isAlive()) co_return;
    try {
        // Taken after the question, so the popup is not locked, and inside try, so the lock is
        // gone before the handler shows the problem.
        const InputLock lock = lockInput(LEAVE_CLUB_LOCK, LockVisual::none);
        co_await guildService().leaveGuild(guildId);
        if (isAlive()) dismiss();
    } catch (const Exception& failure) {
        if (isAlive()) showProblem(failure).done();
    }
}

Task<> GuildSummaryModalController::join() {
    try {
        const InputLock lock = lockInput(JOIN_CLUB_LOCK, LockVisual::none);
        // Success shows nothing here; the events heard in afterLoad redraw the button and the
        // members.
        co_await guildService().joinGuild(guildId);
    } catch (const Exception& refusal) {
        if (isAlive()) showNotice(noticeOfRefusal(refusal.message(), "common.something-went-wrong"));
    }
}

Task<> GuildSummaryModalController::apply() {
    try {
        const InputLock lock = lockInput(APPLY_TO_CLUB_LOCK, LockVisual::none);
        co_await guildService().submitGuildApplication(guildId);
        if (isAlive()) tellPlayer("guilds.request-join-sent", "guilds.request-join-sent-title").done();
    } catch (const ServiceApiException& refusal) {
        // This handler must precede the general one, as handlers are tried in order and it needs
        // the errorCode to choose the notice.
        if (isAlive()) showNotice(noticeOfRefusal(refusal.errorCode, "guilds.error-already-applied-to-join"));
    } catch (const Exception&) {
        if (isAlive()) showNotice("guilds.update-error.generic");
    }
}
