/*
 * Shows the leaderboard of each stage of a battle and keeps it current from the match's events.
 * While the screen loads, fetchStandings finds the battle, subscribes to its match and waits a
 * limited time for the first answer. apply turns each event into boards and stage indices, and
 * afterLoad then builds the tabs and picks one. From then on, events and pings refresh the tabs,
 * and the list is rebuilt from the selected stage's board, with a line drawn at the cut.
 */
#include "game/features/battles/screens/BattleStandings.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/battles/api/BattleLoadData.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/UserInfoManager.h"

using Row = BattleStageLeaderboard::Row;
using Standings = BattleStandingsScreenController;
using namespace BattleUIUtil;

namespace {

// The last rank that counts as a top finish in userFinishedInTop10.
constexpr int topTen = 10;

struct BattleStandingsItemData : LazyGeneralItemModel {
    // The string passed to the base names the row's template; BattleStandingsItem::setData expects
    // this very model type.
    BattleStandingsItemData(Row row, std::string mark)
        : LazyGeneralItemModel("ui_pool_royale_results_item"), row(std::move(row)), mark(std::move(mark)) {}
    Row row;
    std::string mark;  // a look; empty after the last stage
};

struct BattleCutLineData : LazyGeneralItemModel {
    explicit BattleCutLineData(int places) : LazyGeneralItemModel("CutLine"), places(places) {}
    int places;
};

}  // namespace

// ---- rows ----

void BattleStandingsItem::describe(TypeDescription<BattleStandingsItem>& type) {
    type.name("BattleStandingsItem")
        .base<Component>()
        .field("player", &BattleStandingsItem::player, required)
        .field("looks", &BattleStandingsItem::looks, required)
        .field("scoreField", &BattleStandingsItem::scoreField, required);
}

void BattleStandingsItem::setData(LazyGeneralItemModel& model) {
    // A cast to a reference throws std::bad_cast if the row is given another kind of model.
    const auto& shown = dynamic_cast<BattleStandingsItemData&>(model);
    // A rank without any attempt doesn't count as played: such a player is shown with no rank and
    // a dash for the score.
    const bool hasPlayed = shown.row.rank && shown.row.attemptsCount > 0;
    player->show(shown.row.userId, hasPlayed ? shown.row.rank : std::nullopt);
    scoreField->setText(hasPlayed ? localizedNumber(shown.row.points) : "-");
    // Switches all three marks on or off, so that a row given new data keeps no mark from its
    // former player. An empty mark turns all of them off.
    for (const char* const mark : {"advanced", "eliminated", "inProgress"}) looks->show(mark, shown.mark == mark);
    // The player's own row stays unfaded even when he is out.
    looks->show("faded", shown.mark == "eliminated" && !looks->shows("own"));
}

void BattleCutLineItem::describe(TypeDescription<BattleCutLineItem>& type) {
    type.name("BattleCutLineItem").base<Component>();
}

void BattleCutLineItem::setData(LazyGeneralItemModel& model) {
    const int places = dynamic_cast<BattleCutLineData&>(model).places;
    // Looks the text up by name, so the row's object must have a child called Label.
    object().findChild("Label")->getComponent<Text>()->setText(
        localized("battle.intro-cutline-normal", {{"amount", std::to_string(places)}}));
}

void BattleStandingsList::describe(TypeDescription<BattleStandingsList>& type) {
    type.name("BattleStandingsList").base<Component>();
}

Promise<> BattleStandingsList::fetchNames(const BattleStageLeaderboard& board) {
    std::vector<std::string> players;
    for (const Row& row : board.rows) players.push_back(row.userId);
    return UserInfoManager::fetchNames(std::move(players));
}

// Builds the list anew from the board, in the board's order. Ranks up to maxAdvancingRank are
// through; a row without a rank counts as eliminated once the stage is complete. The last stage
// has no cut line, and no marks when it is complete.
void BattleStandingsList::show(const BattleStageLeaderboard& board, bool isLastStage, bool isComplete) {
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    ownRow = 0;
    for (const Row& row : board.rows) {
        // With a maxAdvancingRank of 8, the line goes in just before the row ranked 9.
        if (!isLastStage && row.rank == board.maxAdvancingRank + 1)
            rows.push_back(std::make_shared<BattleCutLineData>(board.maxAdvancingRank));
        // Taken from the rows built so far, cut line included, so it is a list position and not a
        // rank. With 8 places and ranks in order, the player ranked 10 has eight players, the line
        // and rank 9 before him, which gives index 10.
        if (row.userId == currentUser()->id) ownRow = static_cast<int>(rows.size());
        const bool isThrough = row.rank && *row.rank <= board.maxAdvancingRank;
        const char* const mark = !isComplete ? "inProgress" : isLastStage ? "" : isThrough ? "advanced" : "eliminated";
        rows.push_back(std::make_shared<BattleStandingsItemData>(row, mark));
    }
    getComponent<TavGeneralScrollAdapter>()->data.ResetItems(rows);
}

// Uses the position found by the latest show, so show has to come first.
void BattleStandingsList::scrollToUser() { scrollToRow(*getComponent<TavGeneralScrollAdapter>(), ownRow); }

// ---- the screen ----

void BattleEventStandingsTab::describe(TypeDescription<BattleEventStandingsTab>& type) {
    using C = BattleEventStandingsTab;
    type.name("BattleEventStandingsTab")
        .base<Component>()
        .field("toggle", &C::toggle, required)
        .field("stage", &C::stage, required)
        .field("titleField", &C::titleField, required)
        .field("timerField", &C::timerField, required)
        .field("looks", &C::looks, required);
}

void BattleStandingsScreenController::describe(TypeDescription<BattleStandingsScreenController>& type) {
    type.name("BattleStandingsScreenController")
        .base<UIScreen>()
        .field("looks", &Standings::looks, required)
        .field("subTitle", &Standings::subTitle, required)
        .field("tabs", &Standings::tabs, required)
        .field("standingsList", &Standings::standingsList, required)
        .operation("onBack", &Standings::onBack);
}

void BattleStandingsScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Makes the load wait for the battle's data, which afterLoad reads without checking.
    addLoadDependency(fetchStandings(loadData<BattleEndFlowLoadData>().battleId).toPromise());
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

// The battle may have left the schedule long ago. Where the server tells nothing of its match, the lists stay empty.
Task<> BattleStandingsScreenController::fetchStandings(std::string battleId) {
    // Held until the coroutine ends, by return or by exception.
    const InputLock lock(*this, "BATTLE_STANDINGS_LOCK");
    const auto entry = battleService().getUserBattleEntry(battleId);
    const auto match = battleService().getBattleMatchId(battleId);
    if (!entry || !match) throw NonFatalException("He has no match in the battle " + battleId);
    const auto info = co_await battleService().getBattleInfo(battleId);
    const auto found = BattleDivision::of(info ? info->config : nullptr, entry->division);
    // The screen may have gone during the request, so this is checked before its fields are
    // written.
    if (!found || !isAlive()) throw NonFatalException("The server doesn't know the battle " + battleId);
    event = *found;
    battleService().exitMatch(*match);  // only a first subscriber is told how it stands
    // matchId is stored in the same call, since onDestroy needs it to unsubscribe.
    battleService().addBattleMatchEventsSubscriber(matchId = *match, *this, [this](const MatchEvents& events) {
        for (const auto& each : events) apply(*each);
        // During loading, events just fill the fields; afterLoad draws from them.
        if (loadState() != LoadState::DONE_LOADING) return;
        refreshTabs();
        // Stages before the last completed one are left as drawn. With stage 1 completed and stage
        // 0 selected, news doesn't rebuild the list.
        if (selectedStageIndex >= highestStageIndexCompleted) refreshEntries();
    });
    const double limit = gameClock().unscaledTime() + secondsToWaitForEvents;
    // Runs on unscaled time. When the limit passes without an answer, loading goes on with
    // whatever has come.
    co_await until([&] { return hasHeard || gameClock().unscaledTime() > limit; }, lifeToken());
    // The map is sorted by stage index, so this takes the names from the earliest board held.
    if (!stageLeaderboards.empty()) co_await BattleStandingsList::fetchNames(stageLeaderboards.begin()->second);
}

void BattleStandingsScreenController::onDestroy() {
    UIScreen::onDestroy();
    // The service may already be gone at this point, hence the lookup that can give null.
    if (auto* const battles = ServiceLocator::safeGetService<BattleServiceApi>())
        battles->removeBattleMatchEventsSubscriber(matchId, *this);
}

// Folds one event into the screen's fields without drawing anything. Events must be applied in the
// order they come, because the completion event reads the index that the results set. Kinds not
// named here are ignored.
void BattleStandingsScreenController::apply(const MatchEvent& news) {
    if (const auto* const match = dynamic_cast<const BattleMatchStartedEvent*>(&news)) {
        hasHeard = true;
        highestStageIndexCompleted = currentLiveStageIndex = -1;  // a repeated answer tells it all anew
        for (const auto& board : match->completedStageLeaderboards)
            stageLeaderboards[++highestStageIndexCompleted] = board;
    } else if (const auto* const stage = dynamic_cast<const BattleStageStartedEvent*>(&news)) {
        if (stage->leaderboard) stageLeaderboards[stage->stageIndex] = *stage->leaderboard;
    } else if (const auto* const input = dynamic_cast<const BattleStageInputStartedEvent*>(&news)) {
        currentLiveStageIndex = input->stageIndex;
        inputEndTime = input->inputEndTime;
    } else if (const auto* const update = dynamic_cast<const BattleStageLeaderboardUpdatedEvent*>(&news)) {
        stageLeaderboards[update->stageIndex] = update->leaderboard;
    } else if (const auto* const results = dynamic_cast<const BattleStageResultsEvent*>(&news)) {
        stageLeaderboards[highestStageIndexCompleted = results->stageIndex] = results->stageLeaderboard;
        currentLiveStageIndex = -1;
    } else if (dynamic_cast<const BattleMatchCompleteEvent*>(&news)) {
        // The player's rank in the last completed stage decides. No rank counts as 11, which is
        // outside the top ten.
        userFinishedInTop10 = ownRankIn(highestStageIndexCompleted).value_or(topTen + 1) <= topTen;
    }
}

std::optional<int> BattleStandingsScreenController::ownRankIn(int stage) const {
    if (!stageLeaderboards.contains(stage)) return std::nullopt;
    const Row* const own = firstWhere(stageLeaderboards.at(stage).rows, &Row::userId, currentUser()->id);
    return own ? own->rank : std::nullopt;
}

// It opens on the last stage in which he played.
void BattleStandingsScreenController::afterLoad() {
    UIScreen::afterLoad();
    const auto& stages = event.division->stages;
    subTitle->setText(event.battle->getName() + " · " + divisionName(event.type()));
    // A fallback for a player without a rank in any stage: the live or last completed stage, and 0
    // when both are -1.
    int first = std::max({0, currentLiveStageIndex, highestStageIndexCompleted});
    for (int index = 0; index < std::ssize(tabs); ++index) {
        BattleEventStandingsTab& tab = *tabs[index];
        tab.object().setActive(index < std::ssize(stages));
        // Tabs beyond the battle's stages are hidden and get no content or listener.
        if (index >= std::ssize(stages)) continue;
        // Later stages overwrite earlier ones. If he has ranks in stages 0 and 1 while stage 2 is
        // live, first goes from 2 to 0 to 1.
        if (ownRankIn(index)) first = index;
        tab.stage->show(*stages[index]);
        tab.titleField->setText(localized("battle.tab-round", {{"number", std::to_string(index + 1)}}));
        tab.toggle->onValueChanged.add(whileLoaded(), [this, index](bool isOn) {
            if (isOn) selectStage(index);
        });
    }
    if (first < std::ssize(tabs)) tabs[first]->toggle->setIsOn(true);
    // Called directly as well, so that the list is filled even if the toggle reports no change or
    // the stage has no tab.
    selectStage(first);
    subscribe<PeriodicPingEvent>([this](const auto&) { refreshTabs(); });
    refreshTabs();
}

void BattleStandingsScreenController::selectStage(int stage) {
    selectedStageIndex = stage;
    refreshEntries();
    standingsList->scrollToUser();
}

void BattleStandingsScreenController::refreshTabs() {
    for (int index = 0; index < std::ssize(tabs); ++index) {
        // With stage 0 completed and stage 1 live, tab 0 is final, tab 1 counts down and tab 2 is
        // upcoming. Between stages none is live, as the results set the live index to -1.
        const bool isFinal = index <= highestStageIndexCompleted, isLive = index == currentLiveStageIndex;
        tabs[index]->looks->show("live", isLive);
        tabs[index]->looks->show("upcoming", !isFinal && !isLive);
        tabs[index]->timerField->setText(isLive ? timeUntil(inputEndTime)
                                                : localized(isFinal ? "battle.tab-final" : "battle.tab-upcoming"));
    }
}

void BattleStandingsScreenController::refreshEntries() {
    // Indexing the map adds an empty board for a stage without one, which then shows the empty
    // look.
    const BattleStageLeaderboard& board = stageLeaderboards[selectedStageIndex];
    looks->show("empty", board.rows.empty());
    standingsList->show(board, selectedStageIndex + 1 == std::ssize(event.division->stages),
                        selectedStageIndex <= highestStageIndexCompleted);
}

Promise<> BattleStandingsScreenController::onBackButton() {
    // Starts the leaving without waiting for it; the back press is answered at once.
    onBack();
    return Promise<>::resolved();
}

Task<> BattleStandingsScreenController::leave() {
    // The flag is cleared as it is read, so a second press doesn't ask for the rating again.
    // Waiting for settlement lets him leave even if that request fails.
    if (std::exchange(userFinishedInTop10, false))
        co_await allSettled<void>({FlowManager::instance()->showRateUsModalIfAllowed()});
    // The screen may have been destroyed while the rating was open.
    if (isAlive()) returnToLobby();
}
