/*
 * Turns a finished duel into a win, a loss or a tie for the persons in it and books what follows.
 * settle goes by the statuses of the seats: it gives stakes back if the duel is called off,
 * otherwise it counts the result, moves trophies and adds a grant with purse, case and pins. Pins
 * and case reach the user when the claim of that grant is reported. The user's active match marks
 * him as not yet settled with, so a repeated call skips whoever has left the table. Beside this a
 * statistics record grows with shots and won purses, and fills the summaries that are asked for.
 */
#include "server/matches/Settlement.h"

#include <algorithm>

#include "engine/base/OrderedMap.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchUserData.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Population.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/features/Features.h"
#include "server/features/Profiles.h"
#include "server/features/Rewards.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"

namespace server {

namespace {

using Placement = h2HRewardsDefn::PlacementType;

struct Statistics {
    static constexpr const char* kind = "statistics";
    std::string id;
    GameplayStats shots;
    OrderedMap<TourType, std::int64_t> coinsWon;

    static void describe(TypeDescription<Statistics>& type) {
        type.field("id", &Statistics::id).field("shots", &Statistics::shots).field("coinsWon", &Statistics::coinsWon);
    }
};

// One signed number holds both streaks, above zero for wins and below for losses. At -3 a win is
// first lifted to 0 and then gives 1; a loss after that gives -1. A tie leaves it alone.
void countResult(H2HUserData::TourData& tours, TourEntry& entry, Placement placement) {
    if (placement == Placement::WON) {
        ++entry.wins;
        tours.currentStreak = std::max(tours.currentStreak, 0) + 1;
    } else if (placement == Placement::LOST) {
        ++entry.losses;
        tours.currentStreak = std::min(tours.currentStreak, 0) - 1;
    }
    tours.longestWinningStreak = std::max(tours.longestWinningStreak, tours.currentStreak);
    tours.longestLosingStreak = std::max(tours.longestLosingStreak, -tours.currentStreak);
}

// The change comes back signed, a loss below zero. zeroTrophiesToLose spares the loser, while a
// win still pays in full.
int trophiesAtStake(const MatchInfo& info, const H2HConfigItem& config, Placement placement) {
    if (info.isFriendMatch || !info.checkpointChallengeMatchId.empty() || placement == Placement::TIED) return 0;
    if (placement == Placement::WON) return config.trophiesEarned;
    return info.zeroTrophiesToLose ? 0 : -config.trophiesLost;
}

// What is open stays open.
void openTours(const Catalogue& catalogue, H2HUserData& played) {
    const int trophies = played.getTotalTrophies();
    // Tours are tried in order from 1, and the first that asks for more trophies than he has ends
    // the loop, so none opens past a closed one.
    for (int tour = 1; tour <= catalogue.tourCount() && catalogue.tour(tour).opensAt <= trophies; ++tour) {
        for (const TourType type : {TourType::eightball, TourType::fastbreak})
            played.getTour(type).getTourEntry(tour).unlocked = true;
    }
}

// Rewards of earlier matches that he hasn't claimed yet take up their room already.
std::vector<const h2HRewardsDefn*> unclaimed(const User& user) {
    // The pointers lead into grants that the user holds, so use the list before those grants
    // change.
    std::vector<const h2HRewardsDefn*> found;
    for (const auto& grant : user.rewards->rewardsToClaim) {
        if (const auto* match = dynamic_cast<H2HMatchRewardGrant*>(grant.get()))
            found.push_back(&match->h2HRewardsDefn);
    }
    return found;
}

// A win that found no room is marked NONE_MAXED_OUT and so takes no slot here.
bool bringsCase(const h2HRewardsDefn* outcome) {
    return outcome->placementType == Placement::WON &&
           outcome->mysteryBagAwardType == h2HRewardsDefn::MysteryBagAwardType::AWARDED;
}

// Call it after the win is counted, as the first win is known by a total of 1, and before the
// grant is added, or this outcome would stand among the unclaimed and take a slot from itself.
void drawCase(Transaction& tx, const User& user, int tour, h2HRewardsDefn& outcome) {
    const CasesData& rules = tx.catalogue().data<CasesData>();
    std::vector<int> weights;
    // The weights keep the order of rules.cases, so the picked index finds its case by position.
    for (const auto& [type, contents] : rules.cases) weights.push_back(contents.winPct);
    const bool isFirstWin = user.h2hUserData->getAllTourWins() == 1;
    outcome.mysteryBagType =
        isFirstWin ? rules.firstWin : rules.cases.begin()[pickByWeight(tx.random(), weights)].first;
    // Cases he holds and cases promised by unclaimed wins share the slots. If there were 4 slots,
    // 2 held and 2 promised would leave none for this win, and 1 promised would leave one.
    if (std::ssize(user.mysteryBoxUserData->entries) + std::ranges::count_if(unclaimed(user), bringsCase) >=
        rules.slots) {
        outcome.mysteryBagAwardType = h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
    } else {
        outcome.rewardIds = {Catalogue::caseId({outcome.mysteryBagType, tour})};
    }
}

void countPins(Transaction& tx, const User& user, h2HRewardsDefn& outcome) {
    if (!isUnlocked(tx, user, CueSchoolUnlock::EightPins)) return;
    // What is still missing, less what unclaimed grants will bring. If 8 are required, he has 5
    // and 2 are promised, room is 1, and a win worth 3 gives 1. It can fall below zero, which the
    // clamp turns into no pins.
    int room = pinsRequired(tx, user) - user.numberOfPinsEarned;
    for (const h2HRewardsDefn* earlier : unclaimed(user)) room -= earlier->pins;
    const ToursData& rules = tx.catalogue().data<ToursData>();
    // A tie brings the pins of a loss.
    outcome.pins = std::clamp(room, 0, outcome.placementType == Placement::WON ? rules.pinsForWin : rules.pinsForLoss);
    outcome.pinAwardType =
        outcome.pins > 0 ? h2HRewardsDefn::PinAwardType::AWARDED : h2HRewardsDefn::PinAwardType::NONE_MAXED_OUT;
}

// Reads the purse, so that has to be set before. The first match against a friend starts his
// record here.
void countFriendMatch(User& user, const std::string& friendId, const h2HRewardsDefn& outcome) {
    FriendChallengeUserData::Stats& stats = user.friendChallenge->stats[friendId];
    ++(outcome.placementType == Placement::WON    ? stats.wins
       : outcome.placementType == Placement::LOST ? stats.losses
                                                  : stats.ties);
    if (outcome.placementType == Placement::WON) stats.coinsWon += outcome.purse;
}

// Fills what a settled and a called-off match have in common; purse and rewards are the caller's
// part. Both who tie get place 1.
std::shared_ptr<H2HMatchRewardGrant> grantFor(const Duel& duel, const User& user, Placement placement) {
    auto grant = std::make_shared<H2HMatchRewardGrant>();
    h2HRewardsDefn& outcome = grant->h2HRewardsDefn;
    outcome.matchId = duel.id;
    outcome.tour = duel.tour;
    outcome.tourType = duel.tourType;
    outcome.placementType = placement;
    outcome.place = placement == Placement::LOST ? 2 : 1;
    outcome.wasAwayTooLong = duel.seatOf(user.id).status == Duel::Status::DISCONNECTED;
    return grant;
}

// The token is compared because he may have gone on to another match when a duel is settled a
// second time.
bool isAtTable(const User& user, const Duel& duel) {
    const auto& active = user.h2hUserData->activeMatch;
    return active && active->matchToken == duel.id;
}

void leaveTable(User& user) {
    // The token is needed for the erase, so the active match is reset after it.
    user.matchUserData->activeMatches.erase(user.h2hUserData->activeMatch->matchToken);
    user.h2hUserData->activeMatch.reset();
    putAwayEmptyCueBall(user);
}

// The order counts. Trophies move before openTours reads them, the win is counted before drawCase
// asks for the first one, and the outcome is complete before the grant and MatchEnded carry it on.
void settleFor(Transaction& tx, const Match& match, Duel& duel, User& user, Placement placement) {
    const H2HConfigItem& config = need(tx.catalogue().findMatchConfig(duel.matchConfigId));
    const auto grant = grantFor(duel, user, placement);
    h2HRewardsDefn& outcome = grant->h2HRewardsDefn;
    // The winner takes both fees: with a fee of 100 that is 200, or 600 with a multiplier of 3.
    // Who ties gets his own fee back, without the multiplier.
    if (placement == Placement::WON) outcome.purse = 2 * duel.fee * match.info.coinRewardMultiplier.value_or(1);
    if (placement == Placement::TIED) outcome.purse = duel.fee;
    outcome.possibleTrophiesEarned = trophiesAtStake(match.info, config, placement);

    H2HUserData& played = *user.h2hUserData;
    TourEntry& entry = played.getTour(duel.tourType).getTourEntry(duel.tour);
    countResult(played.getTour(duel.tourType), entry, placement);
    // The entry stays between 0 and the tour's maximum, while the outcome keeps the full stake:
    // with 3 trophies and a loss of 5 the entry becomes 0 and the outcome says -5.
    entry.trophies = std::clamp(entry.trophies + outcome.possibleTrophiesEarned, 0, config.maxTrophies);
    entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
    openTours(tx.catalogue(), played);
    leaveTable(user);
    if (match.info.isFriendMatch) countFriendMatch(user, duel.opponentOf(user.id).userId, outcome);

    if (placement == Placement::WON)
        drawCase(tx, user, duel.tourType == TourType::nineball ? highestTour(user) : duel.tour, outcome);
    countPins(tx, user, outcome);
    RewardItem purse;
    purse.virtualCoins = outcome.purse;
    addGrant(tx, user, grant, GrantReason::h2hMatch, purse);
    outcome.id = grant->grantId;
    tx.raise(MatchEnded{user, match, duel, outcome});
}

// His stake is back at once; the grant tells him so when he returns.
void callOffFor(Transaction& tx, const Duel& duel, User& user) {
    // What he paid with decides what he gets back: the fee in coins, the tour's tokenCost in match
    // tickets, or one of any other currency.
    const CurrencyType currency = duel.seatOf(user.id).currency;
    const bool isInCoins = currency == CurrencyType::Virtual;
    const int tickets = need(tx.catalogue().findMatchConfig(duel.matchConfigId)).tokenCost;
    refund(user, currency, isInCoins ? duel.fee : currency == CurrencyType::TicketsH2H ? tickets : 1);
    leaveTable(user);
    const auto grant = grantFor(duel, user, Placement::TIED);
    grant->h2HRewardsDefn.purse = isInCoins ? duel.fee : 0;
    // The reward is empty because the refund above has paid already; a purse here would pay him
    // twice.
    addGrant(tx, user, grant, GrantReason::h2hMatch, {});
    tx.raise(DuelCalledOff{user, duel});
}

void onClaim(Transaction& tx, const GrantClaimed& event) {
    const auto* const grant = dynamic_cast<const H2HMatchRewardGrant*>(&event.grant);
    // Claims of other kinds of grants arrive here too and are passed over.
    if (!grant) return;
    event.user.numberOfPinsEarned += grant->h2HRewardsDefn.pins;
    for (const std::string& caseId : grant->h2HRewardsDefn.rewardIds) {
        const CaseKind kind = need(tx.catalogue().findCase(caseId));
        // When no slot takes the case, the catalogue's reward for it is paid at once, so that it
        // isn't lost.
        if (!putCaseInSlot(tx, event.user, kind.type, kind.tour)) pay(tx, event.user, tx.catalogue().reward(caseId, 0));
    }
}

void countShot(Transaction& tx, const ShotPlayed& event) {
    if (!tx.canRead(event.user.id, Statistics::kind)) return;
    GameplayStats& all = tx.open<Statistics>(event.user.id).shots;
    const UserShotTakenAction::ShotStats& shot = event.stats;
    all.ballsPocketed += shot.ballsPocketed;
    if (shot.isBreak) all.ballsPocketedOnBreak += shot.ballsPocketed;
    // The streak counts balls, not shots: 2 and then 1 make 3. A foul or a shot without a ball
    // sets it to 0, though balls pocketed with a foul still count in the total.
    all.ballsPocketedStreak = shot.ballsPocketed > 0 && !shot.fouled ? all.ballsPocketedStreak + shot.ballsPocketed : 0;
    all.ballsPocketedMaxStreak = std::max(all.ballsPocketedMaxStreak, all.ballsPocketedStreak);
    all.ballsPocketedMaxOnSameShot = std::max(all.ballsPocketedMaxOnSameShot, shot.ballsPocketed);
    all.bankShots += shot.bankShots;
    all.kickShots += shot.kickShots;
    all.comboShots += shot.comboShots;
    all.caromShots += shot.caromShots;
    all.scratches += shot.scratched;
    all.fouls += shot.fouled;
    all.eightBallsSunk += shot.sunk8Ball;
    all.krellShots += shot.isKrellShot;
}

// Won coins count when the match ends, not when they are claimed. A tie adds nothing, as its purse
// is just the fee returned.
void countPurse(Transaction& tx, const MatchEnded& event) {
    if (event.outcome.placementType == Placement::WON)
        tx.open<Statistics>(event.user.id).coinsWon[event.duel.tourType] += event.outcome.purse;
}

// What so many matches bring on average.
Statistics madeUpFor(const Catalogue& catalogue, const UserSummary& summary) {
    Statistics all;
    const int wins = summary.getAllTourWins(), played = summary.getAllTourGamesPlayed();
    // The values go in by position, so they depend on the order of the fields in GameplayStats.
    // With 30 wins in 50 games the first is 210 + 80 = 290, the third min(3 + 1, 12) = 4 and the
    // twelfth 27; divisions drop the remainder.
    all.shots = {7 * wins + 4 * (played - wins),
                 played / 3,
                 std::min(3 + wins / 20, 12),
                 0,
                 std::min(1 + wins / 15, 3),
                 played / 4,
                 played / 2,
                 played,
                 played / 9,
                 played / 6,
                 played / 12,
                 wins * 9 / 10,
                 0};
    for (const auto& [type, tours] : summary.tourStats) {
        for (const auto& [number, entry] : tours.tourEntries)
            all.coinsWon[type] += std::int64_t{entry.wins} * catalogue.fees(2, number);
    }
    return all;
}

void addToSummary(Transaction& tx, const SummaryAsked& event) {
    // A person without a record, or with one that can't be read, is shown with empty statistics.
    const Statistics* const stored =
        tx.canRead(event.user.id, Statistics::kind) ? tx.find<Statistics>(event.user.id) : nullptr;
    const Statistics all = Population::isComputer(event.user.id) ? madeUpFor(tx.catalogue(), event.summary)
                           : stored                              ? *stored
                                                                 : Statistics();
    event.summary.gameplayStats = all.shots;
    for (const auto& [type, coins] : all.coinsWon) event.summary.tourStats[type].coinsWon = coins;
}

}  // namespace

void settle(Transaction& tx, Duel& duel) {
    const Match& match = need(tx.find<Match>(duel.id));
    const bool isCalledOff = std::ranges::all_of(
        duel.seats, [](const Duel::Seat& seat) { return seat.status == Duel::Status::DISCONNECTED; });
    for (Duel::Seat& seat : duel.seats) {
        User* const user = tx.canRead(seat.userId) ? tx.findUser(seat.userId) : nullptr;
        // Written anew by each call, so a person left out now is marked as owed, and the mark goes
        // once his record can be read. A bot is owed nothing.
        seat.isOwed = !user && !seat.isBot;
        if (!user || !isAtTable(*user, duel)) continue;
        const bool isOtherOut = duel.opponentOf(seat.userId).status != Duel::Status::ACTIVE;
        // His own status comes first: if one seat is eliminated and the other disconnected, both
        // lose. The tie is left for two that are still active.
        const Placement placement = seat.status != Duel::Status::ACTIVE ? Placement::LOST
                                    : isOtherOut                        ? Placement::WON
                                                                        : Placement::TIED;
        isCalledOff ? callOffFor(tx, duel, *user) : settleFor(tx, match, duel, *user, placement);
    }
}

void leaveLostMatch(User& user) {
    // The stake is taken from the active match on the user, as the match's own records may be out
    // of reach. The refund comes first because leaveTable drops that note.
    refund(user, CurrencyType::Virtual, user.h2hUserData->activeMatch->escrow);
    leaveTable(user);
}

// countPurse hears the MatchEnded that settleFor raises, and countShot hears the ShotPlayed that
// comes with a credited shot.
void addSettlement(Routes& routes) {
    routes.on<GrantClaimed>(onClaim);
    routes.on<ShotPlayed>(countShot);
    routes.on<MatchEnded>(countPurse);
    routes.on<SummaryAsked>(addToSummary);
}

}  // namespace server
