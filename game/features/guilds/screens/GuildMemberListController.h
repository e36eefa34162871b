// A club's members, and those who have earned points for it and left, ranked by their points.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/lists/LazyRows.h"

class ProfilePicController;
class TavGeneralScrollAdapter;

enum class MemberSortBy { currentSeason, allTime };

class GuildMemberListController : public Component {
public:
    static void describe(TypeDescription<GuildMemberListController>& type);

    Event<bool> onShowNoData;

    // Without a season, the running one counts.
    void setData(const GuildInfo& guildInfo, MemberSortBy memberSortBy, const std::string& guildLeagueSeasonId);

private:
    Ref<TavGeneralScrollAdapter> adapter;
};

class GuildMemberListItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildMemberListItem>& type);

    Event<> onHighlightOn, onHighlightOff;  // it is the player, or isn't

    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Text> rank, name, title, score;
    Ref<ProfilePicController> profilePic;
    NewestRequest newest;
};
