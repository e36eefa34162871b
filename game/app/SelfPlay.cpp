#include "game/app/SelfPlay.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/modes/SyncH2HPoolEngineManagerAdapter.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/table/shot/NewCueStickController.h"

Task<> SelfPlay::enterMatch(std::shared_ptr<H2HConfigItem> tour) {
    co_await ServiceLocator::instance()->getService<H2HServiceApi>()->joinMatch(tour, CurrencyType::Virtual);
    FlowManager::instance()->loadGameMode(tour->tourType == TourType::nineball ? TemplatePaths::NineRuzuDuzuGameMode
                                                                               : TemplatePaths::H2HPoolGameMode);
}

bool SelfPlay::isOwnTurnOpen() {
    const RuzuDuzuGameManager* const match = RuzuDuzuGameManager::instance();
    return match && !match->gameIsComplete && match->isTimerRunning() &&
           RuzuDuzuPlayer::mainPlayer()->canControlCueStick();
}

Task<> SelfPlay::playEasiestShot(float secondsToAim) {
    const Ref<ITavrixSyncH2HDriver> driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>();
    const Ref<PoolEngineManager> table = driver->poolEngineManager();
    const auto player = std::static_pointer_cast<SyncH2HPoolPlayer>(RuzuDuzuPlayer::mainPlayer());
    const auto mayShoot = [&, turn = player->timer] { return table && isOwnTurnOpen() && player->timer == turn; };

    const ShotPtr shot = co_await table->aiManager->easiestPot(player);
    if (!mayShoot()) co_return;
    if (driver->isRequiredToCallShot(*player)) driver->onSelectingPocket(shot->pocket ? shot->pocket->id : 0, true);
    co_await player->aimForTheShot(shot, false);
    co_await seconds(secondsToAim, TimeKind::unscaled);
    if (mayShoot()) player->cueStickController->playShot(player->cueStickController->getImpulse(*shot));
}
