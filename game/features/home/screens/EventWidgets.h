// The menus' doors to the running events, each with the one thing worth knowing about it.
#pragma once
#include <optional>

#include "game/core/text/LocManager.h"
#include "game/ui/framework/views/UIView.h"

class SeasonProgressBarController;
class Button;
class Text;
class TournamentHeaderController;
class TournamentStatusLabel;
class WebImage;
struct BattleInfo;
struct TournamentInfo;
struct User;

// Shows in turn the tournaments that the player can join or follow, the earliest first.
class TournamentWidgetController : public UIView, public ILocalization {
public:
    static void describe(TypeDescription<TournamentWidgetController>& type);
    Event<> onSingleTournament, onMultipleTournaments, onNoTournaments, onLocked;

    void afterLoad() override;
    void showNextEvent();
    void onToasterClicked();
    void localizeText() override;

private:
    using Tournament = std::shared_ptr<TournamentInfo>;

    std::vector<Tournament> eventsToShow() const;
    void onSecond();

    Ref<TournamentHeaderController> header;  // its pictures and countdown
    Ref<TournamentStatusLabel> status;
    Ref<Text> timerLabel;
    int secondsPerTournament = 6;

    std::vector<Tournament> eventsToDisplay;
    Tournament currentEventShowing;
    std::size_t nextCycleIndex = 0;
    int secondsShown = 0;
};

// A picture button that is there while the first tournament of the schedule is of interest to the player. The game has
// no template of it.
class TournamentToasterController : public UIView {
public:
    static void describe(TypeDescription<TournamentToasterController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    bool getIsTournamentActive() const { return isTournamentActive; }

private:
    Promise<> decide();  // resolves when the picture is settled

    Ref<Button> toasterButton;  // with a `WebImage`
    std::string imageSuffix;

    std::vector<std::shared_ptr<TournamentInfo>> scheduledTournaments;
    bool isTournamentActive = false;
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

    Ref<WebImage> headerBackgroundImage, logo;
    Ref<Text> noteLabel;
    Ref<SeasonProgressBarController> seasonProgressBar;
};

// How long the running cup still lasts, and the player's place in it.
class CorvaneCupWidgetController : public UIView {
public:
    static void describe(TypeDescription<CorvaneCupWidgetController>& type);
    Event<> onCorvaneCupUnlocked, onCorvaneCupLocked;
    Event<bool> onHasPlace;

    void afterLoad() override;
    void goToCorvaneCup();

private:
    void refresh();

    Ref<Text> placementLabel, timerLabel;
    bool isUnlocked = false;
};

// The way back to the battle in which he plays; else whether the next one can be entered now, or when it starts.
class BattleWidgetController : public UIView {
public:
    static void describe(TypeDescription<BattleWidgetController>& type);
    void afterLoad() override;

private:
    void refresh();

    Ref<Text> labelField, timer;
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles;
};
