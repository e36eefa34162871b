/*
 * Builds the clubs of computer players out of their number, the rules and the clock, and brings
 * the points of any club up to a given moment. The number gives division, name and players, and a
 * random generator seeded with the id gives the rest, so that a club that isn't stored comes out
 * alike each time. presentGuild takes the stored club or else computerGuild, then has
 * countComputerPoints add what computer players have earned since countedUntil. That field and the
 * scores belong together: one must not move without the other. Seeds and the order of draws must
 * stay as they are, or clubs that aren't stored change.
 */
#include "server/features/GuildWorld.h"

#include "engine/data/NumberText.h"
#include "engine/types/TypeDescription.h"
#include "game/features/guilds/api/GuildTopic.h"
#include "game/online/models/StockClubLogo.h"
#include "server/catalogue/Population.h"

namespace server {

namespace {

constexpr std::string_view guildPrefix = "bot:club:", playerPrefix = "bot:";
constexpr int nameStride = 37;          // a prime: stepping by it meets every name once
constexpr int divisionsOfGrace = 3;     // a computer club takes players so far below its own division
constexpr int captains = 2, vices = 3;  // of a computer club

// 0 unless the id is the prefix and a number, written plainly.
int numberOf(std::string_view id, std::string_view prefix) {
    if (!id.starts_with(prefix)) return 0;
    id.remove_prefix(prefix.size());
    int number = 0;
    // Writing the number out again and comparing turns down spellings such as 007, so that a club
    // or player has just one id. A club's id read with the player prefix leaves "club:7", which
    // gives 0 as well.
    return parseNumber(id, number) && number > 0 && std::to_string(number) == id ? number : 0;
}

std::string idOf(std::string_view prefix, int number) { return std::string(prefix) + std::to_string(number); }

int guildCount(const GuildsData& rules) { return rules.divisions * rules.clubsADivision; }

// Two clubs share each block of players, so that a player's club follows from his number.
int blockSize(const GuildsData& rules) { return rules.members.at(0) + rules.members.at(1); }
// An odd count of clubs is rounded up, so that the last club has a block too: 5 clubs with blocks
// of 30 take 3 blocks, players 1 to 90.
int playersInGuilds(const GuildsData& rules) { return (guildCount(rules) + 1) / 2 * blockSize(rules); }

// The number of its first player, and that after its last.
std::pair<int, int> playersOf(const GuildsData& rules, int guildNumber) {
    // With 10 to 20 members a block has 30 players, and clubs 3 and 4 share block 1, players 31 to
    // 60. A border of 45 gives club 3 the 14 players up to 44 and club 4 the other 16. The seed
    // names the block and not the club, so both clubs find the same border, and whatever the first
    // one gets, the second stays within the limits too.
    const int block = (guildNumber - 1) / 2, first = block * blockSize(rules) + 1;
    const int border = first + Random(seedOf(idOf("club block ", block))).range(rules.members[0], rules.members[1] + 1);
    return guildNumber % 2 == 1 ? std::pair(first, border) : std::pair(border, first + blockSize(rules));
}

// The index counts from the club's first player: 0 is the president, 1 and 2 are captains, 3 to 5
// vice captains, the rest plain members.
GuildRole roleAt(int index) {
    if (index == 0) return GuildRole::PRESIDENT;
    if (index <= captains) return GuildRole::CAPTAIN;
    return index <= captains + vices ? GuildRole::VICE_CAPTAIN : GuildRole::MEMBER;
}

std::string nameOf(const GuildsData& rules, int guildNumber) {
    const std::size_t seconds = rules.secondWords.size();
    // With 10 first and 8 second words, club 3 gets 111 % 80 = 31, which is first word 3 and
    // second word 7. Names stay distinct only while the number of pairs isn't a multiple of the
    // stride and there are no more clubs than pairs.
    const std::size_t index = static_cast<std::size_t>(guildNumber) * nameStride % (rules.firstWords.size() * seconds);
    return rules.firstWords[index / seconds] + " " + rules.secondWords[index % seconds];
}

std::string anyCrest(const Catalogue& catalogue, Random& random) {
    const auto& crests = catalogue.global().stockClubLogos;
    const auto crest = std::next(crests.begin(), random.range(0, static_cast<int>(crests.size())));
    return stockLogoUrl(crest->second->baseUrl);
}

// The dice of a player and a season always fall the same way; the club only decides how much a step is worth.
void addComputerPoints(const GuildsData& rules, GuildSeason& scores, const Occurrence& season,
                       const std::string& playerId, Instant after, Instant until) {
    const GuildsData::Points& points = rules.points;
    Random random(seedOf(season.id(playerId)));
    const Duration length = season.end - season.start;
    const int steps = random.range(points.botSteps.at(0), points.botSteps.at(1) + 1);
    // At 20 points a day and 5 more for each division, a player in division 4 makes 40 a day, or
    // 280 in a week before the random factor. Spread over 4 steps that is 70 a step.
    const double total =
        (points.botADay + points.botADayADivision * scores.division) * length.totalDays() * random.range(0.4f, 1.6f);
    for (int step = 0; step < steps; ++step) {
        // Time and category are drawn for every step, even one outside the span asked for.
        // Skipping a draw would shift all later ones, and the player's season would depend on when
        // it was counted.
        const Instant time = season.start + length * random.range(0.001f, 0.999f);
        const auto category =
            static_cast<GuildInfo::GuildPointsCategory>(pickByWeight(random, points.botCategoryWeights));
        // The span excludes its start and includes its end, so that counts that follow on each
        // other neither miss a step nor add it twice.
        if (time > after && time <= until)
            addScore(scores, time, playerId, category, static_cast<int>(std::lround(total / steps)));
    }
}

}  // namespace

void GuildsData::Points::describe(TypeDescription<Points>& type) {
    type.field("win", &Points::win)
        .field("winATour", &Points::winATour)
        .field("loss", &Points::loss)
        .field("checkpointWin", &Points::checkpointWin)
        .field("luckyShotHit", &Points::luckyShotHit)
        .field("newStar", &Points::newStar)
        .field("eventRanks", &Points::eventRanks)
        .field("mostOver", &Points::mostOver)
        .field("activityThreshold", &Points::activityThreshold)
        .field("botADay", &Points::botADay)
        .field("botADayADivision", &Points::botADayADivision)
        .field("botSteps", &Points::botSteps)
        .field("botCategoryWeights", &Points::botCategoryWeights);
}

void GuildsData::PlacePrize::describe(TypeDescription<PlacePrize>& type) {
    type.field("maxRank", &PlacePrize::maxRank)
        .field("cashADivision", &PlacePrize::cashADivision)
        .field("prize", &PlacePrize::prize);
}

void GuildsData::Applicants::describe(TypeDescription<Applicants>& type) {
    type.field("every", &Applicants::every)
        .field("thenEvery", &Applicants::thenEvery)
        .field("upToMembers", &Applicants::upToMembers)
        .field("mostWaiting", &Applicants::mostWaiting);
}

void GuildsData::describe(TypeDescription<GuildsData>& type) {
    using D = GuildsData;
    type.field("season", &D::season)
        .field("firstSeason", &D::firstSeason)
        .field("scoreWindow", &D::scoreWindow)
        .field("divisions", &D::divisions)
        .field("clubsADivision", &D::clubsADivision)
        .field("members", &D::members)
        .field("privatePct", &D::privatePct)
        .field("pastSeasons", &D::pastSeasons)
        .field("acceptsAfter", &D::acceptsAfter)
        .field("answersAfter", &D::answersAfter)
        .field("requestsLast", &D::requestsLast)
        .field("mostInvitations", &D::mostInvitations)
        .field("firstWords", &D::firstWords)
        .field("secondWords", &D::secondWords)
        .field("descriptions", &D::descriptions)
        .field("greetings", &D::greetings)
        .field("notice", &D::notice)
        .field("points", &D::points)
        .field("movesByPlace", &D::movesByPlace)
        .field("pointsForTopDivision", &D::pointsForTopDivision)
        .field("prizes", &D::prizes)
        .field("applicants", &D::applicants)
        .field("presetGuilds", &D::presetGuilds);
}

// The client takes a season's title from the number before the mark.
std::string GuildsData::seasonId(const Occurrence& occurrence) const {
    // If the schedule's number 40 is the players' season 1, number 42 becomes "clubs.3".
    return occurrence.id("clubs." + std::to_string(occurrence.number - firstSeason + 1));
}

std::optional<Occurrence> GuildsData::findSeason(const std::string& id) const {
    const std::optional<Occurrence> found = season.find(id.substr(0, id.find('_')), id);
    // The id is built anew and compared, so that one whose parts don't belong together finds no
    // season.
    return found && seasonId(*found) == id ? found : std::nullopt;
}

void describe(EnumDescription<Guild::Errand::Task>& type) {
    using enum Guild::Errand::Task;
    type.value("acceptApplication", acceptApplication)
        .value("acceptInvitation", acceptInvitation)
        .value("greet", greet)
        .value("knock", knock);
}

void Guild::Errand::describe(TypeDescription<Errand>& type) {
    type.field("at", &Errand::at).field("task", &Errand::task).field("userId", &Errand::userId);
}

// countedUntil has to be kept along with info: it tells which steps the scores there already hold.
// Without it a loaded club would count them again.
void Guild::describe(TypeDescription<Guild>& type) {
    type.field("id", &Guild::id)
        .field("due", &Guild::due)
        .field("info", &Guild::info)
        .field("countedUntil", &Guild::countedUntil)
        .field("errands", &Guild::errands);
}

const GuildsData& guildRules(const Transaction& tx) { return tx.catalogue().data<GuildsData>(); }

int guildSetting(const Transaction& tx, const std::string& name) {
    return std::stoi(tx.catalogue().global().settings.at(name));
}

std::string stockLogoUrl(const std::string& baseUrl) {
    return std::string("origin://images/") + StockClubLogo::urlPrefix + baseUrl + StockClubLogo::urlFileType;
}

// ---- computer clubs ----

std::vector<std::string> computerGuildIds(const GuildsData& rules, std::optional<int> division) {
    const int last = division.value_or(rules.divisions) * rules.clubsADivision;
    std::vector<std::string> ids;
    // Numbers run through the divisions in turn. With 10 clubs a division, division 3 has 21 to
    // 30; without a division the loop goes from 1 to the last club of all.
    for (int number = (division.value_or(1) - 1) * rules.clubsADivision + 1; number <= last; ++number)
        ids.push_back(idOf(guildPrefix, number));
    return ids;
}

std::optional<Guild> computerGuild(const Transaction& tx, const std::string& id) {
    using JoinMode = GuildSettings::GuildJoinMode;
    const GuildsData& rules = guildRules(tx);
    const int number = numberOf(id, guildPrefix);
    if (number == 0 || number > guildCount(rules)) return std::nullopt;
    const int division = (number - 1) / rules.clubsADivision + 1;
    const Occurrence season = rules.season.at(tx.now());
    // The draws below share this one generator, so their order is part of the result: a new draw
    // belongs after the others, or the clubs that aren't stored get another text, place, crest or
    // join mode.
    Random random(seedOf(id));

    Guild guild;
    GuildInfo& info = guild.info;
    guild.id = info.id = info.chatChannelId = id;
    info.name = nameOf(rules, number);
    info.description = pickOne(random, rules.descriptions);
    info.location = pickOne(random, clubLocations());
    info.logo = anyCrest(tx.catalogue(), random);
    info.joinMode = random.range(0, 100) < rules.privatePct ? JoinMode::PRIVATE : JoinMode::PUBLIC;
    // A club of division 5 takes players from division 2 on; for divisions 1 to 4 the lowest is 1.
    info.minimumJoinDivisionId = std::max(1, division - divisionsOfGrace);
    info.createdTime = rules.season.numbered(rules.firstSeason).start + Duration::fromDays(random.range(0, 300));
    // The season begins without points, so counting has to begin at its start as well.
    info.lastActivity = guild.countedUntil = season.start;
    info.lastLeagueDivision = division;
    info.activeLeague = blankSeason(rules, id, season, division);
    const auto [first, end] = playersOf(rules, number);
    for (int player = first; player < end; ++player)
        info.members.push_back({idOf(playerPrefix, player), roleAt(player - first)});
    return guild;
}

std::string homeGuildOf(const GuildsData& rules, const std::string& playerId) {
    const int player = numberOf(playerId, playerPrefix);
    if (player == 0 || player > playersInGuilds(rules)) return "";
    // The reverse of playersOf. With blocks of 30, player 45 gives 44 / 30 * 2 + 1 = 3, so he is
    // in club 3 or 4, and the border between them decides.
    const int firstOfPair = (player - 1) / blockSize(rules) * 2 + 1;
    return idOf(guildPrefix, player < playersOf(rules, firstOfPair).second ? firstOfPair : firstOfPair + 1);
}

std::string anyFreePlayer(Transaction& tx) {
    const int all = tx.catalogue().population().data.size;
    // With 300 players in clubs and 1000 in all, the draw is 300 to 999 and the player 301 to
    // 1000. The number only tells that he has no computer club; whether he has joined a person's
    // club isn't looked up here.
    return idOf(playerPrefix, tx.random().range(playersInGuilds(guildRules(tx)), all) + 1);
}

// ---- points ----

GuildSeason blankSeason(const GuildsData& rules, const std::string& guildId, const Occurrence& season, int division) {
    GuildSeason blank;
    blank.guildId = guildId;
    blank.guildLeagueSeasonId = rules.seasonId(season);
    blank.division = division;
    blank.progression = LeagueProgression::NO_CHANGE;
    // A week in windows of two days gives four, the last one cut short by the season's end. The
    // window must be longer than zero, or the loop never ends. addScore relies on the starts being
    // in ascending order.
    for (Instant start = season.start; start < season.end; start = start + rules.scoreWindow.toDuration())
        blank.leagueScores.push_back({start, {}});
    return blank;
}

void addScore(GuildSeason& season, Instant time, const std::string& userId, GuildInfo::GuildPointsCategory category,
              int points) {
    auto& windows = season.leagueScores;
    // Finds the first window that starts after the time; the one before it gets the points. A time
    // right at a window's start thus counts for that window, and one before the first window is
    // dropped.
    const auto next = std::ranges::upper_bound(windows, time, {}, &GuildSeason::TimeSeriesScoreData::startTime);
    if (next != windows.begin()) std::prev(next)->userScores[userId][category] += points;
}

// The club must have a running season. `until` must not lie before countedUntil: that would set
// the mark back, and the next count would add the same steps again.
void countComputerPoints(const GuildsData& rules, Guild& guild, Instant until) {
    GuildSeason& scores = *guild.info.activeLeague;
    const Occurrence season = need(rules.findSeason(scores.guildLeagueSeasonId));
    for (const GuildInfo::GuildMember& member : guild.info.members) {
        if (Population::isComputer(member.userId))
            addComputerPoints(rules, scores, season, member.userId, guild.countedUntil, until);
    }
    guild.countedUntil = until;
}

std::optional<GuildInfo> presentGuild(Transaction& tx, const std::string& id) {
    if (!tx.canRead(id, Guild::kind)) return std::nullopt;
    const Guild* const stored = tx.find<Guild>(id);
    // This copies a stored club, so the points added below reach the answer and not the record.
    std::optional<Guild> guild = stored ? *stored : computerGuild(tx, id);
    if (!guild) return std::nullopt;
    countComputerPoints(guildRules(tx), *guild, tx.now());
    return std::move(guild->info);
}

std::vector<GuildInfo> presentGuilds(Transaction& tx) {
    std::vector<std::string> ids = computerGuildIds(guildRules(tx));
    // Stored computer clubs are left out here, since their ids are already in the list by number;
    // otherwise they would appear twice.
    std::ranges::remove_copy_if(tx.idsOf(Guild::kind), std::back_inserter(ids), Population::isComputer);
    std::vector<GuildInfo> guilds;
    for (const std::string& id : ids) {
        if (std::optional<GuildInfo> guild = presentGuild(tx, id)) guilds.push_back(std::move(*guild));
    }
    return guilds;
}

// ---- persons ----

std::vector<std::string> personsOf(const GuildInfo& guild) {
    std::vector<std::string> ids;
    for (const GuildInfo::GuildMember& member : guild.members) {
        if (!Population::isComputer(member.userId)) ids.push_back(member.userId);
    }
    return ids;
}

void announceChange(Transaction& tx, Guild& guild) {
    guild.info.lastActivity = tx.now();
    GuildUpdatedMessage message;
    message.guildId = guild.id;
    for (const std::string& id : personsOf(guild.info)) {
        // Who is offline gets nothing now; onPresence in Guilds.cpp sends him the message when his
        // connection resumes.
        if (tx.isOnline(id)) tx.send(id, "guild", message);
    }
}

}  // namespace server
