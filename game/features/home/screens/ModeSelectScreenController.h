// The choice between the ways to play, with how far the player is in each and what still locks it.
#pragma once
#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/ui/framework/views/UIScreen.h"

class Slider;
class TavButton;
class Text;

// The card of a mode that has to be unlocked. A flag in the player's settings keeps it open once it has been.
class GatedModeCard : public Component {
public:
    static void describe(TypeDescription<GatedModeCard>& type);
    Event<> locked, unlock, unlocked;  // `unlock`: he sees it open for the first time

    void check(const char* flag, bool isAvailable, const std::string& requirement);
    bool isOpen() const { return open; }

private:
    Ref<Object> newBadge;
    Ref<Text> requirementText;
    bool open = false;
};

class ModeSelectScreenController : public UIScreen {
public:
    static void describe(TypeDescription<ModeSelectScreenController>& type);
    static constexpr const char* FTUE_MODE_SELECT_LOCK = "FTUE_MODE_SELECT_LOCK";
    static constexpr const char* SOLO_MODE_UNLOCKED = "MODE.SOLO_MODE_UNLOCKED";
    static constexpr const char* ROYALE_MODE_UNLOCKED = "MODE.ROYALE_MODE_UNLOCKED";
    static constexpr const char* TOURNAMENT_MODE_UNLOCKED = "MODE.TOURNAMENT_MODE_UNLOCKED";

    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;

    void onHeadToHeadPress();
    void onSolo();
    void onBattleRoyale();
    void onTournament();
    void onFastPlay();

private:
    void showHeadToHeadProgress();
    void showSoloProgress();
    void checkLocks();

    Ref<GatedModeCard> solo, royale, tournament;
    Ref<Text> H2HTourLabel, H2HCurrentTrophyLabel, H2HMaximumTrophyLabel;
    Ref<Text> soloLevelLabel, soloCurrentLevelLabel, soloMaximumLevelLabel;
    Ref<Slider> h2hProgress, soloProgress;
    Ref<TavButton> h2hButton;
    InputLock tutorialLock;
};

// Says in how many of the scheduled tournaments the player takes part.
class TournamentModeSelectWidgetController : public UIView {
public:
    static void describe(TypeDescription<TournamentModeSelectWidgetController>& type);
    Event<> onSomeTournamentsEntered, onNoTournamentsEntered, onNoTournamentsAvailable;
    void afterLoad() override;

private:
    void updateUI();

    Ref<Text> tournamentStatusLabel;
    std::vector<std::shared_ptr<struct TournamentInfo>> scheduledTournaments;
};

// Says that a free lucky shot waits, or when the next one comes.
class LuckyShotModeSelectWidgetController : public UIView {
public:
    static void describe(TypeDescription<LuckyShotModeSelectWidgetController>& type);
    void afterLoad() override;
    void onPress();

private:
    void updateUI();

    Ref<Text> fieldLabel, timerLabel;
};
