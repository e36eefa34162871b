// A player's plate in a match: who he is, his cue ball, his shot clock, the balls that he has left, and what he says.
#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class BallPipController;
class GameTimer;
class H2HChatBubble;
class Looks;
class ProfilePicController;
class Ring;
class RuzuDuzuPlayer;
class Text;
class WebImage;

class PlayerHudElementController : public Component {
public:
    static void describe(TypeDescription<PlayerHudElementController>& type);

    bool isOpponent = false, chatBubbleEnabled = false;
    Ref<ProfilePicController> userProfilePic;
    Event<> onRefreshCueBall;  // the opponent has taken another one

    // Resolves also when nothing could be learnt of him.
    Promise<> setUserInfo(const std::string& id);
    void setPlayerName(const std::string& text);
    const std::string& playerName() const { return name; }
    void setCueBall(const std::string& id);
    void setTurn(bool isHisTurn);
    void lowerChatBubble(bool isLow);                        // to below the referee's line
    void takeOver(const PlayerHudElementController& other);  // shows the player that it shows

    // ---- the shot clock ----
    void setTimer(std::shared_ptr<const GameTimer> shotTimer);
    void resetTimer();
    int getTimerSeconds() const { return timerSeconds.value_or(0); }
    bool isTimerRunning() const { return timer != nullptr; }

    // ---- the balls that are left. Those that have gone go at once, new ones come a second later. ----
    void setActiveBallsIds(const std::shared_ptr<RuzuDuzuPlayer>& player);
    void setActiveBallsIds(const std::vector<int>& ids);

protected:
    void onWake() override { resetTimer(); }
    void onFirstFrame() override;
    void onFrame() override;

private:
    Task<> showUser();
    void updateTimer();
    void setTimerSeconds(int seconds);
    void setTimerPercentage(float elapsed);
    void addMissingPips(const std::vector<int>& ids);

    Ref<Looks> looks;
    Ref<Text> nameField, timerField, lateField;
    Ref<H2HChatBubble> chatBubble;  // may be absent
    Ref<WebImage> chalkImage;
    std::vector<Ref<Ring>> timerFills;  // they show the time that is left
    std::vector<Ref<BallPipController>> ballPips;

    std::string userId, name, cueBallId;
    std::shared_ptr<const GameTimer> timer;
    std::optional<int> timerSeconds;
    std::map<int, Ref<BallPipController>> balls;
    Tween delayedBallPipUpdate;
    bool firstBallPipRun = true;
};
