// Leads one match from shot to shot: it starts turns, watches their time, and passes on how each shot ended.
#pragma once
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/math/Vec.h"
#include "game/table/rules/ReplayManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

class BallListener;
class EffectsController;
class GameState;
class GameTimer;
class PhysicsManager;
class PoolBall;
class PoolEngineManager;
class RuzuDuzuAIManager;
class RuzuDuzuGameLogic;
struct MessageInfo;
struct NoStopForce;

// Made by `makeOwner`; the table's engine holds it.
class RuzuDuzuGameManager : public Owner {
public:
    using Player = std::shared_ptr<RuzuDuzuPlayer>;
    using Players = std::vector<Player>;
    struct SpottedBall {
        Ref<PoolBall> ball;
        Vec3 position;
    };

    static RuzuDuzuGameManager* instance();  // of the running match
    ~RuzuDuzuGameManager() override;

    std::shared_ptr<RuzuDuzuGameLogic> gameLogic;
    ReplayManager replayManager;
    bool gameIsComplete = false;
    Ref<PhysicsManager> physicsManager;
    Ref<RuzuDuzuAIManager> aiManager;
    Ref<PoolEngineManager> poolEngineManager;

    Event<bool> OnEnableControl;
    Event<> OnGameComplete;
    Event<const Player&> OnShotEnded;  // and the game goes on
    Event<const Player&, bool> OnSetActivePlayer;
    Event<const Player&> OnSetActiveBallsIds;

    void initialize(PhysicsManager& physicsManager, RuzuDuzuAIManager* aiManager, PoolEngineManager& poolEngineManager);
    virtual void start() = 0;
    virtual void update(float /*deltaTime*/) {}
    virtual void stopGame();
    virtual void forfeit(const Player& /*winner*/) {}
    virtual void OnDisable();

    virtual std::shared_ptr<GameState> currentGameState() const = 0;
    std::shared_ptr<GameState> getClonedCurrentGameState() const;
    Players getAllClonedPlayers() const;
    virtual Player getCurrentPlayer(const Players& allPlayers) const;
    static Player getShotPlayer(const Players& allPlayers, const RuzuDuzuPlayer& shotPlayer);
    virtual std::vector<NoStopForce> getMiscForces(const RuzuDuzuPlayer& player) const;
    const std::vector<Ref<PoolBall>>& PoolBalls() const;  // cue ball first

    // Turns.
    virtual void playNextShot(std::shared_ptr<GameTimer> timer);
    void CallOnStartTime(const Player& player, bool changeCameraIfRequired);
    virtual Vec3 getDefaultAimDirection() const;
    virtual PoolBall* getBallToAimAt() const { return nullptr; }
    // Pocketed balls that return to the table before the next shot, and where to.
    virtual bool shouldPlaceBackAnyPocketedBall(std::vector<SpottedBall>& spottedBallsInfo) const;
    virtual void onRepositioningPocketedBall(int /*ballId*/) {}

    // Their time. The elapsed fraction isn't cut at 1.
    const std::shared_ptr<GameTimer>& timer() const { return turnTimer; }
    float elapsedTime() const { return elapsed; }
    virtual bool isTimerRunning() const { return calculateTime; }
    virtual void setTimer(std::shared_ptr<GameTimer> timer);
    virtual void updateTimer();
    void stopTimer();
    virtual void endTimer(const Player& player);
    void invokeEndTimeEvents(const std::shared_ptr<GameTimer>& timer, const Player& player);

    // Shots. The physics tells when one starts and when all balls lie still.
    virtual void OnStartShot(const Player& player);
    virtual void OnEndShot(const Player& player, const MessageInfo* messageInfo);
    virtual void OnPhysicsManagerOnOnBallMove(BallListener& ball);
    void playDeadBallEffectIfNecessary(const PoolBall& ball1, const PoolBall& ball2, Vec3 position);
    void playDeadBallEffect(Vec3 position);

    virtual void CallOnEnableControl(const Player& player, bool value);
    void CallOnEndShot(const Player& player) { OnShotEnded.raise(player); }
    void CallOnGameComplete();
    void CallOnSetActivePlayer(const Player& player, bool value) { OnSetActivePlayer.raise(player, value); }
    void CallOnSetActiveBallsIds(const Player& player) { OnSetActiveBallsIds.raise(player); }

protected:
    EffectsController* effects() const;  // none on a table without crowd and explosions
    bool calculateTime = false;          // waiting for the player's shot

    // Until the match ends.
    template<class... A, class F>
    void listen(Event<A...>& event, F listener) {
        const EventToken token = event.add(*this, std::move(listener));
        physicsSubscriptions.push_back([&event, token] { event.remove(token); });
    }

    void listenToTraps();  // on which the cue ball lands

private:
    std::shared_ptr<GameTimer> turnTimer;
    float elapsed = 0;
    std::vector<std::function<void()>> physicsSubscriptions;
};
