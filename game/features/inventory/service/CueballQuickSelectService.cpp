/*
 * Stores the rules on the user before publishing them, so that a listener to the event finds the
 * record already up to date.
 */
#include "game/features/inventory/service/CueballQuickSelectService.h"

#include "game/online/models/SidebandData.h"
#include "game/online/models/User.h"

CueballQuickSelectService::CueballQuickSelectService() {
    publishesLatest<UserCueballQuickSelectRulesUpdatedEvent>();
    onSideband(&SidebandData::cueballQuickSelectRules, [this](User& user, const auto& rules) {
        user.cueballQuickSelectRules = rules;
        publish(UserCueballQuickSelectRulesUpdatedEvent{{}, rules});
    });
}
