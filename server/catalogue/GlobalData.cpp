// Writes the short tables of the data out as the client's global game data.
#include <algorithm>

#include "engine/base/OrderedMap.h"
#include "engine/types/EnumName.h"
#include "engine/types/JsonValue.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/cueschool/api/CueSchoolItem.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/luckyshot/api/LuckyShotReward.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/GameLayout.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBagConfig.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/TableBonusProgressionItem.h"
#include "game/online/models/TableItem.h"
#include "game/table/layouts/ChallengeBall.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Sketch.h"

namespace server {

namespace {

// What cues.json holds. It lives only while addCues runs, since Catalogue::read, unlike data,
// keeps nothing. As with the types in Data.h, a member that describe doesn't list makes reading
// fail.
struct CuesData {
    struct Stats {
        int power = 0, spin = 0, stickAngle = 0, time = 0;

        static void describe(TypeDescription<Stats>& type) {
            type.field("power", &Stats::power)
                .field("spin", &Stats::spin)
                .field("stickAngle", &Stats::stickAngle)
                .field("time", &Stats::time);
        }
    };
    // Two lists side by side: index 0 is for level 1, index 1 for level 2. They are read with
    // at(), so fees must be at least as long as instances and neither may be empty, or the start
    // ends in an exception.
    struct Ladder {
        std::vector<int> instances;  // for the levels from 1
        std::vector<double> fees;

        static void describe(TypeDescription<Ladder>& type) {
            type.field("instances", &Ladder::instances).field("fees", &Ladder::fees);
        }
    };
    struct Cue {
        std::string id, name;
        CardType cardType{};
        int tour = 0;
        Stats stats;

        static void describe(TypeDescription<Cue>& type) {
            type.field("id", &Cue::id)
                .field("name", &Cue::name)
                .field("cardType", &Cue::cardType)
                .field("tour", &Cue::tour)
                .field("stats", &Cue::stats);
        }
    };
    // Added to a cue's own stats once for each level above 1.
    Stats gainALevel;
    int meterSize = 0;
    // Needs an entry for the rarity of every cue in the list.
    OrderedMap<CardType, Ladder> ladders;
    // From the id of the copy to the id of the cue that it copies.
    OrderedMap<std::string, std::string> luckyShotCopies;
    std::vector<Cue> cues;

    static void describe(TypeDescription<CuesData>& type) {
        type.field("gainALevel", &CuesData::gainALevel)
            .field("meterSize", &CuesData::meterSize)
            .field("ladders", &CuesData::ladders)
            .field("luckyShotCopies", &CuesData::luckyShotCopies)
            .field("cues", &CuesData::cues);
    }
};

struct CueBallsData {
    // From the id of the copy to the id of the ball that it copies, which must be in `all`.
    OrderedMap<std::string, std::string> luckyShotCopies;
    std::vector<std::shared_ptr<CueBallProgressionItem>> all;

    static void describe(TypeDescription<CueBallsData>& type) {
        type.field("luckyShotCopies", &CueBallsData::luckyShotCopies).field("all", &CueBallsData::all);
    }
};

struct TablesData {
    // The level is not written down: it is the place in partLevels, from 1.
    struct PartLevel {
        int instances = 0;
        double fees = 0;

        static void describe(TypeDescription<PartLevel>& type) {
            type.field("instances", &PartLevel::instances).field("fees", &PartLevel::fees);
        }
    };
    struct Table {
        std::string id, asset;
        int tour = 0;  // 0: everybody has it, and it has no parts

        static void describe(TypeDescription<Table>& type) {
            type.field("id", &Table::id).field("asset", &Table::asset).field("tour", &Table::tour);
        }
    };
    int shardsToUnlock = 0;
    double fees = 0;
    std::vector<PartLevel> partLevels;
    std::vector<Table> tables;
    // Patterns without a type or level of their own; addTables writes both over whatever the file
    // says.
    std::vector<TableBonusProgressionItem> bonusLevels;

    static void describe(TypeDescription<TablesData>& type) {
        type.field("shardsToUnlock", &TablesData::shardsToUnlock)
            .field("fees", &TablesData::fees)
            .field("partLevels", &TablesData::partLevels)
            .field("tables", &TablesData::tables)
            .field("bonusLevels", &TablesData::bonusLevels);
    }
};

// What campaign.json holds. Levels go with tours by their place: the third level takes its colour,
// opening trophies and reward tier from tour 3.
struct CampaignData {
    using ByPar = std::pair<int, int>;  // times the par, plus
    // Each rule is worked out from the par of a challenge, so one set serves the whole campaign.
    // With a par of 4, the pair {2, 1} gives 2 * 4 + 1 = 9 shots or seconds.
    struct Limits {
        ByPar limit, twoStars, threeStars;

        static void describe(TypeDescription<Limits>& type) {
            type.field("limit", &Limits::limit)
                .field("twoStars", &Limits::twoStars)
                .field("threeStars", &Limits::threeStars);
        }
    };
    struct Challenge {
        std::string name, sketch;
        // Added to the number of target balls to give the par; it may be negative.
        int parChange = 0;
        // What equipment helps.
        std::optional<CampaignChallengeConfig::CueStats> cueStats;
        std::optional<CampaignChallengeConfig::CueBallStats> cueBallStats;
        std::optional<std::string> lastStarRewardId;  // in place of the level's

        static void describe(TypeDescription<Challenge>& type) {
            type.field("name", &Challenge::name)
                .field("sketch", &Challenge::sketch)
                .field("parChange", &Challenge::parChange)
                .field("cueStats", &Challenge::cueStats)
                .field("cueBallStats", &Challenge::cueBallStats)
                .field("lastStarRewardId", &Challenge::lastStarRewardId);
        }
    };
    struct Level {
        std::string name;
        // Decides for all challenges of the level whether `seconds` or `shots` applies.
        bool isTimed = false;
        std::string starRewardId, replayRewardId, completedRewardId;
        std::vector<Challenge> challenges;

        static void describe(TypeDescription<Level>& type) {
            type.field("name", &Level::name)
                .field("isTimed", &Level::isTimed)
                .field("starRewardId", &Level::starRewardId)
                .field("replayRewardId", &Level::replayRewardId)
                .field("completedRewardId", &Level::completedRewardId)
                .field("challenges", &Level::challenges);
        }
    };
    int entryTicketFee = 0, replayTicketFee = 0, rewindCost = 0;
    Limits shots, seconds;
    std::vector<Level> levels;

    static void describe(TypeDescription<CampaignData>& type) {
        type.field("entryTicketFee", &CampaignData::entryTicketFee)
            .field("replayTicketFee", &CampaignData::replayTicketFee)
            .field("rewindCost", &CampaignData::rewindCost)
            .field("shots", &CampaignData::shots)
            .field("seconds", &CampaignData::seconds)
            .field("levels", &CampaignData::levels);
    }
};

// A float holds whole numbers exactly up to 16,777,216; a higher price may be rounded.
CurrencyPrice coins(int amount) { return {static_cast<float>(amount), CurrencyType::Virtual}; }

// Level 0 is a cue that is still locked; it shows what level 1 will give.
std::shared_ptr<CueProgressionItem> cueAtLevel(const CuesData& data, const CuesData::Cue& cue, int level) {
    const auto item = std::make_shared<CueProgressionItem>();
    // Levels 0 and 1 both take no steps. With a power of 3 and a gain of 2, levels 0, 1 and 3 have
    // 3, 3 and 7. The cost isn't set here, because it depends on the tour: addCues adds it.
    const int steps = std::max(level - 1, 0);
    item->cueId = cue.id;
    item->cardType = cue.cardType;
    item->level = level;
    item->instances = data.ladders.at(cue.cardType).instances.at(steps);
    item->power = cue.stats.power + steps * data.gainALevel.power;
    item->spin = cue.stats.spin + steps * data.gainALevel.spin;
    item->stickAngle = cue.stats.stickAngle + steps * data.gainALevel.stickAngle;
    item->time = cue.stats.time + steps * data.gainALevel.time;
    item->meterSize = data.meterSize;
    // The number is the cue's place in the file, from 1, found from its address. So `cue` must be
    // a reference into data.cues; a copy would give nonsense. Moving a cue within the file changes
    // its number.
    item->metadata = {static_cast<int>(&cue - data.cues.data()) + 1, cue.name, cue.tour};
    return item;
}

// Builds the rule expressions of a challenge from what lies on its table, so that a layout with
// exploding balls, obstacles or a set order gets the matching conditions without any entry in the
// data.
CampaignChallengeConfig::Rules rulesOf(const GameLayout& layout, int par, bool isTimed,
                                       const CampaignData::Limits& limits) {
    using enum ChallengeBall::BallType;
    // Type and order must both match: a target ball with order 1 doesn't count when order 2 is
    // asked for.
    const auto has = [&](ChallengeBall::BallType type, int order) {
        return std::ranges::any_of(layout.mPoolBalls, [&](const auto& ball) {
            return ball.challengeBallConfig == ChallengeBall::SerializableData{type, order};
        });
    };
    const auto amount = [&](CampaignData::ByPar rule) { return rule.first * par + rule.second; };
    // For a par of 4 and the pair {2, 1}, this gives "clearTable() && maxShots(9)", or maxSecs(9)
    // if timed. Exploding balls on the table add their condition to two and three stars alike.
    const auto within = [&](CampaignData::ByPar rule) {
        return std::string("clearTable() && ") + (isTimed ? "maxSecs(" : "maxShots(") + std::to_string(amount(rule)) +
               ")" + (has(ExplodingBall, 0) ? " && noExplodingBallsHit()" : "");
    };
    CampaignChallengeConfig::Rules rules;
    rules.descriptionRule = "clearTargets()";
    // A target with order 2 is the sign that the targets have a sequence.
    if (has(TargetBall, 2)) rules.descriptionRule += " && inOrder()";
    if (layout.challengeMetaInfo && layout.challengeMetaInfo->usePocketRule)
        rules.descriptionRule += " && inDesignatedPockets()";
    // One star asks for no more than a cleared table; the limit on the attempt itself is set apart
    // from the stars, as timeLimit or maxShots.
    rules.star1Rule = "clearTable()";
    rules.star2Rule = within(limits.twoStars);
    // Obstacles count against the third star only.
    rules.star3Rule = within(limits.threeStars) + (has(ObstacleBall, 0) ? " && noObstaclesHit()" : "");
    (isTimed ? rules.timeLimit : rules.maxShots) = amount(limits.limit);
    return rules;
}

}  // namespace

// Gives 8-ball and fast break a config for each tour, and nine-ball a single one. The ladder of
// bots must be loaded before, as the tiers are checked against it.
void Catalogue::addTours() {
    for (const TourType type : {TourType::eightball, TourType::fastbreak}) {
        for (int number = 1; number <= tourCount(); ++number) {
            const Tour& row = tour(number);
            // The map owns the config from the start; the reference just fills it in place.
            H2HConfigItem& config = *(globalData.h2hConfigs[type][number] = std::make_shared<H2HConfigItem>());
            config.tour = number;
            config.tourType = type;
            config.matchConfigId = enumName(type) + "-" + std::to_string(number);
            config.maxTrophies = row.maxTrophies;
            config.trophiesRequiredToUnlock = row.opensAt;
            config.coinCost = row.fee;
            // A share of the tour's fee, rounded down: 0.5 of a fee of 25 is 12.
            config.friendChallengeCoinCost = fees(data<ToursData>().friendFeeShare, number);
            config.friendChallengeEnabled = true;
            config.tokenCost = row.tokenCost;
            config.trophiesEarned = row.trophiesEarned;
            config.trophiesLost = row.trophiesLost;
            config.metadata.color = row.color;
            // The rules in a tour's row are those of 8-ball, so fast break keeps the default ones.
            if (type == TourType::eightball) config.rules = row.rules;
            // The length is tested first, so that the two indexes after it are valid.
            if (row.botTiers.size() != 2 || row.botTiers[0] < 1 || row.botTiers[1] > ladder.strongestTier())
                fail(ToursData::file, row.venue + " needs two tiers of bots.json");
        }
    }
    // Nine-ball has no row in the data: it borrows the colour of tour 1, and what isn't set here
    // keeps its default.
    H2HConfigItem& nineBall = *(globalData.h2hConfigs[TourType::nineball][1] = std::make_shared<H2HConfigItem>());
    nineBall.tour = 1;
    nineBall.tourType = TourType::nineball;
    nineBall.matchConfigId = "nine-ball";
    nineBall.metadata.color = tour(1).color;
}

void Catalogue::addCues() {
    const auto cues = read<CuesData>("cues");
    for (const CuesData::Cue& cue : cues.cues) {
        const CuesData::Ladder& levels = cues.ladders.at(cue.cardType);
        // Runs one past the list on purpose: three entries in the ladder make four items, levels 0
        // to 3. So an item's index is its level, and oddsOf can rely on index 0 being there.
        for (int level = 0; level <= std::ssize(levels.instances); ++level) {
            const auto item = globalData.cueProgressionConfig[cue.id].emplace_back(cueAtLevel(cues, cue, level));
            // The same shift as in cueAtLevel: the locked cue shows the cost of level 1.
            item->cost = fees(levels.fees.at(std::max(level - 1, 0)), cue.tour);
        }
    }
    // A copy has just the locked level and level 1, under its own id and without a cost, but with
    // the number and name of the original.
    for (const auto& [id, original] : cues.luckyShotCopies) {
        const CuesData::Cue* const cue = firstWhere(cues.cues, &CuesData::Cue::id, original);
        // fail doesn't return, so the pointer can be followed below.
        if (!cue) fail("cues", "there is no cue \"" + original + "\"");
        for (const int level : {0, 1})
            globalData.luckyShotCueProgressionConfig[id].emplace_back(cueAtLevel(cues, *cue, level))->cueId = id;
    }
}

void Catalogue::addCueBalls() {
    const auto balls = read<CueBallsData>("cueballs");
    // The map shares these items with the list just read, and they outlive it. The copies below
    // look up their originals here, so this loop has to come first.
    for (const auto& ball : balls.all) globalData.cueBallProgressionConfig.set(ball->cueBallId, ball);
    for (const auto& [id, original] : balls.luckyShotCopies) {
        const auto* const ball = globalData.cueBallProgressionConfig.find(original);
        if (!ball) fail("cueballs", "there is no cue ball \"" + original + "\"");
        // A new item, not another pointer to the same one; otherwise the id and refill type set
        // below would change the ordinary ball too.
        const auto copy = globalData.luckyShotCueBallProgressionConfig[id] =
            std::make_shared<CueBallProgressionItem>(**ball);
        copy->cueBallId = id;
        copy->refillType = RefillType::unlimited;
    }
}

void Catalogue::addTables() {
    const auto tables = read<TablesData>("tables");
    for (const TablesData::Table& row : tables.tables) {
        TableItem& table = *(globalData.tables[row.id] = std::make_shared<TableItem>());
        table.id = row.id;
        table.asset = row.asset;
        // The row is already in the map, so the size is its number, counted from 1.
        table.metadata = {static_cast<int>(globalData.tables.size()), row.tour, false};
        // The rest is priced in fees of the table's tour, and tour 0 has none. Such a table also
        // stays out of the odds of cases, which ask for configurable.
        if (row.tour == 0) continue;
        table.configurable = true;
        table.shardsToUnlock = tables.shardsToUnlock;
        table.purchaseCost = coins(fees(tables.fees, row.tour));
        using enum TablePartType;
        for (const TablePartType type : {cornerPocket, sidePocket, felt, bumper, frame}) {
            // The level starts at 1 again for each type of part. With 4 part levels, a table gets
            // 5 * 4 = 20 parts.
            for (int level = 1; const TablesData::PartLevel& price : tables.partLevels) {
                globalData.tableParts.push_back(std::make_shared<TablePartsItem>(
                    TablePartsItem{row.id, type, level++, price.instances, coins(fees(price.fees, row.tour)), false}));
            }
        }
    }
    for (const TableBonusType type : {TableBonusType::pocket, TableBonusType::felt, TableBonusType::bumper}) {
        // The item is taken by value, because every type of bonus fills in the same patterns anew.
        for (int level = 1; TableBonusProgressionItem item : tables.bonusLevels) {
            item.tableBonusType = type;
            item.level = level++;
            globalData.tableBonusProgressionConfig[type].push_back(std::make_shared<TableBonusProgressionItem>(item));
        }
    }
}

// What the tour hasn't reached isn't promised: such cards are a step less rare, and there are no shards.
static MysteryBagDistribution oddsOf(const GlobalGameData& global, CaseKind kind, const CasesData::Case& contents) {
    using enum CardType;
    // A copy, since cards move between rarities below while the data stays as read.
    OrderedMap<CardType, int> cards = contents.cards;
    // Epic goes first, so that its cards can fall two steps. With 10 common, 3 rare and 1 epic,
    // and neither rarity found yet, rare becomes 4 and then common 14. The total stays the same.
    for (const auto& [rarity, lesser] : {std::pair(epic, rare), std::pair(rare, common)}) {
        // Looks at the cues and tables already in the global data, so addCues and addTables must
        // run before addCases.
        const bool isFound = std::ranges::any_of(global.cueProgressionConfig, [&](const auto& cue) {
            return cue.second[0]->cardType == rarity && cue.second[0]->metadata.foundInTour <= kind.tour;
        });
        if (!isFound) cards[lesser] += std::exchange(cards[rarity], 0);
    }
    const bool hasTable = std::ranges::any_of(global.tables, [&](const auto& table) {
        return table.second->configurable && table.second->metadata.foundInTour <= kind.tour;
    });
    return {Catalogue::caseId(kind),          kind.type,        kind.tour, cards[common], cards[rare], cards[epic], 100,
            hasTable ? contents.tablePct : 0, contents.bonusPct};
}

void Catalogue::addCases() {
    for (const auto& [type, contents] : data<CasesData>().cases) {
        globalData.mysteryBagConfig[type] = std::make_shared<MysteryBagConfig>(
            MysteryBagConfig{type, contents.durationToOpen, contents.speedupStartingCost});
        // Starts at 0, the case whose tour is settled when it is opened.
        for (int tour = 0; tour <= tourCount(); ++tour) addCase({type, tour}, contents);
    }
}

void Catalogue::addCase(CaseKind kind, const CasesData::Case& contents) {
    // A case of tour 0 shows the range of tour 1. The spread is multiplied before it is divided,
    // to lose less in whole numbers: a middle of 250 with 15 percent gives 37, so 213 to 287. The
    // product has to fit an int.
    const int middle = fees(contents.fees, std::max(kind.tour, 1)),
              spread = middle * data<CasesData>().coinSpreadPct / 100;
    // Each case gets two rewards with the same contents, one under the id for the store.
    for (const bool isFromStore : {false, true}) {
        const auto item = std::make_shared<RewardItem>();
        item->id = caseId(kind, isFromStore);
        item->cuePackIds = {item->id};
        // The floor holds for both ends: with leastCoins of 230, a range of 213 to 287 becomes 230
        // to 287, and one wholly below it shrinks to 230 to 230.
        item->metadata.virtualRange = {std::max(middle - spread, contents.leastCoins),
                                       std::max(middle + spread, contents.leastCoins)};
        item->metadata.premiumRange = {contents.cash, contents.cash};
        item->metadata.ballPercentage = contents.ballPct;
        globalData.rewards.set(item->id, item);
        // Lets findCase get from a reward's id back to the type and tour.
        cases.set(item->id, kind);
    }
    // Odds depend on what a tour has reached, so a case without a fixed tour gets none.
    if (kind.tour == 0) return;
    const auto odds = std::make_shared<MysteryBagDistribution>(oddsOf(globalData, kind, contents));
    globalData.mysteryBagDistribution.set(odds->id, odds);
}

void Catalogue::addRewards() {
    for (const auto& [pattern, prize] : read<OrderedMap<std::string, Prize>>("rewards")) {
        // The reward is worked out for the tour first and takes its id last, so that the id is the
        // one it is stored under.
        const auto add = [&](int tour) {
            const std::string id = rewardId(pattern, tour);
            (globalData.rewards[id] = std::make_shared<RewardItem>(rewardOf(prize, tour)))->id = id;
        };
        const std::size_t tier = pattern.find("tier-");
        // The pattern changes when a tour is filled in only if it holds "tier-T"; then there is
        // one reward for every tour.
        if (pattern != rewardId(pattern, 1)) {
            for (int tour = 1; tour <= tourCount(); ++tour) add(tour);
        } else {
            // Otherwise there is a single reward. An id with "tier-3" is reckoned in fees of tour
            // 3, read from the digits after the 5 characters of "tier-"; an id without a tier gets
            // tour 0.
            add(tier == std::string::npos ? 0 : std::atoi(pattern.c_str() + tier + 5));
        }
    }
}

void Catalogue::addCampaign() {
    const auto campaign = read<CampaignData>("campaign");
    for (int number = 0; const CampaignData::Level& level : campaign.levels) {
        const Tour& venue = tour(++number);
        CampaignProgressionItem item;
        item.id = "c-" + std::to_string(number);
        item.type = "level";
        // A tour that opens at 0 trophies leaves its level without a requirement.
        if (venue.opensAt > 0) item.unlockRequirements = "totalTrophies >= " + std::to_string(venue.opensAt);
        item.rewards.set("completed", rewardId(level.completedRewardId, number));
        item.metadata = {venue.color, venue.color};
        globalData.campaignProgressionItems.push_back(std::make_shared<CampaignProgressionItem>(item));
        // The item stored above is a copy, so this one can be turned into its sublevel: "c-2"
        // becomes "c-2-1". It keeps the requirement and colours but drops the reward, which stays
        // with the level.
        item.id += "-1";
        item.type = "subLevel";
        item.rewards.clear();
        globalData.campaignProgressionItems.push_back(std::make_shared<CampaignProgressionItem>(item));

        for (int place = 0; const CampaignData::Challenge& challenge : level.challenges) {
            CampaignChallengeConfig& config =
                *globalData.campaignChallengeConfigs.emplace_back(std::make_shared<CampaignChallengeConfig>());
            // Numbers the challenges through the whole campaign, from 1, as the new config is
            // already in the list. `place` starts again in each level.
            config.metadata = {static_cast<int>(globalData.campaignChallengeConfigs.size()), challenge.cueStats,
                               challenge.cueBallStats};
            // The fourth challenge of level 2 is "c-2-1-4". The same id names its layout, its
            // rules and its file under layouts/, so changing the order of challenges parts them
            // from their saved layouts.
            config.id = config.ruleId = item.id + "-" + std::to_string(++place);
            // What the layout editor has saved stands in for the sketch.
            if (const std::string drawn = "layouts/" + config.id; readFileIfPresent(folder + "/" + drawn + ".json"))
                layouts.set(config.id, read<GameLayout>(drawn));
            else
                addLayout("campaign", config.id, challenge.sketch);
            // Both branches above have to leave a layout under this id.
            const GameLayout& layout = layouts.at(config.id);
            // The par is the target balls on the table plus the change: 4 targets and a change of
            // 1 give 5.
            config.rules = rulesOf(layout, layout.targetBallCount() + challenge.parChange, level.isTimed,
                                   level.isTimed ? campaign.seconds : campaign.shots);
            // Has to follow the line above, which replaces the rules as a whole.
            config.rules.id = config.rules.ballGroupPrefab = config.id;
            config.entryTicketFee = campaign.entryTicketFee;
            config.replayTicketFee = campaign.replayTicketFee;
            config.rewindCost = campaign.rewindCost;
            for (const std::string star : {"1", "2", "3"}) {
                config.rewards.set("eventWin" + star, rewardId(level.starRewardId, number));
                config.rewards.set("replayWin" + star, rewardId(level.replayRewardId, number));
            }
            // After the loop, since it replaces what the loop has set. The replay reward of the
            // third star stays the level's.
            if (challenge.lastStarRewardId)
                config.rewards.set("eventWin3", rewardId(*challenge.lastStarRewardId, number));
        }
    }
}

void Catalogue::addLuckyShots() {
    for (int tour = 1; tour <= tourCount(); ++tour) {
        for (const auto& [type, prizes] : data<LuckyShotRules>().prizes) {
            // Ring 0 is the centre.
            for (int ring = 0; ring < std::ssize(prizes); ++ring) {
                RewardItem item = rewardOf(prizes[ring], tour);
                item.id = "luckyShot." + std::to_string(tour) + "." + enumName(type) + "." + std::to_string(ring);
                // instanceOf leaves out a case, so cuePackIds goes along beside it. The item must
                // have its id by now, since both the id and the instance are taken from it.
                globalData.luckyShotRewards.push_back(std::make_shared<LuckyShotRewardItemDefn>(
                    LuckyShotRewardItemDefn{item.id, tour, ring, type, instanceOf(item), item.cuePackIds}));
            }
        }
    }
}

void Catalogue::addTheRest() {
    // The client gets every setting as text, whatever its type in the file.
    for (const auto& [name, value] : read<OrderedMap<std::string, JsonValue>>("settings"))
        globalData.settings.set(name, settingText(value));
    globalData.cueSchoolGroups =
        read<OrderedMap<std::string, std::vector<std::shared_ptr<CueSchoolItem>>>>("cueschool");
    // The first test guards the second: begin() of an empty map can't be followed.
    if (globalData.cueSchoolGroups.empty() || globalData.cueSchoolGroups.begin()->second.empty())
        fail("cueschool", "it needs a tier");
    // The crests aren't filled in here, so they must be in the global data before this runs.
    if (globalData.stockClubLogos.empty()) fail("global", "clubs need a crest");

    const LeaguesData& leagues = data<LeaguesData>();
    // By value, because the shared numbers and rewards are added to each division while the file's
    // data stays as it is.
    for (LeagueDivisionDefn division : leagues.divisions) {
        division.maxParticipants = leagues.players;
        // With 50 players of whom 10 rise, this is 20 percent.
        division.promotionPercent = 100.f * static_cast<float>(leagues.rising) / static_cast<float>(leagues.players);
        division.relegationPercent = 100.f * static_cast<float>(leagues.falling) / static_cast<float>(leagues.players);
        division.rewards = leagues.rewards;
        globalData.leagueDivisions.push_back(std::make_shared<LeagueDivisionDefn>(division));
    }

    // A further list in StoreData has to be named here too, or its products for real money won't
    // reach firstPartyIds.
    for (const auto list : {&StoreData::shelf, &StoreData::specialOffers, &StoreData::endlessOffer}) {
        for (const StoreData::Item& item : data<StoreData>().*list) {
            if (item.cost.currency == CurrencyType::RealMoney) globalData.firstPartyIds.push_back(item.id);
        }
    }

    // Read as plain JSON, as just this one list of the file is wanted here.
    const auto track = read<JsonValue>("free")["track"]["rewardIds"].to<std::vector<std::string>>();
    for (int tour = 1; tour <= tourCount(); ++tour) {
        const auto steps = std::make_shared<ProgressiveRewardTrack>();
        steps->id = "track." + std::to_string(tour);
        // Each tour's track has the same steps in the same order; a pattern without "tier-T" gives
        // the same reward in all of them.
        for (const std::string& pattern : track) steps->rewardIds.push_back(rewardId(pattern, tour));
        globalData.progressiveRewardTracks.set(steps->id, steps);
    }
}

}  // namespace server
