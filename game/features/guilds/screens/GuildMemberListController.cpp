/*
 * Builds the ranking of a club's members and fills its rows. The controller gathers present and
 * former members into one list, sorts it by the points of a season or of all time, numbers it and
 * hands it to the adapter. The numbering must follow the sort, since a rank is a place in the
 * sorted list. Each row then shows what it was given at once and asks for the player's name
 * separately.
 */
#include "game/features/guilds/screens/GuildMemberListController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/NameUtil.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "game/ui/widgets/ProfilePicController.h"

using namespace GuildUtils;

namespace {

struct GuildMemberListItemData : LazyGeneralItemModel {
    GuildMemberListItemData() : LazyGeneralItemModel("ui_pool_leaderboards_item_club_member") {}

    GuildInfo::GuildMember memberInfo;
    // Stays 0 until the sorted rows are numbered; the ranks shown start at 1.
    int rank = 0;
    std::int64_t points = 0;
    bool isFormerMember = false;
};

// Without waiting for his picture.
Promise<std::shared_ptr<SocialUserInfo>> infoOf(const std::string& userId) {
    return service<SocialUserServiceApi>().getSocialUserInfo(userId);
}

}  // namespace

void GuildMemberListController::describe(TypeDescription<GuildMemberListController>& type) {
    type.name("GuildMemberListController")
        .base<Component>()
        .field("adapter", &GuildMemberListController::adapter, required)
        .field("onShowNoData", &GuildMemberListController::onShowNoData);
}

void GuildMemberListController::setData(const GuildInfo& guildInfo, MemberSortBy memberSortBy,
                                        const std::string& guildLeagueSeasonId) {
    std::vector<std::shared_ptr<GuildMemberListItemData>> rows;
    // Present members are added first, and the stable sort keeps that order for equal points: a
    // member with 40 points ranks above a former one with 40.
    for (const auto* const members : {&guildInfo.members, &guildInfo.formerMembers}) {
        for (const GuildInfo::GuildMember& member : *members) {
            GuildMemberListItemData& row = *rows.emplace_back(std::make_shared<GuildMemberListItemData>());
            row.memberInfo = member;
            // The list's address tells which of the two is being read, so the loop must go over
            // pointers and not copies.
            row.isFormerMember = members == &guildInfo.formerMembers;
            row.points = memberSortBy == MemberSortBy::allTime
                             ? guildInfo.getAllLeaguePointsForUser(member.userId)
                             : guildInfo.getLeaguePointsForUser(member.userId, guildLeagueSeasonId);
        }
    }
    std::ranges::stable_sort(rows, std::greater(), &GuildMemberListItemData::points);
    // Equal points don't share a rank: 50, 50 and 20 points get ranks 1, 2 and 3.
    for (int rank = 0; const auto& row : rows) row->rank = ++rank;
    // The answers are dropped here, as each row asks again in its own setData.
    for (const auto& row : rows) infoOf(row->memberInfo.userId);  // all at once, and not each when it comes into view
    adapter->data.ResetItems(rows);
    // Raised with false as well, so that a filled list can take back what an empty one showed.
    onShowNoData.raise(rows.empty());
}

void GuildMemberListItem::describe(TypeDescription<GuildMemberListItem>& type) {
    using C = GuildMemberListItem;
    type.name("GuildMemberListItem")
        .base<Component>()
        .field("rank", &C::rank, required)
        .field("name", &C::name, required)
        .field("title", &C::title, required)
        .field("score", &C::score, required)
        .field("profilePic", &C::profilePic, required)
        .field("onHighlightOn", &C::onHighlightOn)
        .field("onHighlightOff", &C::onHighlightOff);
}

void GuildMemberListItem::setData(LazyGeneralItemModel& model) {
    const auto& data = dynamic_cast<const GuildMemberListItemData&>(model);
    // This binding needs GuildMember to have exactly two fields, in this order; adding a third
    // stops the build here.
    const auto& [userId, role] = data.memberInfo;
    (userId == currentUser()->id ? onHighlightOn : onHighlightOff).raise();
    rank->setText(toOrdinal(data.rank));
    score->setText(localizedNumber(data.points));
    // A former member is shown without a role, even though memberInfo still carries one.
    showRole(*title, data.isFormerMember ? std::nullopt : std::optional(role));
    name->setLiteralText(localized("common.retrieval"));
    profilePic->setUserAndImage(userId).done();
    // Outdates the request for the player whom this row showed before; his late answer would put
    // the wrong name here.
    newest.begin();
    newest.follow(*this, infoOf(userId), [this](const std::shared_ptr<SocialUserInfo>& info) {
        name->setLiteralText(NameUtil::trimToLength(info->name));
    });
}
