#include "game/features/tournaments/widgets/TournamentRewardsList.h"

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/input/Input.h"
#include "engine/motion/TransformTweens.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

using Row = TournamentRewardsListItem;
using RowData = TournamentRewardsListItemData;
using Tooltip = TournamentRewardItemInfo;

namespace {
PerRun<Ref<Tooltip>> tooltip;
}

RowData::Rows TournamentRewardsListItemData::forEachRank(const BagRewardPreview& preview) const {
    const auto& rewards = preview.rewards;
    const int lastRank = rewards.empty() ? 0 : std::min(maxParticipants, rewards.back().maxRank);
    Rows rows;
    for (int place = 1; place <= lastRank; ++place) {
        RowData& row = *rows.emplace_back(std::make_shared<RowData>(*this));
        row.rank = place;
        row.reward = *std::ranges::find_if(rewards, [place](const auto& band) { return band.maxRank >= place; });
        row.isLastRank = place == lastRank;
    }
    return rows;
}

// ---- a row ----

void TournamentRewardsListItem::describe(TypeDescription<TournamentRewardsListItem>& type) {
    type.name("TournamentRewardsListItem")
        .base<ListViewRow>()
        .field("infoTemplate", &Row::infoTemplate, required)
        .field("infoIcon", &Row::infoIcon, required)
        .field("looks", &Row::looks, required)
        .field("rankField", &Row::rankField, required)
        .field("coinLabel", &Row::coinLabel, required)
        .field("prizeImage", &Row::prizeImage, required)
        .field("chalkItems", &Row::chalkItems)
        .field("guildPointsObject", &Row::guildPointsObject, required)
        .field("guildPointsLabel", &Row::guildPointsLabel, required)
        .operation("onBagPress", &Row::onBagPress);
}

void TournamentRewardsListItem::UpdateImmediateData() {
    const BagRewardPreview::RewardDefn& reward = data->reward;
    rankField->setText(toOrdinal(data->rank));
    for (int place = 0; const char* const medal : {"first", "second", "third"})
        looks->show(medal, data->rank == ++place);
    looks->show("striped", data->rank % 2 == 0);
    looks->show("noCase", !reward.cueDefn);
    coinLabel->setText(toBigRounded(reward.coins));
    if (reward.cueDefn)
        prizeImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(reward.cueDefn->bagType)).done();
    showCueBalls();
    guildPointsObject->setActive(false);
}

void TournamentRewardsListItem::showCueBalls() {
    const auto balls = data->reward.cueBallDefn.value_or(BagRewardPreview::CueBallDefn()).cueBalls;
    for (std::size_t index = 0; index < chalkItems.size(); ++index) {
        Object& slot = *chalkItems[index];
        slot.setActive(index < balls.size() && balls[index].amount > 0 && !balls[index].id.empty());
        if (!slot.isActiveSelf()) continue;
        slot.getComponentInChildren<Text>()->setText("x " + localizedNumber(balls[index].amount));
        PoolUIUtil::loadCueBallImageSetDefaultOnFail(balls[index].id, *slot.getComponentInChildren<WebImage>(), true)
            .fail(*this, [](std::exception_ptr) {});
    }
}

void TournamentRewardsListItem::UpdateDirtyData() {
    setUserGuildSeasonPoints(data).forget();
    OnUpdateComplete();
}

Task<> TournamentRewardsListItem::setUserGuildSeasonPoints(std::shared_ptr<RowData> row) try {
    GuildServiceApi& guilds = service<GuildServiceApi>();
    if (!row->guildPointsEnabled || !guilds.isUserInGuild()) co_return;
    const int points = co_await guilds.getUserGuildLeagueSeasonPoints(row->selectedDivision, row->rank, row->gameType,
                                                                      row->maxParticipants, row->guildPointsMultiplier,
                                                                      row->guildBonusPointsMultiplier);
    if (!isAlive() || data != row) co_return;
    guildPointsObject->setActive(points > 0);
    guildPointsLabel->setText(toBigRounded(points));
} catch (const Exception&) {
    // The row does without them.
}

void TournamentRewardsListItem::onBagPress() {
    if (!data || !data->reward.cueDefn) return;
    if (!*tooltip) *tooltip = instantiate(infoTemplate, data->infoParent.get())->getComponent<Tooltip>();
    (*tooltip)->setData(*data->reward.cueDefn, *infoIcon);
}

void TournamentRewardsListItem::clearTooltip() {
    if (*tooltip) destroy(&(*tooltip)->object());
}

// ---- the tooltip ----

void TournamentRewardItemInfo::describe(TypeDescription<TournamentRewardItemInfo>& type) {
    type.name("TournamentRewardItemInfo")
        .base<Component>()
        .field("numCommonField", &Tooltip::numCommonField, required)
        .field("numRareField", &Tooltip::numRareField, required)
        .field("numEpicField", &Tooltip::numEpicField, required);
}

void TournamentRewardItemInfo::setData(const MysteryBagDistribution& contents, Transform& anchor) {
    numCommonField->setText(localizedNumber(contents.cueCommonNum));
    numRareField->setText(localizedNumber(contents.cueRareNum));
    numEpicField->setText(localizedNumber(contents.cueEpicNum));
    infoAnchor = &anchor;
    transform().setPosition(anchor.position());
    transform().setLocalScale({0.5f, 0.5f, 1});
    getComponent<CanvasGroup>()->alpha = 0;
    animate(1, 0.3f, 1, 0.15f, 0.1f);
    sequence.appendCallback([this] { isShown = true; });
}

void TournamentRewardItemInfo::onFrame() {
    if (infoAnchor) transform().setPosition(infoAnchor->position());
    const Input& input = gameInput();
    if (isShown && (!input.touches().empty() || input.mouseHeld(0) || input.scrollWheel() != 0))
        animate(0.5f, 0.2f, 0, 0.1f, 0);
}

void TournamentRewardItemInfo::animate(float scale, float scaleSeconds, float alpha, float fadeSeconds,
                                       float fadeDelay) {
    isShown = false;
    sequence.kill();
    sequence = Sequence(*this);
    sequence.insert(0, tweenScale(transform(), Vec3{scale, scale, 1}, scaleSeconds, {.ease = Ease::OutCubic}))
        .insert(fadeDelay, tween(*getComponent<CanvasGroup>(), &CanvasGroup::alpha, alpha, fadeSeconds));
}
