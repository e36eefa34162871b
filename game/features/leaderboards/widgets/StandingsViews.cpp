/*
 * Loads a tab's standings together with the view around it, and sets the scene behind a results
 * screen. A tab fetches its rows, then the names for them, and gives them to its list when it is
 * chosen. The rows stay in the tab, so choosing it again needs no new fetch.
 */
#include "game/features/leaderboards/widgets/StandingsViews.h"

#include "engine/types/TypeDescription.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"

void StandingsTab::describe(TypeDescription<StandingsTab>& type) {
    type.base<UIView>().field("standingsList", &StandingsTab::standingsList, required);
}

void StandingsTab::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Added before the base class begins, so that the load waits for both rows and names.
    addLoadDependency(fetchRowsWithNames().toPromise());
    UIView::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

Task<> StandingsTab::fetchRowsWithNames() {
    co_await fetchRows();
    // The view may have gone while the fetch was under way, and rows is a member that mustn't be
    // touched then.
    if (!isAlive()) co_return;
    co_await LeaderboardList::fetchNames(rows);
}

Task<> StandingsTab::refresh() {
    co_await fetchRowsWithNames();
    // Passing on the present state redraws an open tab and leaves a closed one closed, with its
    // new rows kept until it is chosen.
    if (isAlive()) setChosen(object().isActiveSelf());
}

void StandingsTab::setChosen(bool isChosen) {
    object().setActive(isChosen);
    if (isChosen) standingsList->setData(rows);
}

void StandingsResultScreen::describe(TypeDescription<StandingsResultScreen>& type) { type.base<UIScreen>(); }

void StandingsResultScreen::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(FlowManager::instance()->loadFrontEndBackground());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void StandingsResultScreen::afterLoad() {
    UIScreen::afterLoad();
    auto* const table = CustomTablesSceneManager::instance();
    if (!table) return;
    table->onlyBackground();
    // Else it would leave a black screen until the next one has loaded.
    whileLoaded().lifeToken().onCancel(*table, [table] { table->setState("home"); });
}

Promise<> StandingsResultScreen::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}
