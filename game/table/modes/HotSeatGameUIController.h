// The screen of a match at one device, between two people or against the computer.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "game/table/modes/ISoloGameUI.h"

class AngleButtonController;
class Animator;
class CanvasGroup;
class DraggableShotSlider;
class H2HSpinButtonController;
class HotSeatPlayerPanel;
class RuzuDuzuPlayer;
class Text;
struct SpinModalData;

class HotSeatGameUIController : public Component, public ISoloGameUI {
public:
    static void describe(TypeDescription<HotSeatGameUIController>& type);

    Event<> onNewRack;       // the winner's panel was closed by its button
    Event<> onChangePocket;  // the player wants to call another one

    Ref<DraggableShotSlider> slider;
    std::vector<Ref<HotSeatPlayerPanel>> players;

    void show(bool isShown);
    void startRack();
    void setNames(const std::vector<std::string>& names);
    void startTurn(const RuzuDuzuPlayer& shooter);
    void startShot();  // leaves the picture to the balls
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text);
    // The black's pocket: none asked for, to be tapped, or tapped.
    enum class PocketCall { none, open, made };
    void showPocketCall(PocketCall call);
    // The racks won by each; the reason may be empty.
    void showWinner(const std::string& name, const std::vector<int>& score, const std::string& reason);

    void showCueSlider() override;
    void hideCueSlider() override;
    void enableButtons() override;
    void disableButtons() override;
    bool isSpinOrAngleUIOn() const;
    void showOpponentsSpin(const SpinModalData& data);

protected:
    void onWake() override;
    void onFrame() override;

private:
    void askToLeave(bool asks);
    void leave();
    void showHand(bool isShown);
    void toggleView();
    void showView();
    void changePocket() { onChangePocket.raise(); }
    void askForNewRack();

    Ref<CanvasGroup> screen, hand, message, winner;
    Ref<Text> messageText, hintText, winnerText, scoreText, reasonText, viewName;
    Ref<Object> hint, changePocketButton, winnerPanel;
    Ref<Animator> leaveQuestion;
    Ref<H2HSpinButtonController> spinButton;
    Ref<AngleButtonController> angleButton;
    Tween messageFade, handFade;
};
