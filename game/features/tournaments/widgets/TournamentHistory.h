// The badges that a player has earned in tournaments, division by division: the section `tournaments/History` of his
// profile, its rows, and the modal about one badge.
#pragma once
#include "game/online/models/UserSummary.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class Looks;
class TavGeneralScrollAdapter;
class Text;
class WebImage;

class TournamentHistoryController : public Component {
public:
    static void describe(TypeDescription<TournamentHistoryController>& type);
    static constexpr std::size_t NUMBER_OF_BADGES_PER_ROW = 5;

    // It begins at the highest division that the player himself has reached.
    void setData(std::shared_ptr<const UserSummary> summary);
    void gotoNextDivisionSection() { turnBy(1); }
    void gotoPreviousDivisionSection() { turnBy(-1); }

private:
    void turnBy(int divisions);
    void updateUI();

    Ref<Text> divisionSectionLabel;
    Ref<WebImage> divisionLogo;
    Ref<TavGeneralScrollAdapter> adapter;
    Ref<Looks> looks;  // empty

    std::shared_ptr<const UserSummary> userSummary;
    DivisionType division{};
};

class TournamentBadgeController : public Component {
public:
    static void describe(TypeDescription<TournamentBadgeController>& type);
    Promise<> setData(const UserSummary::TournamentBadge& badge);  // resolves with or without its picture

private:
    void onClicked();

    Ref<WebImage> image;
    Ref<Text> rank;
    Ref<Looks> looks;  // first, second, third
    UserSummary::TournamentBadge tournamentBadge;
};

class TournamentBadgeHeaderItemController : public LazyGeneralItem {
public:
    static void describe(TypeDescription<TournamentBadgeHeaderItemController>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    Ref<Text> headerTitle;
};

class TournamentBadgeItemController : public LazyGeneralItem {
public:
    static void describe(TypeDescription<TournamentBadgeItemController>& type);
    void setData(LazyGeneralItemModel& model) override;

private:
    std::vector<Ref<TournamentBadgeController>> badges;
};

// Opened with a `UserSummary::TournamentBadge`.
class TournamentBadgeInfoModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentBadgeInfoModalController>& type);
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    Ref<TournamentBadgeController> tournamentBadgeController;
    Ref<Text> badgeTitle, division, dateAwarded, rank, score;
    Ref<WebImage> divisionLogo;
};
