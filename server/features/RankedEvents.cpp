/*
 * Works out what ranked events have in common: the prizes of a division and the computer players
 * who fill a field. Preview and payment both take the usual prize through prizeIn and the case's
 * tour from tourOf, so what is shown and what is given rest on the same terms. Rivals are drawn
 * with dice seeded from the field's id, so they needn't be stored.
 */
#include "server/features/RankedEvents.h"

#include "engine/base/Random.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/online/models/UserMessageData.h"
#include "server/catalogue/Population.h"

namespace server {

namespace {

constexpr int quickestShotSeconds = 6, slowestShotSeconds = 12;
constexpr int scratchPctOfMisses = 8, pockets = 6;

// The tour whose cases it gives: the highest whose fee is within the division's.
int tourOf(const Catalogue& catalogue, const EventsData::Division& division) {
    // Stops at the first fee that is too high, so fees must rise with the tours. With fees of 100,
    // 500 and 2000, a division's fee of 1000 gives tour 2. Tour 1 is the least, whatever its fee.
    int tour = 1;
    while (tour < catalogue.tourCount() && catalogue.tour(tour + 1).fee <= division.fee) ++tour;
    return tour;
}

Prize prizeIn(const EventsData::Division& division, Prize prize, const PrizeTerms& terms) {
    // The prize counts in fees: 3 fees of 500 at a factor of 1.5 make 2250 coins. They are set to
    // zero here, or previewOf would add them a second time at the tour's fee.
    prize.coins = static_cast<int>(std::exchange(prize.fees, 0) * division.fee * terms.coinFactor);
    // Swaps the kind of ball and keeps the number: 2 of one and 3 of another become 5 of this one.
    // A prize without balls gets none.
    if (!terms.cueBallId.empty() && !prize.cueBalls.empty())
        prize.cueBalls = {{terms.cueBallId, sumOf(prize.cueBalls, std::identity())}};
    return prize;
}

}  // namespace

void leaveNote(User& user, const std::string& texts, const std::string& eventId, Instant now) {
    UserMessageItem note;
    note.id = eventId;
    note.timestamp = now;
    note.header = texts + "-title";
    note.description = texts + "-body";
    user.userMessageData->messages.push_back(note);
}

const EventsData::Division& eventDivision(const Catalogue& catalogue, DivisionType type) {
    return need(firstWhere(catalogue.data<EventsData>().divisions, &EventsData::Division::type, type),
                "UNKNOWN_DIVISION");
}

DivisionType highestDivision(const Catalogue& catalogue, const User& user) {
    const LeagueDivisionDefn* const best = firstWhere(catalogue.data<LeaguesData>().divisions, &LeagueDivisionDefn::id,
                                                      user.leagueUserData->maxDivisionIdReached);
    return best ? best->divisionType : DivisionType::Amateur;
}

BagRewardPreview::RewardDefn previewOf(const Catalogue& catalogue, int maxRank, const Prize& prize, int tour) {
    BagRewardPreview::RewardDefn reward;
    reward.maxRank = maxRank;
    reward.coins = prize.coins + catalogue.fees(prize.fees, tour);
    if (prize.bag)
        reward.cueDefn = *catalogue.global().mysteryBagDistribution.at(Catalogue::caseId({*prize.bag, tour}));
    // The loop below writes through cueBallDefn, so it must exist whenever there are balls.
    if (!prize.cueBalls.empty()) reward.cueBallDefn = BagRewardPreview::CueBallDefn();
    for (const auto& [id, count] : prize.cueBalls) reward.cueBallDefn->cueBalls.push_back({id, count});
    return reward;
}

BagRewardPreview prizePreview(const Catalogue& catalogue, DivisionType type, const PrizeTerms& terms) {
    const EventsData::Division& division = eventDivision(catalogue, type);
    BagRewardPreview preview;
    for (const auto& [maxRank, usual] : catalogue.data<EventsData>().prizes)
        preview.rewards.push_back(
            previewOf(catalogue, maxRank, prizeIn(division, usual, terms), tourOf(catalogue, division)));
    return preview;
}

RankPrize prizeOfRank(const Catalogue& catalogue, DivisionType type, int rank, const PrizeTerms& terms) {
    const EventsData::Division& division = eventDivision(catalogue, type);
    for (const auto& [maxRank, usual] : catalogue.data<EventsData>().prizes) {
        // The first band that reaches the rank wins, so bands must come in rising order: with
        // bands up to 1, 3 and 10, rank 2 gets the second.
        if (rank <= maxRank)
            return {catalogue.rewardOf(prizeIn(division, usual, terms), tourOf(catalogue, division)), usual.bag};
    }
    return {};
}

Rival::Shot Rival::shoot(Random& dice, double ease) const {
    Shot shot;
    shot.takes = Duration::fromSeconds(dice.range(quickestShotSeconds, slowestShotSeconds + 1));
    // With a potPct of 60 and an ease of 0.5, the throws 0 to 29 pot: 30 in 100.
    shot.pots = dice.range(0, 100) < potPct * ease;
    // Thrown only after a miss, so the number of throws varies. At 60 pots in 100, scratches come
    // to 8% of the other 40, about 3 in 100.
    shot.scratches = !shot.pots && dice.range(0, 100) < scratchPctOfMisses;
    shot.pocketId = dice.range(0, pockets);
    return shot;
}

std::vector<Rival> rivalsOf(const Catalogue& catalogue, DivisionType division, const std::string& fieldId, int count) {
    const std::vector<int>& tiers = eventDivision(catalogue, division).botTiers;
    const Population& population = catalogue.population();
    std::vector<const ComputerPlayer*> fit;
    for (int tour = 1; tour <= catalogue.tourCount(); ++tour) {
        for (const std::string& id : population.idsOfTour(tour)) {
            const ComputerPlayer* const player = population.find(id);
            // Only the ends of the list are used, as lowest and highest tier, so it must be sorted
            // and not empty.
            if (player->tier >= tiers.front() && player->tier <= tiers.back()) fit.push_back(player);
        }
    }
    Random dice(seedOf(fieldId));
    std::vector<Rival> rivals;
    while (std::ssize(rivals) < count && !fit.empty()) {
        // The one drawn goes to the end and is taken off, so nobody comes twice. The count only
        // decides when to stop, never what is thrown: a field of 3 is the start of a field of 10.
        // When too few fit, the field stays smaller.
        std::swap(fit[dice.range(0, static_cast<int>(fit.size()))], fit.back());
        rivals.push_back({fit.back()->id, catalogue.bots().strength(fit.back()->tier).potPct});
        fit.pop_back();
    }
    return rivals;
}

}  // namespace server
