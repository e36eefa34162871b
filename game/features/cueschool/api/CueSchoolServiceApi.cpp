/*
 * Finds tiers by id with a scan of the player's own ladder, which the implementing service
 * supplies.
 */
#include "game/features/cueschool/api/CueSchoolServiceApi.h"

#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/online/Current.h"
#include "game/online/models/User.h"

std::shared_ptr<CueSchoolItem> CueSchoolServiceApi::findTier(const std::string& itemId) const {
    for (const auto& tier : getUserCueSchoolItems())
        if (tier->id == itemId) return tier;
    return nullptr;
}

// Needs a current user. An active id that matches no tier gives null.
std::shared_ptr<CueSchoolItem> CueSchoolServiceApi::activeTier() const {
    return findTier(currentUser()->cueSchool->activeItemId);
}
