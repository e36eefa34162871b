// The moments at which the cup speaks up: an event has earned points, or a cup is over.
#pragma once
#include "game/features/cup/screens/CupRows.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
struct CorvaneCupRewardGrant;

// A standing's button with the places that he has gained or lost in it.
class CorvaneCupStandingItem : public Component {
public:
    static void describe(TypeDescription<CorvaneCupStandingItem>& type);
    void setData(const CorvaneCupEntry& entry, int change);

private:
    Ref<Text> rankChange;
};

class CorvaneCupStandingsController : public UIScreen {
public:
    static void describe(TypeDescription<CorvaneCupStandingsController>& type);
    void afterLoad() override;
    void didShow() override;

private:
    void animatePointsEarned();

    Ref<Text> pointsValueLabel;
    Ref<CorvaneCupStandingItem> overallStandingItem, battleStandingItem, tournamentStandingItem;
    Event<> onPointsUpdate, onPointsFinalUpdate;
    int pointsShown = 0;
};

class CorvaneCupEndingScreenController : public UIScreen {
public:
    static void describe(TypeDescription<CorvaneCupEndingScreenController>& type);
    void afterLoad() override;

private:
    void updateHeader(CorvaneCupType type, const CorvaneCupEntry& entry, int previousRank);
    void showStats(const CorvaneCupRewardGrant* grant);

    Ref<Image> badgeImage;
    Ref<Text> pointsValue, placementValue;
    Ref<Text> gamesPlayedValue, gamesWonValue, averageFinishValue, averagePointsValue;
    Ref<CorvaneCupStandingItem> battleStandingItem, tournamentStandingItem;
};
