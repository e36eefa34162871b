/*
 * Builds the division list of a season and the modal with one division's prizes. setData walks the
 * groups from the best down and makes rows that carry the first prize for show and the whole set
 * for later. GuildDivisionItem draws such a row and, on a press, passes the set to
 * GuildRewardModalController, which lists a row per place. Row widgets cast their model to the
 * type they expect, so the prefab name given to a model must belong to the matching widget.
 */
#include "game/features/guilds/screens/GuildDivisionController.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/RewardUtil.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"

using namespace GuildUtils;

namespace {

// Both ends belong to the group, and best is the higher number.
struct DivisionGroup {
    const char* name;
    int best, worst;
};
// The ranges run from 14 to 1 without gap or overlap, so each division is visited once; the top
// one must agree with MAX_DIVISIONS. The name becomes part of a text key, as in
// guilds.league-division-pro-title.
constexpr DivisionGroup groups[] = {{"corvane", 14, 14}, {"tourpro", 13, 11}, {"pro", 10, 8},
                                    {"veteran", 7, 5},   {"rookie", 4, 2},    {"amateur", 1, 1}};

struct GuildDivisionHeaderItemData : LazyGeneralItemModel {
    explicit GuildDivisionHeaderItemData(std::string name)
        : LazyGeneralItemModel("ui_clubs_item_division_title"), name(std::move(name)) {}
    std::string name;
};

struct GuildRewardItemData : LazyGeneralItemModel {
    explicit GuildRewardItemData(GuildSeasonRewardDefn prize)
        : LazyGeneralItemModel("ui_pool_club_rewards_item"), guildSeasonRewardDefn(std::move(prize)) {}
    GuildSeasonRewardDefn guildSeasonRewardDefn;
};

// None where the first place wins nothing.
std::shared_ptr<GuildDivisionItemData> divisionRow(const GuildLeagueSeason& season, int division) {
    const auto* const prizes = season.guildSeasonRewardDefn.find(division);
    if (!prizes || !prizes->contains(1)) return nullptr;
    const bool isBest = division == GuildDivisionController::MAX_DIVISIONS;
    const auto row =
        std::make_shared<GuildDivisionItemData>(isBest ? "ui_clubs_item_division_corvane" : "ui_clubs_item_division");
    row->guildSeasonRewardDefn = prizes->at(1);
    row->guildSeasonRewardDefns = *prizes;
    return row;
}

// The case comes last. Club points are worth nothing to a player without a club.
DisplayRewards rewardsOf(const GuildSeasonRewardDefn& prize) {
    // A copy, so clearing the club points below leaves the prize itself untouched; a prize without
    // a reward starts from an empty one.
    RewardInstance amounts = prize.reward.value_or(RewardInstance());
    if (activeGuildId().empty()) amounts.guildPoints = 0;
    DisplayRewards rewards = RewardUtil::GetRewards(amounts);
    if (!prize.rewardId.empty()) {
        // A reward id that yields no bag type is still shown, as platinum.
        const BagType type = RewardUtil::nullableBagTypeFromRewardId(prize.rewardId).value_or(BagType::platinum);
        rewards.push_back(std::make_shared<CaseReward>(prize.rewardId, type));
    }
    return rewards;
}

}  // namespace

// ---- the tab ----

void GuildDivisionController::describe(TypeDescription<GuildDivisionController>& type) {
    type.name("GuildDivisionController")
        .base<Component>()
        .field("adapter", &GuildDivisionController::adapter, required);
}

Task<> GuildDivisionController::setData(std::string guildLeagueSeasonId) {
    // Two waits follow, and after each the request is checked again, so that an answer overtaken
    // by a newer call doesn't fill the list.
    const int request = newest.begin();
    const GuildServiceApi::Info info = co_await getActiveGuildInfo();
    newest.require(*this, request);
    const int ownDivision = seasonOf(*info, guildLeagueSeasonId).division;
    const GuildServiceApi::Season season = co_await guildService().getGuildLeagueSeason(guildLeagueSeasonId);
    newest.require(*this, request);

    std::vector<std::shared_ptr<LazyGeneralItemModel>> rows;
    std::optional<int> ownRow;
    for (const auto& [name, best, worst] : groups) {
        bool hasHeader = false;
        for (int division = best; division >= worst; --division) {
            const auto row = divisionRow(*season, division);
            if (!row) continue;
            // The title waits for the group's first division with a prize, so a group without
            // prizes leaves no bare title.
            if (!std::exchange(hasHeader, true)) {
                rows.push_back(std::make_shared<GuildDivisionHeaderItemData>(
                    localized("guilds.league-division-" + std::string(name) + "-title")));
            }
            row->highlight = division == ownDivision;
            // The size before the push is the index this row will get. With prizes in 14 and 13
            // the rows are title, 14, title, 13: for division 13 the size is 3.
            if (row->highlight) ownRow = static_cast<int>(rows.size());
            rows.push_back(row);
        }
    }
    adapter->data.ResetItems(rows);
    // Without a row of his own the list opens at its last one, the lowest division with a first
    // prize.
    adapter->ScrollTo(ownRow.value_or(static_cast<int>(rows.size()) - 1), false, true).done();
}

void GuildDivisionItem::describe(TypeDescription<GuildDivisionItem>& type) {
    using C = GuildDivisionItem;
    type.name("GuildDivisionItem")
        .base<Component>()
        .field("icon", &C::icon, required)
        .field("name", &C::name, required)
        .field("rewardImages", &C::rewardImages)
        .field("onHighlightOn", &C::onHighlightOn)
        .field("onHighlightOff", &C::onHighlightOff)
        .operation("onRewardBtn", &C::onRewardBtn);
}

void GuildDivisionItem::updateUI(const GuildDivisionItemData& data) {
    const GuildSeasonRewardDefn& prize = data.guildSeasonRewardDefn;
    // Kept for onRewardBtn, which runs later without the model at hand.
    prizes = data.guildSeasonRewardDefns;
    (data.highlight ? onHighlightOn : onHighlightOff).raise();
    icon->setSprite(GuildServiceApi::getGuildDivisionSprite(prize.division));
    name->setText(GuildServiceApi::getLocalizedGuildDivisionName(prize.division));
    showRewards(rewardImages, rewardsOf(prize));
}

void GuildDivisionItem::onRewardBtn() {
    GuildRewardModalController::LoadData data;
    for (const auto& [place, prize] : prizes) data.rewardDefns.push_back(prize);
    // The modal shows the prizes in the order it gets them, so the order of place is made here.
    std::ranges::sort(data.rewardDefns, {}, &GuildSeasonRewardDefn::place);
    if (!prizes.empty()) openModal(TemplatePaths::GuildRewards, std::move(data));
}

Promise<> GuildDivisionItem::playAwardAnimation(const RewardedItem& item) {
    return PoolUIUtil::playAwardAnimations(rewardImages, item, {.location = "GUILD"});
}

void GuildDivisionHeaderItem::describe(TypeDescription<GuildDivisionHeaderItem>& type) {
    type.name("GuildDivisionHeaderItem").base<Component>().field("name", &GuildDivisionHeaderItem::name, required);
}

void GuildDivisionHeaderItem::setData(LazyGeneralItemModel& model) {
    // A cast to a reference, so a model of another type throws instead of giving a null pointer.
    name->setText(dynamic_cast<const GuildDivisionHeaderItemData&>(model).name);
}

// ---- the prizes of one division ----

void GuildRewardModalController::describe(TypeDescription<GuildRewardModalController>& type) {
    type.name("GuildRewardModalController")
        .base<UIScreen>()
        .field("title", &GuildRewardModalController::title, required)
        .field("adapter", &GuildRewardModalController::adapter, required);
}

void GuildRewardModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& prizes = loadData<LoadData>().rewardDefns;
    // All prizes belong to one division, so the first can name it; an empty list leaves the title
    // as it was.
    if (!prizes.empty()) title->setText(GuildServiceApi::getLocalizedGuildDivisionName(prizes.front().division));
    std::vector<std::shared_ptr<GuildRewardItemData>> rows;
    for (const GuildSeasonRewardDefn& prize : prizes) rows.push_back(std::make_shared<GuildRewardItemData>(prize));
    adapter->data.ResetItems(rows);
}

void GuildRewardItem::describe(TypeDescription<GuildRewardItem>& type) {
    type.name("GuildRewardItem")
        .base<Component>()
        .field("rank", &GuildRewardItem::rank, required)
        .field("rewardImages", &GuildRewardItem::rewardImages, required);
}

void GuildRewardItem::setData(LazyGeneralItemModel& model) {
    const GuildSeasonRewardDefn& prize = dynamic_cast<const GuildRewardItemData&>(model).guildSeasonRewardDefn;
    const DisplayRewards rewards = rewardsOf(prize);
    rank->setText(toOrdinal(prize.place));
    // Copies the first image beside itself until there are enough: starting from one, four rewards
    // make three copies, and nine stop at six images in all. Images are not removed here, so a row
    // filled again may hold more than it needs. The prefab must bring at least one.
    while (rewardImages.size() < std::min(rewards.size(), MAXIMUM_REWARDS_DISPLAYED))
        rewardImages.emplace_back(instantiate(*rewardImages.front(), rewardImages.front()->object().parent()));
    showRewards(rewardImages, rewards);
}
