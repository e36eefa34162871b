// How the club's season has ended, and the button that claims its reward. Whatever fails, it claims what waits and
// hands the screen back.
#pragma once
#include <functional>

#include "engine/async/Task.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardedItem.h"
#include "game/ui/framework/views/UIView.h"

class GuildDivisionItem;
class GuildStandingsController;
class Text;

class GuildSeasonResultsController : public UIView {
public:
    static void describe(TypeDescription<GuildSeasonResultsController>& type);
    // Lock key shared by showResults and playAwards.
    static constexpr const char* LOADING_GUILD_RESULTS = "LOADING_GUILD_RESULTS";
    struct LoadData {
        // Must not be null: afterLoad, showResults and claim all dereference it unchecked.
        std::shared_ptr<GuildSeasonRewardGrant> guildSeasonRewardGrant;
        // Optional; called last, after the remaining grants have been sent for.
        std::function<void()> onExit;
    };

    // Raised with true on load and with false as soon as a claim starts.
    Event<bool> onClaimButtonEnabled;
    // A run of showResults that gets to its end raises just one of onShowResults and
    // onShowResultsNoRewards, as hasRewards decides.
    Event<> onLoading, onShowResults, onShowResultsNoRewards, onShowRewards;
    Event<> onPromoted, onRelegated;

    void afterLoad() override;
    void onClaimRewards() { claim().forget(); }
    static bool hasRewards(const GuildSeasonRewardDefn& prize);

private:
    Task<> showResults();
    Task<> claim();
    Task<> playAwards(std::vector<RewardedItem> items);
    void claimAllUnclaimedRewardsAndExit();

    Ref<Text> title, finishedPlacement;
    Ref<GuildDivisionItem> guildDivisionItem;
    Ref<GuildStandingsController> guildStandingsController;
};
