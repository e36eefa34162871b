/*
 * Plays the local player's side through the same objects that a person's turn uses. A turn goes
 * from finding a shot to calling a pocket, aiming, waiting and striking. These steps are spread
 * over many frames, so the player's timer is remembered at the beginning and compared later:
 * another timer means another turn, and the shot is dropped.
 */
#include "game/app/SelfPlay.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/h2h/api/H2HGameModes.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/fastbreak/SimultaneousH2HPoolPlayer.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"

namespace {

bool isInTieBreak() {
    // Without a player of this type there is no tie break, and the answer is false.
    const auto player = SimultaneousH2HPoolPlayer::mainPlayer();
    return player && player->inTieBreak;
}

// To the far cushion, and some of the way back.
ShotPtr lagShot() {
    const auto player = RuzuDuzuPlayer::mainPlayer();
    const Vec3 ball = player->cueball()->position();
    // The aim is one unit to the right of the cue ball, so only the direction counts.
    const auto shot = std::make_shared<ShotInfo>(player, ball, ball + Vec3::right(), ShotType::Straight);
    shot->setShotImpulse(0.3f, true);
    return shot;
}

}  // namespace

Task<> SelfPlay::enterMatch(std::shared_ptr<H2HConfigItem> tour) {
    // The table is loaded only once the match is joined.
    co_await service<H2HServiceApi>().joinMatch(tour, CurrencyType::Virtual);
    FlowManager::instance()->loadGameMode(gameModeOf(tour->tourType));
}

bool SelfPlay::isOwnTurnOpen() {
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    // A finished match or a stopped clock closes the turn, whatever the player could still do.
    if (!match || match->gameIsComplete || !match->isTimerRunning()) return false;
    const auto player = RuzuDuzuPlayer::mainPlayer();
    return player->cueball() && player->canControlCueStick();
}

Task<> SelfPlay::playEasiestShot(float secondsToAim) {
    const Ref<PoolEngineManager> table = RuzuDuzuGameManager::instance()->poolEngineManager;
    const auto player = RuzuDuzuPlayer::mainPlayer();
    const auto turn = player->timer;
    const ShotPtr shot = isInTieBreak() ? lagShot() : co_await table->aiManager->easiestPot(player);
    // The search may have taken a while, so the table must still exist and the turn must be the
    // same.
    if (table && player->timer == turn) co_await play(shot, secondsToAim);
}

Task<> SelfPlay::play(ShotPtr shot, float secondsToAim) {
    const Ref<PoolEngineManager> table = RuzuDuzuGameManager::instance()->poolEngineManager;
    const auto player = RuzuDuzuPlayer::mainPlayer();
    // The table and the player are captured by reference and live as long as this coroutine; the
    // timer is captured as it is now.
    const auto mayShoot = [&, turn = player->timer] { return table && isOwnTurnOpen() && player->timer == turn; };
    if (!shot || !mayShoot()) co_return;
    auto* const driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>();
    if (driver && driver->isRequiredToCallShot(dynamic_cast<SyncH2HPoolPlayer&>(*player)))
        driver->onSelectingPocket(shot->pocket ? shot->pocket->id : 0, true);
    co_await player->aimForTheShot(shot, false);
    co_await seconds(secondsToAim, TimeKind::unscaled);
    // Asked again, because the turn can end while he aims or waits.
    if (mayShoot()) player->cueStickController->playShot(player->cueStickController->getImpulse(*shot));
}
