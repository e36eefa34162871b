// The lucky shot at the table: a modal offers a shot, the player takes it with the event's own cue and cue ball, the
// server pays the ring, and the modal comes again with the prize.
#pragma once
#include "game/features/luckyshot/api/LuckyShotServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/flow/modes/SoloGameModeDriver.h"
#include "game/table/driver/ITavrixLuckyShotDriver.h"
#include "game/table/modes/MessageInfo.h"

class AudioClip;
class LuckyShotPoolEngineManagerAdapter;
class LuckyShotPoolGameUIController;

class LuckyShotGameModeController : public SoloGameModeDriver, public ITavrixLuckyShotDriver {
public:
    static void describe(TypeDescription<LuckyShotGameModeController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;
    Promise<> onBackButton() override;
    void quit() override;

    void onBeginTurn(const Timer& timer) override;
    void onStartShot(const Player& player) override;
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onEndShot(const Player& player, const MessageInfo* message, const Timer& timer) override;
    void onAddingNewTargetBall(const Player&, PoolBall&) override {}

protected:
    SoloGameUIController& hud() const override;
    void setupCue(const Player& player, const Inventory& inventory) override;
    void setupCueBall(const Player& player, const Inventory& inventory) override;

private:
    const LuckyShotUserData& shots() const;
    bool isFreeShot() const { return shots().freeShotsRemaining >= 1; }

    Task<> fetchEvent();
    Task<> loadTable();
    Task<> introduce();
    void showIntroScreen(std::optional<LuckyShotReward> reward);
    Task<> playShot();
    Task<> finishShot(std::optional<MessageInfo> message);
    void playLuckyShotAudio();
    void sendAnalyticsStartEndData(bool start);

    Ref<LuckyShotPoolGameUIController> gameUI;
    std::shared_ptr<AudioClip> freeTrackLoop, paidTrackLoop;

    Ref<LuckyShotPoolEngineManagerAdapter> luckyShotPoolEngineManager;
    std::shared_ptr<LuckyShotData> currentLuckyShotData;
    LuckyShotUserData shotsAtStart;                                  // of the last shot
    Promise<std::optional<LuckyShotReward>> shotTakenResultPromise;  // none when the server has refused
    std::optional<CurrencyBarPause> balancesHeld;                    // from the shot until its prize has been shown
};
