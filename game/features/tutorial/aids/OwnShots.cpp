#include "game/features/tutorial/aids/OwnShots.h"

#include "game/core/events/EventBusRef.h"
#include "game/features/campaign/api/CampaignLoadData.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/table/rules/challenge/ChallengeGameManager.h"
#include "game/table/rules/online/H2HGameManager.h"

void onOwnMatchShot(const Owner& listener, std::function<void()> count) {
    EventBusRef::instance()->eventBus().subscribe<PoolH2HUserShotEvent>(
        listener, [count](const PoolH2HUserShotEvent& event) {
            if (event.poolH2HUserShotAction->userId == currentUser()->id) count();
        });
}

void onOwnChallengeShot(const Owner& listener, std::function<void()> count) {
    EventBusRef::instance()->eventBus().subscribe<PoolCampaignUserShotEvent>(listener,
                                                                             [count](const auto&) { count(); });
}

bool isHeadToHeadTable() { return dynamic_cast<H2HGameManager*>(RuzuDuzuGameManager::instance()); }
bool isChallengeTable() { return dynamic_cast<ChallengeGameManager*>(RuzuDuzuGameManager::instance()); }

int serverNumber(const std::string& setting, int otherwise) {
    const std::string* const text = currentGameData()->settings.find(setting);
    return text ? std::atoi(text->c_str()) : otherwise;
}
