/*
 * Joins what the server pushes about the lucky shot with the prizes in the game data, and sends
 * the player's commands. The running shot and the game data may arrive in either order, so both
 * arrivals lead to announceEvent, which stays silent until the two are there. The player's own
 * record isn't kept here but in the User.
 */
#include "game/features/luckyshot/service/LuckyShotService.h"

#include "game/features/luckyshot/api/LuckyShotCommands.h"
#include "game/features/luckyshot/api/LuckyShotTopic.h"
#include "game/online/CommandResults.h"
#include "game/online/accounts/GameLayoutServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

LuckyShotService::LuckyShotService() {
    onPush<LuckyShotTopic, LuckyShotDataUpdatedMessage>([this](const auto& message) {
        // Stored before the announcement, because announceEvent reads the field and not the
        // message.
        lastLuckyShotData = message.updatedLuckyShotData;
        announceEvent();
    });
    onGameData([this](const GlobalGameData&) { announceEvent(); });
    onSideband(&SidebandData::luckyShotUserData, [](User& user, const auto& shots) {
        // The record is replaced first, so a listener that looks at this user finds the new shots.
        user.luckyShotUserData = shots;
        announce(LuckyShotUserDataUpdatedEvent{shots});
    });
}

// Its prizes are in the catalogue.
void LuckyShotService::announceEvent() const {
    if (lastLuckyShotData && currentGameData()) announce(LuckyShotDataUpdatedEvent{lastLuckyShotData});
}

// Null until the first push has come.
std::shared_ptr<LuckyShotData> LuckyShotService::getCurrentLuckyShotEventData() const { return lastLuckyShotData; }

std::vector<std::shared_ptr<LuckyShotRewardItemDefn>> LuckyShotService::getRewards() const {
    if (const auto data = currentGameData()) return data->luckyShotRewards;
    return {};
}

Promise<std::optional<GameLayout>> LuckyShotService::getLayout(const std::string& layoutName) {
    return service<GameLayoutServiceApi>().getLayout(layoutName);
}

Promise<> LuckyShotService::sendLuckyShotSessionState(bool isInActiveSession) {
    return runCommand(SetLuckyShotSessionStateCommand({isInActiveSession})).then(*this, [isInActiveSession] {
        // Set in the continuation, so the record keeps its old value while the command is under
        // way. The user is looked up at that moment, not when the command was sent.
        currentUser()->luckyShotUserData->isInActiveSession = isInActiveSession;
    });
}

Promise<LuckyShotReward> LuckyShotService::sendTakeShot(std::optional<int> targetIndexAchieved) {
    return ask(*this, TakeLuckyShotCommand({targetIndexAchieved}), &TakeLuckyShotResult::reward);
}
