// The details of one tournament, inside the hub: its divisions and their figures stage by stage, and the buttons by
// which the player enters, goes on, replays, buys back in or collects his prize.
#pragma once
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/ui/framework/NewestRequest.h"

class DivisionTabs;
class TavButton;
class Template;

// Where the player stands with one stage.
enum class TournamentInfoScreenState {
    NOT_STARTED,
    MISSED_CUT,
    IN_PROGRESS,
    NOT_IN_PROGRESS,
    COMPLETED_ROUND,
    COLLECT_REWARDS,
    ENDED,
    PROCESSING
};

class TournamentDivisionStatController : public Component {
public:
    static void describe(TypeDescription<TournamentDivisionStatController>& type);
    void setData(const std::string& label, const std::string& value);

private:
    Ref<Text> statLabel, statValue;
};

class TournamentInfoScreenController : public Component {
public:
    static void describe(TypeDescription<TournamentInfoScreenController>& type);
    using Division = TournamentUIUtil::Division;
    using Entry = TournamentServiceApi::Entry;
    using State = TournamentInfoScreenState;

    static State stateOf(const TournamentConfigItem& config, const Entry& entry, int stage, bool hasRewardsToClaim,
                         Instant now);
    // About his qualification. Resolves when it is gone, or at once.
    static Promise<> showPopupMessageIfApplicable(const TournamentInfo& tournament);

    Task<> GotoTournamentInfoScreen(std::shared_ptr<TournamentInfo> tournament);
    void cleanup();

protected:
    void onWake() override;

private:
    const TournamentConfigItem& config() const { return *tournamentInfo->config; }
    Entry entry() const;
    int getActiveStageIndex() const;
    void leave();

    // ---- TournamentInfoScreenController.cpp: what it shows ----
    std::shared_ptr<Division> getMaxInitialDivision() const;
    void handleTournamentScheduleUpdatedEvent(const TournamentScheduleUpdatedEvent& event);
    void selectDivision(DivisionType type);
    void selectNextStage() { goToStage(selectedStageIndex + 1); }
    void selectPreviousStage() { goToStage(selectedStageIndex - 1); }
    void goToStage(int stageIndex);
    void onSecond();
    void updateUI(bool forceUpdate);
    void updateDivisionUI();
    void showStats();
    Task<> showFirstPlacePrize();
    void showStatus();
    void showButtons();
    void showEntryButtons(bool canEnter);
    void showReplayButton();
    Task<> showTimesUp();
    static void closeTournamentModals();

    // ---- TournamentInfoActions.cpp: what its buttons do ----
    std::optional<CurrencyPrice> buyBackCurrencyPrice() const;  // none unless he can
    void onFirstCurrency();
    void onSecondCurrency();
    void onEnterTournament(const CurrencyPrice& price, bool isBuyBack);
    bool checkMaxDivisionOverEligible() const;
    bool checkEquipmentEligible() const;
    void onContinue();
    Task<> onResumeTournament();
    Task<> onCollectRewards();
    void onRestartTournament();
    void onStandings();
    void onLeaders();
    void onRulesAndRewards();

    Ref<Looks> looks;  // multiStage, processing, ended
    Ref<TournamentHeaderController> header;
    Ref<TournamentStatusLabel> statusLabel;
    Ref<DivisionTabs> divisionTabs;
    Ref<Text> divisionHeaderLabel, firstPlacePrize, ticketBalance;
    Ref<WebImage> divisionLogo;
    Ref<Object> statsContainer;
    std::shared_ptr<Template> statTemplate;
    Ref<TavButton> standingsButton, firstCurrencyButton, secondCurrencyButton, replayButton, continueButton;

    std::shared_ptr<TournamentInfo> tournamentInfo;  // null while the lists show
    std::shared_ptr<Division> selectedDivision;
    int selectedStageIndex = 0, previousActiveStageIndex = 0;
    std::shared_ptr<TournamentRewardGrant> rewardsToClaim;
    std::optional<State> state;
    NewestRequest newestPrizes;
    bool isTimesUpLocked = false;
};
