// The prizes on the stages of a challenge's ladder: what their cells show, how a claim is played, and what is left
// when the challenge has ended.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/online/models/RewardInstance.h"

namespace StageRewards {

// Its own things, then its cases. Club points are left out unless the player's club plays a season.
DisplayRewards of(const std::optional<RewardInstance>& reward, const std::vector<std::string>& rewardIds);
// Copies the first cell until there are enough, but no more than `most`.
void show(PoolUIUtil::RewardImages& cells, const DisplayRewards& rewards, std::size_t most);

// The server's answer lacks the club points that the cells show.
Promise<> playAward(const PoolUIUtil::RewardImages& cells, const std::optional<RewardedItem>& item,
                    PoolUIUtil::AwardOptions options);

// Tells the player, claims them and opens them as one case. `featureKey` names the challenge.
Task<> handOutLeftovers(RewardGrants grants, std::string featureKey, std::string location);
// For popups that come by themselves: while the server is asked, no popup shows that more are to come.
Task<> untilLeftoversAreOut(CancellationToken token);

}  // namespace StageRewards
