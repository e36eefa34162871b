#include "game/features/leaderboards/widgets/StandingsViews.h"

#include "engine/async/Wait.h"
#include "engine/types/TypeDescription.h"
#include "game/flow/FlowManager.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"

void StandingsTab::describe(TypeDescription<StandingsTab>& type) {
    type.base<UIView>().field("standingsList", &StandingsTab::standingsList, required);
}

void StandingsTab::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(fetchRowsWithNames().toPromise());
    UIView::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

// Names that take longer come later.
Task<> StandingsTab::fetchRowsWithNames() {
    co_await fetchRows();
    if (!isAlive()) co_return;
    const Promise<> patience = Task<>(seconds(0.5f, TimeKind::unscaled));
    co_await race<void>({LeaderboardList::fetchNames(rows), patience});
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
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
}

Promise<> StandingsResultScreen::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}
