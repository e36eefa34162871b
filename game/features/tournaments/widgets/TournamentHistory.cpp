#include "game/features/tournaments/widgets/TournamentHistory.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/LocalDateTime.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/text/LocManager.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/WebImage.h"

using Badge = UserSummary::TournamentBadge;
using History = TournamentHistoryController;

namespace {

constexpr int divisionCount = static_cast<int>(DivisionType::TourPro) + 1;

struct TournamentBadgeHeaderModel : LazyGeneralItemModel {
    explicit TournamentBadgeHeaderModel(std::string name)
        : LazyGeneralItemModel("BadgeHeaderTemplate"), headerName(std::move(name)) {}
    std::string headerName;
};

struct TournamentBadgeModel : LazyGeneralItemModel {
    TournamentBadgeModel() : LazyGeneralItemModel("BadgeItemTemplate") {}
    std::vector<Badge> tournamentBadges;
};

void addSection(std::vector<std::shared_ptr<SimpleBaseModel>>& rows, const char* titleKey,
                const std::vector<Badge>& badges) {
    if (!badges.empty()) rows.push_back(std::make_shared<TournamentBadgeHeaderModel>(localized(titleKey)));
    std::shared_ptr<TournamentBadgeModel> row;
    for (const Badge& badge : badges) {
        if (!row || row->tournamentBadges.size() == History::NUMBER_OF_BADGES_PER_ROW)
            rows.push_back(row = std::make_shared<TournamentBadgeModel>());
        row->tournamentBadges.push_back(badge);
    }
}

}  // namespace

// ---- the section ----

void TournamentHistoryController::describe(TypeDescription<TournamentHistoryController>& type) {
    type.name("TournamentHistoryController")
        .base<Component>()
        .field("divisionSectionLabel", &History::divisionSectionLabel, required)
        .field("divisionLogo", &History::divisionLogo, required)
        .field("adapter", &History::adapter, required)
        .field("looks", &History::looks, required)
        .operation("gotoNextDivisionSection", &History::gotoNextDivisionSection)
        .operation("gotoPreviousDivisionSection", &History::gotoPreviousDivisionSection);
}

void TournamentHistoryController::setData(std::shared_ptr<const UserSummary> summary) {
    userSummary = std::move(summary);
    division = TournamentUIUtil::tournamentService().getMaxEligibleDivision();
    updateUI();
}

void TournamentHistoryController::turnBy(int divisions) {
    division = static_cast<DivisionType>((static_cast<int>(division) + divisions + divisionCount) % divisionCount);
    updateUI();
}

void TournamentHistoryController::updateUI() {
    divisionSectionLabel->setText(toUpper(divisionName(division)));
    showDivisionLogo(*divisionLogo, division);
    if (!userSummary) return;
    std::vector<Badge> top = getOrDefault(userSummary->tournamentStats.topBadges, division);
    std::vector<Badge> recent = getOrDefault(userSummary->tournamentStats.recentBadges, division);
    std::ranges::stable_sort(top, {}, &Badge::rank);
    std::ranges::stable_sort(recent, std::greater(), &Badge::dateAwarded);
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    addSection(rows, "tournaments.top-badges", top);
    addSection(rows, "tournaments.most-recent-badges", recent);
    adapter->data.ResetItems(rows);
    looks->show("empty", rows.empty());
}

// ---- its rows ----

void TournamentBadgeHeaderItemController::describe(TypeDescription<TournamentBadgeHeaderItemController>& type) {
    type.name("TournamentBadgeHeaderItemController")
        .base<Component>()
        .field("headerTitle", &TournamentBadgeHeaderItemController::headerTitle, required);
}

void TournamentBadgeHeaderItemController::setData(LazyGeneralItemModel& model) {
    headerTitle->setText(dynamic_cast<TournamentBadgeHeaderModel&>(model).headerName);
}

void TournamentBadgeItemController::describe(TypeDescription<TournamentBadgeItemController>& type) {
    type.name("TournamentBadgeItemController")
        .base<Component>()
        .field("badges", &TournamentBadgeItemController::badges, required);
}

void TournamentBadgeItemController::setData(LazyGeneralItemModel& model) {
    const std::vector<Badge>& earned = dynamic_cast<TournamentBadgeModel&>(model).tournamentBadges;
    for (std::size_t place = 0; place < badges.size(); ++place) {
        badges[place]->object().setActive(place < earned.size());
        if (place < earned.size()) badges[place]->setData(earned[place]).done();
    }
}

// ---- one badge ----

void TournamentBadgeController::describe(TypeDescription<TournamentBadgeController>& type) {
    using C = TournamentBadgeController;
    type.name("TournamentBadgeController")
        .base<Component>()
        .field("image", &C::image, required)
        .field("rank", &C::rank, required)
        .field("looks", &C::looks, required)
        .operation("onClicked", &C::onClicked);
}

Promise<> TournamentBadgeController::setData(const Badge& badge) {
    tournamentBadge = badge;
    rank->setText(TournamentUIUtil::raisedOrdinal(badge.rank));
    for (int place = 0; const char* const medal : {"first", "second", "third"})
        looks->show(medal, badge.rank == ++place);
    return TournamentUIUtil::setTournamentLogoAndBackgroundImages(getTournamentImage(badge.imageUrl, "badge"),
                                                                  image.get(), nullptr);
}

void TournamentBadgeController::onClicked() { openModal(TemplatePaths::TournamentBadgeInfoModal, tournamentBadge); }

void TournamentBadgeInfoModalController::describe(TypeDescription<TournamentBadgeInfoModalController>& type) {
    using C = TournamentBadgeInfoModalController;
    type.name("TournamentBadgeInfoModalController")
        .base<UIScreen>()
        .field("tournamentBadgeController", &C::tournamentBadgeController, required)
        .field("badgeTitle", &C::badgeTitle, required)
        .field("division", &C::division, required)
        .field("divisionLogo", &C::divisionLogo, required)
        .field("dateAwarded", &C::dateAwarded, required)
        .field("rank", &C::rank, required)
        .field("score", &C::score, required);
}

void TournamentBadgeInfoModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    addLoadDependency(tournamentBadgeController->setData(loadData<Badge>()));
    UIScreen::beginLoad(std::move(loadPromise), std::move(data), std::move(restoreState));
}

void TournamentBadgeInfoModalController::afterLoad() {
    UIScreen::afterLoad();
    const Badge& badge = loadData<Badge>();
    badgeTitle->setText(localized("tournaments.badge-title", {{"division", divisionName(badge.division)}}));
    division->setText(toUpper(divisionName(badge.division)));
    showDivisionLogo(*divisionLogo, badge.division);
    rank->setText(TournamentUIUtil::raisedOrdinal(badge.rank));
    score->setText(localizedNumber(badge.score));
    dateAwarded->setText(Culture::device().shortDate(LocalDateTime::at(badge.dateAwarded).date));
}
