// The hub's last tab: all divisions of a season from the best down, with what the first place in each wins. And the
// modal that shows what its other places win.
#pragma once
#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/online/models/RewardedItem.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class GlobalRewardImage;
class TavGeneralScrollAdapter;

struct GuildDivisionItemData : LazyGeneralItemModel {
    using LazyGeneralItemModel::LazyGeneralItemModel;

    GuildSeasonRewardDefn guildSeasonRewardDefn;
    OrderedMap<int, GuildSeasonRewardDefn> guildSeasonRewardDefns;  // by place
    bool highlight = false;
};

class GuildDivisionController : public GuildScreenStateController {
public:
    static void describe(TypeDescription<GuildDivisionController>& type);
    static constexpr int MAX_DIVISIONS = 14;

    Task<> setData(std::string guildLeagueSeasonId);

private:
    Ref<TavGeneralScrollAdapter> adapter;
};

class GuildDivisionItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildDivisionItem>& type);

    Event<> onHighlightOn, onHighlightOff;

    void setData(LazyGeneralItemModel& model) override { updateUI(dynamic_cast<const GuildDivisionItemData&>(model)); }
    void updateUI(const GuildDivisionItemData& data);
    void onRewardBtn();
    Promise<> playAwardAnimation(const RewardedItem& item);

private:
    Ref<Image> icon;
    Ref<Text> name;
    std::vector<Ref<GlobalRewardImage>> rewardImages;
    OrderedMap<int, GuildSeasonRewardDefn> prizes;
};

class GuildDivisionHeaderItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildDivisionHeaderItem>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Text> name;
};

class GuildRewardModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildRewardModalController>& type);
    struct LoadData {
        std::vector<GuildSeasonRewardDefn> rewardDefns;  // of one division, in order of place
    };

    void afterLoad() override;

private:
    Ref<Text> title;
    Ref<TavGeneralScrollAdapter> adapter;
};

class GuildRewardItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildRewardItem>& type);
    static constexpr std::size_t MAXIMUM_REWARDS_DISPLAYED = 6;

    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Text> rank;
    std::vector<Ref<GlobalRewardImage>> rewardImages;  // the first is copied as often as needed
};
