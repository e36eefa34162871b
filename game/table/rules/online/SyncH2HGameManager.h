// Leads a match in turns between two players: eight-ball or nine-ball, against a person or a computer.
#pragma once
#include <optional>
#include <vector>

#include "game/table/hud/AIChatController.h"
#include "game/table/rules/online/H2HGameManager.h"

class PocketListener;
class SyncH2HPoolPlayer;
class SyncH2HRuzuDuzuGameLogic;
class SyncH2HRuzuDuzuGameState;
struct H2HSimResults;

class SyncH2HGameManager : public H2HGameManager {
public:
    // A text of "gameplay". At one device nobody is "you", so those that name a player have other words there.
    static std::string wordsFor(const std::string& key);

    SyncH2HRuzuDuzuGameLogic& syncH2HGameLogic() const;
    std::shared_ptr<SyncH2HRuzuDuzuGameState> syncH2HGameState() const;
    std::shared_ptr<GameState> currentGameState() const override;

    void start() override;
    void attachEventListeners();
    void update(float /*deltaTime*/) override { updateTimer(); }

    // Who shoots first: the server says it, or chance decides.
    void initTurns(std::optional<int> turnId = {});
    bool initialized() const { return hasFirstTurn; }
    // The server's word on where the match stands.
    void setBallInHand(bool cueBallInHand);
    void updateGameState(const SyncH2HRuzuDuzuGameState& newGameState);
    void updatePlayersState(const std::vector<std::shared_ptr<SyncH2HPoolPlayer>>& players);

    // A shot only notes that the turn passes. The mode lets it pass before the next shot.
    void changeTurnsifRequired();
    bool isNextShotBy(const RuzuDuzuPlayer& player) const;
    void playNextShot(std::shared_ptr<GameTimer> timer) override;
    Vec3 getDefaultAimDirection() const override;
    void onRepositioningPocketedBall(int ballId) override;
    // What the server has been told of the shot that rolls: only those pots earn points.
    void setReportedShot(const H2HSimResults& judged);
    void callOnUpdatingActiveBallsIds();

    // An opponent's time on another machine is ended by the server, which then forces it here.
    void endTimer(const Player& player) override;
    void callOnEndTimer(bool forceEndTime);

    void OnStartShot(const Player& player) override;
    void OnEndShot(const Player& player, const MessageInfo* messageInfo) override;

protected:
    virtual bool canPlayPocketCongratulation(const Player& player, const BallListener& ball) const;
    virtual bool isFinalBall(const Player&, const BallListener&) const { return false; }  // the 8 ball, in its turn
    virtual void playCrowdReactionOnPocketing(BallListener& ball, PocketListener& pocket, const Player& player);

private:
    Promise<> prepareForNextShot();
    void onBallHitPocket(BallListener& ball, PocketListener& pocket);
    void praisePot(BallListener& ball, PocketListener& pocket);
    Task<> onTimeout(Player player);
    Task<> letBotCommentFoul(bool isItsOwn);

    AIChatController aiChatController;
    int ballsSunkInARow = 0;  // by the local player, in this turn
    std::vector<int> ballsThatEarn;
    bool hasWonWithShot = false;
    bool hasFirstTurn = false;
    std::shared_ptr<GameTimer> expiredTimer;  // its end is under way: a computer may still think
};
