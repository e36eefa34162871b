// The menus' doors to the running events, each with the one thing worth knowing about it.
#pragma once
#include <optional>

#include "game/ui/framework/views/UIView.h"

class SeasonProgressBarController;
class Text;
class WebImage;
struct BattleInfo;
struct TournamentInfo;
struct User;

// Shows in turn the tournaments that the player can join or follow, the earliest first.
class TournamentWidgetController : public UIView {
public:
    static void describe(TypeDescription<TournamentWidgetController>& type);
    Event<> onSingleTournament, onMultipleTournaments, onNoTournaments, onLocked;

    void afterLoad() override;
    void showNextEvent();
    void onToasterClicked();

private:
    using Tournament = std::shared_ptr<TournamentInfo>;

    std::vector<Tournament> eventsToShow() const;
    void onSecond();
    void showTimeLeft();

    Ref<WebImage> logo;
    Ref<Text> timerLabel;
    int secondsPerTournament = 6;

    std::vector<Tournament> eventsToDisplay;
    Tournament currentEventShowing;
    std::size_t nextCycleIndex = 0;
    int secondsShown = 0;
};

class SeasonPassWidgetController : public UIView {
public:
    static void describe(TypeDescription<SeasonPassWidgetController>& type);
    enum class SeasonPassWidgetState { None, New, HasRewardsToClaim, Season, Locked };
    static SeasonPassWidgetState stateOf(const User& user, bool isUnlocked, int pinsRequired);

    Event<> onNoneState, onNewState, onRewardsToClaimState, onSeasonState, onLockState;

    void afterLoad() override;
    void localizeText();  // decides the state anew
    void onSeasonPassButtonPressed();

private:
    void showProgress();

    Ref<WebImage> logo;
    Ref<Text> noteLabel;
    Ref<SeasonProgressBarController> seasonProgressBar;
};

// The player's place in the running cup.
class CorvaneCupWidgetController : public UIView {
public:
    static void describe(TypeDescription<CorvaneCupWidgetController>& type);
    Event<> onCorvaneCupUnlocked, onCorvaneCupLocked;

    void afterLoad() override;
    void goToCorvaneCup();

private:
    void refresh();

    Ref<Text> placementLabel;
    Ref<Text> timer, timerLabel;  // where there is room for them
    bool isUnlocked = false;
};

// Whether the next battle can be entered now, or when it starts.
class BattleWidgetController : public UIView {
public:
    static void describe(TypeDescription<BattleWidgetController>& type);
    void afterLoad() override;

private:
    void refresh();

    Ref<Text> labelField, timer;
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles;
};
