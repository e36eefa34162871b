// Records that can't be read stop nobody else, and their owners find all as it was once they can.
#include <gmock/gmock.h>

#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "server/core/Database.h"
#include "server/core/Transaction.h"
#include "server/features/Friends.h"
#include "server/features/Rewards.h"
#include "tests/support/MatchPeer.h"

namespace {

// Breaks stored documents and repairs them again while ann and bob are friends, play or restart,
// to see who is affected meanwhile and what is left afterwards. Each test has a server and players
// of its own.
class DamagedRecordsTest : public testing::Test {
protected:
    // SQLite counts characters from 1, so substr(json, 2) drops the opening brace and the rest no
    // longer parses. A kind and id without a document change nothing and raise no error.
    void damage(const std::string& kind, const std::string& id) {
        server.transact([&](server::Transaction& tx) {
            tx.database().run("UPDATE documents SET json = substr(json, 2) WHERE kind = ? AND id = ?", {kind, id});
        });
    }
    // Undoes one damage() by putting the brace back. It doesn't look whether the document was
    // damaged, so the two must be called in pairs; a second mend() would break it again.
    void mend(const std::string& kind, const std::string& id) {
        server.transact([&](server::Transaction& tx) {
            tx.database().run("UPDATE documents SET json = '{' || json WHERE kind = ? AND id = ?", {kind, id});
        });
    }
    // Indexing the map is enough to add a friend with default data. Both lists need the entry,
    // since each player has a list of his own.
    void befriend(const Peer& one, const Peer& other) {
        server.transact([&](server::Transaction& tx) {
            tx.open<server::FriendList>(one.id()).data.friends[other.id()];
            tx.open<server::FriendList>(other.id()).data.friends[one.id()];
        });
    }
    // Brings both players to the table and empties ann's events, so that a test later sees just
    // what came after. A failed ASSERT leaves this helper but not the test that called it.
    void beginMatch() {
        ann.join(), bob.join();
        ASSERT_EQ(ann.response() + bob.response(), "matchmatch");
        ann.sitDown(), bob.sitDown();
        ann.events();
    }
    std::int64_t coins(const Peer& peer) { return server.user(peer.id()).globalProgress->virtualCoins; }
    bool isInMatch(const Peer& peer) { return server.user(peer.id()).h2hUserData->activeMatch.has_value(); }
    // Tells how his last match reward came out. TIED is also the answer when there is none, so
    // only another value proves that a reward exists.
    h2HRewardsDefn::PlacementType outcomeOf(const Peer& peer) {
        auto found = h2HRewardsDefn::PlacementType::TIED;
        // Kept in a variable because the loop below walks through rewards that belong to it.
        const User user = server.user(peer.id());
        for (const auto& grant : user.rewards->rewardsToClaim)
            if (const auto* match = dynamic_cast<H2HMatchRewardGrant*>(grant.get()))
                found = match->h2HRewardsDefn.placementType;
        return found;
    }

    TestServer server;
    // Declared after the server, from which they are made, and therefore destroyed before it.
    MatchPeer ann{server.peer()}, bob{server.peer()};
};

TEST_F(DamagedRecordsTest, ForTheirOwnerTheServerHasFailedAndHisFriendsPlayOn) {
    befriend(ann, bob);
    // Noted before the damage, to check afterwards that he is back in the same account and not in
    // a new one.
    const std::string bobsId = bob.id();
    for (const char* const kind : {"user", "friends"}) {
        damage(kind, bobsId);
        EXPECT_EQ(bob.refusalOf<GetPrivacyConsentRequiredCommand>(), "INTERNAL_ERROR") << "else he is signed out";
        // Ann logs in while the record of her friend is still broken; mending comes after it on
        // purpose.
        ann.restart();
        mend(kind, bobsId);
        bob.restart();
        EXPECT_EQ(bob.id(), bobsId);
    }
}

TEST_F(DamagedRecordsTest, NoneKeepsHisDeviceOutWithWhichTheLoginWorks) {
    // Goes through the kinds of document that the server knows, so a kind added later is covered
    // without a change here.
    for (const auto& [kind, form] : server::documentForms()) {
        MatchPeer carl{server.peer({}, "veteran")};
        server.transact([&](server::Transaction& tx) {
            // A lone bracket is no complete JSON. INSERT OR REPLACE also gives him a broken
            // document of a kind that he didn't have before.
            tx.database().run("INSERT OR REPLACE INTO documents VALUES(?, ?, NULL, 0, '[')", {kind, carl.id()});
        });
        const std::string first = carl.refusalOf<GetPrivacyConsentRequiredCommand>();
        // Whether a damaged kind matters must not depend on the way in: his device and a new login
        // both work or fail with the same code.
        EXPECT_EQ(first, carl.refusalOf<UserLoginCommand>()) << kind;
        // Where he can't log in there is nothing left to check; otherwise he must be kept from
        // starting a match.
        if (!first.empty()) continue;
        carl.join();
        EXPECT_EQ(carl.response(), "INTERNAL_ERROR") << "else his match is never settled, with " << kind;
    }
}

TEST_F(DamagedRecordsTest, AGiftForAllReachesTheOthers) {
    Peer carl = server.peer();
    befriend(ann, bob), befriend(ann, carl);
    damage("user", bob.id());
    // Joins the ids of those who got a gift; with one receiver the result is just that id.
    const auto sendToAll = [&] {
        std::string sent;
        for (const auto& [id, result] : ann.run<AcceptAndSendGiftsCommand>({true, {bob.id(), carl.id()}}).giftResults)
            sent += result.sentGift ? id : "";
        return sent;
    };
    EXPECT_EQ(sendToAll(), carl.id());
    mend("user", bob.id());
    // Carl has his gift from the first round already, so this time only bob gets one.
    EXPECT_EQ(sendToAll(), bob.id());
}

TEST_F(DamagedRecordsTest, HisOpponentWinsInTimeAndHeHearsOfItMuchLater) {
    befriend(ann, bob);
    // Bob's record breaks while he is being cut off, or before a restart of the server, after
    // which only ann returns to the table.
    for (const auto& [kind, isAfterRestart] : {std::pair("user", false), {"user", true}, {"friends", true}}) {
        beginMatch();
        damage(kind, bob.id());
        if (isAfterRestart) {
            server.restart();
            ann.restart();
            ann.sitDown();
        } else {
            bob.cut();
        }
        // The match must last through second 119 and end with second 120, which pins the limit
        // from both sides.
        server.run(119);
        EXPECT_TRUE(isInMatch(ann));
        server.run(1);
        EXPECT_THAT(ann.events(), testing::EndsWith("end(me DISCONNECTED)"));
        EXPECT_FALSE(isInMatch(ann));
        // Bob's record stays unreadable for three days after the match, and the loss must still
        // reach him.
        server.jump(Duration::fromDays(3));
        mend(kind, bob.id());
        bob.restart();
        EXPECT_EQ(outcomeOf(bob), h2HRewardsDefn::PlacementType::LOST);
        EXPECT_FALSE(isInMatch(bob));
        ann.restart();
    }
}

TEST_F(DamagedRecordsTest, AClubsMembersAndItsRivalsPlayOnWithoutIt) {
    const auto found = [](Peer& peer, const std::string& name) {
        const auto mode = GuildSettings::GuildJoinMode::PUBLIC;
        return peer.run<CreateGuildCommand>({{name, "", "Global", mode, 1, {}, ""}}).guildId;
    };
    const auto finishSchool = [](User& user) { user.cueSchool->enabled = false; };
    Peer rival = server.peer(finishSchool), founder = server.peer(finishSchool);
    const std::string rivals = found(rival, "Early Birds"), id = found(founder, "Night Owls");
    const auto earn = [&](int points) {
        RewardItem item;
        item.guildPoints = points;
        server.transact([&](server::Transaction& tx) { server::pay(tx, tx.user(founder.id()), item); });
    };
    const auto pointsOf = [&](const GuildInfo& club) { return club.getAllLeaguePointsForUser(founder.id()); };
    earn(100);
    // Asked for now, because the club can't tell its league once it is damaged.
    const std::string league = founder.run<GetGuildInfoCommand>({id}).guildInfo->activeLeague->guildLeagueId;

    damage("guild", id);
    founder.restart();
    earn(100);
    EXPECT_EQ(ann.refusalOf<GetOpenGuildsCommand>({}), "");
    EXPECT_EQ(ann.refusalOf<GetGuildLeagueCommand>({league}), "");
    server.jump(Duration::fromDays(3));
    const auto ended = [](Peer& peer, const std::string& club) {
        return peer.run<GetGuildInfoCommand>({club}).guildInfo->completedLeagues;
    };
    rival.restart();
    EXPECT_EQ(ended(rival, rivals).size(), 1) << "its league doesn't wait";

    mend("guild", id);
    // Gives the server a good minute to catch up with the club after mending.
    server.run(61);
    // 200 points were paid in all, but the second hundred while the club couldn't be read, and
    // they don't count.
    EXPECT_EQ(pointsOf(*founder.run<GetGuildInfoCommand>({id}).guildInfo), 100);
    EXPECT_EQ(ended(founder, id).size(), 1) << "it has been ranked after them";
}

TEST_F(DamagedRecordsTest, AMatchThatCannotBeReadGivesTheStakesBack) {
    const auto before = std::pair(coins(ann), coins(bob));
    for (const char* const kind : {"duel", "match", "turns"}) {
        beginMatch();
        // Makes sure that the stakes were really taken; otherwise getting them back would prove
        // nothing.
        EXPECT_NE(coins(ann), before.first);
        damage(kind, ann.info.id);
        // The restart follows the damage so that the match has to be read from the database again.
        server.restart();
        ann.restart(), bob.restart();
        EXPECT_EQ(std::pair(coins(ann), coins(bob)), before) << kind;
        EXPECT_FALSE(isInMatch(ann) || isInMatch(bob)) << kind;
    }
    // A finished match may be damaged too: the next one must still begin, which the ASSERT inside
    // beginMatch() checks.
    beginMatch();
    ann.act(ann.action<UserForfeitMatchAction>());
    damage("duel", ann.info.id);
    beginMatch();
}

}  // namespace
