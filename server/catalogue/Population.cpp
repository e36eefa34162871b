/*
 * Builds the computer players and answers questions about them from hashes instead of saved state.
 * Each numbered player's traits are drawn from a Random seeded with his id, so the same catalogue
 * yields the same players at each start. The constructor fills players and byTour, and the const
 * methods then only read them. asUser expands a player into a full User, with matches from
 * matchesOf and a bag from fillBag. Draws from one Random depend on their order: one added or
 * moved changes those after it.
 */
#include "server/catalogue/Population.h"

#include <numeric>

#include "engine/types/TypeDescription.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/User.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/core/Calendar.h"

namespace server {

namespace {

constexpr int letters = 26;
constexpr int nameStride = 1237;  // a prime: stepping by it meets every name once

void fillBag(Inventory& inventory, const GlobalGameData& global, int tour, Random& random) {
    std::vector<std::shared_ptr<CueProgressionItem>> cues;
    for (const auto& [id, levels] : global.cueProgressionConfig) {
        const int foundIn = levels.front()->metadata.foundInTour;
        // Only cues found in the player's own tour or the one before qualify, each at a random
        // level past its first: with four or more levels, index 1, 2 or 3.
        if (foundIn <= tour && foundIn >= tour - 1)
            cues.push_back(levels.at(random.range(1, std::min<int>(std::ssize(levels), 4))));
    }
    // pickOne cannot take from an empty list, so the configuration must have a cue for this tour
    // or the one before.
    const CueProgressionItem& cue = *pickOne(random, cues);
    inventory.cues.set(cue.cueId, std::make_shared<InventoryCue>(InventoryCue{cue.cueId, cue.level, 0, nullptr}));
    const std::string ball = InventoryCueBall::DEFAULT_CUEBALLID;
    inventory.cueBalls.set(ball, std::make_shared<InventoryCueBall>(InventoryCueBall{ball, 1, std::nullopt, nullptr}));
    inventory.bags = {{cue.cueId, ball, ""}};
    for (const auto& [id, table] : global.tables) {
        if (table->metadata.foundInTour > tour) continue;
        inventory.tables.set(id, std::make_shared<InventoryTable>(InventoryTable{id, 0, true, {}, nullptr}));
        // Overwritten on each pass, so the last table that qualifies, in the map's order, ends up
        // selected.
        inventory.bags[0].selectedTableId = id;
    }
}

// He has played every tour up to his own, and holds all trophies of the first ones.
void fillTours(H2HUserData::TourData& played, const Catalogue& catalogue, const ComputerPlayer& player, int fullTours,
               Random& random) {
    for (int number = 1; number <= player.tour; ++number) {
        const Tour& tour = catalogue.tour(number);
        TourEntry& entry = played.getTourEntry(number);
        entry.unlocked = true;
        // Past the full tours the draw stays below the maximum, as the upper bound of range is
        // excluded.
        entry.maxTrophies = entry.trophies = number <= fullTours ? tour.maxTrophies : random.range(0, tour.maxTrophies);
        // Wins follow from the trophies, plus at least one more, so that the two agree; losses are
        // then 60 to 129 percent of the wins. With 10 wins and a draw of 85 he has 8 losses.
        entry.wins = entry.trophies / tour.trophiesEarned + random.range(1, 3 * number);
        entry.losses = entry.wins * random.range(60, 130) / 100;
    }
    // A streak cannot be longer than the matches won or lost in all, so the totals cap it; the
    // loop above must have filled them first.
    played.longestWinningStreak = std::min(random.range(2, 4 + player.tier), played.getTotalWins());
    played.longestLosingStreak = std::min(random.range(2, 6), played.getTotalLosses());
}

}  // namespace

void PopulationData::describe(TypeDescription<PopulationData>& type) {
    type.field("size", &PopulationData::size)
        .field("avatars", &PopulationData::avatars)
        .field("tourWeights", &PopulationData::tourWeights)
        .field("onlinePct", &PopulationData::onlinePct)
        .field("onlineSpell", &PopulationData::onlineSpell)
        .field("coach", &PopulationData::coach)
        .field("introNames", &PopulationData::introNames)
        .field("introAvatars", &PopulationData::introAvatars)
        .field("introMissPcts", &PopulationData::introMissPcts)
        .field("weakerAfterLosses", &PopulationData::weakerAfterLosses)
        .field("strongerAfterWins", &PopulationData::strongerAfterWins)
        .field("hostsEvery", &PopulationData::hostsEvery)
        .field("firstNames", &PopulationData::firstNames)
        .field("firstWords", &PopulationData::firstWords)
        .field("secondWords", &PopulationData::secondWords)
        .field("womensNames", &PopulationData::womensNames)
        .field("womensAvatars", &PopulationData::womensAvatars);
}

std::string avatarUrl(int number) { return "origin://images/avatar_" + std::to_string(number) + ".png"; }

std::string pickAvatar(Random& random, const PopulationData& data) {
    int number = 0;
    // Draws again until the number is not an introduction player's. At least one picture from 1 to
    // avatars must be outside introAvatars, or the loop has no end.
    do number = random.range(0, data.avatars) + 1;
    while (std::ranges::count(data.introAvatars, number) > 0);
    return avatarUrl(number);
}

// Subtracts weights from the draw until it falls below zero. With weights 5, 3, 2 the draw is 0 to
// 9; a 6 leaves 1 after the first and -2 after the second, so index 1 is returned. A weight of
// zero is never picked, and the sum must be positive.
int pickByWeight(Random& random, const std::vector<int>& weights) {
    int left = random.range(0, std::accumulate(weights.begin(), weights.end(), 0)), index = 0;
    while ((left -= weights.at(index)) >= 0) ++index;
    return index;
}

Population::Population(const Catalogue& catalogue) : data(catalogue.data<PopulationData>()), catalogue(catalogue) {
    // Checked before any player is made, because avatarOf takes a remainder by this number.
    if (data.avatars < 1) catalogue.fail(PopulationData::file, "players need avatars");
    players.set(coachId, {coachId, data.coach, "origin://images/avatar_coach.png"});
    for (int number = 0; const std::string& name : data.introNames) {
        const std::string id = "bot:intro:" + std::to_string(number);
        players.set(id, {id, name, avatarUrl(data.introAvatars.at(number++))});
    }
    for (int number = 1; number <= data.size; ++number) {
        ComputerPlayer player{"bot:" + std::to_string(number), nameOf(number), ""};
        // The name must be set by now, since avatarOf reads the first name from it.
        player.imageUrl = avatarUrl(avatarOf(player));
        Random random(seedOf(player.id));
        player.tour = pickByWeight(random, data.tourWeights) + 1;
        const std::vector<int>& tiers = catalogue.tour(player.tour).botTiers;
        player.tier = random.range(tiers[0], tiers[1] + 1);
        // His own tour's number or one more, but no higher than the number of league divisions.
        player.division =
            std::min<int>(player.tour + random.range(0, 2), std::ssize(catalogue.global().leagueDivisions));
        byTour[player.tour].push_back(player.id);
        players.set(player.id, player);
    }
}

std::string Population::nameOf(int number) const {
    const std::size_t withInitial = data.firstNames.size() * letters,
                      pairs = data.firstWords.size() * data.secondWords.size();
    // Numbers the names with an initial first and the word pairs after them. With 10 first names
    // and 5 by 8 words there are 260 + 40 = 300 names: player 1 gets 1237 % 300 = 37, the second
    // first name with "L."; player 8 gets 296, so pair 36, the fifth word of each list. Names
    // repeat once the player numbers exceed the total.
    std::size_t index = static_cast<std::size_t>(number) * nameStride % (withInitial + pairs);
    if (index < withInitial)
        return data.firstNames[index / letters] + " " + static_cast<char>('A' + index % letters) + ".";
    index -= withInitial;
    return data.firstWords[index / data.secondWords.size()] + data.secondWords[index % data.secondWords.size()];
}

// Where the name tells a woman from a man, the next picture that fits.
int Population::avatarOf(const ComputerPlayer& player) const {
    int avatar = static_cast<int>(seedOf(player.id) % data.avatars) + 1;
    const std::size_t end = player.name.find(' ');
    // A name without a space is a word pair and tells nothing, so the hashed picture stays.
    if (end == std::string::npos) return avatar;
    // A first name that is not in womensNames counts as a man's. The search below goes up by one
    // and wraps from the last picture to 1, so there must be at least one picture of each kind
    // that is looked for.
    const bool isWoman = std::ranges::count(data.womensNames, player.name.substr(0, end)) > 0;
    while ((std::ranges::count(data.womensAvatars, avatar) > 0) != isWoman) avatar = avatar % data.avatars + 1;
    return avatar;
}

// Numbers beyond the last introduction player start again with the first.
const ComputerPlayer& Population::introPlayer(int number) const {
    return players.at("bot:intro:" + std::to_string(number % data.introNames.size()));
}

// Time is cut into spells, shifted by an offset from the player's id, and a hash of id and spell
// number decides each spell as a whole. With spells of 600 seconds and an offset of 100, time 1250
// becomes 1350 and lies in spell 2, which runs from 1100 up to 1700.
bool Population::isOnline(const ComputerPlayer& player, Instant time) const {
    const std::uint64_t spell = data.onlineSpell.toDuration().wholeSeconds();
    const std::uint64_t own = time.unixSeconds() + seedOf(player.id) % spell;  // so that not all come and go at once
    return static_cast<int>(seedOf(player.id + "@" + std::to_string(own / spell)) % 100) < data.onlinePct;
}

// Must use the same offset as isOnline, or the two would disagree about where spells begin. In the
// example there, 150 seconds have passed at 1250, so the result is 1700. It is always later than
// the given time.
Instant Population::spellEnd(const ComputerPlayer& player, Instant time) const {
    const std::uint64_t spell = data.onlineSpell.toDuration().wholeSeconds();
    const std::uint64_t passed = (time.unixSeconds() + seedOf(player.id) % spell) % spell;
    return Instant::fromUnixSeconds(time.unixSeconds() + static_cast<std::int64_t>(spell - passed));
}

Instant Population::lastOnline(const ComputerPlayer& player, Instant time) const {
    // Bounds the search back, which would not end if onlinePct were 0. When it runs out, the end
    // of the spell reached is returned although he was offline in it.
    constexpr int mostSpells = 200;
    Instant then = time;
    for (int spells = 0; spells < mostSpells && !isOnline(player, then); ++spells)
        then = then - data.onlineSpell.toDuration();
    // If he is online now, his spell ends in the future and the given time wins; otherwise this is
    // the end of the last online spell found.
    return std::min(time, spellEnd(player, then));
}

H2HUserData Population::matchesOf(const ComputerPlayer& player) const {
    // A seed of its own, so that the results are the same whether matchesOf is called directly or
    // through asUser.
    Random random(seedOf(player.id + " matches"));
    H2HUserData all;
    // Called only for its effect on all, for each of the three types; nineball gets no results
    // below.
    for (const TourType type : {TourType::eightball, TourType::nineball, TourType::fastbreak}) all.getTour(type);
    // A player of tour 5 holds all trophies of tours 1 to 4 in eightball, but only of 1 and 2 in
    // fast break.
    fillTours(all.getTour(TourType::eightball), catalogue, player, player.tour - 1, random);
    fillTours(all.getTour(TourType::fastbreak), catalogue, player, player.tour / 2, random);
    return all;
}

User Population::asUser(const ComputerPlayer& player) const {
    Random random(seedOf(player.id + " user"));
    User user;
    user.id = player.id;
    user.username = player.name;
    user.profilePicURL = player.imageUrl;
    // Counted back from a fixed instant and not from the clock, so the date stays the same from
    // call to call. Higher tours may reach further back.
    user.dateJoined = Instant::fromUnixSeconds(1'780'000'000) - Duration::fromDays(random.range(0, 60 * player.tour));
    user.globalProgress->level = 1;
    user.globalProgress->virtualCoins = catalogue.fees(random.range(3, 39), player.tour);
    // The entry has to exist before the next line writes the division into it.
    user.leagueUserData->currentLeague = LeagueUserData::Entry();
    user.leagueUserData->currentLeague->divisionId = user.leagueUserData->maxDivisionIdReached = player.division;
    *user.h2hUserData = matchesOf(player);
    fillBag(*user.inventory, catalogue.global(), player.tour, random);
    return user;
}

}  // namespace server
