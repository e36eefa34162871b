/*
 * Leads the player through the prizes that wait for him, one screen after the other, and claims
 * them on the way. Two passes exist, one for tournaments with their stages and one for the cup;
 * each is started by joinOrStart, which hands a caller the running pass if there is one. Both
 * watch the same lastVisit, and showInMenu throws CancelledException once that visit is over,
 * which unwinds the pass. Cup points gathered from tournaments and stages are summed up and shown
 * once at the end. Screens that reveal something already claimed use show instead, so that leaving
 * the menu doesn't swallow them.
 */
#include "game/features/tournaments/widgets/RewardsProcessors.h"

#include "engine/base/PerRun.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cup/api/CorvaneCupServiceApi.h"
#include "game/features/cup/api/CupLoadData.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/rewards/api/CaseLoadData.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/features/rewards/widgets/AwardAnimations.h"
#include "game/features/tournaments/api/TemplatePaths.h"
#include "game/features/tournaments/api/TournamentLoadData.h"
#include "game/features/tournaments/widgets/TournamentUIUtil.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"

using TournamentUIUtil::tournamentService;

namespace {

using Config = std::shared_ptr<TournamentConfigItem>;
using GrantIds = std::vector<std::int64_t>;
using Items = std::vector<RewardedItem>;

// The end is shared by everyone who joined the pass. It may stay pending for good when the screens
// vanish, which is why ui is kept beside it.
struct Pass {
    Ref<UIManager> ui;  // a reload closes its screens without an answer
    Promise<> end;
};
PerRun<CancellationToken> lastVisit;  // to the menu

// Who comes to the menu again while a pass still waits for the server joins that one, so that nothing is shown twice.
Promise<> joinOrStart(PerRun<Pass>& last, CancellationToken visit, Task<> (*run)()) {
    *lastVisit = std::move(visit);
    // The visit has been replaced before this check, so a joined pass goes on under the new token
    // rather than stop at the cancelled one of the visit before. A pass whose UIManager is gone is
    // given up even if it is still pending.
    if (!last->ui || !last->end.isPending()) *last = {UIManager::instance(), run().toPromise()};
    return last->end;
}

// One that doesn't open counts as closed.
Task<Box> show(std::string path, Box data = {}) try {
    co_return co_await runModal(std::move(path), std::move(data));
} catch (const CancelledException&) {
    // Must come before the general handler, which would take a cancelled pass for a closed screen
    // and let it go on.
    throw;
} catch (const Exception&) {
    CrashManager::sendHandledCrashReport(std::current_exception());
    co_return Box();
}

// Ends the pass when he goes elsewhere, such as to his battle.
Task<Box> showInMenu(std::string path, Box data = {}) {
    // Asked twice: here so that no screen opens over the place he went to, and again afterwards
    // because he may have left while it was open.
    if (lastVisit->isCancelled()) throw CancelledException();
    Box answer = co_await show(std::move(path), std::move(data));
    if (lastVisit->isCancelled()) throw CancelledException();
    co_return answer;
}

// Claims all ids but returns the items of just one grant: with ids 7, 8, 9 and revealedId 8, all
// three are claimed and only the items of 8 come back. The list is empty when that grant brought
// none.
Task<Items> claim(GrantIds ids, GrantReason reason, std::int64_t revealedId) {
    Items items;
    const auto grants = co_await service<RewardServiceApi>().claimGlobalRewardGrants(std::move(ids), reason);
    for (const ClaimedRewardGrant& claimed : grants)
        if (claimed.grantId == revealedId) items.push_back(claimed.rewardedItem);
    co_return items;
}

// ---- tournaments ----

// The earliest rank that is known stays.
void addUp(CorvaneCupStats& sum, const std::optional<CorvaneCupStats>& more) {
    const CorvaneCupStats stats = more.value_or(CorvaneCupStats());
    sum.score += stats.score;
    // A rank of 0 or less counts as unknown. If the sum has 0 and 12 is added, it becomes 12; a
    // later 8 leaves it at 12. When neither side knows a rank, the sum holds 0 and is no longer
    // empty.
    for (const auto rank : {&CorvaneCupStats::prevRankMode, &CorvaneCupStats::prevRankCorvaneCup})
        if ((sum.*rank).value_or(0) <= 0) sum.*rank = (stats.*rank).value_or(0);
}

// Of the cup for which it counted; none when he doesn't know of it any longer.
std::optional<Instant> cupStart(const TournamentConfigItem& tournament) {
    // One reading of the clock serves both the end and the entries, so the two can't disagree.
    const Instant now = TimeUtil::now(), end = tournament.getEndTime(now);
    // Takes the first entry, in the order in which they are given, that began before the
    // tournament's end; a cup that began at that very moment doesn't count.
    for (const CorvaneCupEntry& cup : currentUser()->corvaneCupUserData->combineActiveAndCompletedEntries(now))
        if (cup.startDate < end) return cup.startDate;
    return {};
}

// Also false for a null config, on which the callers rely before they dereference it.
bool countsForCup(const Config& config) { return config && config->crvcPointsEnabled; }

// Failures are reported and go no further, so a stage that can't be claimed doesn't stop the pass.
// An empty list sends no request.
Task<> claimStageRewards(GrantIds ids) try {
    if (!ids.empty())
        co_await service<RewardServiceApi>().claimGlobalRewardGrants(ids, GrantReason::tournamentStageComplete);
} catch (const Exception&) {
    CrashManager::sendHandledCrashReport(std::current_exception());
}

// They are never shown once their tournament has ended; their cup points count with its own.
void claimStagesWith(TournamentRewardGrant& grant) {
    const std::string& id = grant.tournamentRewardDefn.tournamentId;
    // The sum is written into the grant, where showAllTournaments reads it later. With 30 points
    // of its own and stages of 5 and 10, the grant then holds 45.
    if (!grant.corvaneCupStats) grant.corvaneCupStats = CorvaneCupStats();
    for (const auto& stage : tournamentService().getPendingStageRewardGrants(id))
        if (stage->corvaneCupStats) grant.corvaneCupStats->score += stage->corvaneCupStats->score;
    // Comes after the sum, which needs the grants while they are still pending. Nobody waits for
    // this claim, so the reveal isn't held up.
    claimStageRewards(tournamentService().getPendingStageRewardGrantIds(id)).forget();
}

// Any failure gives 0: guild points are an extra and mustn't keep the prize from being revealed.
// The definition is taken by value, so it lasts through the wait.
Task<int> guildPointsOf(TournamentRewardDefn result) try {
    GuildServiceApi& guilds = service<GuildServiceApi>();
    if (!guilds.isUserInGuild()) co_return 0;
    co_return co_await guilds.getUserGuildLeagueSeasonPointsFromGameId(result.tournamentId, result.place,
                                                                       GameType::TOURNAMENT);
} catch (const Exception&) {
    co_return 0;
}

// Empty when he hasn't been led through it to its end; null when the tournament isn't known any longer, so that there
// is nothing to show.
Task<std::optional<Config>> showTournamentEndModal(std::string tournamentId, TournamentEndState state,
                                                   int stageIndex) try {
    // Fetched before the screen opens, because an unknown tournament throws here and must be told
    // apart from a screen that was left early.
    const Config config = co_await tournamentService().getTournamentConfig(tournamentId);
    const Box answer = co_await showInMenu(
        TemplatePaths::TournamentEndModal,
        TournamentEndLoadData{.tournamentEndState = state, .tournamentConfig = config, .stageIndex = stageIndex});
    co_return answer.as<bool>() ? std::optional(config) : std::nullopt;
} catch (const CancelledException&) {
    throw;
} catch (const UnknownTournament&) {
    // An optional that holds a null config, not an empty one: the caller goes on and claims,
    // merely without guild or cup points.
    co_return Config();
} catch (const Exception&) {
    co_return std::nullopt;
}

// Who plays the next stage knows how this one has ended; he may also have bought back in since.
bool isOldNews(const TournamentStageRewardGrant& grant) {
    const auto entry = tournamentService().getUserTournamentEntry(grant.tournamentId);
    // For a grant of stage 1 this looks for stage 2 in his entry. Without an entry the result
    // counts as news and is shown.
    return entry && entry->stages.contains(grant.stageIndex + 1);
}

std::shared_ptr<TournamentRewardGrant> nextTournamentGrant() {
    const auto entry = tournamentService().getNextTournamentStandingsToDisplay();
    return entry ? tournamentService().getPendingRewardGrant(entry->rewardDefnId, false) : nullptr;
}

// ---- the cup ----

bool isOfKind(const CorvaneCupRewardGrant& grant, CorvaneCupType kind) {
    // OVERALL accepts every grant, whatever its type, which is why showAllCups leaves it for last.
    if (kind == CorvaneCupType::BATTLE) return dynamic_cast<const CorvaneCupBattleRewardGrant*>(&grant);
    return kind == CorvaneCupType::OVERALL || dynamic_cast<const CorvaneCupTournamentRewardGrant*>(&grant);
}

// All grants of the kind are claimed; that of the cup which is next to be displayed is shown. True when there was one.
// Nothing is claimed before its case can be opened: who is called away from the results finds them when he is back.
Task<bool> processCupRewards(CorvaneCupType kind, bool showsResults) {
    const auto entry = service<CorvaneCupServiceApi>().getNextCorvaneCupEntryToDisplay();
    std::shared_ptr<CorvaneCupRewardGrant> shown;
    GrantIds ids;
    for (const auto& grant :
         service<RewardServiceApi>().getGrants<CorvaneCupRewardGrant>(GrantReason::corvaneCupComplete)) {
        if (!isOfKind(*grant, kind)) continue;
        // Every grant of the kind is collected, though at most one is shown; the others are
        // claimed along with it.
        ids.push_back(grant->grantId);
        if (!shown && entry && holds(entry->rewardDefnIds, grant->corvaneCupRewardDefn.id)) shown = grant;
    }
    // Leaves before the claim, so without a grant to show, the collected ones stay pending.
    if (!shown) co_return false;
    if (showsResults) co_await showInMenu(TemplatePaths::CorvaneCupResultsScreen);
    co_await showInMenu(TemplatePaths::CorvaneCupEndingScreen, CorvaneCupEndingLoadData{kind, shown});
    // Lives to the end of the task and so spans both the claim and the opening of the case.
    const CurrencyBarPause untilRevealed;
    const Items items = co_await claim(ids, GrantReason::corvaneCupComplete, shown->grantId);
    // Still true: the ending was shown, even if there is no case to open.
    if (items.empty()) co_return true;
    // From here on the prize is his, so the screen opens even if he has left the menu meanwhile.
    co_await show(TemplatePaths::OpenMysteryRewards,
                  OpenMysteryRewardsLoadData{.mysteryBagType = shown->corvaneCupRewardDefn.clubBagType,
                                             .rewardedItems = items,
                                             .locationOpened = "corvane cup",
                                             .rewardSource = "corvane cup"});
    co_return true;
}

Task<> showAllTournaments() {
    CorvaneCupStats cup;
    std::optional<Instant> newestCup;
    while (const auto grant = nextTournamentGrant()) {
        const auto shown = co_await showTournamentEndModal(grant->tournamentRewardDefn.tournamentId,
                                                           TournamentEndState::TOURNAMENT_ENDED, -1);
        // Stops the whole pass, stages and cup screen included; this grant hasn't been claimed and
        // is found again next time.
        if (!shown) co_return;
        // Has to finish before the stats are read below, since it adds the points of the stages to
        // the grant.
        co_await TournamentRewardsProcessor::processTournamentReward(grant, *shown);
        if (!countsForCup(*shown)) continue;
        // In the next cup he has begun anew, whatever his place was in the one before.
        CorvaneCupStats stats = grant->corvaneCupStats.value_or(CorvaneCupStats());
        const std::optional<Instant> start = cupStart(**shown);
        // Say the sum holds rank 12 from cup 1 and this tournament belongs to cup 2: the sum loses
        // its ranks, and addUp then takes those of cup 2. If cup 1 turns up after cup 2, its own
        // ranks are dropped instead. Scores are added in both cases. An empty start compares as
        // older than any known one.
        if (start != newestCup) {
            CorvaneCupStats& older = start < newestCup ? stats : cup;
            older.prevRankMode = older.prevRankCorvaneCup = std::nullopt;
            newestCup = std::max(start, newestCup);
        }
        addUp(cup, stats);
    }
    while (const auto grant = tournamentService().getPendingStageRewardGrant()) {
        // Claimed without a screen, and its points aren't added to the sum.
        if (isOldNews(*grant)) {
            co_await claimStageRewards({grant->grantId});
            continue;
        }
        const auto shown = co_await showTournamentEndModal(
            grant->tournamentId, TournamentEndState::TOURNAMENT_STAGE_ENDED, grant->stageIndex);
        if (!shown) co_return;
        co_await claimStageRewards({grant->grantId});
        if (countsForCup(*shown)) addUp(cup, grant->corvaneCupStats);
    }
    // One screen for everything gathered above; without points there is nothing to show.
    if (cup.score > 0)
        co_await showInMenu(TemplatePaths::CorvaneCupStandingsScreen,
                            CorvaneCupStandingsLoadData{CorvaneCupType::TOURNAMENT, cup});
}

Task<> showAllCups() {
    bool hasShownResults = false;
    // The results screen belongs to the first kind that has something to show. Without a grant for
    // battles, tournaments open it, and OVERALL then goes straight to its ending.
    for (const CorvaneCupType kind : {CorvaneCupType::BATTLE, CorvaneCupType::TOURNAMENT, CorvaneCupType::OVERALL})
        if (co_await processCupRewards(kind, !hasShownResults)) hasShownResults = true;
}

}  // namespace

Promise<> TournamentRewardsProcessor::processAllTournamentRewards(CancellationToken visit) {
    static PerRun<Pass> pass;
    return joinOrStart(pass, std::move(visit), showAllTournaments);
}

Task<> TournamentRewardsProcessor::processTournamentReward(std::shared_ptr<TournamentRewardGrant> grant,
                                                           Config config) {
    // The id is inserted before the first wait, so of two calls for the same grant only one gets
    // past this line.
    if (!tournamentService().claimedTournamentGrants().insert(grant->grantId).second) co_return;
    const TournamentRewardDefn& result = grant->tournamentRewardDefn;
    const CurrencyBarPause untilRevealed;
    Items items;
    try {
        items = co_await claim({grant->grantId}, GrantReason::tournamentComplete, grant->grantId);
    } catch (const Exception& problem) {
        showProblem(problem).done();
        co_return;
    }
    // Only after the tournament's own claim has succeeded; otherwise its stages would be claimed
    // without it.
    claimStagesWith(*grant);
    // Guild points are looked up afterwards, so they never open a case on their own.
    if (items.empty()) co_return;
    const int guildPoints = config && config->guildPointsEnabled ? co_await guildPointsOf(result) : 0;
    // Appended as an item of its own, so the same screen reveals them after the rest.
    if (guildPoints > 0) items.emplace_back().guildPoints = guildPoints;
    co_await show(TemplatePaths::OpenMysteryRewards,
                  OpenMysteryRewardsLoadData{.mysteryBagType = result.cueBagType,
                                             .rewardedItems = items,
                                             .locationOpened = "tournament",
                                             .rewardSource = "tournament",
                                             .analyticsMetaData = result.tournamentId});
}

Promise<> CorvaneCupRewardsProcessor::processAllCorvaneCupRewards(CancellationToken visit) {
    // Separate from the pass for tournaments, so the two don't join each other. Errors of a claim
    // aren't caught on the way and reach the promise.
    static PerRun<Pass> pass;
    return joinOrStart(pass, std::move(visit), showAllCups);
}
