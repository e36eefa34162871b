// The campaign's map: the challenges of a level climb a winding path towards its venue.
#pragma once
#include "game/features/campaign/screens/CampaignMapScreen.h"
#include "game/ui/framework/lists/ListView.h"

class ChallengeSelectChallengeNodeUIWidget;
class Looks;

struct ChallengeNodeItemData : ListViewItemData {
    std::shared_ptr<CampaignChallengeConfig> challengeConfig;  // none for a spacer
    bool isVisiting = false;
    bool hasNodeBelow = false;
    std::function<void()> onClicked;
};

// One row of the path: a node, and the dots that lead to it from the row below.
class ChallengeNodeItem : public ListViewItem<ChallengeNodeItemData> {
public:
    static void describe(TypeDescription<ChallengeNodeItem>& type);

protected:
    void UpdateImmediateData() override;

private:
    float sidewaysOf(int number) const;
    void layWay(Vec2 from, Vec2 to);

    Ref<ChallengeSelectChallengeNodeUIWidget> node;  // none in a spacer
    Ref<Looks> way;                                  // its children are the dots
    std::vector<float> windings;                     // from the middle, node after node, again and again
};

class ChallengeSelectUIController : public CampaignMapScreen {
public:
    static void describe(TypeDescription<ChallengeSelectUIController>& type);

protected:
    void showChallenges(const std::vector<Challenge>& challenges) override;
    Challenge challengeOfLink(const std::string& id) const override;

private:
    Ref<ListViewController> nodeList;
    Ref<ScrollView> nodeScroll;
};
