/*
 * Runs a player's club hub: a header with the club's crest, name, member count and founding date,
 * above four tabs of which one is in charge at a time. A tab switch goes through
 * handleStateChanged, which leaves the old tab, fills the new one through fillTab and reports the
 * outcome only while that request is still the current one. The tabs share two season ids, the
 * player's choice and the running season, and shownSeasonId picks between them. When the running
 * season changes, the choice is dropped and the hub starts again at the seasons tab.
 */
#include "game/features/guilds/screens/GuildHubScreenController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/guilds/screens/GuildChatController.h"
#include "game/features/guilds/screens/GuildDetailsModalController.h"
#include "game/features/guilds/screens/GuildDivisionController.h"
#include "game/features/guilds/screens/GuildSeasonsController.h"
#include "game/features/guilds/screens/GuildSettingsModalController.h"
#include "game/features/guilds/screens/GuildStandingsController.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/GuildPicController.h"

using namespace GuildUtils;
using enum GuildHubState;

// ---- the header ----

void GuildHubHeaderController::describe(TypeDescription<GuildHubHeaderController>& type) {
    using C = GuildHubHeaderController;
    type.name("GuildHubHeaderController")
        .base<Component>()
        .field("logoPreview", &C::logoPreview, required)
        .field("nameField", &C::nameField, required)
        .field("membersField", &C::membersField, required)
        .field("establishedField", &C::establishedField, required);
}

// Puts up placeholders, so that nothing of a club shown earlier is left until setData gets the
// real info.
void GuildHubHeaderController::init() {
    logoPreview->reset();
    nameField->setLiteralText(localized("common.retrieval"));
    membersField->setText("-");
    establishedField->setText("-");
}

void GuildHubHeaderController::setData(const GuildInfo& info) {
    logoPreview->setImageUrl(info.logo, info.id).done();
    nameField->setLiteralText(info.name);
    membersField->setText(localized("guilds.member-count", {{"count", memberCountOf(info.members.size())}}));
    establishedField->setText(localized("guilds.celebration-founded-title", {{"date", shortDateOf(info.createdTime)}}));
}

// ---- the hub ----

void GuildHubScreenController::describe(TypeDescription<GuildHubScreenController>& type) {
    using C = GuildHubScreenController;
    // The fields marked required are used below without a null check, so taking the mark off one
    // means adding checks.
    type.name("GuildHubScreenController")
        .base<UIView>()
        .field("guildSeasonHeaderController", &C::guildSeasonHeaderController, required)
        .field("guildHubHeaderController", &C::guildHubHeaderController, required)
        .field("guildSeasonsController", &C::guildSeasonsController, required)
        .field("guildChatController", &C::guildChatController, required)
        .field("guildStandingsController", &C::guildStandingsController, required)
        .field("guildDivisionController", &C::guildDivisionController, required)
        .field("onLoadingSeasons", &C::onLoadingSeasons)
        .field("onLoadingChat", &C::onLoadingChat)
        .field("onLoadingStandings", &C::onLoadingStandings)
        .field("onLoadingAllLeagues", &C::onLoadingAllLeagues)
        .field("onTabFilled", &C::onTabFilled)
        .field("onTabFailed", &C::onTabFailed)
        .operation("gotoSeasons", &C::gotoSeasons)
        .operation("gotoChat", &C::gotoChat)
        .operation("gotoStandings", &C::gotoStandings)
        .operation("gotoAllLeagues", &C::gotoAllLeagues)
        .operation("retry", &C::retry)
        .operation("onSettingsBtn", &C::onSettingsBtn)
        .operation("onDetailsBtn", &C::onDetailsBtn);
}

void GuildHubScreenController::afterLoad() {
    UIView::afterLoad();
    // Both ids must be empty before updateClubSeasonState runs. An id left from an earlier load
    // could look like a change of season and set off a jump to the first tab in the middle of
    // loading.
    currentGuildLeagueSeasonId.clear();
    activeGuildLeagueSeasonId.clear();
    updateClubSeasonState();
    EventBusRef::instance()->eventBus().subscribe<GuildSeasonButtonEvent>(whileLoaded(), [this](const auto& event) {
        // The choice is stored before the switch, because fillTab reads it through shownSeasonId
        // while it fills the standings.
        activeGuildLeagueSeasonId = event.guildLeagueSeasonId;
        gotoStandings();
    });
    subscribe<UserGuildUpdatedEvent>([this](const auto&) { updateHeaderUI(); });
    subscribe<GuildUserDataUpdatedEvent>([this](const auto&) { updateClubSeasonState(); });
    guildHubHeaderController->init();
    gotoSeasons();
}

void GuildHubScreenController::beginUnload(ViewPromise unloadPromise) {
    // The tab is cleaned up and its pending outcome outdated before the base class starts to
    // unload the view.
    leaveTab();
    UIView::beginUnload(unloadPromise);
}

void GuildHubScreenController::updateHeaderUI() {
    const auto show = [this](const GuildServiceApi::Info& info) {
        guildHubHeaderController->setData(*info);
        // For its list of members, which is one tap away.
        guildService().getGuildSummary(info->id).done(
            whileLoaded(), [](const auto&) {}, [] {});
    };
    // A failure is passed over in silence, and the header keeps what it showed.
    getActiveGuildInfo().done(whileLoaded(), show, [] {});
}

// A new season brings the player back to the first tab.
void GuildHubScreenController::updateClubSeasonState() {
    const auto* const record = currentUser()->guildUserData->guildRecords.find(activeGuildId());
    if (!record || record->activeGuildLeagueSeasonId.empty()) return;
    // The first id seen is only stored. If the last seen id is s7, another s7 changes nothing,
    // while s8 is stored and goes on to the reset below.
    const std::string before = std::exchange(currentGuildLeagueSeasonId, record->activeGuildLeagueSeasonId);
    if (before.empty() || before == currentGuildLeagueSeasonId) return;
    // This also empties currentScreenState. Otherwise handleStateChanged would ignore the switch
    // when the seasons tab is already shown, and the old season's data would stay.
    leaveTab();
    activeGuildLeagueSeasonId.clear();
    gotoSeasons();
}

// ---- the tabs ----

const std::string& GuildHubScreenController::shownSeasonId() const {
    // With s8 running and s5 chosen this gives s5, and s8 once the choice is cleared. It is empty
    // if neither is known. The result refers to a member, so a later change of that id shows
    // through it.
    return activeGuildLeagueSeasonId.empty() ? currentGuildLeagueSeasonId : activeGuildLeagueSeasonId;
}

void GuildHubScreenController::leaveTab() {
    // Starting a request here outdates the old tab's outcome even when no new tab follows. The
    // controller is taken out of its field before the cleanup, so a second call finds none and
    // doesn't clean up twice.
    tabs.begin();
    currentScreenState.reset();
    if (const auto tab = std::exchange(guildScreenStateController, {})) tab->cleanup();
}

void GuildHubScreenController::handleStateChanged(ScreenStates newState) {
    // A repeat of the shown tab does nothing, so a caller that needs a refill must empty
    // currentScreenState first, as retry does.
    if (currentScreenState == newState) return;
    leaveTab();
    currentScreenState = newState;
    // Both callbacks carry the same request. If the player goes from chat to standings before the
    // chat is filled, the chat's request is no longer the current one, and its late outcome isn't
    // raised over the standings.
    const auto ifStillShown = [this, request = tabs.begin()](Event<>& outcome) {
        return [this, request, &outcome] {
            if (tabs.is(request)) outcome.raise();
        };
    };
    fillTab(newState).done(whileLoaded(), ifStillShown(onTabFilled), ifStillShown(onTabFailed));
}

Promise<> GuildHubScreenController::fillTab(ScreenStates state) {
    // Each case raises its loading event before it asks the tab for data, so the outcome is
    // reported after it. The tab in charge is also set before its setData, so that leaveTab can
    // clean up a tab that is still being filled.
    switch (state) {
        case SEASONS:
            onLoadingSeasons.raise();
            guildScreenStateController = guildSeasonsController.get();
            // This tab gets the bare choice, which is empty if there is none, and not the running
            // season in its place.
            return guildSeasonsController->setData(activeGuildLeagueSeasonId, true);
        case CHAT:
            onLoadingChat.raise();
            // Opening the chat drops the chosen season, so standings or leagues opened after it
            // show the running one.
            activeGuildLeagueSeasonId.clear();
            guildScreenStateController = guildChatController.get();
            return guildChatController->setData();
        case STANDINGS:
            onLoadingStandings.raise();
            guildScreenStateController = guildStandingsController.get();
            guildSeasonHeaderController->setData(shownSeasonId());
            return guildStandingsController->setData(shownSeasonId(), true);
        case ALL_LEAGUES:
            onLoadingAllLeagues.raise();
            guildScreenStateController = guildDivisionController.get();
            return guildDivisionController->setData(shownSeasonId());
    }
    throw Exception("Out of range: newState");
}

void GuildHubScreenController::retry() {
    updateHeaderUI();
    // The state is taken out first, since handleStateChanged ignores a tab that is still marked as
    // shown. With no tab shown, only the header is asked for again.
    if (const auto state = std::exchange(currentScreenState, {})) handleStateChanged(*state);
}

// ---- the buttons ----

void GuildHubScreenController::onDetailsBtn() {
    openModal(TemplatePaths::GuildDetails, GuildDetailsModalController::LoadData{shownSeasonId()});
}

Task<> GuildHubScreenController::openSettings() {
    try {
        // Held until the coroutine leaves this block, so input stays locked while the club's info
        // is on its way.
        const InputLock lock = lockInput(CLUB_SETTINGS_INPUT_LOCK);
        const GuildServiceApi::Info info = co_await getActiveGuildInfo();
        // The screen may have gone or begun to unload during the wait, so this check must come
        // before its members are used again.
        if (!isAlive() || loadState() != LoadState::DONE_LOADING) co_return;
        const GuildInfo::GuildMember* const own = info->getGuildMember(currentUser()->id);
        // The info may not list the player, and that is answered like a missing right.
        if (!own || !own->canEditGuildSettings()) co_return showNotice("guilds.no-edit-permission");
        openModal(TemplatePaths::GuildSettings, GuildSettingsModalController::LoadData{info});
    } catch (const Exception& failure) {
        if (isAlive()) showProblem(failure).done();
    }
}
