/*
 * Holds the rules for a shot that the head-to-head games share: its clock, its bounds, its
 * duration and its earnings. A clock is set by run, stands from stop until goOn shifts it by the
 * pause, and is shown to clients by tell. A shot passes isPlausible before creditShot, which takes
 * the counts as they come, adds the balls to the seat, pays table bonuses and reports a person's
 * shot for the statistics.
 */
#include "server/matches/Shots.h"

#include "engine/base/Random.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Population.h"
#include "server/features/Rewards.h"
#include "server/matches/Settlement.h"

namespace server {

namespace {

constexpr double longestPlay = 40;  // seconds
constexpr int ballsOnTable = 16;

// By the levels of the host's table.
void payBonuses(Transaction& tx, const Match& match, H2HUserShotTakenAction& shot, int& bonusesPaid) {
    if (!shot.tableBonuses) return;
    const int most = tx.catalogue().data<ToursData>().tableBonusesAMatch;
    const Inventory& host = *match.player(match.info.hostPlayerId)->inventory;
    // The list is taken out and refilled with the bonuses that pass. The search for duplicates
    // therefore sees those already paid for this shot, and a type pays once a shot.
    for (BonusEarned bonus : std::exchange(*shot.tableBonuses, {})) {
        const auto* const fitted = host.tableBonuses.find(bonus.bonusType);
        if (!match.player(shot.userId)->areTableBonusesUnlocked || !fitted || (*fitted)->disabled ||
            bonusesPaid >= most)
            continue;
        if (firstWhere(*shot.tableBonuses, &BonusEarned::bonusType, bonus.bonusType)) continue;
        bonus.level = (*fitted)->level;
        // Marks the bonus that reaches the limit: if 5 are allowed and 4 were paid, this one is
        // the fifth and carries true.
        bonus.maxBonusesReached = ++bonusesPaid == most;
        const RewardItem item = rollBonus(
            tx.random(), *tx.catalogue().global().tableBonusProgressionConfig.at(bonus.bonusType).at(bonus.level - 1));
        // A bot's bonus is put in amounts and not paid, since tx.user() is the person whose client
        // sent the shot.
        bonus.rewardedItem = std::make_shared<RewardedItem>(
            match.player(shot.userId)->botConfig ? amountsOf(item) : pay(tx, tx.user(), item));
        shot.tableBonuses->push_back(bonus);
    }
}

}  // namespace

// Draws a row by its weight and then an amount within that row. A currency other than coins or
// premium ends up as season points.
RewardItem rollBonus(Random& random, const TableBonusProgressionItem& level) {
    std::vector<int> weights;
    for (const auto& row : level.rewardWeights) weights.push_back(row.weight);
    const auto& row = level.rewardWeights.at(pickByWeight(random, weights));
    RewardItem item;
    (row.currencyType == CurrencyType::Virtual   ? item.virtualCoins
     : row.currencyType == CurrencyType::Premium ? item.premium
                                                 : item.rewardSeasonPoints) = random.range(row.min, row.max + 1);
    return item;
}

void ShotClock::describe(TypeDescription<ShotClock>& type) {
    type.field("start", &ShotClock::start)
        .field("end", &ShotClock::end)
        .field("stoppedAt", &ShotClock::stoppedAt)
        .field("deadline", &ShotClock::deadline);
}

void ShotClock::run(Transaction& tx, const Match& match, const std::string& userId, Duration lead) {
    const MatchPlayerInfo& player = *match.player(userId);
    const InventoryCue& cue = need(player.inventory->cues, player.inventory->selectedBag().selectedCueId);
    const int added = tx.catalogue().global().cueProgressionConfig.at(cue.cueId).at(cue.level)->addedSeconds();
    // With a lead of 1 second, a timer of 30 and a cue that adds 5, the input starts at 1, ends at
    // 36 and is given up at 46, or at 96 for a bot.
    start = tx.now() + lead;
    end = *start + match.info.shotTimerDuration.toDuration() + Duration::fromSeconds(added);
    deadline = *end + (player.botConfig ? slackOfBots : slack);
}

Duration ShotClock::stood(Instant now) const {
    // Time before the start costs him nothing, so the pause counts from the later of stop and
    // start: stopped at 5 with a start at 8, it is 0 at 7 and 4 at 12.
    return stoppedAt ? std::max(now - std::max(*stoppedAt, start.value_or(*stoppedAt)), Duration()) : Duration();
}

bool ShotClock::goOn(Transaction& tx, const Match& match, Duel& duel, const std::string& userId,
                     const OrderedSet<std::string>& latecomers) {
    const Duel::Seat& player = duel.playerFor(userId);
    const bool hasLoaded = latecomers.contains(player.userId);
    if (!stoppedAt || player.awaySince || (hasLoaded && !duel.areAllReady())) return false;
    // Measured before the reset, as a clock that isn't stopped has stood for no time.
    const Duration pause = stood(tx.now());
    stoppedAt.reset();
    // Moves even without a start, for then it limits the wait for the client's word. There is no
    // timer to tell of in that case, hence the false below.
    deadline = deadline + pause;
    if (!start) return false;
    start = *start + pause;
    end = *end + pause;
    // A computer's thoughts have gone with the client that was restarted, and it must not lose its turn by that.
    if (hasLoaded && duel.seatOf(userId).isBot) run(tx, match, userId);
    return true;
}

// Needs a start. While the clock stands, both times slide along with now, so the client sees the
// same rest.
void ShotClock::tell(H2HInputTimerStartedEvent& timer, Instant now) const {
    timer.inputStartTime = *start + stood(now);
    timer.inputEndTime = *end + stood(now);
}

bool isPlausible(const Duel& duel, const H2HUserShotTakenAction& shot, Instant now) {
    const auto stats = shot.shotStats.value_or(UserShotTakenAction::ShotStats());
    for (const int count : {stats.ballsPocketed, stats.stripesPocketed, stats.solidsPocketed, stats.bankShots,
                            stats.comboShots, stats.kickShots, stats.caromShots}) {
        if (!isWithin(count, ballsOnTable)) return false;
    }
    // The index counts from 0, so index 3 needs time enough for four shots since the duel began.
    return isTimeFor(shot.shotIndex + 1, now - duel.began) && shot.endState && shot.shotSettleTime >= 0 &&
           shot.shotDelayTime >= 0 && std::ssize(shot.shotData->ballsMechStateBeforeShot) <= ballsOnTable;
}

// A settle time of 12, a delay of 3 and the usual pause of 2 make 17 seconds. The cap keeps a
// reported time from holding up the game.
Duration playOf(const H2HUserShotTakenAction& shot, Duration pause) {
    return Duration::fromSeconds(
        std::min(shot.shotSettleTime + shot.shotDelayTime + pause.totalSeconds(), longestPlay));
}

// Bonuses are handled even for a shot without statistics. tx.user() is the shooter in the event
// below because bots are left out of it.
void creditShot(Transaction& tx, Duel& duel, H2HUserShotTakenAction& shot, int& bonusesPaid) {
    payBonuses(tx, need(tx.find<Match>(duel.id)), shot, bonusesPaid);
    if (!shot.shotStats) return;
    Duel::Seat& seat = duel.seatOf(shot.userId);
    seat.ballsSunk += shot.shotStats->ballsPocketed;
    if (!seat.isBot) tx.raise(ShotPlayed{tx.user(), duel, *shot.shotStats, shot.result == H2HShotResult::WIN_GAME});
}

}  // namespace server
