/*
 * Turns places on a board into list rows, and replays the player's move from an old rank to a new
 * one. LeaderboardItemData holds what a row shows, LeaderboardRow draws it and fills in the name
 * when it arrives, and LeaderboardList passes the rows to the list and the scroller. During a
 * replay a separate copy of the player's row is animated while the real rows at both ranks start
 * hidden. Flags in the row data say whether a row is visible and whether its next change fades.
 */
#include "game/features/leaderboards/widgets/LeaderboardRow.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

using Data = LeaderboardItemData;

static constexpr int longestName = 14;
static constexpr std::size_t longestPlainAmount = 9;

std::shared_ptr<Data> LeaderboardItemData::of(int rank, std::string userId, std::int64_t score, Unit unit) {
    const auto row = std::make_shared<Data>();
    // Compared before the id is moved into the row below, since userId can't be relied on after
    // the move.
    row->isUserRow = userId == currentUser()->id;
    row->rank = rank;
    row->userId = std::move(userId);
    row->score = score;
    row->unit = unit;
    return row;
}

std::shared_ptr<Data> LeaderboardItemData::of(const LeaderboardEntry<TrophyRowData>& entry) {
    return of(entry.rank, entry.userId, entry.rowData.trophies, Unit::trophies);
}

// The rank keeps its default of 0, so a search for a rank from 1 on doesn't find a divider.
std::shared_ptr<Data> LeaderboardItemData::divider(std::string templateName) {
    const auto row = std::make_shared<Data>();
    row->isDividerRow = true;
    row->templateName = std::move(templateName);
    return row;
}

std::string LeaderboardItemData::scoreText() const {
    if (unit == Unit::cupPoints) return CorvaneCupUtils::corvaneCupPointsFormatter(static_cast<int>(score));
    // Coins alone are shortened, and only from ten characters on: 999999999 is written out,
    // 1000000000 is rounded.
    const bool isLong = unit == Unit::coins && std::to_string(score).size() > longestPlainAmount;
    return isLong ? toBigRounded(score, "N1") : localizedNumber(score);
}

void LeaderboardItemData::setAllowDisplay(bool allow) {
    allowDisplay = allow;
    // With no LeaderboardRow behind item(), only the flag changes, and updateDisplayable reads it
    // when a row is next filled.
    if (auto* const row = dynamic_cast<LeaderboardRow*>(item())) row->updateDisplayable();
}

// ---- the rows ----

void LeaderboardRow::describe(TypeDescription<LeaderboardRow>& type) {
    using C = LeaderboardRow;
    type.name("LeaderboardRow")
        .base<ListViewRow>()
        .field("looks", &C::looks, required)
        .field("rankField", &C::rankField, required)
        .field("userNameField", &C::userNameField, required)
        .field("prizeField", &C::prizeField, required)
        .field("userImage", &C::userImage, required)
        .field("prizeImage", &C::prizeImage, required)
        .operation("onLeaderboardRowClicked", &C::onLeaderboardRowClicked);
}

void LeaderboardRow::UpdateImmediateData() {
    looks->show("own", data->isUserRow);
    showRank(data->rank);
    setPrizeData();
    showPlayer();
    updateDisplayable();
}

// Takes the rank as an argument instead of reading it from the data, because startMove also calls
// it with the ranks that the copy passes on its way.
void LeaderboardRow::showRank(int rank) {
    rankField->setText(toOrdinal(rank));
    // place is raised before it is compared, so the medals stand for 1, 2 and 3: rank 2 shows the
    // second alone, rank 4 none. All three are set each time, so a medal goes away again when the
    // rank moves on.
    for (int place = 0; const char* const medal : {"first", "second", "third"}) looks->show(medal, ++place == rank);
    looks->show("even", rank % 2 == 0 && !data->isUserRow);
}

void LeaderboardRow::setPrizeData() {
    prizeField->setText(data->scoreText());
    looks->show("trophies", data->unit == Data::Unit::trophies);
    looks->show("points", data->unit == Data::Unit::cupPoints);
    // Set in both cases, so that a row which is filled again doesn't keep the bag of the player
    // before.
    prizeImage->object().setActive(data->bagTypeReward.has_value());
    if (data->bagTypeReward)
        prizeImage->setResourceImageDefaultOnFail(PoolUIUtil::getImagePathForCase(*data->bagTypeReward)).done();
}

// The answer may come when the row shows somebody else.
void LeaderboardRow::showPlayer() {
    const auto showName = [this](const std::string& name) {
        // Trimmed before it is escaped, so the limit counts the characters of the name and the cut
        // can't split an escape sequence.
        userNameField->setText(Text::escape(NameUtil::trimToLength(name, longestName)));
    };
    // The player's own name is at hand and shows at once; the others get a placeholder until the
    // lookup below answers.
    if (data->userId == currentUser()->id)
        showName(currentUser()->username);
    else
        userNameField->setText(localized("common.retrieval"));
    userImage->setUserAndImage(data->userId).done();
    UserInfoManager::instance()
        ->getName(data->userId)
        .done(*this, [this, showName, asked = data->userId](const std::shared_ptr<SocialUserInfo>& info) {
            // asked is the id at the time of the request. The name is dropped if the row has lost
            // its data or shows another id by now.
            if (data && data->userId == asked) showName(info->name);
        });
}

void LeaderboardRow::updateDisplayable() {
    CanvasGroup& group = *getComponent<CanvasGroup>();
    const float alpha = data->allowDisplay ? 1 : 0;
    // A fade still running from an earlier update would go on writing alpha over the value set
    // here.
    fade.kill();
    // The flag is cleared as it is read, so one request gives one fade and later updates set alpha
    // at once.
    if (std::exchange(data->animateNextUpdateDisplayable, false))
        fade = tween(group, &CanvasGroup::alpha, alpha, 0.3f, {.ease = Ease::OutCubic});
    else
        group.alpha = alpha;
}

void LeaderboardRow::onLeaderboardRowClicked() {
    if (data) openModal(TemplatePaths::UserProfileModal, UserProfileLoadData{data->userId, true});
}

void LeaderboardDivider::describe(TypeDescription<LeaderboardDivider>& type) {
    type.name("LeaderboardDivider").base<ListViewRow>();
}

// ---- the list ----

void LeaderboardList::describe(TypeDescription<LeaderboardList>& type) {
    using C = LeaderboardList;
    type.name("LeaderboardList")
        .base<Component>()
        .field("scrollRect", &C::scrollRect, required)
        .field("list", &C::list, required)
        .field("scrollToUserInList", &C::scrollToUserInList, required)
        .field("leaderboardUpAudio", &C::leaderboardUpAudio, required)
        .field("leaderboardDownAudio", &C::leaderboardDownAudio, required);
}

// setData starts this request without waiting for it, whereas StandingsTab waits for it as part of
// its load.
Promise<> LeaderboardList::fetchNames(const Rows& rows) {
    std::vector<std::string> players;
    for (const auto& row : rows) players.push_back(row->userId);
    return UserInfoManager::fetchNames(std::move(players));
}

void LeaderboardList::setData(const Rows& rows) {
    fetchNames(rows).done();
    // Without a row of the player the scroller isn't set up, and the list just shows its rows.
    if (const auto own = firstWhere(rows, &Data::isUserRow, true)) scrollToUserInList->init(*scrollRect, own, {});
    list->setData(rows);
}

void LeaderboardList::replayMove(const Rows& rows, int previousRank, std::int64_t gained) {
    // The old rank is looked up among the new rows: if he went from 5 to 3, left is the row of
    // whoever is at 5 now.
    const auto own = firstWhere(rows, &Data::isUserRow, true), left = firstWhere(rows, &Data::rank, previousRank);
    // With either row lacking, or the rank unchanged, there is no move to show and the rows are
    // simply set.
    if (!own || !left || own == left) return setData(rows);

    // The copy starts with the old rank and the score less the gain: 500 now with 120 gained
    // begins at 380. The bag is taken from the row that now has that rank.
    const auto before = Data::of(previousRank, own->userId, own->score - gained, own->unit);
    before->bagTypeReward = left->bagTypeReward;
    // Also kept in a member, because startMove needs the copy after this method has returned.
    const Ref<LeaderboardRow> copy = previousRankLeaderboardItem =
        instantiate(list->templateFiles.front(), &list->object())->getComponent<LeaderboardRow>();
    copy->object().name = "PreviousRankLeaderboardItem";
    copy->Setup(before);
    copy->object().setActive(false);

    scrollToUserInList->setPreviousRankItem(left, &copy->object());
    scrollToUserInList->onScrollToUserInListStarted.addOnce(*copy, [=, this] { startMove(*left, own->rank); });
    // The copy gets data of its own for the new place. Sharing own would hide it too, as own is
    // marked hidden below.
    scrollToUserInList->onStartPlacingUserInList.addOnce(*copy, [=] {
        const auto after = Data::of(own->rank, own->userId, own->score, own->unit);
        after->bagTypeReward = own->bagTypeReward;
        after->animateNextUpdateDisplayable = true;
        copy->Setup(after);
    });
    // Must come before setData, since rows read allowDisplay when they are filled. startMove shows
    // the left row again.
    own->allowDisplay = left->allowDisplay = false;
    setData(rows);
}

// A smaller rank is better, so a move from 5 to 3 plays the up sound and one from 3 to 5 the down
// sound.
void LeaderboardList::startMove(Data& left, int rank) {
    (rank < left.rank ? leaderboardUpAudio : leaderboardDownAudio)->playClip();
    LeaderboardRow& copy = *previousRankLeaderboardItem;
    // The rank runs as a float and is rounded for display: 4.6 shows as 5, 4.4 as 4. The score on
    // the copy stays as it was until the copy is set up anew.
    tweenFrom(copy, static_cast<float>(left.rank), static_cast<float>(rank), 0.5f,
              [&copy](float passing) { copy.showRank(static_cast<int>(std::lround(passing))); });
    // Set before setAllowDisplay, which updates a visible row at once and uses the flag up. The
    // other way round the row would appear without its fade.
    left.animateNextUpdateDisplayable = true;
    left.setAllowDisplay(true);
}
