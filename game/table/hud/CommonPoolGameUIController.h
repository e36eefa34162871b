// The HUD of a match between two players. The driver tells it each step of the match, and it turns them into the flags
// of one animator, which moves and hides its parts.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/table/hud/AIChatController.h"
#include "game/table/hud/GenericGameModeUIController.h"

class AnimatorParameterSetter;
class BallReturnController;
class CanvasGroup;
class CommonGameMessageController;
class CueBallButtonController;
class DraggableShotSlider;
class GenericH2HEndGameAnimationController;
class H2HAngleButtonController;
class H2HChallengeHudController;
class H2HSpinButtonController;
class H2HTimer;
class HudRewardController;
class PerspectiveButtonController;
class PlayerHudElementController;
class PoolBall;
class PoolEngineManager;
class RuzuDuzuPlayer;
class TavButton;
class Text;
struct BonusEarned;
struct H2HMatchSession;
struct InventoryCueBall;
struct MessageInfo;
struct SpinModalData;

class CommonPoolGameUIController : public GenericGameModeUIController {
public:
    static void describe(TypeDescription<CommonPoolGameUIController>& type);
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using ChallengeEntry = H2HChallengeUserData::Entry;

    // In nine ball `init` puts two others in their place.
    Ref<PlayerHudElementController> userHudElement, opponentHudElement;
    Ref<CueBallButtonController> cueBallButton;
    Ref<DraggableShotSlider> userSlider, opponentSlider;
    Ref<TavButton> pauseButtton;
    Event<> onShowTapTip, onHideTapTip;

    // Binds it to the match that has been set up. No match waits for the models of its cues, which may have to be
    // downloaded: each appears once it is there, and one that fails is reported and left out.
    void init(const std::string& userCueId, const std::string& opponentCueId);
    virtual void show();
    virtual void hide();
    bool isHUDDisplayed() const { return isDisplayed; }  // it has been shown

    // ---- the course of a turn ----
    virtual void onBeginTurn(const std::shared_ptr<H2HTimer>& timer);
    virtual void onStartShot(const Player& player);
    virtual void onEndTime();
    virtual void onEndShot(const Player& player);
    virtual void onBallSunk(PoolBall& poolBall);
    virtual void onSkippingShot(const Player& player);
    virtual void onResettingShot(const Player& /*player*/) {}
    void initBallReturn(const std::vector<int>& pocketedBallIds);
    void onReceivingTableBonusReward(const Player& player, const BonusEarned& bonus);
    void gameIsOver();
    void gameGoesOn();  // after all
    Promise<> playGenericEndingAnim(std::shared_ptr<H2HMatchSession> h2HMatchSession);

    // ---- words ----
    void setGameMessage(const MessageInfo& info);
    void setHint(bool enable, const std::string& text);
    void setWaitingState(bool waits);  // without the controls
    bool isInWaitingState() const { return isWaiting; }

    // ---- the black's pocket ----
    void onCallPocket(const Player& player);
    void onPocketCalled(int pocketNum);
    void clearCallPocket();

    // ---- the controls ----
    void setCutOff(bool value);  // they are away meanwhile
    void hideCueSlider();
    void showCueSlider();
    void disableButtons();
    void enableButtons();
    void openOpponentsSpinModal(const SpinModalData& data);
    bool isSpinUIOpened() const;
    bool isAngleUIOpened() const;
    void setPerspectiveButtonInteractability(bool enable);

    // ---- the cue ball's button ----
    void setCueBall(const std::shared_ptr<InventoryCueBall>& cueBall);
    void playFirstCueBallEquipAnim(bool isPlayersTurn);
    void setCueBallDeductData(int oldAmount, int newAmount);
    void playCueBallDeductAnim();

    // ---- the side event in which shots earn points; null where there is no entry ----
    static const ChallengeEntry* getH2HChallengeUserData(const H2HChallengeUserData& data, Instant timestamp);
    const ChallengeEntry* getCurrentH2HChallengeEntry(const H2HChallengeUserData& data) const;
    void onUpdateH2HChallengePoints(float pointsEarned);

    void displayFtueAlertOnClickingQuitBtn();

protected:
    void onWake() override;
    void onFrame() override;
    virtual void onPerspectiveButton();

    Ref<AnimatorParameterSetter> stateManager;
    Ref<PoolEngineManager> poolEngineManager;
    std::shared_ptr<H2HMatchSession> matchSession;  // none at a table without a server

private:
    static Task<> loadCue(Ref<DraggableShotSlider> slider, std::string cueId);
    void useNineBallPlayers();
    void handOutSliders();
    void followH2HChallenge();
    void showH2HChallenge(const H2HChallengeUserData& data);

    void onSetActivePlayer(const Player& player, bool isActive);
    void setShotAnimators();
    void letBotComment(bool isNegative);
    void onPauseButton();
    void onChatButton();
    void onCueBallButton();
    void onChangePocketButton();

    Ref<PerspectiveButtonController> perspectiveButton;
    Ref<CommonGameMessageController> messageController;
    Ref<HudRewardController> hudReward;
    Ref<CanvasGroup> rootCanvasGroup;
    Ref<Text> pocketCalledField;
    // Each of these may be absent.
    Ref<H2HSpinButtonController> h2hSpinButtonController;
    Ref<H2HAngleButtonController> h2hAngleButtonController;
    Ref<BallReturnController> ballReturn;
    Ref<Object> nineballPlayerGroup, chatButton;
    Ref<Text> hint;
    Ref<GenericH2HEndGameAnimationController> genericH2HEndGameAnimationController;
    Ref<H2HChallengeHudController> h2hChallengeHudController;

    AIChatController aiChatController;
    std::string previousH2HChallengeIdOnBallSunk;
    bool isDisplayed = false, isWaiting = false;
    bool opponentsTurn = false, ballsMoving = false, shotEnd = false, isCutOff = false;
    bool animatorDirty = false;  // the four above have changed in this frame
};
