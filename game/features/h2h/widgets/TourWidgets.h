// What other screens show of the tours: a player's trophies and statistics in one kind of them.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/UserSummary.h"

class Slider;
class Text;
struct H2HConfigItem;

// Fast break if that was his last match, else eight ball.
TourType lastMatchedTourTab();
TourType lastMatchedTourType();
int ownTrophiesIn(const H2HConfigItem& tour);

class TourTotalTrophiesUIWidget : public Component {
public:
    static void describe(TypeDescription<TourTotalTrophiesUIWidget>& type);

protected:
    void onWake() override;

private:
    TourType tourType = TourType::eightball;
    Ref<Text> textField;
    Ref<Slider> progressBar;
};

class TourStatsUIWidget : public Component {
public:
    static void describe(TypeDescription<TourStatsUIWidget>& type);
    void setData(const UserSummary::TourStats& stats);

private:
    Ref<Text> totalTrophiesTextField, coinsWonTextField, winsTextField, winsPercentageTextField,
        longestWinStreakTextField;
};
