/*
 * Decides which view the club screen shows and moves between them as the player joins or leaves a
 * club or gets a season's reward. Unless told to skip them, gotoInitialGuildState looks for unseen
 * rewards first, then picks the hub or the view for joining by the active club. Each choice starts
 * a new decision, and the tasks check theirs after waiting, so that an outdated one loads nothing.
 * Events lead back to the same choice, except while results show, when the screen is unsubscribed
 * from them.
 */
#include "game/features/guilds/screens/GuildScreenController.h"

#include "engine/base/Log.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/guilds/screens/GuildCelebrationModalController.h"
#include "game/features/guilds/screens/GuildHubScreenController.h"
#include "game/features/guilds/screens/GuildSeasonResultsController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using namespace GuildUtils;

namespace {

// The officers' notice comes with it; who leaves by himself gets none.
bool isRemovalFrom(const std::string& guildId, const GuildUserDataUpdatedEvent& event) {
    // The notice must be the last message, name the club just left, and be absent from the data
    // before the event. Without the last test, a player who was removed once, came back and later
    // left by himself would be told of the old removal again.
    if (!event.guildUserData || event.guildUserData->messages.empty()) return false;
    const auto& newest = event.guildUserData->messages.back();
    const auto* const removal = dynamic_cast<const GuildInfo::GuildUserKickMessage*>(newest.get());
    return removal && removal->guildId == guildId &&
           !firstWhere(event.previousGuildUserData->messages, &GuildInfo::GuildMessageBase::id, newest->id);
}

}  // namespace

void GuildScreenController::describe(TypeDescription<GuildScreenController>& type) {
    using C = GuildScreenController;
    type.name("GuildScreenController")
        .base<UIScreen>()
        .field("subViews", &C::subViews, required)
        .field("guildCreateJoin", &C::guildCreateJoin, required)
        .field("guildHub", &C::guildHub, required)
        .field("guildResults", &C::guildResults, required)
        .operation("onMessagesButtonClicked", &C::onMessagesButtonClicked)
        .operation("onInfoButtonClicked", &C::onInfoButtonClicked);
}

void GuildScreenController::afterLoad() {
    UIScreen::afterLoad();
    HudController::setMainMenuHudNavigationTab(NavBarController::clubTab);
    subViews->onViewUnloaded.add(whileLoaded(), [](UIView& view) { view.object().setActive(false); });
    // The first state of the hub has nothing behind it, so the back button needs a history of at
    // least two.
    guildHub->OnHistorySizeChanged.add(whileLoaded(), [](int size) {
        if (HudController* const hud = HudController::current()) hud->showBackButton(size > 1);
    });
    gotoInitialGuildState(false);
}

void GuildScreenController::didShow() {
    if (CustomTablesSceneManager::instanceValid()) CustomTablesSceneManager::instance()->onlyBackground();
    UIScreen::didShow();
}

void GuildScreenController::beginUnload(ViewPromise unloadPromise) {
    // Starting a decision outdates those still waiting, so none of them loads a view into a screen
    // that is going away.
    decisions.begin();
    UIScreen::beginUnload(unloadPromise);
}

bool GuildScreenController::hasHistory() const {
    // The hub's history counts only while the hub is loaded; otherwise the back button acts on the
    // screen itself.
    return guildHub->loadState() == LoadState::DONE_LOADING && guildHub->hasHistory();
}

Promise<> GuildScreenController::onBackButton() {
    if (!hasHistory()) return UIScreen::onBackButton();
    guildHub->gotoPreviousStateIfPossible();
    return Promise<>::resolved();
}

void GuildScreenController::onMessagesButtonClicked() { openModal(TemplatePaths::GuildMessages); }
void GuildScreenController::onInfoButtonClicked() { openModal(TemplatePaths::GuildInfo); }

// ---- which view shows ----

void GuildScreenController::gotoInitialGuildState(bool skipRewardsToClaim) {
    // When results are shown, the rest waits: leaveResults comes back here with `true`, and only
    // then are the club's id noted and the events subscribed.
    if (!skipRewardsToClaim && gotoGrantGuildRewards(currentUser()->rewards->rewardsToClaim)) return;
    lastActiveGuildId = activeGuildId();
    (lastActiveGuildId.empty() ? gotoCreateGuildScreen() : gotoGuildHubScreen(lastActiveGuildId)).forget();
    hookupEvents();
}

void GuildScreenController::hookupEvents() {
    // This runs at each return to the hub or the joining view, so the earlier subscriptions go
    // first; otherwise one event would be handled several times.
    EventHub::instance()->unsubscribe(whileLoaded());
    subscribe<GlobalRewardsToClaimUpdatedEvent>([this](const GlobalRewardsToClaimUpdatedEvent& event) {
        if (!activeGuildId().empty()) gotoGrantGuildRewards(event.rewardsToClaim);
    });
    subscribe<GuildUserDataUpdatedEvent>([this](const GuildUserDataUpdatedEvent& event) {
        // Kept apart because gotoInitialGuildState overwrites lastActiveGuildId, while the notice
        // needs the club that was left.
        const std::string guildId = lastActiveGuildId;
        // The event also comes for changes that leave the club the same; those need no other view.
        if (activeGuildId() == guildId) return;
        gotoInitialGuildState(true);
        if (isRemovalFrom(guildId, event)) tellOfRemoval(guildId).forget();
    });
}

Task<> GuildScreenController::tellOfRemoval(std::string guildId) {
    const GuildServiceApi::Summary guild = co_await guildService().getGuildSummary(guildId);
    // The screen may have gone while the summary was loading.
    if (isAlive()) tellPlayer(localized("guilds.kicked-message", {{"name", Text::escape(guild->name)}})).done();
}

// The most recent one is shown; the results view claims the others with it.
bool GuildScreenController::gotoGrantGuildRewards(const RewardGrants& grants) {
    std::shared_ptr<GuildSeasonRewardGrant> latest;
    for (const std::shared_ptr<RewardGrant>& any : grants) {
        const auto grant = std::dynamic_pointer_cast<GuildSeasonRewardGrant>(any);
        if (!grant || grant->reason != GrantReason::guildSeasonComplete) continue;
        // The insertion stands first so that each unseen season grant is noted, even an older one
        // that isn't shown. Of grants with times 10 and 20, the second is shown and both are
        // noted, so the next call with the same two returns false.
        if (shownGrantIds.insert(grant->grantId).second && (!latest || grant->grantTime > latest->grantTime))
            latest = grant;
    }
    if (!latest) return false;
    // Outdates a hub or joining view still on its way, and drops the events so that a change of
    // club can't replace the results while they show.
    decisions.begin();
    EventHub::instance()->unsubscribe(whileLoaded());
    loadView(*guildResults, GuildSeasonResultsController::LoadData{latest, [this] { leaveResults().forget(); }});
    return true;
}

Task<> GuildScreenController::leaveResults() {
    const int decision = decisions.begin();
    subViews->unloadAndHideView(guildResults.get()).done();
    co_await seconds(0.5f, TimeKind::unscaled);
    // Ends here if the screen was unloaded or another choice was made during the pause.
    decisions.require(*this, decision);
    // Skips the rewards, so that leaving the results can't lead straight back to them.
    gotoInitialGuildState(true);
}

Task<> GuildScreenController::gotoGuildHubScreen(std::string guildId) {
    const int decision = decisions.begin();
    // An empty wasInGuild equals neither true nor false, so a player who opens the screen as a
    // member isn't celebrated; only a change from no club to a club is.
    if (std::exchange(wasInGuild, true) == false) co_await celebrate(guildId, decision);
    // Needed even after celebrate, which catches its failures and returns as usual.
    decisions.require(*this, decision);
    loadView(*guildHub);
}

Task<> GuildScreenController::gotoCreateGuildScreen() {
    const int decision = decisions.begin();
    // Popups are closed only when the player has just lost his club, not when the screen opens
    // without one.
    if (std::exchange(wasInGuild, false) == true) co_await closePopups(*this);
    decisions.require(*this, decision);
    loadView(*guildCreateJoin);
}

// Whatever fails here, the player goes on to his club.
Task<> GuildScreenController::celebrate(std::string guildId, int decision) {
    try {
        InputLock lock = lockInput(CELEBRATION_GUILD_SUMMARY, LockVisual::none);
        co_await closePopups(*this);
        const GuildServiceApi::Summary summary = co_await guildService().getGuildSummary(guildId);
        decisions.require(*this, decision);
        // Input is locked only while the popups close and the summary loads; the modal below needs
        // it back.
        lock.release();
        delayedCall(whileLoaded(), 1, [this, decision] {
            // By the time of this call the player may be without a club again, and the joining
            // view in use.
            if (decisions.is(decision)) subViews->unloadAndHideView(guildCreateJoin.get()).done();
        });
        co_await runModal(TemplatePaths::GuildCelebration, GuildCelebrationModalController::LoadData{summary});
    } catch (const Exception& failure) {
        logWarning("A new club isn't celebrated: " + failure.message());
    }
}

void GuildScreenController::loadView(UIView& view, Box data) {
    // A cancelled load is no error here.
    subViews->addView(&view, std::move(data)).fail<CancelledException>(*this, [](const auto&) {}).done();
    if (HudController* const hud = HudController::current()) hud->handleViewLoaded(view);
}
