/*
 * Keeps the tournament schedule and answers questions about it and about the user's entries.
 * takeSchedule replaces two lists together, the unfiltered one and scheduledTournaments with those
 * the player may see, while getTournamentInfo refreshes a single tournament in them. Which list a
 * method reads decides whether a withheld tournament counts as known. Entries are not stored here
 * but read from the current user, whose data a sideband message replaces. Prizes come on demand:
 * the config is filled with its reward tables, and then the previews are scaled by cohort tier.
 */
#include "game/features/tournaments/service/TournamentService.h"

#include <cmath>

#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/store/api/StoreServiceApi.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/features/tournaments/api/TournamentTopic.h"
#include "game/online/CommandResults.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/SidebandData.h"

namespace {

using FinishesRule = TournamentConfigItem::TournamentFinishesRule;

// The pointers lead into the tournament's config and are good only as long as that config holds
// these requirements.
std::vector<const FinishesRule*> finishesRulesOf(const TournamentInfo& tournament) {
    std::vector<const FinishesRule*> rules;
    for (const auto& requirement : tournament.config->entryRequirements)
        if (const auto* const rule = dynamic_cast<const FinishesRule*>(requirement.get())) rules.push_back(rule);
    return rules;
}

// Works on its own copy, so the list passed in keeps its content. Null tournaments and those
// without a config are dropped before keep is asked, so keep may rely on both.
template<class Keep>
Tournaments those(Tournaments tournaments, Keep keep) {
    std::erase_if(tournaments,
                  [&](const auto& tournament) { return !tournament || !tournament->config || !keep(*tournament); });
    return tournaments;
}

int scaleValue(int value, int percentAdjust) {
    if (percentAdjust == 0) return value;
    return static_cast<int>(std::ceil((static_cast<float>(percentAdjust) + 100) / 100 * static_cast<float>(value)));
}

void scale(BagRewardPreview::RewardDefn& reward, const TournamentConfigItem::RewardTierConfig& tier) {
    reward.coins = scaleValue(reward.coins, tier.virtualRewardPercentAdjust);
    if (!reward.cueBallDefn) return;
    auto& balls = reward.cueBallDefn->cueBalls;
    // Adjustments match the balls by position. The shorter list sets the end, so with 3 balls and
    // 2 adjustments the third amount stays as it is.
    for (std::size_t i = 0; i < std::min(balls.size(), tier.ballRewardPercentAdjusts.size()); ++i)
        balls[i].amount = scaleValue(balls[i].amount, tier.ballRewardPercentAdjusts[i]);
}

void scaleRewardPreview(const TournamentInfo& tournament) {
    for (const auto& division : tournament.config->divisions) {
        // Begins again from the division's rewardPreview, so coins aren't scaled twice when this
        // runs again. A division without a cohort or a matching tier keeps the plain values.
        division->scaledRewardPreview = division->rewardPreview;
        const CohortInfo* const cohort = tournament.divisionCohorts.find(division->divisionType);
        if (const auto* const tier = cohort ? division->getRewardForCohortTier(cohort->tier) : nullptr)
            for (auto& reward : division->scaledRewardPreview.rewards) scale(reward, *tier);
    }
}

}  // namespace

TournamentService::TournamentService() {
    buildCaches();
    // The function supplies the event when it is republished, so the state has to be changed
    // before republish is called.
    publishes<TournamentScheduleUpdatedEvent>(
        [this] { return TournamentScheduleUpdatedEvent{{}, scheduledTournaments}; });
    publishPlays();
    publishes<TournamentUserDataUpdatedEvent>([] { return TournamentUserDataUpdatedEvent(); });
    // The new data is in place before the event goes out, because the event is made without any
    // and its listeners have to read the user.
    onSideband(&SidebandData::tournamentUserData, [this](User& user, const auto& entries) {
        user.tournamentUserData = entries;
        republish<TournamentUserDataUpdatedEvent>();
    });
    onPush<TournamentTopic, TournamentScheduleUpdatedMessage>(
        [this](const auto& message) { takeSchedule(message.scheduledTournaments); });
}

// ---- the schedule ----

void TournamentService::takeSchedule(const Tournaments& schedule) {
    // Must be filled before the next line, as the filter looks up qualifiers in this list. The
    // hidden ids come after both, since they are checked against the filtered one.
    unFilteredScheduledTournaments = those(schedule, [](const auto&) { return true; });
    scheduledTournaments = those(schedule, [this](const auto& each) { return tournamentPassesScheduleFilter(each); });
    updateUserHiddenTournamentIds();
    republish<TournamentScheduleUpdatedEvent>();
}

// One that he can't enter shows only if it is meant to, and each of its qualifiers is on the schedule.
bool TournamentService::tournamentPassesScheduleFilter(const TournamentInfo& tournament) const {
    if (tournament.userEligible || tournament.displayEvenThoughNotEligible()) return true;
    // A rule may name several tournaments, and one of them on the schedule is enough. all_of is
    // true for an empty list, so a tournament without such rules passes on displayWhenIneligible
    // alone.
    const auto namesScheduledOne = [this](const FinishesRule* rule) {
        return std::ranges::any_of(unFilteredScheduledTournaments,
                                   [rule](const Info& other) { return holds(rule->tournamentIds, other->id); });
    };
    return tournament.config->metadata.displayWhenIneligible &&
           std::ranges::all_of(finishesRulesOf(tournament), namesScheduledOne);
}

void TournamentService::updateUserHiddenTournamentIds() {
    const auto user = currentUser();
    // With an empty schedule no id would be found, and going on would forget all the hidden ones.
    if (!user || scheduledTournaments.empty()) return;
    ClientSettings& settings = *user->clientSettings;
    OrderedSet<std::string> kept;
    for (const std::string& id : settings.hiddenTournamentIds)
        if (doesTournamentExist(id)) kept.insert(id);
    // kept is a subset of the hidden ids, so equal sizes mean equal sets and there is nothing to
    // save.
    if (kept.size() == settings.hiddenTournamentIds.size()) return;
    settings.hiddenTournamentIds = std::move(kept);
    service<UserServiceApi>().updateClientSettings(settings).fail(*this, [] {});  // they go with the next change
}

bool TournamentService::doesTournamentExist(const std::string& tournamentId) const {
    return firstWhere(scheduledTournaments, &TournamentInfo::id, tournamentId) != nullptr;
}

const Tournaments& TournamentService::getUnFilteredScheduledTournaments() const {
    return unFilteredScheduledTournaments;
}

TournamentService::Info TournamentService::getTournamentFromUnfilteredSchedule(const std::string& tournamentId) const {
    return firstWhere(unFilteredScheduledTournaments, &TournamentInfo::id, tournamentId);
}

Tournaments TournamentService::getActiveUserTournaments() const {
    return those(scheduledTournaments, [](const TournamentInfo& each) {
        return each.isActive(*currentUser()->tournamentUserData, TimeUtil::now());
    });
}

Tournaments TournamentService::getJoineableTournaments() const {
    // The time is taken once, so both checks and all tournaments are judged by the same moment.
    return those(scheduledTournaments, [now = TimeUtil::now()](const TournamentInfo& each) {
        return each.config->isAccessible(now) && each.config->isPlayable(TournamentConfigItem::ACTIVE_STAGE, now);
    });
}

// Searches the unfiltered list, so tournaments that are withheld from the player are found too.
Tournaments TournamentService::getTournamentsUnlockedBy(const std::string& tournamentId) const {
    return those(unFilteredScheduledTournaments, [&](const TournamentInfo& each) {
        return std::ranges::any_of(finishesRulesOf(each),
                                   [&](const FinishesRule* rule) { return holds(rule->tournamentIds, tournamentId); });
    });
}

// Empty for an unknown tournament and for one without entry requirements, where there is nothing
// to qualify for. That is distinct from false, which says that the user isn't eligible.
std::optional<bool> TournamentService::isQualifiedForTournament(const std::string& tournamentId) const {
    const Info tournament = getTournamentFromUnfilteredSchedule(tournamentId);
    if (!tournament || tournament->config->entryRequirements.empty()) return std::nullopt;
    return tournament->userEligible;
}

DivisionType TournamentService::getMaxEligibleDivision() const {
    return service<LeagueServiceApi>().getMaxEligibleDivision();
}

Promise<TournamentService::Info> TournamentService::getTournamentInfo(const std::string& tournamentId) {
    return runCommand(GetTournamentInfoCommand({tournamentId}))
        .then(*this, [this, tournamentId](const GetTournamentInfoResult& answer) {
            const Info tournament = answer.tournamentInfo;
            if (!tournament || !tournament->config) throw UnknownTournament("Unknown tournament ID " + tournamentId);
            // The old copy leaves both lists before the fresh one goes in, so the id doesn't
            // appear twice. A refreshed tournament moves to the end of the list.
            const auto isSame = [&](const Info& other) { return other->id == tournamentId; };
            std::erase_if(scheduledTournaments, isSame);
            std::erase_if(unFilteredScheduledTournaments, isSame);
            unFilteredScheduledTournaments.push_back(tournament);
            if (tournamentPassesScheduleFilter(*tournament)) scheduledTournaments.push_back(tournament);
            return tournament;
        });
}

Promise<TournamentService::Config> TournamentService::getTournamentConfig(const std::string& tournamentId) {
    // The filtered list is asked, so a withheld tournament is requested from the server even if
    // the unfiltered list has it.
    if (const Info known = firstWhere(scheduledTournaments, &TournamentInfo::id, tournamentId))
        return Promise<Config>::resolved(known->config);
    return getTournamentInfo(tournamentId).then(*this, [](const Info& tournament) { return tournament->config; });
}

// ---- prizes ----

Promise<TournamentService::Config> TournamentService::getTournamentRewardsAndUpdateConfigIfNeeded(
    const std::string& tournamentId) {
    if (tournamentId.empty())
        return rejectedWith<Config, NonFatalException>(
            "getTournamentRewardsAndUpdateConfigIfNeeded tournamentId is null.");
    const Info known = getTournamentFromUnfilteredSchedule(tournamentId);
    // A known tournament skips the first request and then takes the same steps. Scaling waits for
    // updateConfigIfNeeded, since both work on the same config object.
    return (known ? Promise<Info>::resolved(known) : getTournamentInfo(tournamentId))
        .then(*this, [this](const Info& tournament) {
            return updateConfigIfNeeded(tournament).then(*this, [tournament] {
                scaleRewardPreview(*tournament);
                return tournament->config;
            });
        });
}

Promise<> TournamentService::updateConfigIfNeeded(Info tournament) {
    // A true answer from fill ends it here without a request.
    if (rewardTables.fill(*tournament->config)) return Promise<>::resolved();
    return runCommand(GetTournamentRewardsCommand({tournament->id}))
        .then(*this, [this, tournament](const GetTournamentRewardsResult& answer) {
            if (!answer.tournamentConfig) throw Exception("The server has no prizes for " + tournament->id);
            rewardTables.keep(answer.tournamentConfig);
            // The tables go into the config the tournament already has. It is changed in place, so
            // others that hold this config see the prizes too.
            rewardTables.copy(*answer.tournamentConfig, *tournament->config);
        });
}

// ---- his entries ----

TournamentService::Entry TournamentService::getActiveUserTournamentEntry(const std::string& tournamentId) const {
    // The caller gets a copy, which stays as it is when new user data arrives. Empty means that
    // there is no active entry.
    const auto* const entry = currentUser()->tournamentUserData->activeEntries.find(tournamentId);
    return entry ? Entry(*entry) : std::nullopt;
}

// Only completed entries are searched, so an active entry for the same tournament isn't found
// here.
TournamentService::Entry TournamentService::getCompletedUserTournamentEntry(const std::string& tournamentId) const {
    for (auto& entry : currentUser()->tournamentUserData->completedEntries())
        if (entry.tournamentId == tournamentId) return std::move(entry);
    return std::nullopt;
}

TournamentService::Entry TournamentService::getUserTournamentEntry(const std::string& tournamentId) const {
    const auto* const entry = currentUser()->tournamentUserData->getEntry(tournamentId);
    return entry ? Entry(*entry) : std::nullopt;
}

std::shared_ptr<StoreItemDefn> TournamentService::getStoreItem(float price) const {
    // The price becomes part of the item's key, so it is written in an invariant form; a decimal
    // sign that varied by locale would miss the item.
    return service<StoreServiceApi>().getItemDefn("store.tournamentToken.cost_" + toCulturalInvariantString(price));
}

bool TournamentService::isRoundFreeForUser(const CurrencyPrice& currencyPrice) const {
    // A price of 0 is free in every currency. Otherwise only a real-money price can be, and only
    // if the user has a token for that price; tournament tickets don't count here.
    return currencyPrice.price == 0 || (currencyPrice.currency == CurrencyType::RealMoney &&
                                        currentUser()->tournamentUserData->hasRealMoneyToken(currencyPrice.price));
}
