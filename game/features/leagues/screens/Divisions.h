// The divisions: how one is shown, the list of all, and the two modals that tell the player his own when a league has
// ended.
#pragma once
#include "game/features/leaderboards/widgets/StandingsViews.h"
#include "game/features/leagues/api/LeagueServiceApi.h"

class Image;

LeagueServiceApi& leagueService();

// Its name and shield, and what else the template has a label for.
class DivisionView : public Component {
public:
    static void describe(TypeDescription<DivisionView>& type);
    void show(int divisionId);  // throws for one that the catalogue lacks

private:
    Ref<Text> divisionNameLabel, bonusDescriptionLabel, rewardPercentLabel, ticketCapacityLabel;
    Ref<Image> divisionImage;
};

struct DivisionItemData : ListViewItemData {
    int divisionId = 0;
    bool isUserRow = false;
};

class DivisionItem : public ListViewItem<DivisionItemData> {
public:
    static void describe(TypeDescription<DivisionItem>& type);

protected:
    void UpdateImmediateData() override;

private:
    Ref<Looks> looks;
};

// All divisions, the best first. One stands above them, and in the upper third of the list.
class DivisionListController : public Component {
public:
    static void describe(TypeDescription<DivisionListController>& type);
    void show(int ownId);

private:
    void scrollToDivision(const DivisionItemData& row);

    Ref<DivisionView> division;
    Ref<ScrollView> scrollRect;
    Ref<ListViewController> divisionList;
};

// What each division brings, with that of the player's running league.
class DivisionStandingsController : public UIScreen {
public:
    static void describe(TypeDescription<DivisionStandingsController>& type);
    static constexpr const char* templatePath = "Prefabs/Modals/ui_pool_modal_leaderboards_divisions";
    void afterLoad() override;

private:
    Ref<DivisionListController> divisions;
};

// It takes the look "promoted", "same" or "demoted".
class LeagueEndResultsModalController : public StandingsResultScreen {
public:
    static void describe(TypeDescription<LeagueEndResultsModalController>& type);
    void afterLoad() override;

private:
    Ref<DivisionView> division;
    Ref<Text> leagueResultsTitleLabel;
    Ref<ProfilePicController> profilePic;
};

// All divisions, with his new one.
class DivisionsModalController : public StandingsResultScreen {
public:
    static void describe(TypeDescription<DivisionsModalController>& type);
    void afterLoad() override;

private:
    Ref<DivisionListController> divisions;
    Ref<Text> changeLabel;
};
