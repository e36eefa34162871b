// What each rank of a tournament or a battle wins: the rows of `tournaments/RewardsList`, and the tooltip of a case.
#pragma once
#include "engine/async/Task.h"
#include "engine/motion/Sequence.h"
#include "game/online/models/BagRewardPreview.h"
#include "game/ui/framework/lists/ListView.h"

class CanvasGroup;
class Looks;
class Text;
class WebImage;

struct TournamentRewardsListItemData : ListViewItemData {
    using Rows = std::vector<std::shared_ptr<TournamentRewardsListItemData>>;
    // Copies of this one, a rank each, down to the last that wins or takes part.
    Rows forEachRank(const BagRewardPreview& preview) const;

    GameType gameType = GameType::TOURNAMENT;
    DivisionType selectedDivision{};
    int maxParticipants = 0;
    bool guildPointsEnabled = false;
    float guildPointsMultiplier = 1, guildBonusPointsMultiplier = 1;
    Ref<Object> infoParent;  // where the tooltip is made; it goes with that

    int rank = 0;
    BagRewardPreview::RewardDefn reward;
    bool isLastRank = false;
};

// The cards in a row's case. One serves all rows; it follows its row, and fades at the next touch.
class TournamentRewardItemInfo : public Component {
public:
    static void describe(TypeDescription<TournamentRewardItemInfo>& type);
    void setData(const MysteryBagDistribution& contents, Transform& anchor);

protected:
    void onFrame() override;

private:
    void animate(float scale, float scaleSeconds, float alpha, float fadeSeconds, float fadeDelay);

    Ref<Text> numCommonField, numRareField, numEpicField;
    Ref<Transform> infoAnchor;
    Sequence sequence;
    bool isShown = false;  // all the way
};

class TournamentRewardsListItem : public ListViewItem<TournamentRewardsListItemData> {
public:
    static void describe(TypeDescription<TournamentRewardsListItem>& type);
    static void clearTooltip();

protected:
    void UpdateImmediateData() override;
    void UpdateDirtyData() override;

private:
    void showCueBalls();
    Task<> setUserGuildSeasonPoints(std::shared_ptr<TournamentRewardsListItemData> row);
    void onBagPress();

    std::shared_ptr<Template> infoTemplate;
    Ref<Transform> infoIcon;
    Ref<Looks> looks;  // first, second, third, striped, noCase
    Ref<Text> rankField, coinLabel, guildPointsLabel;
    Ref<WebImage> prizeImage;
    std::vector<Ref<Object>> chalkItems;  // each with a picture and a text below it
    Ref<Object> guildPointsObject;
};
