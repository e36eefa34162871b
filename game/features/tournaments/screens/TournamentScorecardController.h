// One player's scores in a stage, a row for each table: the view `tournaments/Scorecard`, and the modals around it.
#pragma once
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/views/UIScreen.h"

class ProfilePicController;
class Template;

class TournamentScorecardItemController : public Component {
public:
    static void describe(TypeDescription<TournamentScorecardItemController>& type);
    // Without a score it shows dashes.
    void setData(const std::string& tableText, const std::string& styleText,
                 const TournamentScorecard::ChallengeScore* points);

private:
    Ref<Text> table, style, score, tiebreaker;
};

class TournamentScorecardController : public Component {
public:
    static void describe(TypeDescription<TournamentScorecardController>& type);
    struct LoadData {
        static LoadData of(const TournamentMatchSession& session);

        std::string userId;
        std::shared_ptr<TournamentConfigItem> tournamentConfig;
        std::shared_ptr<TournamentUIUtil::Division> divisionConfig;
        int stageIndex = 0;
        TournamentScorecard::PlayerScorecard scorecardEntry;
        int lastCompletedChallengeIndex = -1;  // later tables show no score
    };

    void setData(const LoadData& data);

private:
    Task<> setupScoreCardHeader(LoadData data);

    Ref<Object> rowParent;
    std::shared_ptr<Template> rowTemplate;
    Ref<TournamentScorecardItemController> titles, totals;
    Ref<ProfilePicController> profilePicController;
    Ref<Text> usernameLabel, divisionLabel, dateLabel;
    Ref<WebImage> divisionLogo;
    std::string shownUserId;
};

// Opened with a `TournamentScorecardController::LoadData`.
class TournamentScorecardScreenController : public UIScreen {
public:
    static void describe(TypeDescription<TournamentScorecardScreenController>& type);
    void afterLoad() override;

private:
    Ref<TournamentHeaderController> header;
    Ref<TournamentScorecardController> tournamentScorecardController;
};

// The player's own best round in a tournament, by its id.
class StandingsScorecardModalController : public UIScreen {
public:
    static void describe(TypeDescription<StandingsScorecardModalController>& type);
    struct LoadData {
        std::string tournamentId;
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;

private:
    Task<> fetch(std::string tournamentId);

    Ref<TournamentScorecardController> tournamentScorecardController;
};

// All that it says stands in its template.
class FastBreakScoreCardInfoScreen : public UIScreen {
public:
    static void describe(TypeDescription<FastBreakScoreCardInfoScreen>& type);
};
