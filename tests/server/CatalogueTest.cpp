/*
 * Checks the content that the server loads from its JSON files and what it derives from it: faults
 * named with their file, reward and challenge tables, ball layouts, computer players, mystery
 * boxes and event times. The fixture starts a TestServer for each test and reads its catalogue
 * directly. Tests that need other content edit a ContentCopy and start or restart a server on that
 * folder, because content is taken up at the start. The calendar test at the end works on a
 * Schedule alone, with no server.
 */
#include <gmock/gmock.h>
#include <map>
#include <set>

#include "engine/base/Exception.h"
#include "engine/data/Files.h"
#include "engine/data/Instant.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/MysteryBagConfig.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/RewardedItem.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "server/catalogue/Catalogue.h"
#include "server/catalogue/Data.h"
#include "server/catalogue/Population.h"
#include "server/core/Calendar.h"
#include "server/core/Server.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/Rewards.h"
#include "tests/support/ContentCopy.h"
#include "tests/support/TestServer.h"

using testing::HasSubstr;

namespace {

class CatalogueTest : public testing::Test {
protected:
    // Must stay the first member: the two references below are initialised from it, and members
    // are initialised in the order of their declaration.
    TestServer server;
    const server::Catalogue& catalogue = server.catalogue();
    const GlobalGameData& global = catalogue.global();
};

TEST_F(CatalogueTest, AFaultIsNamedWithItsFile) {
    // Each row holds a content file without its ending, the text to replace, the faulty text, and
    // what the error must mention besides the path of the file.
    const std::array<std::string, 4> faults[] = {
        {"tours", "rack-7", "rack-77", "no layout \"rack-77\""},
        {"season", "tier-T.halfFee", "tier-T.hafFee", "no reward \"reward.coins.tier-T.hafFee\""},
        {"tournaments", "cue_13", "cue_99", "no cue \"cue_99\""},
        {"events", "cueball_10", "cueball_12", "no cue ball \"cueball_12\""},
        {"checkpoint", "store.lives.3", "store.lives.4", "no store item \"store.lives.4\""},
        {"players", "table_1", "table_7", "no table \"table_7\""},
        {"players", "\"tour\": 12", "\"tour\": 13", "no tour 13"},
        {"cues", "\"tour\": 12", "\"tour\": 13", "no tour 13"},
        {"settings", "gift.png", "gifts.png", "no picture origin://images/gifts.png"},
        {"campaign", "k5 m6", "k5 z6", "c-1-1-1: \"z6\""},
        {"battles", "joinDuration", "joinDuraton", "joinDuraton"},
        {"missions", "\"needs\": \"Solo\"", "\"needs\": \"Sole\"", "\"Sole\""},
        {"missions", "potBalls", "potBall", "nothing counts \"potBall\""},
        {"checkpoint", "\"fastbreak\": {", "\"eightball\": {", "\"fastbreak\" has no pictures"},
        {"tables", "Neon", "Nylon", "no table in the game's content \"Nylon\""},
        {"news", "art/logo", "art/lego", "no drawing art/lego"},
        {"free", "speedUpMB", "speedUp", "no place for a video \"speedUp\""},
        {"friends", "veteran", "expert", "no player \"expert\""},
        {"cup", "TourPro", "Pro", "\"TourPro\" has no bracket"},
        {"luckyshot", "PT30M", "PT0S", "a schedule needs a second at least"},
        {"missions", R"(["night", "morning", "afternoon"])", "[]", "\"locIds\" is missing or empty"},
    };
    for (const auto& [file, right, wrong, named] : faults) {
        // A fresh copy for each row, so that the fault of one row can't hide that of the next.
        const ContentCopy copy;
        copy.change(file, right, wrong);
        const std::string path = copy.folder + "/" + file + ".json";
        // The error has to come from building the server, before anybody connects, and one message
        // has to hold both the path and the detail.
        EXPECT_THAT([&] { server::Server({copy.folder}, server::addAllFeatures); },
                    testing::ThrowsMessage<Exception>(testing::AllOf(HasSubstr(path), HasSubstr(named))));
    }
}

TEST_F(CatalogueTest, WhatAPlayerHasFollowsNewerContent) {
    // He selects table_6 while it still exists; the content below drops it, and the selection has
    // to fall back to table_1.
    Peer peer = server.peer([](User& user) { user.inventory->selectedBag().selectedTableId = "table_6"; }, "veteran");
    const ContentCopy copy;
    copy.change("cueschool", "default", "apprentices");
    // Takes the last division out of the list together with the comma before it, so that the JSON
    // stays valid; the player is then expected in division 12.
    copy.change("leagues", R"(,
    {"id": 13, "divisionType": "TourPro", "bonusCardPrct": 24, "ticketCapacity": 22})",
                "");
    // Appends one more entry, with 0 instances and a small fee, to a list that ended before; the
    // purchase of a felt part at the end shows that a player from before the change can use it.
    copy.change("tables", R"("fees": 2}])", R"("fees": 2}, {"instances": 0, "fees": 0.1}])");
    copy.change("tables", ",\n    {\"id\": \"table_6\", \"asset\": \"Aurora\", \"tour\": 12}", "");
    // The setting alone changes nothing until the server restarts, and the peer has to log in
    // again to see the result in its own user.
    server.settings.contentFolder = copy.folder;
    server.restart();
    peer.restart();
    // A day passes between the two logins, and the expectations read the user of the second.
    server.jump(Duration::fromDays(1));
    peer.restart();
    EXPECT_EQ(peer.login.user->leagueUserData->currentLeague->divisionId, 12);
    EXPECT_EQ(peer.login.user->cueSchool->group, "apprentices");
    EXPECT_EQ(peer.login.user->inventory->selectedBag().selectedTableId, "table_1");
    EXPECT_EQ(peer.refusalOf<PurchaseTablePartCommand>({"table_2", TablePartType::felt, 4}), "");
}

TEST_F(CatalogueTest, TheShortTablesAreWrittenOutForEveryTourAndLevel) {
    // The levels of a cue are stored in ascending order, so back() is the highest, level 6 here.
    const CueProgressionItem& crown = *global.cueProgressionConfig.at("cue_24").back();
    EXPECT_EQ(std::tuple(crown.level, crown.power, crown.spin, crown.time, crown.instances, crown.cost),
              std::tuple(6, 100, 100, 55, 8, 600'000));
    EXPECT_EQ(global.tables.at("table_4")->purchaseCost->price, 3750);
    EXPECT_EQ(global.getMaximumTrophyCount(), 2 * 2930);
    EXPECT_EQ(global.getTourType("nine-ball"), TourType::nineball);
    // The T in the name stands for the tour that is passed along, here 1; the map of rewards in
    // the next line holds names with the tour already written out, such as tier-1.
    EXPECT_EQ(catalogue.reward("reward.coins.tier-T.quarterFee", 1).virtualCoins, 12);
    EXPECT_EQ(global.rewards.at("reward.mysterybox.tier-1.free")->metadata.virtualRange->min, 50);
    EXPECT_TRUE(global.rewards.contains("reward.store.cuePack.highest-unlocked-tier.pins"));

    // Gives a copy of the rules, because a lambda without a declared return type returns by value.
    const auto rulesOf = [&](const std::string& id) {
        return firstWhere(global.campaignChallengeConfigs, &CampaignChallengeConfig::id, id)->rules;
    };
    EXPECT_EQ(rulesOf("c-1-1-9").star3Rule, "clearTable() && maxShots(1)");
    EXPECT_EQ(rulesOf("c-3-1-9").descriptionRule, "clearTargets() && inOrder() && inDesignatedPockets()");
    EXPECT_EQ(rulesOf("c-4-1-1").star3Rule, "clearTable() && maxShots(1) && noObstaclesHit()");
    EXPECT_EQ(rulesOf("c-6-1-8").star2Rule, "clearTable() && maxSecs(80) && noExplodingBallsHit()");
    EXPECT_EQ(rulesOf("c-6-1-8").timeLimit, 135);
}

TEST_F(CatalogueTest, NoBallsOfALayoutOverlapOrShareAnId) {
    // Collects the layouts from three places: one named here, those of the challenges and the
    // sketched ones. An id found twice is merely checked twice.
    std::vector<std::string> ids = {"9-ball-temp"};
    for (const auto& challenge : global.campaignChallengeConfigs) ids.push_back(challenge->rules.ballGroupPrefab);
    for (const auto& [id, sketch] : catalogue.data<server::LayoutsData>().sketched) ids.push_back(id);
    // Without this an empty list of challenges would pass, since the loops below would have less
    // to look at.
    ASSERT_EQ(global.campaignChallengeConfigs.size(), 60);
    for (const std::string& id : ids) {
        const auto& balls = catalogue.findLayout(id)->mPoolBalls;
        for (auto ball = balls.begin(); ball != balls.end(); ++ball) {
            // Runs only up to the outer ball, so that each pair is compared once and no ball with
            // itself: three balls give the pairs 1-0, 2-0 and 2-1.
            for (auto other = balls.begin(); other != ball; ++other) {
                EXPECT_NE(ball->id, other->id) << id;
                // Measures between the centres on the plane of x and z; the height y plays no
                // part.
                EXPECT_GT(std::hypot(ball->position.x - other->position.x, ball->position.z - other->position.z),
                          0.0699f)
                    << id;
            }
        }
    }
}

TEST_F(CatalogueTest, ComputerPlayersHaveNamesOfTheirOwnAndBagsThatTheyOwn) {
    const server::Population& population = catalogue.population();
    std::set<std::string> names;
    int online = 0;
    for (int number = 1; number <= 2000; ++number) {
        const server::ComputerPlayer& player = *population.find("bot:" + std::to_string(number));
        // insert() reports false in second when the name was there already. The limit of 14 counts
        // bytes, so a letter outside ASCII takes more than one.
        EXPECT_TRUE(names.insert(player.name).second && player.name.size() <= 14) << player.name;
        // The catalogue looks pictures up by file name, which is what follows the last slash of
        // the URL.
        EXPECT_TRUE(catalogue.findImage(player.imageUrl.substr(player.imageUrl.rfind('/') + 1)));
        const User user = population.asUser(player);
        EXPECT_EQ(server::highestTour(user), player.tour);
        EXPECT_TRUE(user.inventory->cues.contains(user.inventory->selectedBag().selectedCueId));
        online += population.isOnline(player, server.now());
    }
    // About a third of the 2000 are to be online at once: from 580 to 740 pass.
    EXPECT_NEAR(online, 660, 80);
}

TEST_F(CatalogueTest, WhatACaseShowsIsWhatThePlayerGets) {
    const TestUser me = server.makeUser();
    std::map<CardType, std::int64_t> cards;
    std::int64_t coins = 0, shards = 0;
    server.transact([&](server::Transaction& tx) {
        for (int time = 0; time < 200; ++time) {
            // The first hundred boxes are of tour 1 and the second hundred of tour 4.
            const int tour = time < 100 ? 1 : 4;
            const RewardedItem won =
                server::pay(tx, tx.user(me.id), catalogue.reward("reward.mysterybox.tier-T.platinum", tour));
            // A box pays twice the fee of its tour, give or take a fifth: for a fee of 100, from
            // 160 to 240 coins.
            EXPECT_NEAR(won.virtualCoins, 2 * catalogue.tour(tour).fee, 0.4 * catalogue.tour(tour).fee);
            coins += won.virtualCoins;
            for (const CueCardPack& pack : won.cueCardPacks)
                EXPECT_LE(global.cueProgressionConfig.at(pack.cue)[0]->metadata.foundInTour, tour);
            // Packs with a bonus type hold no shards, so they count as 0.
            for (const TablePack& pack : won.tablePacks) shards += pack.tableBonusType ? 0 : pack.count;
        }
    });
    const User user = server.user(me.id);
    for (const auto& [id, cue] : user.inventory->cues)
        cards[global.cueProgressionConfig.at(id)[0]->cardType] += cue->upgradePoints;
    // Beginner appears with 0 because indexing the map creates an entry for each cue he owns, even
    // one without points. The others add up to 4600, or 23 for each of the 200 boxes.
    EXPECT_EQ(cards,
              (std::map<CardType, std::int64_t>{
                  {CardType::beginner, 0}, {CardType::common, 3200}, {CardType::rare, 1300}, {CardType::epic, 100}}))
        << "the first tour has no epic cue";
    EXPECT_EQ(user.globalProgress->virtualCoins, 500 + coins);
    // Two tables, each with itself and 15 parts, at 8 shards apiece make 256; boxes don't give
    // more of what is complete.
    EXPECT_EQ(shards, 2 * (1 + 15) * 8) << "two tables and their parts, each wanted once";
    EXPECT_EQ(user.inventory->tables.at("table_3")->tableParts.at(TablePartType::frame).levels.at(2).tablePartShards,
              8);
}

// In this schedule number n begins at minute 10n and lasts 20 minutes, so number 7 runs from 70 to
// 90 and neighbours overlap.
TEST(Calendar, AllAboutAnEventFollowsFromItsNumber) {
    const server::Schedule quick{{.minutes = 10}, {.minutes = 20}};
    const auto minutes = [](int count) { return Instant::fromUnixSeconds(60 * count); };
    std::vector<std::int64_t> shown;
    for (const server::Occurrence& one :
         quick.shownAt(minutes(100), Duration::fromMinutes(10), Duration::fromMinutes(10)))
        shown.push_back(one.number);
    // With ten minutes added on both sides, 8 (80 to 100) is still shown and 11 (from 110) already
    // is. Number 7 would be shown until exactly minute 100, and that end is exclusive.
    EXPECT_THAT(shown, testing::ElementsAre(8, 9, 10, 11));
    EXPECT_EQ(quick.nextEdge(minutes(100)), minutes(110));
    // The offset moves the edges two minutes earlier, to 98 and 108, and the first one after 100
    // is 108.
    EXPECT_EQ(quick.nextEdge(minutes(100), Duration::fromMinutes(-2)), minutes(108));
    EXPECT_EQ(quick.find("quick", "quick_***_7")->end, minutes(90));
    // An id must be written exactly as the server writes it: no missing, negative, huge or
    // zero-padded number, and no other name, even one as long as "quick".
    for (const char* wrong : {"", "quick_***_", "quick_***_07", "quick_***_-7", "slow1_***_7", "quick_***_2000000000"})
        EXPECT_FALSE(quick.find("quick", wrong)) << wrong;
}

}  // namespace
