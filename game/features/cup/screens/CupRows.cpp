/*
 * Fills the rows of a player's cups and the contents that open under them. A row takes a model,
 * shows place, name and time, and on a toggle instantiates the content for the model's standing.
 * That content asks the cup service for battle or tournament figures, and the row keeps its
 * loading look until they are shown. A row can be closed during the wait, so the code checks that
 * its object still exists before it goes on. The helpers for place and rank change also serve the
 * result screens.
 */
#include "game/features/cup/screens/CupRows.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/LocalDateTime.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/cup/api/CorvaneCupServiceApi.h"
#include "game/features/cup/widgets/CorvaneCupOverallItemContent.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"

using namespace CorvaneCupUtils;
using enum CorvaneCupType;

// Other types than battle and tournament read the overall standing. Rank comes before score, and
// callers that unpack the pair rely on that order.
CupPlace placeIn(const CorvaneCupEntry& entry, CorvaneCupType type) {
    if (type == BATTLE) return {entry.battleRank, entry.battleScore};
    if (type == TOURNAMENT) return {entry.tournamentRank, entry.tournamentScore};
    return {entry.corvaneCupRank, entry.corvaneCupScore};
}

// A lower rank is better, so old minus new is positive for a climb: from 8 to 5 gives 3, from 5 to
// 8 gives -3. A rank of 0 means no place; without the test, going from no place to 5th would read
// as a loss of 5.
int getRankChange(int currentRank, int previousRank) {
    return currentRank > 0 && previousRank > 0 ? previousRank - currentRank : 0;
}

// The instant becomes a local date first, so a cup that ends near midnight can show different
// dates in different time zones.
std::string cupDateText(Instant time) { return Culture::device().shortDate(LocalDateTime::at(time).date); }

// ---- the content ----

void CorvaneCupItemContent::describe(TypeDescription<CorvaneCupItemContent>& type) {
    using C = CorvaneCupItemContent;
    // No field is required, because this one class serves the overall, battle and tournament
    // templates, and each needs just a part of the fields.
    type.name("CorvaneCupItemContent")
        .base<Component>()
        .field("overallButton", &C::overallButton)
        .field("battleButton", &C::battleButton)
        .field("tournamentButton", &C::tournamentButton)
        .field("tieBreakerPoints", &C::tieBreakerPoints)
        .field("firstPlaceFinishes", &C::firstPlaceFinishes)
        .field("topTenFinishes", &C::topTenFinishes)
        .field("avgCupPoints", &C::avgCupPoints)
        .field("avgFinishPosition", &C::avgFinishPosition)
        .field("avgBattlesDay", &C::avgBattlesDay)
        .field("royalesPlayedTotal", &C::royalesPlayedTotal)
        .field("avgScore", &C::avgScore)
        .field("tournamentRows", &C::tournamentRows)
        .field("tournamentItemTemplate", &C::tournamentItemTemplate);
}

Task<> CorvaneCupItemContent::setData(CorvaneCupModel model) {
    for (const auto& [button, type] :
         {std::pair{overallButton, OVERALL}, {battleButton, BATTLE}, {tournamentButton, TOURNAMENT}}) {
        // This template has no such button.
        if (!button) continue;
        button->setData(model.currentCorvaneCupEntry);
        // bind_front keeps copies of the callback and the type, so the button's action does not
        // depend on the model, which goes away with this coroutine.
        if (model.buttonAction) button->setAction(std::bind_front(model.buttonAction, type));
    }
    // The overall standing matches neither test, so its content is finished without a request.
    if (model.corvaneCupType == BATTLE) co_await showBattles(model);
    if (model.corvaneCupType == TOURNAMENT) co_await showTournaments(model);
}

// The model is taken by value so that it lives in the coroutine's frame; a reference could outlive
// its object during the wait.
Task<> CorvaneCupItemContent::showBattles(CorvaneCupModel model) {
    // A failed request yields a default result, and the labels then show zeros.
    const GetCorvaneCupBattleTrophiesResult figures =
        co_await service<CorvaneCupServiceApi>()
            .getCorvaneCupBattleTrophies(model.userId, model.currentCorvaneCupEntry.corvaneCupInstanceId)
            .fail(*this, [] { return GetCorvaneCupBattleTrophiesResult(); });
    if (!isAlive()) co_return;  // the row has been closed meanwhile
    tieBreakerPoints->setText(localizedNumber(figures.tiebreakerScore));
    firstPlaceFinishes->setText(localizedNumber(figures.firstPlaceFinishes));
    topTenFinishes->setText(localizedNumber(figures.topTenFinishes));
    royalesPlayedTotal->setText(localizedNumber(figures.totalBattles.value_or(0)));
    avgCupPoints->setText(formatText("{0:N2}", figures.avgCCPoints));
    avgFinishPosition->setText(formatText("{0:N2}", figures.avgFinishPosition));
    avgBattlesDay->setText(formatText("{0:N2}", figures.avgBattlesPerDay));
    avgScore->setText(formatText("{0:N2}", figures.avgScore));
}

Task<> CorvaneCupItemContent::showTournaments(CorvaneCupModel model) {
    const GetCorvaneCupTournamentTrophiesResult counted =
        co_await service<CorvaneCupServiceApi>()
            .getCorvaneCupTournamentTrophies(model.userId, model.currentCorvaneCupEntry.corvaneCupInstanceId)
            .fail(*this, [] { return GetCorvaneCupTournamentTrophiesResult(); });
    // The content may have been destroyed during the wait, and then there is no parent left for
    // the new lines.
    if (!isAlive()) co_return;
    // Lines are added and no old ones removed, so this expects a fresh content, as expand makes
    // for each opening.
    for (const auto& tournament : counted.tournamentEntries) {
        const auto& row = *instantiate(tournamentItemTemplate, tournamentRows.get())
                               ->getComponent<CorvaneCupTournamentItemContentRow>();
        row.rankLabel->setText(placementOrdinalFormatter(tournament.rank));
        row.nameLabel->setText(LocManager::getStringFromJson(tournament.displayName));
        row.cupPointsLabel->setText(corvaneCupPointsFormatter(tournament.tournamentCorvaneCupPoints));
        row.tiebreakerScoreLabel->setText(corvaneCupTieBreakerFormatter(tournament.tiebreakerPoints));
    }
    // Set in both cases, with lines or without. A failed request also gives an empty list and so
    // this look.
    getComponent<Looks>()->show("empty", counted.tournamentEntries.empty());
}

void CorvaneCupTournamentItemContentRow::describe(TypeDescription<CorvaneCupTournamentItemContentRow>& type) {
    using C = CorvaneCupTournamentItemContentRow;
    // showTournaments writes to these four labels without a test, so they are required.
    type.name("CorvaneCupTournamentItemContentRow")
        .base<Component>()
        .field("rankLabel", &C::rankLabel, required)
        .field("nameLabel", &C::nameLabel, required)
        .field("cupPointsLabel", &C::cupPointsLabel, required)
        .field("tiebreakerScoreLabel", &C::tiebreakerScoreLabel, required);
}

// ---- the row ----

void CorvaneCupItem::describe(TypeDescription<CorvaneCupItem>& type) {
    using C = CorvaneCupItem;
    // expand picks one of the three contents by type and does not test it, so all three are
    // required.
    type.name("CorvaneCupItem")
        .base<Component>()
        .field("rank", &C::rank, required)
        .field("rankChange", &C::rankChange, required)
        .field("name", &C::name, required)
        .field("timer", &C::timer, required)
        .field("overallContent", &C::overallContent, required)
        .field("battleContent", &C::battleContent, required)
        .field("tournamentContent", &C::tournamentContent, required)
        .operation("toggle", &C::toggle);
}

void CorvaneCupItem::setData(CorvaneCupModel shown) {
    // Stored before anything else: entry refers into the member, and updateTimer and a later
    // expand read it too.
    model = std::move(shown);
    const CorvaneCupEntry& entry = model.currentCorvaneCupEntry;
    const int place = placeIn(entry, model.corvaneCupType).rank;
    rank->setText(placementOrdinalFormatter(place));
    rankChange->setText(corvaneCupRankChangeFormatter(getRankChange(place, model.previousRank)));
    name->setText(model.corvaneCupType == BATTLE       ? entry.royaleLocalizedCupName()
                  : model.corvaneCupType == TOURNAMENT ? entry.tournamentLocalizedCupName()
                                                       : entry.overallLocalizedCupName());
    EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimer(); });
    // Fills the timer at once; otherwise it would stay as it was until the next ping.
    updateTimer();
}

// Runs at each ping, so the text changes over to the end date while the row is on show. With 15
// minutes left it shows the time remaining; at exactly zero the cup already counts as ended.
void CorvaneCupItem::updateTimer() {
    const Instant end = model.currentCorvaneCupEntry.endTime;
    const Duration left = end - TimeUtil::now();
    timer->setText(left > Duration::zero()
                       ? localized("corvaneCup.item-ends-in") + " " + TimeUtilFormatter::timeRemainingFormat(left)
                       : localized("corvaneCup.item-ended") + " " + cupDateText(end));
}

// content doubles as the mark for an open row. It is set before the figures arrive, so a tap
// during loading closes the row again.
void CorvaneCupItem::toggle() { content ? collapse() : expand().forget(); }

Task<> CorvaneCupItem::expand() {
    // Already open or still loading; going on would put a second content under the row.
    if (content) co_return;
    // filling keeps hold of the content made by this very call, because content may point to a
    // newer one after a close and a reopening during the wait.
    const Ref<Object> filling = content = instantiate(model.corvaneCupType == BATTLE       ? battleContent
                                                      : model.corvaneCupType == TOURNAMENT ? tournamentContent
                                                                                           : overallContent,
                                                      &object());
    // Hidden until its labels are filled, while the row shows the loading look.
    filling->setActive(false);
    getComponent<Looks>()->setLook("loading");
    onExpanded.raise();  // the others close at once: of two rows tapped quickly the last one opens
    co_await orCancelled(filling->getComponent<CorvaneCupItemContent>()->setData(model));
    // Closed during the wait. Testing content instead could find the one of a later opening, and
    // this call would then mark that row as open too early.
    if (!filling) co_return;
    filling->setActive(true);
    getComponent<Looks>()->setLook("open");
    // Raised for the second time in a full opening, now that the content is visible, so listeners
    // must cope with two calls.
    onExpanded.raise();
}

// content is not reset here: toggle and expand rely on the reference testing false once its object
// is destroyed. On a closed row this just sets the look.
void CorvaneCupItem::collapse() {
    if (content) destroy(content.get());
    getComponent<Looks>()->setLook("");
}
