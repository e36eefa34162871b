/*
 * Shows a single division, the list of them with the player's own marked, and the modals that tell
 * of a change. DivisionView fills itself from an id and serves both alone and within each row of
 * the list. DivisionListController builds the rows and scrolls to the player's once the list is
 * populated. The results modals take their ids from the load data, while the standings screen
 * reads the player's current league.
 */
#include "game/features/leagues/screens/Divisions.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/leagues/api/LeagueLoadData.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/ProfilePicController.h"

namespace {

void showChange(const UIView& modal, Text& label) {
    // Bound in the order of the struct's members, the previous division first. A higher id is
    // better, so 4 to 5 is a promotion and 5 to 4 a demotion.
    const auto [from, to] = modal.loadData<DivisionChangeLoadData>();
    modal.getComponent<Looks>()->add(to > from ? "promoted" : to == from ? "same" : "demoted");
    label.setTextKey(to > from    ? "leagues.results.promoted"
                     : to == from ? "leagues.results.unchanged-rank"
                                  : "leagues.results.relegated");
}

}  // namespace

LeagueServiceApi& leagueService() { return service<LeagueServiceApi>(); }

void DivisionView::describe(TypeDescription<DivisionView>& type) {
    using C = DivisionView;
    type.name("DivisionView")
        .base<Component>()
        .field("divisionNameLabel", &C::divisionNameLabel, required)
        .field("divisionImage", &C::divisionImage, required)
        .field("bonusDescriptionLabel", &C::bonusDescriptionLabel)
        .field("rewardPercentLabel", &C::rewardPercentLabel)
        .field("ticketCapacityLabel", &C::ticketCapacityLabel);
}

void DivisionView::show(int divisionId) {
    const LeagueServiceApi::Division division = leagueService().getDivisionById(divisionId);
    // Thrown before a label is touched, so an unknown id leaves the view as it was.
    if (!division) throw Exception("There is no division " + std::to_string(divisionId));
    const std::string bonus = std::to_string(division->bonusCardPrct);
    divisionNameLabel->setText(division->getDivisionName());
    divisionImage->setSprite(leagueService().getDivisionSprite(divisionId));
    // This label and the two below aren't required fields, so a template may do without them.
    if (bonusDescriptionLabel)
        bonusDescriptionLabel->setText(localized("leagues.leaderboards.bonus.description", {{"bonusPct", bonus}}));
    // The P0 format multiplies by 100 itself, hence the division: 25 becomes 0.25 and reads as 25
    // percent.
    if (rewardPercentLabel) rewardPercentLabel->setText(formatNumber(division->bonusCardPrct / 100.0, "P0"));
    if (ticketCapacityLabel) ticketCapacityLabel->setText(std::to_string(division->ticketCapacity));
}

void DivisionItem::describe(TypeDescription<DivisionItem>& type) {
    type.name("DivisionItem").base<ListViewRow>().field("looks", &DivisionItem::looks, required);
}

void DivisionItem::UpdateImmediateData() {
    looks->show("own", data->isUserRow);
    // The view is taken from the row's own object, so the template of a row needs both components.
    getComponent<DivisionView>()->show(data->divisionId);
}

void DivisionListController::describe(TypeDescription<DivisionListController>& type) {
    using C = DivisionListController;
    type.name("DivisionListController")
        .base<Component>()
        .field("division", &C::division, required)
        .field("scrollRect", &C::scrollRect, required)
        .field("divisionList", &C::divisionList, required);
}

void DivisionListController::show(int ownId) {
    division->show(ownId);
    std::vector<std::shared_ptr<DivisionItemData>> rows;
    for (const LeagueServiceApi::Division& each : leagueService().getLeagueDivisions()) {
        const auto row = rows.emplace_back(std::make_shared<DivisionItemData>());
        row->divisionId = each->id;
        row->isUserRow = each->id == ownId;
        // Hooked up before setData below, so that the event isn't missed. The scroll waits for it
        // because it needs the row's position in the filled list.
        if (row->isUserRow) divisionList->onListViewPopulated.addOnce(*this, [this, row] { scrollToDivision(*row); });
    }
    // The best division stands on top: ids 1, 2 and 3 are listed as 3, 2, 1.
    std::ranges::sort(rows, std::greater(), &DivisionItemData::divisionId);
    divisionList->setData(rows);
}

void DivisionListController::scrollToDivision(const DivisionItemData& row) {
    // Leaves a third of the view above the row: position 900 in a view 600 high gives 700. The
    // clamp keeps the goal in the scrollable range, so a row at 100 gives 0 instead of -100.
    const float goal = std::clamp(row.position - scrollRect->view().rect().height / 3, 0.f, scrollRect->range().y);
    scrollRect->glideTo([goal] { return goal; }, 0.5f);
}

// ---- the modals ----

void LeagueEndResultsModalController::describe(TypeDescription<LeagueEndResultsModalController>& type) {
    using C = LeagueEndResultsModalController;
    type.name("LeagueEndResultsModalController")
        .base<StandingsResultScreen>()
        .field("division", &C::division, required)
        .field("leagueResultsTitleLabel", &C::leagueResultsTitleLabel, required)
        .field("profilePic", &C::profilePic, required);
}

void LeagueEndResultsModalController::afterLoad() {
    StandingsResultScreen::afterLoad();
    division->show(loadData<DivisionChangeLoadData>().newDivisionId);
    profilePic->setUserAndImage(currentUser()->id).done();
    showChange(*this, *leagueResultsTitleLabel);
}

void DivisionsModalController::describe(TypeDescription<DivisionsModalController>& type) {
    using C = DivisionsModalController;
    type.name("DivisionsModalController")
        .base<StandingsResultScreen>()
        .field("divisions", &C::divisions, required)
        .field("changeLabel", &C::changeLabel, required);
}

void DivisionsModalController::afterLoad() {
    StandingsResultScreen::afterLoad();
    // The new division is the one marked in the list; the previous one matters only for the label.
    divisions->show(loadData<DivisionChangeLoadData>().newDivisionId);
    showChange(*this, *changeLabel);
}

void DivisionStandingsController::describe(TypeDescription<DivisionStandingsController>& type) {
    type.name("DivisionStandingsController")
        .base<UIScreen>()
        .field("divisions", &DivisionStandingsController::divisions, required);
}

void DivisionStandingsController::afterLoad() {
    UIScreen::afterLoad();
    // value() throws when there is no current league, so this screen may only be opened while the
    // player is in one.
    divisions->show(currentUser()->leagueUserData->currentLeague.value().divisionId);
}
