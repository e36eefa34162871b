/*
 * Fills the rows of club lists: the clubs themselves, and the lines that mark promotion and
 * demotion. A club's row with a ready summary is shown in full at once. With a league or season
 * entry, only place and points are known at once, and the summary is fetched for the rest. A row
 * can get new data while an answer is pending, so each fill starts a request that outdates the
 * last.
 */
#include "game/features/guilds/screens/GuildListItem.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/NumberExtensions.h"
#include "game/ui/widgets/GuildPicController.h"

using namespace GuildUtils;

// Places gained since the player last looked. His first look is only remembered.
static int rankChangeOf(const GuildListItemData& data) {
    // Only the active club's own row in a league list can show a change. Other rows give 0 and
    // leave the stored snapshot alone.
    const auto& entry = data.leaderboardEntry;
    if (!entry || data.disableRankChange || data.guildLeagueId.empty() || entry->guildId != activeGuildId()) return 0;
    const auto seen = guildService().getGuildLeaderboardEntrySnapshot(data.guildLeagueId);
    // A smaller index is a better place, so a rise from index 4 to index 1 gives 3. The snapshot
    // isn't rewritten here, so filling the row again still measures from the same place.
    if (seen && seen->guildId == entry->guildId) return seen->rankIndex - entry->rankIndex;
    // Reached with no snapshot, or with one of another club, which this entry then replaces.
    guildService().saveGuildLeaderboardEntrySnapshot(data.guildLeagueId, &*entry);
    return 0;
}

void GuildListItem::describe(TypeDescription<GuildListItem>& type) {
    using C = GuildListItem;
    type.name("GuildListItem")
        .base<Component>()
        .field("rank", &C::rank)
        .field("name", &C::name, required)
        .field("memberCount", &C::memberCount, required)
        .field("guildPoints", &C::guildPoints, required)
        .field("division", &C::division, required)
        .field("established", &C::established)
        .field("rankChangeLabel", &C::rankChangeLabel)
        .field("location", &C::location, required)
        .field("guildProfilePic", &C::guildProfilePic, required)
        .field("onHighlightOn", &C::onHighlightOn)
        .field("onHighlightOff", &C::onHighlightOff)
        .field("onRankChangedUp", &C::onRankChangedUp)
        .field("onRankChangedDown", &C::onRankChangedDown)
        .field("onNoRankChanged", &C::onNoRankChanged);
}

void GuildListItem::setData(LazyGeneralItemModel& model) {
    // The cast throws std::bad_cast if the row's data is of another kind.
    const auto& data = dynamic_cast<const GuildListItemData&>(model);
    const std::string& seasonId = data.guildLeagueSeasonId;
    // This must come before the early return below, or a late answer for the row's former club
    // could overwrite the summary shown there.
    newest.begin();
    showRankChange(rankChangeOf(data));
    if (const auto& summary = data.guildSummary) {
        showGuild(summary.get(), seasonId);
        return showStanding(summary->id, {}, summary->points());
    }
    const auto& inLeague = data.leaderboardEntry;
    const auto& inSeason = data.guildLeaderboardEntry;
    // value() throws if neither entry is set, so inSeason can be read without a check further
    // down.
    const std::string& id = inLeague ? inLeague->guildId : inSeason.value().guildId;
    // Placeholders go up only if the club differs from the one last stored here, so a refill with
    // the same club doesn't flicker.
    if (std::exchange(guildId, id) != id) showGuild(nullptr, seasonId);
    // rankIndex counts from 0, so index 0 is shown as place 1, while rank is used as it stands.
    showStanding(id, inLeague ? inLeague->rankIndex + 1 : inSeason->rank,
                 inLeague ? inLeague->guildPoints : inSeason->rowData.clubPoints);
    // seasonId refers into the row's data, but the lambda captures a string of its own, so the
    // answer may come after that data is gone.
    newest.follow(*this, guildService().getGuildSummary(id),
                  [this, seasonId](const GuildServiceApi::Summary& summary) { showGuild(summary.get(), seasonId); });
}

void GuildListItem::showStanding(const std::string& id, std::optional<int> place, std::int64_t points) {
    (id == activeGuildId() ? onHighlightOn : onHighlightOff).raise();
    // The label isn't a required field and may be null. A club given by its summary has no place
    // and gets a dash.
    if (rank) rank->setText(place ? toOrdinal(*place) : "-");
    guildPoints->setText(localizedNumber(points));
}

void GuildListItem::showGuild(const GuildSummary* summary, const std::string& leagueSeasonId) {
    name->setLiteralText(summary ? summary->name : localized("common.retrieval"));
    memberCount->setText(summary ? memberCountOf(summary->memberCount) : "-");
    division->setText(summary ? GuildServiceApi::getLocalizedGuildDivisionName(summary->lastLeagueDivision) : "");
    if (established) established->setText(summary ? shortDateOf(summary->createdTime) : "-");
    location->setLocation(summary ? summary->location : "");
    // Without this reset the former club's crest would stay beside the placeholders.
    if (!summary) return guildProfilePic->reset();
    guildProfilePic->setImageUrl(summary->logo, summary->id).done();
    guildProfilePic->setGuildLeagueSeasonId(leagueSeasonId);
}

void GuildListItem::showRankChange(int change) {
    (change == 0 ? onNoRankChanged : change > 0 ? onRankChangedUp : onRankChangedDown).raise();
    // The sign is dropped because the event already tells the direction: -2 raises
    // onRankChangedDown and shows 2.
    if (rankChangeLabel) rankChangeLabel->setText(change == 0 ? "-" : localizedNumber(std::abs(change)));
}

// The way only picks the row's template; the title and, later, the icon come from the division.
GuildListCutlineItemData::GuildListCutlineItemData(Way way, int division)
    : LazyGeneralItemModel(way == Way::promotion ? "ui_pool_leaderboards_item_club_rank_promotion"
                                                 : "ui_pool_leaderboards_item_club_rank_demotion"),
      title(GuildServiceApi::getLocalizedGuildDivisionName(division)),
      division(division) {}

void GuildListCutlineItem::describe(TypeDescription<GuildListCutlineItem>& type) {
    type.name("GuildListCutlineItem")
        .base<Component>()
        .field("title", &GuildListCutlineItem::title, required)
        .field("icon", &GuildListCutlineItem::icon, required);
}

void GuildListCutlineItem::setData(LazyGeneralItemModel& model) {
    const auto& data = dynamic_cast<const GuildListCutlineItemData&>(model);
    title->setText(data.title);
    icon->setSprite(GuildServiceApi::getGuildDivisionSprite(data.division));
}
