/*
 * Lists the club's seasons as expandable rows and shows a season's time left and division.
 * GuildSeasonsController::setData builds the row models and hands them to the adapter; each row
 * then asks for its placement and passes it on to its card while it has one. Widgets are reused
 * and answers come late, so each request is numbered through a NewestRequest, and an answer
 * overtaken by a newer request is dropped. On cleanup the tab saves a snapshot of the guild, which
 * a card later reads to tell whether the running season is new to the player. A click on the card
 * only publishes an event.
 */
#include "game/features/guilds/screens/GuildSeasonsController.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/NumberExtensions.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/locks/InputLock.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

using namespace GuildUtils;
using Placement = GuildSeasonListItemData::Placement;

// A running season's is that of the moment. It never fails.
static Promise<Placement> placementIn(const GuildInfo::GuildLeagueInstance& season, const Owner& owner) {
    // A place of 1 or more is already settled and needs no request. Anything lower means that the
    // place has to be read from the league's leaderboard.
    if (season.place >= 1)
        return Promise<Placement>::resolved({toOrdinal(season.place), localizedNumber(season.getTotalGuildPoints())});
    // The guild id is captured by value, because the season reference may be gone when the league
    // arrives. A null league, or one without this guild, yields the dashes of a default Placement.
    const auto read = [guildId = season.guildId](const std::shared_ptr<GuildLeague>& league) {
        const auto* const own =
            league ? firstWhere(league->leaderboard, &GuildLeague::LeaderboardEntry::guildId, guildId) : nullptr;
        // rankIndex counts from 0, so index 2 is shown as the ordinal of 3.
        return own ? Placement{toOrdinal(own->rankIndex + 1), localizedNumber(own->guildPoints)} : Placement();
    };
    // The last handler turns a failed request into dashes too, which is why callers pass no
    // failure handler.
    return guildService().getGuildLeague(season.guildLeagueId).then(owner, read, [] { return Placement(); });
}

// ---- the tab ----

void GuildSeasonsController::describe(TypeDescription<GuildSeasonsController>& type) {
    using C = GuildSeasonsController;
    type.name("GuildSeasonsController")
        .base<Component>()
        .field("adapter", &C::adapter, required)
        .field("contentTemplate", &C::contentTemplate, required)
        .field("expandedHeight", &C::expandedHeight)
        .field("onShowNoData", &C::onShowNoData);
}

Task<> GuildSeasonsController::setData(std::string startOnGuildLeagueSeasonId, bool forceExpand) {
    // Numbered before the wait, so that if setData is called again meanwhile, only the latest call
    // gets past require and fills the list.
    const int request = newest.begin();
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    newest.require(*this, request);
    // Kept for cleanup, which saves it as what the player has seen.
    guildInfo = info;

    std::vector<std::shared_ptr<GuildSeasonListItemData>> rows;
    for (const auto& [id, season] : info->completedLeagues) rows.push_back(getClubLeaguesListItemData(season, false));
    if (info->activeLeague) rows.push_back(getClubLeaguesListItemData(*info->activeLeague, true));
    // The running season was added last and so comes first: completed A and B with active C are
    // listed as C, B, A.
    std::ranges::reverse(rows);
    adapter->data.ResetItems(rows);
    onShowNoData.raise(rows.empty());
    if (rows.empty() || !forceExpand) co_return;

    const auto chosen = std::ranges::find(rows, startOnGuildLeagueSeasonId,
                                          [](const auto& row) { return row->guildLeagueInstance.guildLeagueSeasonId; });
    // An unknown or empty id falls back to the top row, which is the running season if there is
    // one.
    const int start = chosen == rows.end() ? 0 : static_cast<int>(chosen - rows.begin());
    adapter->ScrollTo(start, false, true).done();
    // The delay gives the scroll time to bring the row into view, since expand does nothing for a
    // row that isn't visible. The tween is kept so that cleanup can stop it.
    expanding = delayedCall(*this, 0.8f, [this, start] { expand(start); });
}

std::shared_ptr<GuildSeasonListItemData> GuildSeasonsController::getClubLeaguesListItemData(
    const GuildInfo::GuildLeagueInstance& season, bool isActive) {
    const auto row = std::make_shared<GuildSeasonListItemData>(expandedHeight, "ui_clubs_item_season");
    row->contentItems = {contentTemplate};
    row->guildLeagueInstance = season;
    row->isActive = isActive;
    return row;
}

// Unless the player has been quicker.
void GuildSeasonsController::expand(int row) {
    // A row that is only partly open counts as open, so one that the player has just tapped also
    // keeps the automatic opening away.
    const auto isOpen = [](const auto& model) { return model->expandedAmount > 0; };
    const SimpleBaseVH* const holder = adapter->GetItemViewsHolderIfVisible(row);
    if (holder && std::ranges::none_of(adapter->data.List(), isOpen))
        holder->tavGeneralExpandableItemAction->onAttemptExpandCollapse();
}

void GuildSeasonsController::cleanup() {
    GuildScreenStateController::cleanup();
    // Stopped before the list is emptied, or the delayed call could still try to open a row in it.
    expanding.kill();
    adapter->data.Clear();
    // The exchange leaves guildInfo null, so a second cleanup saves nothing. Nor does a cleanup
    // that comes before the guild info has arrived.
    if (const auto shown = std::exchange(guildInfo, nullptr)) guildService().saveGuildSnapshot(*shown);
}

// ---- the timer ----

void GuildSeasonTimer::describe(TypeDescription<GuildSeasonTimer>& type) {
    using C = GuildSeasonTimer;
    type.name("GuildSeasonTimer")
        .base<Component>()
        .field("timerLabel", &C::timerLabel, required)
        .field("time", &C::time, required)
        .field("onEventActive", &C::onEventActive)
        .field("onEventInactive", &C::onEventInactive);
}

// Goes back to a neutral display first, so that a timer reused for another season doesn't show the
// former one's time while the new one loads.
void GuildSeasonTimer::setSeason(const std::string& guildLeagueSeasonId) {
    // Otherwise pings would go on calling updateTimer with the former season's end.
    EventHub::instance()->unsubscribe(*this);
    timerLabel->setText("");
    time->setText("--");
    onEventInactive.raise();
    newest.begin();
    newest.follow(*this, guildService().getGuildLeagueSeason(guildLeagueSeasonId),
                  [this](const GuildServiceApi::Season& season) {
                      // Has to be set before updateTimer runs, which reads it. The direct call
                      // below fills the label without waiting for the first ping.
                      end = season->leagueEnd;
                      EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
                      updateTimer();
                  });
}

void GuildSeasonTimer::updateTimer() {
    const Duration left = end - TimeUtil::now();
    // Zero counts as over: ten seconds before the end the countdown runs, and at the very instant
    // of the end the date is shown instead.
    const bool isRunning = left > Duration::zero();
    timerLabel->setText(localized(isRunning ? "common.timer-ends-in" : "guilds.season-completed"));
    time->setText(isRunning ? TimeUtilFormatter::timeRemainingFormat(left) : shortDateOf(end));
    (isRunning ? onEventActive : onEventInactive).raise();
    // A season that has ended won't change any more, so further pings are of no use.
    if (!isRunning) EventHub::instance()->unsubscribe(*this);
}

// ---- a row ----

void GuildSeasonListItem::describe(TypeDescription<GuildSeasonListItem>& type) {
    using C = GuildSeasonListItem;
    type.name("GuildSeasonListItem")
        .base<Component>()
        .field("image", &C::image, required)
        .field("rank", &C::rank, required)
        .field("title", &C::title, required)
        .field("timer", &C::timer, required);
}

// The club goes on earning while the player looks at it, or has something else open above it.
void GuildSeasonListItem::onWake() {
    // The event can come before the row has been given a season, hence the check.
    EventHub::instance()->subscribe<UserGuildUpdatedEvent>(*this, [this](const auto&) {
        if (data) showPlacement();
    });
}

void GuildSeasonListItem::setData(OptimizedExpandableModel& model) {
    // Copies the model, so the row doesn't depend on the list's own object. A model of another
    // type would throw std::bad_cast here.
    data = dynamic_cast<const GuildSeasonListItemData&>(model);
    const GuildInfo::GuildLeagueInstance& season = data->guildLeagueInstance;
    image->setSprite(GuildServiceApi::getGuildDivisionSprite(season.division));
    title->setText(season.localizedSeasonTitle());
    timer->setSeason(season.guildLeagueSeasonId);
    // Dashes replace the rank of the season that this row showed before, until the new placement
    // is in.
    rank->setText(Placement().rank);
    showPlacement();
}

void GuildSeasonListItem::setupExpandContent(const std::vector<Object*>& content) {
    if (!data) return;
    for (const Object* const part : content) {
        if (auto* const found = part->getComponent<GuildSeasonListItemSeasonButton>()) card = found;
    }
    if (card) card->setData(*data);
    // The card has just been set to dashes by its setData, so the placement is asked for again,
    // this time with a card to receive it.
    showPlacement();
}

// Needs data to be set: setData fills it first, and the other two callers check it.
void GuildSeasonListItem::showPlacement() {
    newest.begin();
    newest.follow(*this, placementIn(data->guildLeagueInstance, *this), [this](const Placement& placement) {
        rank->setText(placement.rank);
        if (card) card->setPlacement(placement);
    });
}

// ---- its card, which is made anew each time the row opens ----

void GuildSeasonListItemSeasonButton::describe(TypeDescription<GuildSeasonListItemSeasonButton>& type) {
    using C = GuildSeasonListItemSeasonButton;
    type.name("GuildSeasonListItemSeasonButton")
        .base<Component>()
        .field("description", &C::description, required)
        .field("rank", &C::rank, required)
        .field("score", &C::score, required)
        .field("divisionDiff", &C::divisionDiff, required)
        .field("image", &C::image, required)
        .field("onPromotion", &C::onPromotion)
        .field("onDemotion", &C::onDemotion)
        .field("onNoChange", &C::onNoChange)
        .field("showNewTag", &C::showNewTag)
        .field("isActive", &C::isActive)
        .operation("onClickedSeasonBtn", &C::onClickedSeasonBtn);
}

void GuildSeasonListItemSeasonButton::setData(const GuildSeasonListItemData& data) {
    const GuildInfo::GuildLeagueInstance& season = data.guildLeagueInstance;
    guildLeagueSeasonId = season.guildLeagueSeasonId;
    updateDivisionSpecificInfo(season.division);
    // Dashes for now; the row passes the real placement on once it has it.
    setPlacement({});
    if (!data.isActive) return;

    isActive.raise();
    const std::optional<GuildSnapshot> seen = guildService().getGuildSnapshot();
    // The snapshot already holds this season, so there is neither a tag nor an animation.
    if (seen && seen->leagueId == guildLeagueSeasonId) return;
    showNewTag.raise();
    // The move is played only if the snapshot is of the same club, since another club's division
    // would make a false comparison. Without any snapshot the tag appears alone.
    if (seen && seen->guildId == season.guildId) playAnimation(seen->snapshotDivision, season.division).forget();
}

void GuildSeasonListItemSeasonButton::setPlacement(const Placement& placement) {
    rank->setText(placement.rank);
    score->setText(placement.score);
}

void GuildSeasonListItemSeasonButton::updateDivisionSpecificInfo(int division) {
    image->setSprite(GuildServiceApi::getGuildDivisionSprite(division));
    description->setText(GuildServiceApi::getLocalizedGuildDivisionName(division));
}

// Higher numbers are higher divisions. From 3 to 5 shows "+2" and raises onPromotion, from 5 to 4
// shows "-1" and raises onDemotion, and an unchanged division shows "+0" and raises onNoChange.
Task<> GuildSeasonListItemSeasonButton::playAnimation(int from, int to) {
    const InputLock lock(*this, locKey, LockVisual::none);
    // setData has already put the new division on the card, so the old one is brought back for the
    // start of the animation.
    updateDivisionSpecificInfo(from);
    divisionDiff->setText((to < from ? "-" : "+") + std::to_string(std::abs(to - from)));
    co_await seconds(0.5f, TimeKind::unscaled, lifeToken());
    (to == from ? onNoChange : to > from ? onPromotion : onDemotion).raise();
    co_await seconds(0.5f, TimeKind::unscaled, lifeToken());
    // Swapped half a second after the event, while its effect can still be running; the input lock
    // stays for another 1.5 seconds.
    updateDivisionSpecificInfo(to);
    co_await seconds(1.5f, TimeKind::unscaled, lifeToken());
}

void GuildSeasonListItemSeasonButton::onClickedSeasonBtn() {
    EventBusRef::instance()->eventBus().publish(GuildSeasonButtonEvent{guildLeagueSeasonId});
}

// ---- above the standings ----

void GuildSeasonHeaderController::describe(TypeDescription<GuildSeasonHeaderController>& type) {
    using C = GuildSeasonHeaderController;
    type.name("GuildSeasonHeaderController")
        .base<Component>()
        .field("divisionIcon", &C::divisionIcon, required)
        .field("divisionName", &C::divisionName, required)
        .field("seasonName", &C::seasonName, required)
        .field("timer", &C::timer, required);
}

void GuildSeasonHeaderController::setData(const std::string& guildLeagueSeasonId) {
    seasonName->setText(parseAndTranslateGuildTitle(idBaseOf(guildLeagueSeasonId)));
    // Placeholders clear what an earlier season left behind; the name above needs only the id and
    // is right at once.
    divisionName->setText("--");
    divisionIcon->setSprite(nullptr);
    timer->setSeason(guildLeagueSeasonId);
    newest.begin();
    // The id is captured by value, as the caller's string may not outlive the request.
    newest.follow(*this, getActiveGuildInfo(), [this, guildLeagueSeasonId](const GuildServiceApi::Info& info) {
        const auto* const season = info->getGuildLeagueInstance(guildLeagueSeasonId);
        // The club has no such season: the dashes and the empty icon stay.
        if (!season) return;
        divisionName->setText(GuildServiceApi::getLocalizedGuildDivisionName(season->division));
        divisionIcon->setSprite(GuildServiceApi::getGuildDivisionSprite(season->division));
    });
}
