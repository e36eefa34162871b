// What follows a table, a round, a stage or a whole tournament: a few panels, through which one button leads. And the
// modals of a round: its pause menu, and the word that time is up.
#pragma once
#include <deque>

#include "game/features/tournaments/api/TournamentLoadData.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/views/UIScreen.h"

class ProfilePicController;
class TavButton;
class TournamentScorecardController;
class TournamentStandingsController;

class TournamentEndScreenController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentEndScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    // Resolves at once without calling the base class, so the back button changes nothing here and
    // the way on is the continue button.
    Promise<> onBackButton() override { return Promise<>::resolved(); }

private:
    // The values that panelsLeft can queue. The looks "posted" and "finished" listed below have no
    // value here, so they can't wait in that queue and have to be shown by other means.
    enum class Panel { scorecard, standings };
    // Gives a reference and not a copy, and names the type with which this screen must be opened.
    const TournamentEndLoadData& data() const { return loadData<TournamentEndLoadData>(); }
    void reportResults() const;
    void showPlayer();
    void showScorePosted();
    void showStageEnded();
    void showPanel(const char* look);
    void onContinue();
    Task<> onStandings();
    Task<> finish();

    Ref<Looks> looks;  // a panel: posted, finished, scorecard, standings; and better, worse, madeCut, missedCut, over
    Ref<TournamentHeaderController> header;
    Ref<TavButton> continueButton;
    Ref<TournamentScorecardController> tournamentScorecardController;
    Ref<TournamentStandingsController> tournamentStandingsController;
    Ref<ProfilePicController> profilePicController;
    Ref<Text> usernameLabel, divisionLabel, dateLabel;
    Ref<WebImage> divisionLogo;
    Ref<Text> currentScoreLabel, previousScoreLabel, scoreChangeLabel, completeTopLabel, completeBottomLabel;
    Event<> onScorePostedEvent, onTournamentFinishedEvent;

    TournamentServiceApi::Entry tournamentEntry;
    std::deque<Panel> panelsLeft;
    std::string shownPanel;
    // Starts false, so a screen just built doesn't count as ready for clicks until something sets
    // this.
    bool takesClicks = false;
};

class TournamentPauseController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentPauseController>& type);
    void afterLoad() override;
    Promise<> onBackButton() override;

protected:
    void onDestroy() override;

private:
    const TournamentPauseLoadData& data() const { return loadData<TournamentPauseLoadData>(); }
    void showPanel(const std::string& look);
    void onScorecard();
    void onStandings();
    // The menu doesn't show the rules itself: the action comes with the load data and is called
    // without a check, so the opener has to supply it.
    void onRules() { data().rulesAction(); }
    void onRestart();
    void onSaveAndQuit();

    Ref<Looks> looks;  // options, scorecard, standings, settings
    Ref<TournamentScorecardController> tournamentScorecardController;
    Ref<TournamentStandingsController> tournamentStandingsController;
    Ref<TavButton> restartButton, rulesButton;
    // Begins as the first look named above, so the menu has a current panel before any button is
    // pressed. If that look is renamed, this text must follow.
    std::string shownPanel = "options";
};

class TournamentTimesUpModalController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentTimesUpModalController>& type);
    // Someone reporting the end of a whole tournament can give the image and the id alone; the two
    // stage members then keep their defaults.
    struct LoadData {
        std::string imageUrl, tournamentId;
        bool isTournamentStage = false;  // not the whole tournament
        // Test it for presence and not for zero: 0 is a valid index, that of the first stage.
        std::optional<int> tournamentStageIndex = {};
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    Ref<WebImage> tournamentLogo;
    Ref<Text> title, body, footer;
};
