// A battle at the player's own table: the engine, his shots on their way to the server, his cue ball and the music.
#pragma once
#include "game/features/battles/api/BattleAnalytics.h"
#include "game/features/battles/driver/BattleGameModeController.h"
#include "game/table/driver/ITavrixBattleDriver.h"

class AudioClip;
class BattleGameManager;
class BattlePoolEngineManagerAdapter;
struct BattleShotReport;

// Three bases share one object, so the table's shot callbacks and the stage hooks work on the same
// private fields. Each inherited hook is marked override, so a signature that drifts from its base
// fails to compile instead of quietly going uncalled.
class PoolBattleGameModeController : public BattleGameModeController, public ITavrixBattleDriver, public IBattleShots {
public:
    static void describe(TypeDescription<PoolBattleGameModeController>& type);

    void didShow() override;
    Promise<> onBackButton() override;
    int getShotsThisStage() const override;

    void onBeginTurn(const Timer& timer) override;
    void onAimChange(Vec3 aimDirection) override;
    void onInitiatingShot(const Player& player) override;
    void onStartShot(const Player& player) override;
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onBeastModeToggle(bool inBeastMode) override;

protected:
    Task<> createAndLoadMode() override;
    void onStageLoaded() override;
    void onStageStartPlay() override;
    void onStageStopPlay() override;
    void onPassingCutLine(bool overCutLine) override;
    // The times-up message is held back while isShotUnderWay is true. The flag starts false, so
    // before a first shot the message is allowed.
    bool allowedToShowTimesUpMessage() const override { return !isShotUnderWay; }
    void onCueBallDeducted(const CueBallSystem::CueBall& cueBall) override;

private:
    BattleGameManager& battleGameManager() const;
    void pickCueBallOfStage();
    void submitScore(const BattleShotReport& report);
    void playMusicBed() const;
    Task<> confirmExit();

    // The order counts: the usual bed is element 0, that of beast mode element 1.
    std::vector<std::shared_ptr<AudioClip>> sfxMusicBedLoop;  // the usual one, and that of beast mode
    Ref<BattlePoolEngineManagerAdapter> poolEngineManager;
    // Null until a first result is stored. It is shared and const, so other holders may keep the
    // same results, and nobody can alter them through this pointer.
    std::shared_ptr<const ShotSimResults> shotSimResult;
    std::size_t beastModeIndex = 0;
    bool isShotUnderWay = false;
};
