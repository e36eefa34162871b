// The divisions: how one is shown, and the two modals that tell the player his own when a league has ended.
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

// All divisions, the best first, with his new one in the upper third.
class DivisionsModalController : public StandingsResultScreen {
public:
    static void describe(TypeDescription<DivisionsModalController>& type);
    void afterLoad() override;

private:
    void scrollToDivision(const DivisionItemData& row);

    Ref<DivisionView> division;
    Ref<Text> changeLabel;
    Ref<ScrollView> scrollRect;
    Ref<ListViewController> divisionList;
};
