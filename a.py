import re,glob
def ed(p,*pairs):
    s=open(p).read()
    for a,b in zip(pairs[::2],pairs[1::2]):
        if a not in s: print("MISSING",p,a[:60])
        s=s.replace(a,b,1)
    open(p,'w').write(s)
M='game/table/modes/'
ed(M+'H2HPoolEngineManagerAdapter.h','played, and it ends shot timers.','played, lights the table\'s bonuses, and it ends shot timers.',
'PoolEngineManager.h"\n','PoolEngineManager.h"\n#include "game/table/rules/bonuses/TableBonusesManager.h"\n',
'''
protected:
''','''
    void turnOffFeltBonus(const Player& player, bool triggerSFX) override;
    virtual TargetRingController* getFeltBonusController(const RuzuDuzuPlayer& /*player*/) const {
        return feltBonusController.get();
    }

protected:
    using BonusState = TableBonusesManager::BonusState;

    Task<> configureTableBonuses(TableBonusConfig config);
    virtual Task<> configureFeltBonuses(int level);
    Task<TargetRingController*> createFeltBonusController(int level, Ref<PoolBall> ballToTrack);
    virtual void configurePocketBonuses(int level);
    virtual BonusState* getBonusState(RuzuDuzuPlayer& /*player*/) { return nullptr; }  // null: a table without any
    virtual int getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const;
    virtual std::optional<Vec3> tryGetFeltBonusPosition(const Player& player);
    virtual void turnOnSelectPocketTextAnimations(const Player& player, const BonusState& state, bool playSFX);
    std::vector<int> getPocketTextPattern(const BonusState& state) const;  // the pockets that are lit now
    bool hasTableBonuses(const Player& player);

''','''    virtual void onCalculatingShot''','''    virtual void alterShotIfNeeded(const Player& /*player*/, ShotInfo& /*shot*/) {}
    virtual void onCalculatingShot''',
'''query);
};''','''query);
    void resetTableBonuses(const Player& player);
    void resetFeltBonuses(const Player& player, BonusState& state, int turn);
    void resetPocketBonuses(const Player& player, BonusState& state, int turn);

    Ref<TargetRingController> feltBonusController;
};''')
ed(M+'H2HPoolEngineManagerAdapter.cpp','''        if (!isGameOver())''','''        if (calculated.shot) alterShotIfNeeded(player, *calculated.shot);
        if (!isGameOver())''','''    highlightBalls(player);
}''','''    resetTableBonuses(player);
    highlightBalls(player);
}

int H2HPoolEngineManagerAdapter::getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const {
    return player.shotNumber;
}''')
ed(M+'AdapterUtils.h','GameTimer.h"\n','GameTimer.h"\n#include "game/table/rules/bonuses/TableBonusesManager.h"\n','    Rules rules;\n','    Rules rules;\n    TableBonusConfig bonusConfig;\n',
'    bool operator==(const InputEventInfo&) const = default;','    auto operator<=>(const InputEventInfo&) const = default;')
ed(M+'SyncH2HPoolEngineManagerAdapter.h','8-ball or 9-ball.','8-ball or 9-ball. Against a person it streams the player\'s aim, and shows the other\'s.',
'#include "game/table/modes/AdapterUtils.h"','#include "game/table/driver/PlayerStateObserver.h"\n#include "game/table/modes/AdapterUtils.h"',
'Adapter.h"\n','Adapter.h"\n#include "game/table/physics/numbers/FVector3.h"\n',
'''
    float seed''','''    static constexpr float PERIODIC_NETWORK_TRANSFER_INTERVAL = 0.3f;  // seconds
    static constexpr float MAIN_PLAYER_FTUE_SHOT_ALTER_ANGLE = 15;

    float seed''',
'''    bool ignorePointerEventCallbacks() override;
''','''    void startGame() override;
    bool ignorePointerEventCallbacks() override;
    // Leaves out what can't be a ball of this table.
''','''
    void onCallingPocket''','''    void onInitiatingShot(const Player& player) override;
    void restoreJumpedBalls(const std::vector<BallMechanicalData>& states);

    Promise<int> enableCallPocketVisuals() override;
    void disableCallPocketVisuals(int excludePocketId, const Markers* controllers = nullptr) override;
    void onCallingPocket''','''protected:
''','''protected:
    void onFrame() override;
''','''
private:
''','''    void alterShotIfNeeded(const Player& player, ShotInfo& shot) override;
    virtual bool shouldAlterAICalculatedShot(const RuzuDuzuPlayer& /*player*/) const { return false; }
    virtual bool shouldRestoreAnyBall() const { return false; }
    BonusState* getBonusState(RuzuDuzuPlayer& player) override;
    int getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const override;

private:
''','''Ids(const Player& player);
''','''Ids(const Player& player);
    bool isWatchedFromElsewhere() const;
    bool isAiming(const RuzuDuzuPlayer& player) const;
    void SendToNetwork();
    void onSelectBall();
    void onUnselectBall();

    std::optional<PlayerStateObserver> playerStateObserver;
    FVector3 cueBallPositionSentOverNetwork;
''')
ed(M+'SyncH2HPoolEngineManagerAdapter.cpp','#include "engine/math/Numbers.h"','#include "engine/base/Log.h"\n#include "engine/math/Numbers.h"',
'#include "game/table/layouts','#include "game/table/effects/PocketTextController.h"\n#include "game/table/layouts',
'    co_return ruzuDuzuGameManager','    co_await configureTableBonuses(config.bonusConfig);\n    co_return ruzuDuzuGameManager',
'= config.rules;\n','= config.rules;\n    gameState()->bonusState.setBonusesLevel(config.bonusConfig);\n',
'''    manager.OnEnableControl.add(*this, [this](bool value) { shotController->OnEnableControl(value); });
''','''    manager.OnEnableControl.add(*this, [this](bool value) {
        shotController->OnEnableControl(value);
        if (gameState()->isInTutorial) onSetActiveBallsIds(RuzuDuzuPlayer::currentPlayer());
    });
    shotController->OnSelectBall.add(*this, [this] { onSelectBall(); });
    shotController->OnUnselectBall.add(*this, [this] { onUnselectBall(); });
''','''bool SyncH2HPoolEngineManagerAdapter::ignorePointer''','''// In the tutorial's match the player lines up the last shot himself.
void SyncH2HPoolEngineManagerAdapter::alterShotIfNeeded(const Player& player, ShotInfo& shot) {
    if (player->isLocalPlayer() && gameState()->isInTutorial && shouldAlterAICalculatedShot(*player) &&
        shot.isStraightShot())
        shot.alterAim(MAIN_PLAYER_FTUE_SHOT_ALTER_ANGLE);
}

TableBonusesManager::BonusState* SyncH2HPoolEngineManagerAdapter::getBonusState(RuzuDuzuPlayer&) {
    return &gameState()->bonusState;
}

int SyncH2HPoolEngineManagerAdapter::getTurnNumberForTableBonuses(const RuzuDuzuPlayer&) const {
    return RuzuDuzuPlayer::mainPlayer()->shotNumber + SyncH2HPoolPlayer::otherPlayer()->shotNumber;
}

bool SyncH2HPoolEngineManagerAdapter::ignorePointer''',
'''void SyncH2HPoolEngineManagerAdapter::syncBall''','''// ---- an opponent elsewhere ----

void SyncH2HPoolEngineManagerAdapter::startGame() {
    H2HPoolEngineManagerAdapter::startGame();
    if (!RuzuDuzuGameLogic::isOnLine() || isAIMode()) return;
    playerStateObserver.emplace(*RuzuDuzuPlayer::mainPlayer(), *tavGameModeDriver<IH2HDriver>());
    invokeRepeating(PERIODIC_NETWORK_TRANSFER_INTERVAL, PERIODIC_NETWORK_TRANSFER_INTERVAL, [this] {
        if (isWatchedFromElsewhere() && isAiming(*RuzuDuzuPlayer::mainPlayer())) SendToNetwork();
    });
}

bool SyncH2HPoolEngineManagerAdapter::isWatchedFromElsewhere() const {
    return playerStateObserver && RuzuDuzuGameLogic::controlInNetwork();
}

bool SyncH2HPoolEngineManagerAdapter::isAiming(const RuzuDuzuPlayer& player) const {
    return ruzuDuzuGameManager->isTimerRunning() && !physicsManager->anyShotInProgress() &&
           player.canControlCueStick() && !player.isAnyCueStickAnimationInProgress();
}

void SyncH2HPoolEngineManagerAdapter::SendToNetwork() {
    playerStateObserver->sendDataOverNetworkIfChanged();
    if (!shotController->sendCueBallPositionOverNetwork(cueBallPositionSentOverNetwork)) return;
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->moveCueBall(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onInitiatingShot(const Player& player) {
    H2HPoolEngineManagerAdapter::onInitiatingShot(player);
    if (isWatchedFromElsewhere()) SendToNetwork();
}

void SyncH2HPoolEngineManagerAdapter::onSelectBall() {
    if (!isWatchedFromElsewhere()) return;
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->selectCueBallPosition(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onUnselectBall() {
    if (!isWatchedFromElsewhere()) return;
    playerStateObserver->sendDataOverNetworkIfChanged();
    cueBallPositionSentOverNetwork = cueBall()->fPosition();
    tavGameModeDriver<ITavrixSyncH2HDriver>()->setCueBallPosition(cueBallPositionSentOverNetwork);
}

void SyncH2HPoolEngineManagerAdapter::onFrame() {
    H2HPoolEngineManagerAdapter::onFrame();
    if (!playerStateObserver || !RuzuDuzuGameLogic::controlFromNetwork() || isGameOver()) return;
    const Player opponent = SyncH2HPoolPlayer::otherPlayer();
    if (isAiming(*opponent)) shotController->UpdateFromNetwork(opponent);
}

void SyncH2HPoolEngineManagerAdapter::syncBall''',
'''    for (std::size_t i = 0; i < poolBalls.size() && i < states.size(); ++i) poolBalls[i]->setMechanicalData(states[i]);
}
''','''    std::size_t restored = 0;
    for (std::size_t i = 0; i < poolBalls.size() && i < states.size(); ++i) {
        if (!states[i].isPlausible()) continue;
        poolBalls[i]->setMechanicalData(states[i]);
        ++restored;
    }
    if (restored < poolBalls.size())
        logWarning("Only " + std::to_string(restored) + " of the table's balls came from the other player");
}

void SyncH2HPoolEngineManagerAdapter::restoreJumpedBalls(const std::vector<BallMechanicalData>& states) {
    if (std::ranges::any_of(states, &BallMechanicalData::jumpedOutOfTable) || gameState()->cueBallInPocket() ||
        shouldRestoreAnyBall())
        shotController->reActivateBalls();
}
''','''// ---- called pockets ----
''','''// ---- called pockets ----

Promise<int> SyncH2HPoolEngineManagerAdapter::enableCallPocketVisuals() {
    if (const Player player = RuzuDuzuPlayer::currentPlayer(); hasTableBonuses(player))
        turnOnSelectPocketTextAnimations(player, gameState()->bonusState, false);
    return H2HPoolEngineManagerAdapter::enableCallPocketVisuals();
}

// Of the lit pockets only the called one can still pay.
void SyncH2HPoolEngineManagerAdapter::disableCallPocketVisuals(int excludePocketId, const Markers* controllers) {
    H2HPoolEngineManagerAdapter::disableCallPocketVisuals(excludePocketId, controllers);
    if (excludePocketId < 0 || !hasTableBonuses(RuzuDuzuPlayer::currentPlayer())) return;
    for (const int pocket : getPocketTextPattern(gameState()->bonusState))
        pocketTexts.at(static_cast<std::size_t>(pocket))->animate(pocket == excludePocketId, false);
}
''')
ed(M+'AightRuzuDuzuEngineManagerAdapter.h','\nprivate:','''    bool shouldAlterAICalculatedShot(const RuzuDuzuPlayer& player) const override;
    bool shouldRestoreAnyBall() const override;

private:''')
ed(M+'AightRuzuDuzuEngineManagerAdapter.cpp','static_cast<std::size_t>(randNum % std::ssize(solids));','static_cast<std::size_t>((randNum % std::ssize(solids) + std::ssize(solids)) % std::ssize(solids));',
'void AightRuzuDuzuEngineManagerAdapter::highlightBalls(const Player& player) {','''bool AightRuzuDuzuEngineManagerAdapter::shouldAlterAICalculatedShot(const RuzuDuzuPlayer& player) const {
    return dynamic_cast<const AightRuzuDuzuPlayer&>(player).isBlack;
}

bool AightRuzuDuzuEngineManagerAdapter::shouldRestoreAnyBall() const { return gameState()->blackBallInPocket; }

void AightRuzuDuzuEngineManagerAdapter::highlightBalls(const Player& player) {''')
ed('game/table/rules/online/SyncH2HRuzuDuzuGameState.cpp','cueballPosition, nullptr, player','cueballPosition, TableBonusesManager::feltBonusOf(player), player')
ed('game/table/physics/simulation/BallMechanicalData.h','''
    bool operator==''','''    // For what another machine sends: in a pocket that exists, and in the room.
    bool isPlausible() const { return pocketId >= -1 && pocketId < 6 && isWithin(position, 50); }
    static bool isWithin(const FVector3& v, int limit) {
        const Fix64 most(limit);
        return v.x >= -most && v.x <= most && v.y >= -most && v.y <= most && v.z >= -most && v.z <= most;
    }

    bool operator==''') if False else None
ed(M+'SyncH2HPoolEngineManagerAdapter.cpp','!states[i].isPlausible()','!Relayed::isPlausible(states[i])','#include "game/table/physics/PhysicsManager.h"','#include "game/table/modes/Relayed.h"\n#include "game/table/physics/PhysicsManager.h"')
for p in glob.glob('game/table/driver/I*Driver.h'):
    s=open(p).read(); t=re.sub(r'public (ITavrixDriver|IH2HDriver|ITimerSubscriber)\b',r'public virtual \1',s); open(p,'w').write(t)
