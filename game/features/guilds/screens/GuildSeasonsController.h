// The hub's first tab: a row for each season that the club has played, which opens to a card that leads to its
// standings. And the line that names a season above those.
#pragma once
#include <optional>

#include "engine/motion/Tween.h"
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/toolkit/lists/ListModels.h"

class TavGeneralScrollAdapter;

// On the event bus: the player has chosen that season.
struct GuildSeasonButtonEvent {
    std::string guildLeagueSeasonId;
};

struct GuildSeasonListItemData : OptimizedExpandableModel {
    struct Placement {
        std::string rank = "--", score = "--";
    };
    using OptimizedExpandableModel::OptimizedExpandableModel;

    GuildInfo::GuildLeagueInstance guildLeagueInstance;
    bool isActive = false;
};

class GuildSeasonsController : public GuildScreenStateController {
public:
    static void describe(TypeDescription<GuildSeasonsController>& type);

    Event<bool> onShowNoData;

    Task<> setData(std::string startOnGuildLeagueSeasonId, bool forceExpand);
    void cleanup() override;  // the season and division on display count as seen from now on

private:
    std::shared_ptr<GuildSeasonListItemData> getClubLeaguesListItemData(const GuildInfo::GuildLeagueInstance& season,
                                                                        bool isActive);
    void expand(int row);

    Ref<TavGeneralScrollAdapter> adapter;
    Ref<Object> contentTemplate;
    float expandedHeight = 0;
    GuildServiceApi::Info guildInfo;
    Tween expanding;
};

// The time that a season has left, or the day on which it ended.
class GuildSeasonTimer : public Component {
public:
    static void describe(TypeDescription<GuildSeasonTimer>& type);

    Event<> onEventActive, onEventInactive;

    void setSeason(const std::string& guildLeagueSeasonId);

private:
    void updateTimer();

    Ref<Text> timerLabel, time;
    Instant end;
    NewestRequest newest;
};

class GuildSeasonListItemSeasonButton;

class GuildSeasonListItem : public OptimizedExpandableItem {
public:
    static void describe(TypeDescription<GuildSeasonListItem>& type);
    void setData(OptimizedExpandableModel& model) override;
    void setupExpandContent(const std::vector<Object*>& content) override;

protected:
    void onWake() override;

private:
    void showPlacement();

    Ref<Image> image;
    Ref<Text> rank, title;
    Ref<GuildSeasonTimer> timer;
    Ref<GuildSeasonListItemSeasonButton> card;  // while the row is open
    std::optional<GuildSeasonListItemData> data;
    NewestRequest newest;
};

// In a season that the player hasn't seen yet it shows the club's move from the division before.
class GuildSeasonListItemSeasonButton : public Component {
public:
    static void describe(TypeDescription<GuildSeasonListItemSeasonButton>& type);
    static constexpr const char* locKey = "PROMOTION_DEMOTION_CLUB_SEASON_ANIM";

    Event<> onPromotion, onDemotion, onNoChange, showNewTag, isActive;

    void setData(const GuildSeasonListItemData& data);
    void setPlacement(const GuildSeasonListItemData::Placement& placement);
    void onClickedSeasonBtn();

private:
    void updateDivisionSpecificInfo(int division);
    Task<> playAnimation(int from, int to);

    Ref<Text> description, rank, score, divisionDiff;
    Ref<Image> image;
    std::string guildLeagueSeasonId;
};

class GuildSeasonHeaderController : public Component {
public:
    static void describe(TypeDescription<GuildSeasonHeaderController>& type);
    void setData(const std::string& guildLeagueSeasonId);

private:
    Ref<Image> divisionIcon;
    Ref<Text> divisionName, seasonName;
    Ref<GuildSeasonTimer> timer;
    NewestRequest newest;
};
