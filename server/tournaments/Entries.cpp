// A player's way through a tournament: entering and paying, the cut after a stage, and the prize at the end.
#include "game/features/match/api/MatchUserData.h"
#include "game/features/tournaments/api/TournamentCommands.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RecordHelpers.h"
#include "server/core/Routes.h"
#include "server/features/Rewards.h"
#include "server/features/Store.h"
#include "server/tournaments/Career.h"
#include "server/tournaments/Round.h"

namespace server {

namespace {

using Entry = TournamentUserData::TournamentEntry;
using Row = TournamentLeaderboard::Entry;

constexpr std::size_t recentEntriesKept = 10;  // of each division
constexpr int daysBetweenLooks = 28;           // whether anybody can still see the standings of one that is over

// ---- getting in ----

void requireCue(const User& user, const TournamentConfigItem& config) {
    if (!config.isCueRequired()) return;
    const auto* const cue = user.inventory->cues.find(config.requiredCueId);
    require(cue && !(*cue)->isLocked() && (*cue)->level >= config.cueLevel, "CUE_REQUIRED");
}

Entry& enter(Transaction& tx, const Tournament& tournament, const PlayTournamentParams& asked) {
    User& user = tx.user();
    TournamentUserData& own = *user.tournamentUserData;
    if (Entry* const entry = own.activeEntries.find(tournament.id())) {
        require(entry->division == asked.division, "WRONG_DIVISION");
        return *entry;
    }
    require(asked.stageIndex == 0, "MISSED_CUT");
    require(asked.division <= highestDivision(tx.catalogue(), user), "DIVISION_NOT_REACHED");
    require(isQualified(tx, user, *tournament.series, tournament.held), "NOT_QUALIFIED");
    requireCue(user, *tournament.config);
    ++own.historyStats.tournamentsEntered;
    tx.raise(RankedEventEntered{user, GameType::TOURNAMENT, tournament.id()});
    Entry& entry = own.activeEntries[tournament.id()];
    entry.tournamentId = tournament.id();
    entry.division = asked.division;
    entry.cohort.id = entry.tournamentInstanceId = joinField(tx, tournament, asked.division, user.id).id;
    return entry;
}

// None for the first round of a later stage, which he has earned.
std::optional<CurrencyPrice> priceOfRound(const Tournament& tournament, const Entry& entry, int stage, bool useTicket) {
    const Tournament::Division& division = tournament.division(entry.division);
    if (entry.eliminatedStageIndex) return division.stages.at(stage)->rebuyPrice;
    const bool isReplay = entry.stages.contains(stage);
    require(!isReplay || entry.getStageReplays(stage) < division.maxReplays, "NO_REPLAYS_LEFT");
    if (!isReplay && stage > 0) return std::nullopt;
    return useTicket ? division.sponsorshipCost : isReplay ? division.replayCost : division.cost;
}

bool mayBuyBack(const Tournament& tournament, const Entry& entry, int stage, Instant now) {
    return entry.canBuyBackIntoStage(stage, *tournament.config, now) &&
           tournament.stage(entry.division, stage).rebuyPrice;
}

void keepToken(Transaction&, const ItemPurchased& event) {
    keepPaidEntry(event, "store.tournamentToken.cost_", event.user.tournamentUserData->realMoneyTokens);
}

// A price in real money is paid with an entry that he has bought.
void payFor(User& user, const CurrencyPrice& round) {
    if (round.currency != CurrencyType::RealMoney)
        return charge(user, round.currency, static_cast<std::int64_t>(round.price));
    std::vector<float>& tokens = user.tournamentUserData->realMoneyTokens;
    const auto token = std::ranges::find(tokens, round.price);
    require(token != tokens.end(), "NOT_ENOUGH_CURRENCY");
    tokens.erase(token);
}

void payBack(User& user, const CurrencyPrice& round) {
    if (round.currency == CurrencyType::RealMoney)
        user.tournamentUserData->realMoneyTokens.push_back(round.price);
    else
        refund(user, round.currency, static_cast<std::int64_t>(round.price));
}

bool hasTimeForRound(const Transaction& tx, const Tournament& tournament, DivisionType division, int stage) {
    const Duration perTable = tx.catalogue().data<TournamentsData>().usualTimePerTable.toDuration();
    return tx.now() + perTable * tournament.stage(division, stage).numChallenges() <= tournament.times(stage).endTime;
}

PlayTournamentAnswer play(Transaction& tx, const PlayTournamentParams& asked) {
    User& user = tx.user();
    require(isUnlocked(tx, user, CueSchoolUnlock::Tournaments), "FEATURE_LOCKED");
    const Tournament tournament = Tournament::of(tx.catalogue(), asked.tournamentId);
    const int stage = asked.stageIndex;
    require(stage >= 0 && stage < tournament.stageCount() && tournament.config->isPlayable(stage, tx.now()),
            "STAGE_CLOSED");
    Entry& entry = enter(tx, tournament, asked);
    TournamentField& field = need(tx.find<TournamentField>(entry.tournamentInstanceId));
    require(field.stagesSettled == stage, "STAGE_CLOSED");
    TournamentField::Person& person = field.person(user.id);
    const bool isBuyingBack =
        std::exchange(person.wantsBackIn, false) && mayBuyBack(tournament, entry, stage, tx.now());
    require(stage == 0 || !entry.hasMissedCut(stage - 1) || isBuyingBack, "MISSED_CUT");
    const auto price = priceOfRound(tournament, entry, stage, asked.useTicket);
    if (price) payFor(user, *price);
    person.lateFee = hasTimeForRound(tx, tournament, entry.division, stage) ? std::nullopt : price;
    entry.eliminatedStageIndex.reset();
    closeOpenRound(tx, user, tournament.id(), FinalMatchStatus::USER_CANCELLED);
    return {field.id, std::make_shared<MatchInfo>(openRound(tx, field, stage).info), std::nullopt};
}

// He stays cut until the round that follows is paid.
RejoinTournamentResult rejoin(Transaction& tx, const TournamentIdParams& asked) {
    const Tournament tournament = Tournament::of(tx.catalogue(), asked.tournamentId);
    const Entry& entry = need(tx.user().tournamentUserData->activeEntries.find(tournament.id()), "NO_BUY_BACK");
    require(mayBuyBack(tournament, entry, tournament.config->getActiveStageIndex(tx.now()), tx.now()), "NO_BUY_BACK");
    need(tx.find<TournamentField>(entry.tournamentInstanceId)).person(tx.userId()).wantsBackIn = true;
    return {};
}

ForfeitTournamentMatchResult forfeit(Transaction& tx, const TournamentIdParams& asked) {
    return {closeOpenRound(tx, tx.user(), asked.tournamentId, FinalMatchStatus::USER_CANCELLED)};
}

// ---- the end of a stage ----

// The grant holds nothing: it makes the client tell him whether he is through.
void passCut(Transaction& tx, User& user, Entry& entry, int stage, const Row* place) {
    if (!entry.eliminatedStageIndex) entry.eliminatedStageIndex = place ? place->eliminatedStageIndex : stage;
    if (!entry.isStageRoundCompleted(stage)) return;
    const auto grant = std::make_shared<TournamentStageRewardGrant>();
    grant->tournamentId = entry.tournamentId;
    grant->stageIndex = stage;
    grant->corvaneCupStats = CorvaneCupStats();
    addGrant(tx, user, grant, GrantReason::tournamentStageComplete, {});
}

std::shared_ptr<TournamentRewardGrant> grantPrize(Transaction& tx, User& user, const Tournament& tournament,
                                                  DivisionType type, const Row& place) {
    const TournamentConfigItem& config = *tournament.config;
    const Tournament::Division& division = tournament.division(type);
    const RankPrize prize = prizeOfRank(tx.catalogue(), type, *place.rank, tournament.prizeTerms());
    const auto grant = std::make_shared<TournamentRewardGrant>();
    grant->corvaneCupStats = CorvaneCupStats();
    tx.raise(RankedEventFinished{user, GameType::TOURNAMENT, config.id, config.name, config.imageUrl,
                                 config.getEndTime(tx.now()), type, *place.rank, division.maxParticipants, place.score,
                                 division.guildMultiplier(), &*grant->corvaneCupStats});
    addGrant(tx, user, grant, GrantReason::tournamentComplete, prize.item);
    grant->tournamentRewardDefn = {grant->grantId, config.id, config.imageUrl, *place.rank, prize.bag};
    return grant;
}

// An entry stays for as long as its prize waits.
void keepAmongRecent(User& user, const Entry& entry) {
    std::vector<Entry>& recent = user.tournamentUserData->completedSubset[entry.division].recent;
    recent.push_back(entry);
    const auto isDoneWith = [&](const Entry& old) {
        return !firstWhere(user.rewards->rewardsToClaim, &RewardGrant::grantId, old.rewardDefnId);
    };
    if (recent.size() <= recentEntriesKept) return;
    const auto oldest = recent.end() - recentEntriesKept;
    recent.erase(std::remove_if(recent.begin(), oldest, isDoneWith), oldest);
}

void finish(Transaction& tx, User& user, const Tournament& tournament, Entry entry, const Row* place) {
    const auto grant = place ? grantPrize(tx, user, tournament, entry.division, *place) : nullptr;
    if (grant) entry.rewardDefnId = grant->tournamentRewardDefn.id;
    addToCareer(tx, user, tournament, entry, place, grant ? static_cast<int>(grant->rewardItem.virtualCoins) : 0);
    user.tournamentUserData->activeEntries.erase(entry.tournamentId);
    keepAmongRecent(user, entry);
}

// Ranks are those of the stage's last moment, however late this runs.
void endStage(Transaction& tx, TournamentField& field, const Tournament& tournament) {
    const int stage = field.stagesSettled++;
    const bool isLast = field.stagesSettled == tournament.stageCount();
    field.due = isLast ? tx.now() + Duration::fromDays(daysBetweenLooks) : tournament.times(stage + 1).endTime;
    const std::vector<Row> rows = finalStandingsOf(tx.catalogue(), field, stage);
    for (TournamentField::Person& person : field.persons) {
        person.openRound.reset();
        User* const user = tx.findUser(person.userId);
        Entry* const entry = user ? user->tournamentUserData->activeEntries.find(field.tournamentId) : nullptr;
        if (!entry) continue;
        const Row* const place = firstWhere(rows, &Row::userId, user->id);
        if (entry->activeMatch && person.lateFee) {
            payBack(*user, *person.lateFee);
            leaveNote(*user, "tournament-too-late", tournament.id(), tx.now());
        } else if (isLast && !place) {
            leaveNote(*user, "tournament-unfinished", tournament.id(), tx.now());
        }
        closeOpenRound(tx, *user, field.tournamentId, FinalMatchStatus::TIME_EXPIRED);
        if (TournamentUserData::StageData* const played = entry->stages.find(stage)) played->processed = true;
        if (isLast)
            finish(tx, *user, tournament, *entry, place);
        else
            passCut(tx, *user, *entry, stage, place);
    }
}

// It lasts as long as one of its players has it among his recent ones.
void forgetOrKeep(Transaction& tx, TournamentField& field) {
    const auto lists = [&](const TournamentField::Person& person) {
        const User* const user = tx.findUser(person.userId);
        return user && user->tournamentUserData->getEntry(field.tournamentId);
    };
    if (std::ranges::none_of(field.persons, lists)) return tx.remove(field);
    field.due = tx.now() + Duration::fromDays(daysBetweenLooks);
}

void onDue(Transaction& tx, TournamentField& field) {
    const auto tournament = Tournament::find(tx.catalogue(), field.tournamentId);
    if (tournament && field.stagesSettled < tournament->stageCount())
        endStage(tx, field, *tournament);
    else
        forgetOrKeep(tx, field);
}

// ---- series that are no longer held ----

// However he has paid, and also for his replays.
std::int64_t feesOf(const Catalogue& catalogue, const Entry& entry) {
    const int fee = eventDivision(catalogue, entry.division).fee;
    double fees = 1;
    for (const auto& [stage, played] : entry.stages)
        fees += entry.getStageReplays(stage) * catalogue.data<TournamentsData>().replayFees;
    return std::llround(fees * fee);
}

// Nobody can rank its players, so they are paid back.
void callOffUnknown(Transaction& tx, const UserLoaded& event) {
    User& user = event.user;
    auto& entries = user.tournamentUserData->activeEntries;
    std::vector<std::string> unknown;
    for (const auto& [id, entry] : entries)
        if (!Tournament::isKnown(tx.catalogue(), id)) unknown.push_back(id);
    for (const std::string& id : unknown) {
        const Entry entry = entries.at(id);
        entries.erase(id);
        user.globalProgress->virtualCoins += feesOf(tx.catalogue(), entry);
        if (entry.activeMatch) user.matchUserData->activeMatches.erase(entry.activeMatch->matchToken);
        leaveNote(user, "tournament-called-off", id, tx.now());
    }
}

}  // namespace

void addTournamentEntries(Routes& routes) {
    routes.command<PlayTournamentCommand>(play);
    routes.command<RejoinTournamentCommand>(rejoin);
    routes.command<ForfeitTournamentMatchCommand>(forfeit);
    routes.on<ItemPurchased>(keepToken);
    routes.on<UserLoaded>(callOffUnknown);
    routes.due<TournamentField>(onDue);
}

}  // namespace server
