// The whole client on a bad line, and against a server that says odd things.
#include <set>

#include "engine/app/Application.h"
#include "game/flow/ReloadManager.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/DataSnapshot.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/SidebandData.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/GameServerTopic.h"
#include "game/online/net/ServerProxy.h"
#include "tests/support/GameTest.h"

namespace {

// Visits the whole with one value after the other put to null: each member's name once at each depth, and the first
// item of each list.
class Holes {
public:
    // The whole walk takes place in the constructor, so a temporary object is enough to run it.
    Holes(JsonValue given, std::function<void(const JsonValue&, const std::string& where)> visit)
        : whole(std::move(given)), visit(std::move(visit)) {
        below(whole, "", 0);
    }

private:
    // `seen` is shared by all branches. In {"a":{"id":1},"b":{"id":2}} the visits are /a, /a/id
    // and /b; /b/id is left out, because "id" has already had its turn at depth 1. A member left
    // out isn't entered either, which keeps the number of visits small in large records.
    void below(JsonValue& value, const std::string& path, int depth) {
        if (auto* const members = std::get_if<JsonValue::Members>(&value.content)) {
            for (auto& [name, member] : *members)
                if (seen.emplace(depth, name).second) at(member, path + '/' + name, depth);
        } else if (auto* const items = std::get_if<JsonValue::List>(&value.content); items && !items->empty()) {
            at(items->front(), path + "/0", depth);
        }
    }
    void at(JsonValue& value, const std::string& path, int depth) {
        // The value is put back before the walk goes below it, so `whole` has one hole at each
        // visit and is undamaged at the end.
        JsonValue kept = std::exchange(value, {});
        visit(whole, path);
        value = std::move(kept);
        below(value, path, depth + 1);
    }

    JsonValue whole;
    const std::function<void(const JsonValue&, const std::string&)> visit;
    std::set<std::pair<int, std::string>> seen;
};

// A push that names every feature's record of that user as changed.
std::shared_ptr<ApplicationMessage> allAnew(const User& user) {
    // The user must own at least one cue, one cue ball and one table, since the first of each is
    // taken. The record travels as JSON text inside the message.
    SidebandData all;
    all.globalProgress = user.globalProgress;
    all.rewardsAdded = user.rewards->rewardsToClaim;
    all.rewardTimers = user.rewardTimers->timers;
    all.mysteryBoxUserData = user.mysteryBoxUserData;
    all.updatedInventoryCues = {{user.inventory->cues.begin()->second}};
    all.updatedInventoryCueBalls = {{user.inventory->cueBalls.begin()->second}};
    all.updatedInventoryTables = {{user.inventory->tables.begin()->second}};
    all.store = user.store;
    all.leagueUserData = user.leagueUserData;
    all.giftUserData = user.giftUserData;
    all.tournamentUserData = user.tournamentUserData;
    all.battleUserData = user.battleUserData;
    all.matchUserData = user.matchUserData;
    all.h2hUserData = user.h2hUserData;
    all.achievements = user.achievements;
    all.rewardSeason = user.rewardSeason;
    all.corvaneCupUserData = user.corvaneCupUserData;
    all.watchAndEarnUserData = user.watchAndEarnUserData;
    all.cueSchool = user.cueSchool;
    all.checkpointChallenges = user.checkpointChallenges;
    all.luckyShotUserData = user.luckyShotUserData;
    all.h2hChallenges = user.h2hChallenges;
    all.guildUserData = user.guildUserData;
    const auto push = std::make_shared<UserStateUpdatedMessage>();
    push->topic = "user";
    push->sideband.text = toJson(all);
    return push;
}

class LinkTest : public GameTest {
protected:
    static ConnectionServiceApi& connection() { return service<ConnectionServiceApi>(); }

    // For a popup whose OK ends the client. The line is mended before OK is pressed, because the
    // next client needs it to sign in. A failed ASSERT leaves only this helper, and the test that
    // called it goes on.
    void confirmAndComeBack(std::string_view popup) {
        ASSERT_TRUE(waitToSee(popup, 3600));
        EXPECT_FALSE(sees("Reconnecting"));
        server.mend();
        waitAndPress("OK");
        waitUntil("the client has ended", FlowManager::instanceInvalid);
        waitForFirstScreen();
        EXPECT_EQ(currentUser()->id, player.id);
    }

    // Past the link, which would end the session at the first one that is refused. False for such a one.
    bool hand(const std::string& topicId, const JsonValue& push) {
        // Takes the steps itself: decodes the push, lets the topic parse it and then handle it. An
        // exception in one of them counts as a refusal.
        GameServerTopic& topic = connection().serverProxy().getTopic(topicId);
        try {
            const auto message = push.to<std::shared_ptr<ApplicationMessage>>();
            await(topic.parseApplicationMessage(message).toPromise());
            topic.handleApplicationMessage(message);
        } catch (const std::exception&) {
            return false;
        }
        // What the push sets off may fail only in a later frame. Such a failure makes the result
        // false too, and taking the failures keeps them from being counted against the next push.
        frames(2);
        return headless.takeFailures().empty();
    }
};

TEST_F(LinkTest, AShortCutLosesNothingAndALongOneEndsTheSession) {
    boot("veteran");
    server.cut();
    // Sent into the cut line and awaited only after the line is mended, so the command must
    // outlast the cut.
    const auto answer = connection().runCommand(GetPrivacyConsentRequiredCommand());
    // Changed while the client can't hear of it. The balance checked below shows that it catches
    // up.
    server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins = 4711; });
    headless.run(25);
    EXPECT_TRUE(sees("Reconnecting"));
    server.mend();
    await(answer);
    settle();
    EXPECT_FALSE(sees("Reconnecting"));
    EXPECT_EQ(currentUser()->globalProgress->virtualCoins, 4711);
    EXPECT_FALSE(sees("No connection"));

    server.cut(TestServer::Cut::silent);
    confirmAndComeBack("No connection");
    server.restart();
    confirmAndComeBack("No connection");
}

TEST_F(LinkTest, MaintenanceClosesTheGameWithoutSigningThePlayerOut) {
    boot();
    MaintenanceStatusUpdatedMessage closing;
    closing.maintenanceStatus = MaintenanceStatus{MaintenanceState::LIMITED};
    server.push(player.id, "maintenance", closing);
    ASSERT_TRUE(waitToSee("Closed for a moment"));
    // Has to be set before OK is pressed, since OK leads to the next login. That login is refused,
    // so the popup comes a second time, and only the start after it gets through.
    server.refuseNext<UserLoginCommand>("MAINTENANCE_MODE");
    waitAndPress("OK");
    waitUntil("the client has ended", FlowManager::instanceInvalid);
    confirmAndComeBack("Closed for a moment");
}

TEST_F(LinkTest, StoredGameDataOfTheWrongShapeCostsOneTry) {
    boot();
    // The file is damaged after a boot has stored it. The reload then meets the damaged table and
    // ends with the popup, and the start after that must have the tables again.
    const std::string file = application().settings.dataFolder + "/GlobalGameData";
    DataSnapshot snapshot = DataSnapshot::load(file);
    snapshot.data.at("tables").text = "7";  // under its right hash, so the server won't send it
    snapshot.save(file);
    ReloadManager::reloadNextFrame("a test asks for it");
    confirmAndComeBack("No connection");
    EXPECT_FALSE(currentGameData()->tables.empty());
}

// A push on a topic that the client lacks ends the session.
TEST_F(LinkTest, EveryTopicOfTheServerIsKnown) {
    // The list is kept by hand, so a new topic of the server has to be added here as well.
    boot();
    for (const char* const topic : {"user", "vantel", "match", "h2h", "league", "tournament", "battle", "messaging",
                                    "localization", "chat", "maintenance", "store", "achievement", "friend",
                                    "rewardseason", "checkpointchallenge", "luckyshot", "h2hchallenge", "guild"})
        EXPECT_NO_THROW(connection().serverProxy().getTopic(topic)) << topic;
}

TEST_F(LinkTest, NoPushWithAHoleInItBringsTheClientDown) {
    boot("veteran");
    Peer witness = server.peer({}, "veteran");
    // Real pushes, as another veteran got them from the server, are handed to this client.
    auto pushes = witness.received();
    pushes.push_back(allAnew(*currentUser()));
    int taken = 0;
    for (const auto& message : pushes) {
        if (!message->topic) continue;
        // Goes through text to get a tree in which single values can be put to null.
        const auto push = fromJson<JsonValue>(toJson(message));
        Holes(push, [&](const JsonValue& damaged, const std::string& where) {
            SCOPED_TRACE(where);
            taken += hand(*message->topic, damaged);
        });
        // Comes after the damaged ones, so it also shows that they left the client able to take a
        // whole push.
        EXPECT_TRUE(hand(*message->topic, push)) << message->toString();
    }
    // Guards against a test that proves nothing: if nearly every damaged push were refused at
    // once, the code behind the topics would hardly have run.
    EXPECT_GT(taken, 100);
}

}  // namespace
