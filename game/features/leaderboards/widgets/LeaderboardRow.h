// A player's place on any board, and the list of such rows: the templates `leagues/Row` and `leagues/Board`.
#pragma once
#include <optional>

#include "engine/motion/Tween.h"
#include "game/features/leaderboards/api/LeaderboardDefinition.h"
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/lists/ScrollToUserInList.h"

class AnimationAudioPlayer;
class Looks;
class ProfilePicController;
class Text;
class WebImage;

struct LeaderboardItemData : ListViewItemData, IScrollToUserItem {
    enum class Unit { coins, trophies, cupPoints };

    // The player's own row is known by his id.
    static std::shared_ptr<LeaderboardItemData> of(int rank, std::string userId, std::int64_t score, Unit unit);
    static std::shared_ptr<LeaderboardItemData> of(const LeaderboardEntry<TrophyRowData>& entry);
    static std::shared_ptr<LeaderboardItemData> divider(std::string templateName);

    std::string scoreText() const;
    void setAllowDisplay(bool allow) override;
    bool getAllowDisplay() const override { return allowDisplay; }

    bool isDividerRow = false, isUserRow = false;
    int rank = 0;
    std::string userId;
    std::int64_t score = 0;
    Unit unit{};
    std::optional<BagType> bagTypeReward;
    bool allowDisplay = true, animateNextUpdateDisplayable = false;
};

class LeaderboardRow : public ListViewItem<LeaderboardItemData> {
public:
    static void describe(TypeDescription<LeaderboardRow>& type);

    void showRank(int rank);
    void updateDisplayable();
    void onLeaderboardRowClicked();

protected:
    void UpdateImmediateData() override;

private:
    void setPrizeData();
    void showPlayer();

    Ref<Looks> looks;
    Ref<Text> rankField, userNameField, prizeField;
    Ref<ProfilePicController> userImage;
    Ref<WebImage> prizeImage;
    Tween fade;
};

// The line at which promotion or relegation begins.
class LeaderboardDivider : public ListViewItem<LeaderboardItemData> {
public:
    static void describe(TypeDescription<LeaderboardDivider>& type);

protected:
    void UpdateImmediateData() override {}
};

class LeaderboardList : public Component {
public:
    static void describe(TypeDescription<LeaderboardList>& type);
    using Rows = std::vector<std::shared_ptr<LeaderboardItemData>>;

    static Promise<> fetchNames(const Rows& rows);
    // Scrolls to the row that is marked as the player's.
    void setData(const Rows& rows);
    // A copy of his row first stands at that rank with what he had then, and travels to his place.
    void replayMove(const Rows& rows, int previousRank, std::int64_t gained);

private:
    void startMove(LeaderboardItemData& left, int rank);

    Ref<ScrollView> scrollRect;
    Ref<ListViewController> list;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<AnimationAudioPlayer> leaderboardUpAudio, leaderboardDownAudio;
    Ref<LeaderboardRow> previousRankLeaderboardItem;
};
