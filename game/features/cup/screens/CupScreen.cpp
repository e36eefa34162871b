/*
 * Shows one player's cups as expandable rows under three tabs, and fills the two modals reached
 * from there. Loading gathers the cup entries and the player's summary first; afterLoad then
 * computes the header and builds the rows from those fields. The chosen standing travels as a
 * CorvaneCupType and is turned into a tab index and back by one pair of helpers, which the screen
 * and the leaders modal share. Each modal receives a LoadData built from the screen's fields at
 * the moment it is opened, and fetches its own figures by the cup's id.
 */
#include "game/features/cup/screens/CupScreen.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/cup/api/CorvaneCupServiceApi.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/leaderboards/widgets/LeaderboardRow.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/lists/Tabs.h"
#include "game/ui/widgets/CurrencyTexts.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"

using namespace CorvaneCupUtils;
using enum CorvaneCupType;

namespace {

// Must stay the inverse of tabOf: BATTLE gives tab 1, and typeOfTab[1] is BATTLE. If one changes
// without the other, a tab shows another tab's standing.
constexpr CorvaneCupType typeOfTab[] = {OVERALL, BATTLE, TOURNAMENT};

int tabOf(CorvaneCupType type) { return type == BATTLE ? 1 : type == TOURNAMENT ? 2 : 0; }

// The leaders, and then those around the player who aren't among them.
LeaderboardList::Rows leadersOf(const CorvaneCupLeaderboard& board, CorvaneCupType type, const std::string& userId) {
    using Entry = CorvaneCupLeaderboard::Entry;
    LeaderboardList::Rows rows;
    // The rank and score come in as pointers to members, so one body serves all three standings.
    // They must belong to the same standing as the two lists passed with them. A missing value is
    // shown as 0.
    const auto fill = [&](const std::vector<Entry>& top, const std::vector<Entry>& local, auto rank, auto score) {
        const auto add = [&](const Entry& entry) {
            rows.push_back(LeaderboardItemData::of((entry.*rank).value_or(0), entry.userId, (entry.*score).value_or(0),
                                                   LeaderboardItemData::Unit::cupPoints));
            rows.back()->isUserRow = entry.userId == userId;
        };
        std::ranges::for_each(top, add);
        // The local list may overlap the leaders, so the limit is fixed once, before any local row
        // is added. With leaders ranked 1 to 50 and locals ranked 48 to 53, it is 50, and just 51,
        // 52 and 53 follow. With no leaders it is 0, so each local with a positive rank is added.
        const int lastOfTop = rows.empty() ? 0 : rows.back()->rank;
        // An empty optional compares as less than any number, so a local entry without a rank is
        // left out.
        for (const Entry& entry : local)
            if (entry.*rank > lastOfTop) add(entry);
    };
    if (type == BATTLE)
        fill(board.topBattlePlayers, board.userLocalBattlePlayers, &Entry::battleRank, &Entry::battleScore);
    else if (type == TOURNAMENT)
        fill(board.topTournamentPlayers, board.userLocalTournamentPlayers, &Entry::tournamentRank,
             &Entry::tournamentScore);
    else
        fill(board.topCorvaneCupPlayers, board.userLocalCorvaneCupPlayers, &Entry::corvaneCupRank,
             &Entry::corvaneCupScore);
    return rows;
}

std::string wordsFor(const CorvaneCupRewardItem& reward) {
    // Each part before the last ends with a comma and a space, and the case phrase always closes
    // the text, so no separator is left dangling whichever parts are absent.
    std::string words = localized("corvaneCup.up-to") + " ";
    for (const auto& [id, count] : reward.cueBalls) {
        const auto ball = service<InventoryServiceApi>().getCueBallProgressionItem(id);
        const std::string number = std::to_string(count);
        // A ball that the inventory doesn't know is still counted, under the general word for cue
        // balls instead of its name.
        words += ball ? localized("corvaneCup.reward-cue-balls", {{"count", number}, {"name", ball->getName()}})
                      : number + " " + localized("base.cueBalls");
        words += ", ";
    }
    // A currency of 0 is dropped: with 5 premium and 0 virtual, just the premium amount is
    // written.
    for (const auto& [amount, currency] :
         {std::pair{reward.premiumCurrency, CurrencyType::Premium}, {reward.virtualCurrency, CurrencyType::Virtual}})
        if (amount > 0) words += localizedNumber(amount) + getSpriteTagByCurrencyType(currency) + ", ";
    return words + localized("corvaneCup.reward-case", {{"tour", std::to_string(reward.cueTier)},
                                                        {"case", BagTypeUtil::getBagTypeDisplayName(reward.cueBagType)}});
}

// Invented figures for the example on the rules page, which therefore needs no cup of the player's
// own.
CorvaneCupEntry sampleCup() {
    CorvaneCupEntry cup;
    cup.bracket = CorvaneCupBracket::SILVER;
    cup.corvaneCupRank = 1;
    cup.corvaneCupScore = 1856;
    cup.tournamentRank = 3;
    cup.tournamentScore = 942;
    cup.battleRank = 10;
    cup.battleScore = 816;
    return cup;
}

}  // namespace

void CorvaneCupPlayerView::describe(TypeDescription<CorvaneCupPlayerView>& type) {
    using C = CorvaneCupPlayerView;
    type.name("CorvaneCupPlayerView")
        .base<Component>()
        .field("trophyCountLabel", &C::trophyCountLabel, required)
        .field("divisionLabel", &C::divisionLabel, required)
        .field("cupLevelLabel", &C::cupLevelLabel, required)
        .field("divisionIcon", &C::divisionIcon, required)
        .field("cupBracketIcon", &C::cupBracketIcon, required);
}

void CorvaneCupPlayerView::setData(const UserSummary* summary, std::optional<CorvaneCupBracket> bracket) {
    const LeagueServiceApi& leagues = service<LeagueServiceApi>();
    // Without a summary the view falls back to division 1 and no trophies, so it can be filled
    // even when the player couldn't be fetched.
    const LeagueServiceApi::Division division = leagues.getDivisionById(summary ? summary->division : 1);
    trophyCountLabel->setText(localizedNumber(summary ? summary->getAllTourTrophies() : 0));
    // If the id matches no division, the name becomes question marks while the icon falls back to
    // division 1.
    divisionLabel->setText(division ? division->getDivisionName() : "????");
    divisionIcon->setSprite(leagues.getDivisionSprite(division ? division->id : 1));
    cupBracketIcon->setSprite(determineCorvaneCupBracketBadgeSprite(bracket));
    const std::string level = bracket ? CorvaneCupEntry::localizedBracketName(*bracket) : "--";
    cupLevelLabel->setText(localized("corvaneCup.level", {{"level", level}}));
}

// ---- the screen ----

void CorvaneCupScreenController::describe(TypeDescription<CorvaneCupScreenController>& type) {
    using C = CorvaneCupScreenController;
    type.name("CorvaneCupScreenController")
        .base<UIScreen>()
        .field("profilePic", &C::profilePic, required)
        .field("player", &C::player, required)
        .field("userNameLabel", &C::userNameLabel, required)
        .field("dateStartedLabel", &C::dateStartedLabel, required)
        .field("totalCupsLabel", &C::totalCupsLabel, required)
        .field("bestFinishLabel", &C::bestFinishLabel, required)
        .field("averageFinishLabel", &C::averageFinishLabel, required)
        .field("tabs", &C::tabs, required)
        .field("list", &C::list, required)
        .field("itemTemplate", &C::itemTemplate, required)
        .operation("openRules", &C::openRules)
        .operation("openRewards", &C::openRewards);
}

void CorvaneCupScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Set before anything else, because the choice of entries below and fetchPlayer both read it.
    userId = loadData<CorvaneCupLoadData>().userId;
    // The user's own cups are already at hand in his user object, so they are there even if the
    // fetch fails. Another player's cups come with his summary in fetchPlayer.
    if (userId == currentUser()->id)
        corvaneCupEntries = currentUser()->corvaneCupUserData->combineActiveAndCompletedEntries(TimeUtil::now());
    // Added before the base class begins to load, so that the fetch is already among the things to
    // wait for.
    addLoadDependency(fetchPlayer().toPromise());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

// The try block spans the whole coroutine, so an Exception from either request ends it normally
// instead of failing the load. What was set before the failure stays: if the social info fails,
// userSummary remains null and another player's list of cups remains empty.
Task<> CorvaneCupScreenController::fetchPlayer() try {
    // Requested before the wait for the social info and awaited after it, so the second request
    // needn't wait for the first to end.
    const auto summary = service<UserServiceApi>().getUserSummary(userId);
    const auto info = co_await UserInfoManager::instance()->getSocialUserInfoData(userId);
    // The screen may have gone during the wait, and the lines below touch its widgets.
    if (!isAlive()) co_return;
    // The name is the player's own text, so it is escaped to keep it from being read as markup.
    userNameLabel->setText(Text::escape(info->name));
    profilePic->setUserAndImage(*info).done();
    userSummary = co_await summary;
    // For the user himself the entries from beginLoad are kept, since they were combined from his
    // active and completed cups.
    if (userSummary && userId != currentUser()->id)
        corvaneCupEntries = CorvaneCupEntry::filtered(userSummary->corvaneCupEntries, TimeUtil::now());
} catch (const Exception&) {
    // The screen shows what it knows without them.
}

void CorvaneCupScreenController::afterLoad() {
    if (auto* const table = CustomTablesSceneManager::instance()) table->onlyBackground();
    UIScreen::afterLoad();
    updateHeader();
    getComponent<Looks>()->show("empty", corvaneCupEntries.empty());
    // Passing openRow keeps the same cup open when the tab changes: with the third row open under
    // one standing, the third row opens under the next.
    tabs->onTabSelected.add(whileLoaded(),
                            [this](int tab, UISelectableBase&) { openCorvaneCupItem(typeOfTab[tab], openRow); });
    using View = CorvaneCupLoadData::View;
    const View start = loadData<CorvaneCupLoadData>().startOnView;
    // Any view other than these two starts on the overall standing, with the newest cup open.
    openCorvaneCupItem(start == View::ROYALE ? BATTLE : start == View::TOURNAMENT ? TOURNAMENT : OVERALL, 0);
}

void CorvaneCupScreenController::updateHeader() {
    const CorvaneCupPlayerStats stats = getPlayerStats(corvaneCupEntries);
    player->setData(userSummary.get(), stats.bracket);
    // The entries run from newest to oldest, so the last one holds the date of the player's first
    // listed cup.
    dateStartedLabel->setText(corvaneCupEntries.empty() ? "--" : cupDateText(corvaneCupEntries.back().startDate));
    totalCupsLabel->setText(localizedNumber(stats.totalCups.value_or(0)));
    bestFinishLabel->setText(localizedNumber(stats.bestFinish.value_or(0)));
    // Two decimals are always shown, so an average of 2.5 reads 2.50; without an average it is
    // 0.00.
    averageFinishLabel->setText(formatText("{0:N2}", stats.avgFinish.value_or(0)));
}

void CorvaneCupScreenController::openCorvaneCupItem(CorvaneCupType type, int index) {
    tabs->setSelected(tabOf(type));
    // The member is emptied before the old rows are destroyed, so it holds no row that is being
    // taken down.
    for (const Ref<CorvaneCupItem>& row : std::exchange(rows, {})) destroy(&row->object());
    // All rows are built before one is expanded, because onRowExpanded looks up its row by index
    // and collapses the others.
    for (int each = 0; each < std::ssize(corvaneCupEntries); ++each) addRow(type, each);
    // An index past the end opens nothing, which also covers a player without cups. The expansion
    // isn't awaited; the row reports through onExpanded.
    if (index < std::ssize(rows)) rows[index]->expand().forget();
}

// A button of the tab's own standing opens its leaders; any other leads to its tab.
void CorvaneCupScreenController::addRow(CorvaneCupType type, int index) {
    const CorvaneCupEntry& entry = corvaneCupEntries[index];
    // The callback outlives this call, so it takes the id by value rather than holding on to
    // entry. It keeps the index too, so that a change of standing leads to the same cup.
    const auto onButton = [this, type, index, id = entry.corvaneCupInstanceId](CorvaneCupType pressed) {
        if (pressed != type) return openCorvaneCupItem(pressed, index);
        openModal(TemplatePaths::CorvaneCupLeaderboardModal,
                  CorvaneCupLeadersModalController::LoadData{type, id, userId});
    };
    // The next entry is the cup before this one in time. Of three cups, row 0 is compared with
    // entry 1 and row 1 with entry 2, while row 2 has nothing to compare with and gets 0.
    const bool hasPrevious = index + 1 < std::ssize(corvaneCupEntries);
    CorvaneCupItem& row = *instantiate(itemTemplate, &list->content->object())->getComponent<CorvaneCupItem>();
    row.setData({userId, entry, hasPrevious ? placeIn(corvaneCupEntries[index + 1], type).rank : 0, type, onButton});
    row.onExpanded.add(*this, [this, index] { onRowExpanded(index); });
    // Rows are appended in the order of the entries, so a row's position here equals the index its
    // callbacks captured.
    rows.emplace_back(&row);
}

// Runs twice for one opening, when the row begins to load and again once it is open. The second
// run scrolls to the place that fits the filled row.
void CorvaneCupScreenController::onRowExpanded(int index) {
    openRow = index;
    // Keeps at most one row open. The row itself is skipped, or it would be closed by its own
    // opening.
    for (const Ref<CorvaneCupItem>& row : rows)
        if (row != rows[index]) row->collapse();
    // Handed over as a function rather than a number, so the target can be worked out from where
    // the rows then stand. If the row is gone by then, the answer is the present scroll position,
    // which means no movement.
    const auto top = [this, row = rows[index], first = rows.front()] {
        if (!row) return list->scrolled().y;
        const auto edge = [](const Ref<CorvaneCupItem>& item) {
            const RectTransform& rect = *item->getComponent<RectTransform>();
            return rect.localPosition().y + rect.rect().max().y;
        };
        // Heights grow upwards, so the first row's top edge minus this row's is the distance down
        // the list. With edges at 0 and -240 and a fading edge of 20, the target is 220. For the
        // first row it would be -20, which the clamp raises to 0.
        return std::clamp(edge(first) - edge(row) - list->fadingEdge, 0.f, list->range().y);
    };
    list->glideTo(top, 0.3f);
}

void CorvaneCupScreenController::openRulesAndRewards(bool onRules) {
    CorvaneCupRulesAndRewardsController::LoadData data{userSummary, {}, {}, onRules};
    // The newest cup decides which rewards are listed. Without cups the id stays empty, and the
    // modal then shows that there are none.
    if (!corvaneCupEntries.empty()) {
        data.corvaneCupId = corvaneCupEntries.front().corvaneCupId;
        data.bracket = corvaneCupEntries.front().bracket;
    }
    openModal(TemplatePaths::CorvaneCupRuleAndRewardsModal, data);
}

// ---- the leaders ----

void CorvaneCupLeadersModalController::describe(TypeDescription<CorvaneCupLeadersModalController>& type) {
    using C = CorvaneCupLeadersModalController;
    type.name("CorvaneCupLeadersModalController")
        .base<UIScreen>()
        .field("tabs", &C::tabs, required)
        .field("list", &C::list, required);
}

void CorvaneCupLeadersModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    const LoadData& given = loadData<LoadData>();
    // The board for all three standings is fetched once, and the tabs just pick from it. On
    // failure the leaderboard stays empty, so the later steps still run but yield no rows.
    addLoadDependency(service<CorvaneCupServiceApi>()
                          .getCorvaneCupLeaderboard(given.corvaneCupInstanceId, given.userId)
                          .then(
                              *this, [this](const CorvaneCupLeaderboard& board) { leaderboard = board; },
                              [this] { getComponent<Looks>()->add("failed"); }));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void CorvaneCupLeadersModalController::afterLoad() {
    UIScreen::afterLoad();
    // The menu event is posted here and not in selectTab, because selectTab is also called
    // directly below for the standing the modal opens on.
    tabs->onTabSelected.add(whileLoaded(), [this](int tab, UISelectableBase&) {
        postEnterMenu(AnalyticsWord::CORVANE_CUP, enumName(typeOfTab[tab]));
        selectTab(typeOfTab[tab]);
    });
    selectTab(loadData<LoadData>().type);
}

void CorvaneCupLeadersModalController::selectTab(CorvaneCupType type) {
    // The rows are built afresh from the stored board at each change of tab, and the given user's
    // own row is marked in them.
    const LeaderboardList::Rows rows = leadersOf(leaderboard, type, loadData<LoadData>().userId);
    tabs->setSelected(tabOf(type));
    getComponent<Looks>()->show("empty", rows.empty());
    list->setData(rows);
}

// ---- rules and rewards ----

void CorvaneCupRewardController::describe(TypeDescription<CorvaneCupRewardController>& type) {
    type.name("CorvaneCupRewardController")
        .base<Component>()
        .field("itemTemplate", &CorvaneCupRewardController::itemTemplate, required);
}

void CorvaneCupRewardController::setData(const OrderedMap<CorvaneCupBracket, CorvaneCupRewardItem>& topCupRewards) {
    using enum CorvaneCupBracket;
    // The order is spelled out so that the best bracket comes first whatever the order of the map.
    // A bracket without a reward gets no row. Rows are added and none are removed, so a second
    // call would list them twice.
    for (const CorvaneCupBracket bracket : {GOLD, SILVER, BRONZE, TIN}) {
        if (const CorvaneCupRewardItem* const reward = topCupRewards.find(bracket))
            instantiate(itemTemplate, &object())
                ->getComponent<CorvaneCupRewardItemController>()
                ->setData(bracket, *reward);
    }
}

void CorvaneCupRewardItemController::describe(TypeDescription<CorvaneCupRewardItemController>& type) {
    using C = CorvaneCupRewardItemController;
    type.name("CorvaneCupRewardItemController")
        .base<Component>()
        .field("header", &C::header, required)
        .field("body", &C::body, required)
        .field("medal", &C::medal, required);
}

void CorvaneCupRewardItemController::setData(CorvaneCupBracket bracket, const CorvaneCupRewardItem& reward) {
    const std::string metal = CorvaneCupEntry::localizedBracketName(bracket);
    header->setText(localized("corvaneCup.bracket-rewards", {{"bracket", metal}}));
    body->setText(wordsFor(reward));
    medal->setSprite(determineCorvaneCupBadgeSprite(1, bracket));
}

void CorvaneCupRulesAndRewardsController::describe(TypeDescription<CorvaneCupRulesAndRewardsController>& type) {
    using C = CorvaneCupRulesAndRewardsController;
    type.name("CorvaneCupRulesAndRewardsController")
        .base<UIScreen>()
        .field("tabs", &C::tabs, required)
        .field("player", &C::player, required)
        .field("sample", &C::sample, required)
        .field("overallRewards", &C::overallRewards, required)
        .field("tournamentRewards", &C::tournamentRewards, required)
        .field("battleRewards", &C::battleRewards, required);
}

void CorvaneCupRulesAndRewardsController::afterLoad() {
    UIScreen::afterLoad();
    const LoadData& given = loadData<LoadData>();
    player->setData(given.userSummary.get(), given.bracket);
    // The sample has no user id, no earlier rank and no button action, since it stands for
    // nobody's cup.
    sample->setData({"", sampleCup(), 0, OVERALL, {}}).forget();
    tabs->onTabSelected.add(whileLoaded(), [this](int tab, UISelectableBase&) { showPage(tab); });
    // Page 0 holds the rules and page 1 the rewards. It is chosen before the rewards are
    // requested, so the rules can be read while those are on their way.
    showPage(given.openRules ? 0 : 1);

    const auto showNone = [this] { getComponent<Looks>()->add("none"); };
    // Without a cup there is nothing to ask for. A failed request ends in the same look.
    if (given.corvaneCupId.empty()) return showNone();
    const auto showRewards = [this](const CorvaneCupRewardSummary& summary) {
        overallRewards->setData(summary.topCorvaneCupRewards);
        tournamentRewards->setData(summary.topTournamentCupRewards);
        battleRewards->setData(summary.topBattleCupRewards);
    };
    service<CorvaneCupServiceApi>().getCorvaneCupRewardSummary(given.corvaneCupId).done(*this, showRewards, showNone);
}

void CorvaneCupRulesAndRewardsController::showPage(int page) {
    tabs->setSelected(page);
    // Any page other than 1 hides the rewards.
    getComponent<Looks>()->show("rewards", page == 1);
}
