/*
 * Makes a match out of terms and one or two paying persons. The pairing functions first describe
 * the players through personOf and botOf, then describeMatch adds the clock, the rack and the
 * rules of the day. All of them end in begin, which stores the match with its duel, charges the
 * persons and marks them as playing. pairWithBot also chooses the opponent, by the player's
 * progress and the bots he has met. The client isn't answered here: the caller does that with the
 * returned match.
 */
#include "server/matches/Pairing.h"

#include "engine/data/Duration.h"
#include "engine/types/Json.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/MatchBotConfig.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "server/catalogue/Population.h"
#include "server/core/Refusal.h"
#include "server/features/Accounts.h"
#include "server/features/Configuration.h"
#include "server/features/Rewards.h"
#include "server/matches/Duel.h"
#include "server/matches/Match.h"

namespace server {

namespace {

const Duration timeToLoad = Duration::fromSeconds(60);
constexpr int lastIntroTour = 2;  // who starts higher, from a preset, needs no gentle opponents
constexpr int spareShots = 4;     // of a fast break, beyond two for each ball
constexpr const char* nineBallRack = "9-ball-temp";

// Counts the matches that pairWithBot has begun after the coach's. The count decides on the gentle
// opponents and on who hosts.
struct BotsMet {
    static constexpr const char* kind = "botsMet";
    std::string id;
    int count = 0;

    static void describe(TypeDescription<BotsMet>& type) {
        type.field("id", &BotsMet::id).field("count", &BotsMet::count);
    }
};

// 9-ball has a single tour, with the clock and the bots of the player's highest.
int tourOf(const Terms& terms, const User& user) {
    return terms.config.tourType == TourType::nineball ? highestTour(user) : terms.config.tour;
}

// The rack of a fast break.
MatchInfo::LayoutInfo rackOf(Transaction& tx, const Terms& terms) {
    const std::string& id = tx.catalogue().tour(terms.config.tour).layoutId;
    return {id, need(tx.catalogue().findLayout(id))};
}

MatchPlayerInfo playerOf(const User& user, TourType trophiesOf) {
    MatchPlayerInfo player;
    player.userId = user.id;
    // The way through JSON makes a deep copy. botOf can therefore change the bot's table bonuses
    // without touching the inventory they came from, and later changes to the user don't reach the
    // match.
    player.inventory = fromJson<std::shared_ptr<Inventory>>(toJson(user.inventory));
    for (const auto& [tour, entry] : user.h2hUserData->getTour(trophiesOf).entries)
        player.trophies.set(tour, entry.trophies);
    return player;
}

MatchPlayerInfo personOf(Transaction& tx, const Terms& terms, User& user) {
    putAwayEmptyCueBall(user);  // a tournament's round that he has left may hold his last one
    // Copied after the cue ball is put away, so the match gets the corrected inventory.
    MatchPlayerInfo player = playerOf(user, terms.config.tourType);
    player.areTableBonusesUnlocked = isUnlocked(tx, user, CueSchoolUnlock::TableBonuses);
    return player;
}

// His table has the bonuses of the person's own.
MatchPlayerInfo botOf(Transaction& tx, const Terms& terms, const ComputerPlayer& who, int tier,
                      const MatchPlayerInfo& person) {
    const bool isFastBreak = terms.config.tourType == TourType::fastbreak;
    const BotLadder& ladder = tx.catalogue().bots();
    MatchPlayerInfo bot = playerOf(tx.catalogue().population().asUser(who), terms.config.tourType);
    // begin tells a bot from a person by this pointer.
    bot.botConfig = std::make_shared<MatchBotConfig>(
        isFastBreak ? ladder.fastBreakBotConfig(tier, rackOf(tx, terms).layout.targetBallCount())
                    : ladder.botConfig(tier));
    bot.inventory->tableBonuses = person.inventory->tableBonuses;
    bot.areTableBonusesUnlocked = person.areTableBonusesUnlocked;
    return bot;
}

int tierAgainst(Transaction& tx, const Terms& terms, const User& user, const ComputerPlayer& who) {
    const PopulationData& rules = tx.catalogue().population().data;
    const int streak = user.h2hUserData->getTour(terms.config.tourType).currentStreak;
    // Each comparison counts as 0 or 1, and losses are a negative streak. If weakerAfterLosses is
    // 3, a streak of -3 turns tier 5 into 4, while tier 1 stays 1 through the clamp.
    return std::clamp(who.tier + (streak >= rules.strongerAfterWins) - (-streak >= rules.weakerAfterLosses), 1,
                      tx.catalogue().bots().strongestTier());
}

MatchInfo describeMatch(Transaction& tx, const Terms& terms, const User& person, MatchPlayerInfo host,
                        MatchPlayerInfo guest) {
    MatchInfo info;
    // Must be read before host is moved from on the next line.
    info.hostPlayerId = host.userId;
    info.players = {std::move(host), std::move(guest)};
    info.shotTimerDuration.seconds = tx.catalogue().tour(tourOf(terms, person)).clockSeconds;
    info.isFriendMatch = terms.isFriendMatch;
    info.checkpointChallengeMatchId = terms.checkpointChallengeId;
    const DayRules today = rulesOfDay(tx.catalogue(), tx.now());
    info.zeroTrophiesToLose = today.losesNoTrophies;
    // A friend match keeps the multiplier's default, whatever the day.
    if (!terms.isFriendMatch) info.coinRewardMultiplier = today.coinMultiplier;
    if (terms.config.tourType == TourType::nineball)
        info.gameLayouts = {{nineBallRack, need(tx.catalogue().findLayout(nineBallRack))}};
    if (terms.config.tourType == TourType::fastbreak) {
        info.gameLayouts = {rackOf(tx, terms)};
        // A rack with 10 target balls allows 2 * 10 + 4 = 24 shots.
        info.maxAllowedShots = 2 * info.gameLayouts.front().layout.targetBallCount() + spareShots;
    }
    return info;
}

// persons names the people among the players. They are charged and marked as playing, while a bot
// gets just a seat.
Match& begin(Transaction& tx, const Terms& terms, MatchInfo info, std::initializer_list<Entrant> persons) {
    Match& match = openMatch(tx, std::move(info));
    Duel& duel = tx.open<Duel>(match.id);
    duel.matchConfigId = terms.config.matchConfigId;
    duel.tourType = terms.config.tourType;
    duel.tour = terms.config.tour;
    // Noted in coins even if someone pays with tickets, and 0 for a challenge.
    duel.fee = static_cast<int>(terms.price(CurrencyType::Virtual));
    // Play hasn't begun when the duel is stored, so began lies as far ahead as an Instant can.
    duel.began = Instant::latest();
    duel.readyDeadline = tx.now() + timeToLoad;
    for (const MatchPlayerInfo& player : match.info.players) {
        Duel::Seat& seat = duel.seats.emplace_back();
        seat.userId = player.userId;
        // A bot has nothing to load, so it is ready from the start.
        seat.isBot = seat.isReady = player.botConfig != nullptr;
    }
    for (const auto& [user, currency] : persons) {
        charge(user, currency, terms.price(currency));
        // Kept by seat, because two persons may pay in different currencies.
        duel.seatOf(user.id).currency = currency;
        // From now on readJoin refuses him another match, and isAnotherFree no longer counts him.
        user.h2hUserData->activeMatch = {duel.matchConfigId, match.id, duel.fee, ""};
        TourEntry& entry = user.h2hUserData->getTour(duel.tourType).getTourEntry(duel.tour);
        if (!entry.firstAttemptDate.isSet()) entry.firstAttemptDate = tx.now();
    }
    // Raised last, so listeners find the seats filled and the fees charged.
    tx.raise(DuelBegan{duel});
    return match;
}

Match& pairWithCoach(Transaction& tx, const Terms& terms, Entrant person) {
    const MatchPlayerInfo pupil = personOf(tx, terms, person.user);
    // The coach plays at tier 1, whatever his own tier is, and the pupil hosts.
    MatchInfo info = describeMatch(tx, terms, person.user, pupil,
                                   botOf(tx, terms, *tx.catalogue().population().find(Population::coachId), 1, pupil));
    info.ftueMatch = true;
    return begin(tx, terms, std::move(info), {person});
}

}  // namespace

std::int64_t Terms::price(CurrencyType currency) const {
    // Comes before the currency check, so a challenge costs nothing in whatever currency was
    // named.
    if (!checkpointChallengeId.empty()) return 0;
    require(currency == CurrencyType::Virtual || currency == CurrencyType::TicketsH2H, "INVALID_CURRENCY");
    return currency == CurrencyType::Virtual ? config.getCoinCost(isFriendMatch) : config.tokenCost;
}

Match& pairPersons(Transaction& tx, const Terms& terms, Entrant host, Entrant guest) {
    return begin(tx, terms,
                 describeMatch(tx, terms, host.user, personOf(tx, terms, host.user), personOf(tx, terms, guest.user)),
                 {host, guest});
}

// The friend plays at his own tier, without regard to streaks. The person hosts, and the match
// isn't counted in BotsMet.
Match& pairWithFriend(Transaction& tx, const Terms& terms, Entrant person, const ComputerPlayer& player) {
    const MatchPlayerInfo host = personOf(tx, terms, person.user);
    return begin(tx, terms, describeMatch(tx, terms, person.user, host, botOf(tx, terms, player, player.tier, host)),
                 {person});
}

Match& pairWithBot(Transaction& tx, const Terms& terms, Entrant person) {
    if (!person.user.ftueStages.contains(stages::firstMatch)) return pairWithCoach(tx, terms, person);
    const Population& population = tx.catalogue().population();
    // met is the count before this match. It rises in the higher tours too, so gentle matches can
    // be used up there.
    const int met = tx.open<BotsMet>(person.user.id).count++, tour = tourOf(terms, person.user);
    MatchPlayerInfo own = personOf(tx, terms, person.user);
    // With three entries in introMissPcts, the values 0, 1 and 2 of met qualify. The same bound
    // keeps the index below in range.
    own.isIntroMatch = met < std::ssize(population.data.introMissPcts) && tour <= lastIntroTour;
    const ComputerPlayer& who = own.isIntroMatch ? population.introPlayer(met)
                                                 : *population.find(pickOne(tx.random(), population.idsOfTour(tour)));
    MatchPlayerInfo bot =
        botOf(tx, terms, who, own.isIntroMatch ? who.tier : tierAgainst(tx, terms, person.user, who), own);
    if (own.isIntroMatch) {
        auto& rules = bot.botConfig->aiRulesConfig;
        rules.straightMissPct = rules.startingStraightMissPct = population.data.introMissPcts[met];
    }
    // If hostsEvery is 3, the bot hosts the third match, the sixth and so on. hostsEvery must not
    // be 0.
    const bool botHosts = (met + 1) % population.data.hostsEvery == 0;
    return begin(tx, terms, describeMatch(tx, terms, person.user, botHosts ? bot : own, botHosts ? own : bot),
                 {person});
}

}  // namespace server
