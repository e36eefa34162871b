// The lowest layer of the driver of every head-to-head match. It knows the session but none of its events: it builds
// the table from the match's description, tells the player when he has to wait, forfeits, and shows bonus rewards.
#pragma once
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/flow/modes/PoolGameModeBaseDriver.h"
#include "game/table/driver/IH2HDriver.h"
#include "game/table/driver/ITimerSubscriber.h"
#include "game/table/modes/AdapterUtils.h"

class EventMessenger;
class H2HPoolEngineManagerAdapter;
class H2HServiceApi;
struct H2HUserShotTakenAction;
struct MatchResultsLoadData;

class GenericH2HController : public PoolGameModeBaseDriver, public virtual IH2HDriver, public virtual ITimerSubscriber {
public:
    static void describe(TypeDescription<GenericH2HController>& type);
    static constexpr const char* EXIT_MODE_INPUT_LOCK = "EXIT_SCREEN_INPUT_LOCK";
    static constexpr float WAIT_TIME_BEFORE_SHOWING_WAIT_MSG = 2;

    const std::shared_ptr<H2HMatchSession>& getMatchSession() const { return matchSession; }
    bool isOnLine() const override { return true; }

    void didShow() override;
    Promise<> onBackButton() override;
    virtual void onBack();  // opens the pause menu
    virtual void onForfeit();

    void gameIsOver() override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onEndTime(const std::shared_ptr<GameTimer>& timer) override;
    PlayerHudElementController* getPlayerUI() override;
    PlayerHudElementController* getOpponentUI() override;
    int getTableBonusProgressionItemFrequency(TableBonusType bonusType, int level) override;

protected:
    using Pot = TableBonusesManager::BonusState::Pot;

    void onViewWake() override;
    void cleanup() override;
    GenericGameModeUIController* genericUIController() override;

    // ---- who is who ----
    static Player opponentPlayer();
    bool isLocalUser(const std::string& userId) const { return userId == matchSession->localUserId; }
    Player getRuzuDuzuPlayer(const std::string& userId) const;
    const std::string& userIdOf(const RuzuDuzuPlayer& player) const;
    PlayerHudElementController& panelOf(const RuzuDuzuPlayer& player);

    // ---- setting up, in this order ----
    Promise<> initUI();
    TableSceneLoaderInfo determineTableToLoad() override;
    std::shared_ptr<Template> getPoolEngineTemplate() const override;
    virtual void validateGameLayout(const MatchInfo::LayoutInfo* /*layoutInfo*/) {}
    template<class Adapter>
    Task<> loadGameEngine() {
        engine = co_await loadAndInitGameEngine<Adapter>(makeAdapterConfig());
    }
    void loadAccessories();
    void setupCueBall(const Player& player, const Inventory& inventory) override;
    Task<> playFlyByCamSequence();
    virtual void initGame();
    Task<> showInitialWaitMsgIfNecessary();

    // ---- what the layer of the events knows ----
    virtual bool hasStageStarted() const = 0;
    virtual bool receivedAnyInputStartedEvent() const = 0;
    virtual bool isStageComplete(int stageIndex) const = 0;
    virtual bool isServerWaitingForStageReadyAction(const std::string& userId) const = 0;
    virtual bool isShotInPlay() const = 0;

    void onFrame() override;
    void showReconnecting(bool isCut) override { isReconnecting = isCut; }
    // After that one there is nothing to wait for; within these seconds of its end that is usual.
    virtual bool hasNextInputCome(const InputEventInfo& input) const;
    virtual float secondsUntilNextInput() const { return WAIT_TIME_BEFORE_SHOWING_WAIT_MSG; }
    bool isOpponentAway() const;

    // ---- the rewards of table bonuses, which the server adds to a shot; the action may be null ----
    void rewardPot(const Player& player, Pot pot, const H2HUserShotTakenAction* action);
    void rewardFeltBonus(const Player& player, const H2HUserShotTakenAction* action);
    void processAnyUnHandledPocketBonuses(const H2HUserShotTakenAction& action);
    // Balls that dropped before the server had answered.
    virtual std::vector<Pot>& getUnHandledBonuses(const Player& player) = 0;

    // ---- the end ----
    virtual void gotoMatchResultsState(const std::vector<MatchLeaderboardEntry>& results);
    void fillMatchResultsData(MatchResultsLoadData& data) const;

    H2HServiceApi* h2hService = nullptr;
    std::shared_ptr<H2HMatchSession> matchSession;  // the newest copy
    Ref<H2HPoolEngineManagerAdapter> engine;
    bool gameInitialized = false;             // shots may be played
    std::set<InputEventInfo> answeredInputs;  // also those that came after the match was decided

private:
    std::shared_ptr<H2HAdapterConfig> makeAdapterConfig();
    TableBonusConfig getTableBonusConfig() const;
    const MatchPlayerInfo& localInfo() const;
    const MatchPlayerInfo& opponentInfo() const;

    std::string currentNotice();
    Task<> waitForServerAfter(std::shared_ptr<H2HTimer> timer);
    Task<bool> comesWithin(float seconds, std::function<bool()> condition);
    Task<> showWaitingForServerUntil(std::function<bool()> condition);
    bool isInputComplete(const InputEventInfo& input) const;

    Task<> sendForfeit();

    bool isReconnecting = false, isServerLate = false;
    Instant usualWaitEnds;  // after an absence
    std::string shownNotice;
    Ref<EventMessenger> playingOnTableEventMessenger;  // during the fly-by
    std::shared_ptr<Template> nineBallEngineTemplate;
};
