// What the HUDs of all games for one share. The template `hud/Solo` holds the controls and their `SoloHudParts`; a
// mode uses it, adds its plates, and puts its own subclass of `SoloGameUIController` beside the parts.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "game/table/hud/GenericGameModeUIController.h"
#include "game/table/modes/ISoloGameUI.h"

class AnimatorParameterSetter;
class BallPipController;
class BallReturnController;
class CommonGameMessageController;
class CueBallButtonController;
class DraggableShotSlider;
class PerspectiveButtonController;
class PoolBall;
class PoolEngineManager;
class TavButton;
class Text;

// The controls, and what their buttons do.
class SoloHudParts : public Component {
public:
    static void describe(TypeDescription<SoloHudParts>& type);

    Ref<AnimatorParameterSetter> stateManager;
    Ref<TavButton> exitButton;
    Ref<CueBallButtonController> cueBallButton;
    Ref<PerspectiveButtonController> perspectiveButton;
    Ref<CommonGameMessageController> messageController;
    Ref<DraggableShotSlider> shotSlider;
    Ref<BallReturnController> ballReturn;  // none in a mode without the rack
    Ref<Text> hint;
    Event<> onShowTapTip, onHideTapTip;

    std::string cueBallLockedMessage;  // why the cue ball can't be changed, while it can't
    bool lockCueBallButton = false;

private:
    void onExitButton();
    void onPerspectiveButton();
    void onCueBallButton();
};

class SoloGameUIController : public GenericGameModeUIController, public virtual ISoloGameUI {
public:
    static void describe(TypeDescription<SoloGameUIController>& type);

    virtual void show();
    virtual void hide();
    void setUserCue(const std::string& cueId);
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text);

    // ---- the course of a turn ----
    virtual void onBeginTurn();
    virtual void onStartShot();
    void onEndShot(const MessageInfo* message);
    // It goes into the rack, and its pip empties.
    virtual void onBallSunk(PoolBall& ball);

    // ---- the controls ----
    void showCueSlider() override;
    void hideCueSlider() override;
    void enableButtons() override;
    void disableButtons() override;
    CueBallButtonController& cueBallButton() const;
    void setCueBallButtonLock(bool isLocked);
    bool getCueBallButtonLock() const { return parts().lockCueBallButton; }

protected:
    // The first step of each mode's `init`: gives the slider to the player's cue, and follows his cameras and settings.
    void bindToTable(PoolEngineManager& engine);
    SoloHudParts& parts() const;
    void setFlag(const std::string& name, bool value);  // of the HUD's animator

    // One pip for each target ball of the table, as far as there are pips. It stays when its ball has gone.
    void layOutPips(const std::vector<Ref<PoolBall>>& targetBalls);
    // Those that are left, each in its place. One that has none begins a new row.
    void showTargetBalls(const std::vector<int>& ballIds);
    void fillBallReturn(const std::vector<int>& pocketedBallIds);

    Ref<PoolEngineManager> poolEngineManager;
    std::vector<Ref<BallPipController>> ballPips;

private:
    void lockPanels(bool isLocked);

    std::vector<int> pipBallIds;
    std::shared_ptr<Owner> binding;  // owns what listens to the table
};
