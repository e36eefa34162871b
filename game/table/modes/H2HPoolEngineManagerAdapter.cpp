/*
 * Runs the computer's side of a turn and the changes around a turn's start and end.
 * calculatePlayerShot puts a fresh query on the player and starts a detached coroutine,
 * useCalculatedShot, which awaits the AI manager and hands the result to hooks that subclasses
 * override. Player, timer and coroutine share that query: cancelling it stops the wait, and
 * comparing it with the player's current one shows whether the coroutine is out of date.
 */
#include "game/table/modes/H2HPoolEngineManagerAdapter.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/effects/PocketTextController.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/table/shot/ShotController.h"

void H2HPoolEngineManagerAdapter::describe(TypeDescription<H2HPoolEngineManagerAdapter>& type) {
    type.name("H2HPoolEngineManagerAdapter")
        .base<PoolEngineManager>()
        .field("SFX_Pocket_8BallWin", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallWin)
        .field("SFX_Pocket_8BallLose", &H2HPoolEngineManagerAdapter::SFX_Pocket_8BallLose);
}

void H2HPoolEngineManagerAdapter::playMatchEndAudio(bool isWon) const {
    if (SoundManager::instanceInvalid()) return;
    SoundManager::instance()->stopMusic();
    // The clip is chosen now and captured by value, so the delayed call needs nothing from this
    // adapter, which may be gone by then.
    delayedCall(
        *SoundManager::instance(), SoundManager::DEFAULT_FADE_TIME,
        [fanfare = isWon ? SFX_Pocket_8BallWin : SFX_Pocket_8BallLose] { SoundManager::instance()->playSfx(fanfare); });
}

void H2HPoolEngineManagerAdapter::markClosedPockets(const ChallengeMetaInfo::SerializableData& rules) {
    if (!rules.usePocketRule || !rules.validPocketIds || rules.validPocketIds->empty()) return;
    // Ids are counted along the list, so the texts must come in pocket order from 0. If
    // isValidPocket accepts 2 and 5, texts 0, 1, 3 and 4 are marked.
    int pocketId = 0;
    for (const Ref<PocketTextController>& text : initializePocketTexts())
        text->highLight(!rules.isValidPocket(pocketId++), true);
}

void H2HPoolEngineManagerAdapter::calculatePlayerShot(const Player& player) {
    // Has to come before the assignment below, which would otherwise drop a running query without
    // cancelling it.
    cancelCalculatePlayerShot(player);
    player->calcQuery = std::make_shared<CalcQuery>(player);
    if (player->timer) player->timer->calcQuery = player->calcQuery;
    useCalculatedShot(player->calcQuery).forget();
}

// A computer that lets its time run out keeps its query, whose cancellation ends its hesitating.
Task<> H2HPoolEngineManagerAdapter::useCalculatedShot(std::shared_ptr<CalcQuery> query) {
    const Player player = query->player;
    try {
        const CalculatedShot calculated = co_await aiManager->calculatePlayerShot(query);
        if (calculated.shot) alterShotIfNeeded(player, *calculated.shot);
        // The match may have ended during the await. Unlike alterShotIfNeeded, this hook is also
        // called with a null shot.
        if (!isGameOver()) onCalculatingShot(calculated.shot, player, query->allowTimerToExpire);
    } catch (...) {
        if (!query->cancelled) query->setResult(true);  // no shot will come: the clock ends the turn
        throw;
    }
    // A newer query may have replaced this one during the await; without the comparison, its
    // calculation would be disposed here.
    if (player->calcQuery == query && !query->allowTimerToExpire) clearCalcQuery(player);
}

// Without a player everybody's, as when the match ends in the middle of a computer's turn.
void H2HPoolEngineManagerAdapter::cancelCalculatePlayerShot(const Player& player) {
    for (const Player& each : player ? std::vector{player} : RuzuDuzuPlayer::players()) {
        // The local copy keeps the query alive during cancel, even if the player's own reference
        // is dropped meanwhile.
        if (const auto query = each->calcQuery) query->cancel();
        clearCalcQuery(each);
    }
}

void H2HPoolEngineManagerAdapter::clearCalcQuery(const Player& player) {
    if (!player || !player->calcQuery) return;
    // Disposed explicitly, because the timer or the coroutine may still hold the object after the
    // reset.
    player->calcQuery->dispose();
    player->calcQuery.reset();
}

void H2HPoolEngineManagerAdapter::onStartShot(const Player& player) {
    PoolEngineManager::onStartShot(player);
    clearHighlightedBalls(player);
}

void H2HPoolEngineManagerAdapter::onEndTime(const std::shared_ptr<GameTimer>& timer, const Player& player) {
    shotController->OnEndTime(player);
    shotController->stopShot(player);
    shotController->disableShotControl(player);
    PoolEngineManager::onEndTime(timer, player);
}

void H2HPoolEngineManagerAdapter::onStartingNextShotTimer(const Player& player, bool changeCameraIfRequired) {
    PoolEngineManager::onStartingNextShotTimer(player, changeCameraIfRequired);
    resetTableBonuses(player);
    highlightBalls(player);
}

int H2HPoolEngineManagerAdapter::getTurnNumberForTableBonuses(const RuzuDuzuPlayer& player) const {
    return player.shotNumber;
}
