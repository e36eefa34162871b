/*
 * Fills two screens: the prizes by division of one battle, and the all-time leaders. The first
 * picks a battle from each schedule that arrives, fetches its prizes and redraws the list whenever
 * another tab is chosen. The second loads the board once, merges its two parts into rows, and
 * shows them after the names have been fetched. Both check after a wait that they are still alive
 * before they touch their widgets.
 */
#include "game/features/battles/screens/BattleInfoModals.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/tournaments/widgets/EventRanking.h"
#include "game/features/tournaments/widgets/TournamentRewardsList.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/UserInfoManager.h"

using BattleUIUtil::battleService;
using Leaders = BattleLeadersModalController;
using Modal = BattleRulesRewardsModalController;

namespace {

// Carries one entry of the board to its row, together with the name of the template that the row
// is made from. BattleLeadersListItem::setData casts back to this type.
struct BattleLeadersListItemData : LazyGeneralItemModel {
    explicit BattleLeadersListItemData(BattleLeaderboardEntry leader)
        : LazyGeneralItemModel("ui_pool_royale_leadersListItem"), leader(std::move(leader)) {}
    BattleLeaderboardEntry leader;
};

// One that he is in, or else the next.
std::shared_ptr<BattleInfo> battleToShow(const BattleDivision::Battles& schedule) {
    // Two passes, so that a battle he is in wins even when an open one stands before it in the
    // schedule.
    for (const auto& battle : schedule)
        if (battleService().getActiveUserBattleEntry(battle->id)) return battle;
    for (const auto& battle : schedule)
        if (battle->config->isPending() || battle->config->isOpenJoinable()) return battle;
    // With null no prizes are fetched, and the screen keeps the battle it had, if any.
    return nullptr;
}

}  // namespace

// ---- rules and prizes ----

void BattleRulesRewardsModalController::describe(TypeDescription<BattleRulesRewardsModalController>& type) {
    type.name("BattleRulesRewardsModalController")
        .base<UIScreen>()
        .field("looks", &Modal::looks, required)
        .field("tabsContainer", &Modal::tabsContainer, required)
        .field("rewardsList", &Modal::rewardsList, required);
}

void BattleRulesRewardsModalController::afterLoad() {
    UIScreen::afterLoad();
    // The division asked for is only a wish: takeSchedule replaces it if the battle shown doesn't
    // have it.
    if (const auto* const asked = optionalLoadData<DivisionType>()) selectedDivision = *asked;
    tabsContainer->onSelected.add(whileLoaded(), [this](DivisionType type) {
        selectedDivision = type;
        showPrizes();
    });
    subscribe<BattleScheduleUpdatedEvent>([this](const auto& event) { takeSchedule(event.scheduledBattles).forget(); });
}

// Without the prizes the rules still show.
Task<> BattleRulesRewardsModalController::takeSchedule(BattleDivision::Battles schedule) {
    // battle is assigned only when the fetch succeeds, so after a failure the prizes of an earlier
    // schedule stay in place. With none, the noRewards look is shown.
    try {
        if (const auto shown = battleToShow(schedule))
            battle = co_await battleService().getBattleRewardsAndUpdateConfigIfNeeded(shown->id);
    } catch (const Exception&) {
    }
    if (!isAlive()) co_return;
    const bool hasRewards = battle && battle->hasRewardsDefined();
    looks->show("noRewards", !hasRewards);
    if (!hasRewards) co_return;
    // Comes before the tabs and prizes, since both need a division that this battle really has.
    if (!BattleDivision::of(battle, selectedDivision)) selectedDivision = battle->divisions.front()->divisionType;
    tabsContainer->show(battle->divisions, selectedDivision);
    showPrizes();
}

// Reads only what is already stored, so changing the tab needs no new request.
void BattleRulesRewardsModalController::showPrizes() {
    const auto event = BattleDivision::of(battle, selectedDivision);
    if (!event) return;
    TournamentRewardsListItemData row;
    row.gameType = GameType::BATTLE;
    row.selectedDivision = selectedDivision;
    row.maxParticipants = event->division->maxParticipants;
    row.guildPointsEnabled = true;
    // The multiplier is the number of stages: a division with three stages gives 3.
    row.guildPointsMultiplier = static_cast<float>(event->division->stages.size());
    row.infoParent = &object();
    TournamentRewardsListItem::clearTooltip();
    // The row filled above is the pattern from which forEachRank makes the list for the ranks of
    // the preview.
    rewardsList->setData(row.forEachRank(event->division->rewardPreview));
}

// ---- the leaders ----

void BattleLeadersListItem::describe(TypeDescription<BattleLeadersListItem>& type) {
    type.name("BattleLeadersListItem")
        .base<Component>()
        .field("player", &BattleLeadersListItem::player, required)
        .field("coinField", &BattleLeadersListItem::coinField, required);
}

void BattleLeadersListItem::setData(LazyGeneralItemModel& model) {
    // The cast is to a reference, so a model of another type throws std::bad_cast instead of
    // giving null.
    const BattleLeaderboardEntry& leader = dynamic_cast<BattleLeadersListItemData&>(model).leader;
    player->show(leader.userId, leader.rank);
    coinField->setText(localizedNumber(leader.coinsEarned));
}

void BattleLeadersModalController::describe(TypeDescription<BattleLeadersModalController>& type) {
    type.name("BattleLeadersModalController")
        .base<UIScreen>()
        .field("looks", &Leaders::looks, required)
        .field("list", &Leaders::list, required);
}

void BattleLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    fetchLeaders().forget();
}

// The top, and below it those around him who aren't in it.
Task<> BattleLeadersModalController::fetchLeaders() try {
    const BattleLeaderboardResult board = co_await battleService().getLeaderboard(LeaderboardSpan::ALL_TIME);
    if (!isAlive()) co_return;
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    std::vector<std::string> players;
    // ownRow stays 0 if he isn't on the board, and the list then opens at its top.
    int lastRank = 0, ownRow = 0;
    // The top has to come first, because lastRank, which it leaves behind, decides what is taken
    // from the entries around him.
    for (const auto* const part : {&board.topEntries, &board.userLocalEntries}) {
        for (const BattleLeaderboardEntry& leader : *part) {
            // Drops what the top has already shown: if that ends at rank 50 and his surroundings
            // are 49, 50 and 51, only 51 is added.
            if (part == &board.userLocalEntries && leader.rank <= lastRank) continue;
            lastRank = std::max(lastRank, leader.rank);
            // Read before the push, when the size of the list is the index that this row is about
            // to get.
            if (leader.userId == currentUser()->id) ownRow = static_cast<int>(rows.size());
            rows.push_back(std::make_shared<BattleLeadersListItemData>(leader));
            players.push_back(leader.userId);
        }
    }
    // The rows are handed over only after this wait, so the names have been asked for before a row
    // is drawn.
    co_await UserInfoManager::fetchNames(std::move(players));
    if (!isAlive()) co_return;
    looks->add("listed");
    list->data.ResetItems(rows);
    scrollToRow(*list, ownRow);
} catch (const Exception&) {
    // A failure of either request ends here, possibly after the screen has been closed, hence the
    // check.
    if (isAlive()) looks->add("failed");
}
