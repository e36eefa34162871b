// The ladder of a new player: each head-to-head match, won or lost, counts towards the tier on which he stands.
#include <algorithm>

#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/cueschool/api/SkipCueSchoolItemCommand.h"
#include "game/online/models/GlobalGameData.h"
#include "server/core/Events.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

// The lowest that isn't done.
const CueSchoolItem* activeTier(Transaction& tx, const CueSchoolUserData& school) {
    if (!school.enabled || !school.group) return nullptr;
    for (const auto& tier : tx.catalogue().global().cueSchoolGroups.at(*school.group))
        if (!school.isDone(tier->id)) return tier.get();
    return nullptr;
}

void showActiveTier(Transaction& tx, CueSchoolUserData& school) {
    const CueSchoolItem* const tier = activeTier(tx, school);
    school.activeItemId = tier ? tier->id : "";
}

// The ladder may have other tiers than when he was last here.
void followLadder(Transaction& tx, const UserLoaded& event) {
    if (event.user.cueSchool->enabled) showActiveTier(tx, *event.user.cueSchool);
}

void leaveTier(Transaction& tx, User& user, const CueSchoolItem& tier, std::vector<std::string>& doneIds) {
    doneIds.push_back(tier.id);
    showActiveTier(tx, *user.cueSchool);
    user.cueSchool->itemProgress = 0;

    const auto grant = std::make_shared<CueSchoolRewardGrant>();
    grant->cueSchoolRewardDefn.itemId = tier.id;
    addGrant(tx, user, grant, GrantReason::cueSchoolTierComplete, tx.catalogue().reward(tier.rewardId, 0));
    tx.raise(FeaturesUnlocked{user});
}

void countMatch(Transaction& tx, const MatchEnded& event) {
    CueSchoolUserData& school = *event.user.cueSchool;
    const CueSchoolItem* const tier = activeTier(tx, school);
    if (tier && ++school.itemProgress >= tier->h2hRequired) leaveTier(tx, event.user, *tier, school.completedItemIds);
}

// A tier that has been finished meanwhile is no reason to refuse.
SkipCueSchoolItemCommand::Result skip(Transaction& tx, const SkipCueSchoolItemParams& asked) {
    require(tx.catalogue().global().cueSchoolEnableSkip(), "SKIP_DISABLED");
    CueSchoolUserData& school = *tx.user().cueSchool;
    if (school.isDone(asked.itemToSkip)) return {};
    const CueSchoolItem* const tier = activeTier(tx, school);
    require(tier && tier->id == asked.itemToSkip, "NOT_THE_ACTIVE_TIER");
    leaveTier(tx, tx.user(), *tier, school.skippedItemIds);
    return {};
}

}  // namespace

void addCueSchool(Routes& routes) {
    routes.on<UserLoaded>(followLadder);
    routes.on<MatchEnded>(countMatch);
    routes.command<SkipCueSchoolItemCommand>(skip);
}

}  // namespace server
