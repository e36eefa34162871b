// Sessions and transactions, with commands and documents of the test's own.
#include <gmock/gmock.h>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/leagues/api/LeagueTopic.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/LogCommand.h"
#include "game/online/config/TimingManager.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/User.h"
#include "game/online/net/ClientCommand.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"
#include "server/core/Routes.h"
#include "server/core/Server.h"
#include "server/core/Transaction.h"
#include "server/features/Rewards.h"
#include "server/net/Host.h"
#include "tests/support/Peer.h"
#include "tests/support/TestServer.h"

using server::Transaction;
using testing::ElementsAre;

namespace {

// One type serves both ways: in the request amount is the price, in the reply spend puts the coins
// that are left there.
struct Spending {
    int amount = 0;
    bool breaksDown = false;

    static void describe(TypeDescription<Spending>& type) {
        type.field("amount", &Spending::amount).field("breaksDown", &Spending::breaksDown);
    }
};
struct SpendCommand : ClientCommand<Spending, Spending> {};

// A document found by its id; once due has passed, the server hands it to ring. An alarm opened
// without a due time, as in spend, is there only to be looked for afterwards.
struct Alarm {
    static constexpr const char* kind = "alarm";
    std::string id;
    std::optional<Instant> due;

    static void describe(TypeDescription<Alarm>& type) { type.field("id", &Alarm::id).field("due", &Alarm::due); }
};

// Pays a ticket first, so that a refusal has something to take back.
Spending spend(Transaction& tx, const Spending& asked) {
    ++tx.user().globalProgress->tickets;
    LeagueProcessingCompletedMessage note;
    // The message and the alarm below stand for the two other things a transaction can leave
    // behind: news for the client and a stored document. Both come before the charge, so that a
    // refusal finds them already made.
    tx.send(tx.userId(), "league", note);
    tx.open<Alarm>(tx.userId());
    server::charge(tx.user(), CurrencyType::Virtual, asked.amount);
    // This comes after the charge, so here the coins have to be given back as well as the ticket.
    if (asked.breaksDown) throw std::out_of_range("a fault of the handler");
    return {static_cast<int>(tx.user().globalProgress->virtualCoins), false};
}

// Global because ring is a plain function without a fixture. It outlives a single test, so whoever
// reads it has to clear it first.
std::vector<std::string> rung;

// The id is noted before the throw, and rung is ordinary memory that no rollback touches. A failed
// attempt therefore still shows up in the list.
void ring(Transaction&, Alarm& alarm) {
    rung.push_back(alarm.id);
    if (alarm.id == "broken") throw Exception("a fault of the timer");
}

class SessionsTest : public testing::Test {
protected:
    // The route has to be in moreRoutes before the restart, which builds the server anew with it.
    // What arrives with the login is thrown away, so that tests count only the messages they cause
    // themselves.
    Peer logIn() {
        registerType<SpendCommand>();
        server.moreRoutes = [](server::Routes& routes) {
            routes.command<SpendCommand>(spend);
            routes.due<Alarm>(ring);
        };
        server.restart();
        Peer made = server.peer(me);
        made.received().clear();
        return made;
    }
    // Reads the server's own record, not what the client was told.
    std::int64_t coins() { return server.user(me.id).globalProgress->virtualCoins; }
    // A change made outside any command, so a connected client hears of it by a pushed
    // UserStateUpdatedMessage.
    void givePin() {
        server.edit(me.id, [](User& user) { ++user.numberOfPinsEarned; });
    }

    // The order of these three matters: members are initialised as declared, and logIn, which
    // makes peer, already uses server and me.
    TestServer server;
    const TestUser me = server.makeUser();
    Peer peer = logIn();
};

TEST_F(SessionsTest, ARefusalOrAFaultTakesEverythingBack) {
    const std::string before = toJson(server.user(me.id));
    // A new user has 500 coins, so 501 is one too many. The negative price in the next line must
    // be refused too, since subtracting it would add coins.
    EXPECT_EQ(peer.refusalOf<SpendCommand>({501, false}), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(peer.refusalOf<SpendCommand>({-5, false}), "NOT_ENOUGH_CURRENCY");
    EXPECT_EQ(peer.refusalOf<SpendCommand>({5, true}), "INTERNAL_ERROR");
    // Comparing the whole user as text covers the ticket and the coins, and any other field a
    // handler might have touched.
    EXPECT_EQ(toJson(server.user(me.id)), before);
    EXPECT_TRUE(peer.received().empty());
    server.transact([&](Transaction& tx) { EXPECT_FALSE(tx.find<Alarm>(me.id)); });
}

TEST_F(SessionsTest, ARepeatedCommandGetsItsFirstResultForThirtyDays) {
    // The text is made once and sent again and again, so the id inside it stays the same; a second
    // textOf would be a new command.
    const std::string command = Peer::textOf<SpendCommand>({100, false});
    const std::string first = peer.ask(command).result.text;
    EXPECT_EQ(peer.sideband.globalProgress->virtualCoins, 400);
    server.jump(Duration::fromDays(29));
    // Logging in here also restarts the server, so the first answer has to outlast both the
    // session and the running server.
    peer = logIn();
    EXPECT_EQ(peer.ask(command).result.text, first);
    // The repeated answer brings no new balance along, because nothing was spent: 400 stays 400.
    EXPECT_FALSE(peer.sideband.globalProgress);
    EXPECT_EQ(coins(), 400);

    Peer other = server.peer();
    other.ask(command);
    EXPECT_EQ(other.sideband.globalProgress->virtualCoins, 400) << "ids are each user's own";
    // 29 + 2 makes 31 days since the first run. The answer is forgotten by then, and the same text
    // is carried out as a new command: 400 - 100 = 300.
    server.jump(Duration::fromDays(2));
    peer.ask(command);
    EXPECT_EQ(coins(), 300);
}

TEST_F(SessionsTest, AResumedSessionGetsExactlyWhatItMissed) {
    givePin();
    EXPECT_EQ(peer.take<UserStateUpdatedMessage>().size(), 1);
    givePin();  // on its way when the socket is lost
    peer.cut();
    givePin();
    // One second short of ten minutes. The next test waits 601 seconds and finds the session gone.
    server.run(599);
    ASSERT_EQ(peer.resume(), SessionStatus::RESUMED);
    std::vector<std::string> missed;
    for (const auto& message : peer.take<UserStateUpdatedMessage>()) missed.push_back(message->sideband.text);
    // The first pin was taken before the cut and must not come again. The raw text of each update
    // shows that the other two arrive one by one and in order, not merged into the latest state.
    EXPECT_THAT(missed, ElementsAre(R"({"pinsEarned":2})", R"({"pinsEarned":3})"));
    EXPECT_EQ(peer.take<BattleScheduleUpdatedMessage>().size(), 1) << "as it is now";

    EncapsulatedMessage again;  // the number of the login
    again.payload.text =
        R"({"type":"ClientCommandRequest","command":)" + Peer::textOf<SpendCommand>({100, false}) + "}";
    // A message whose number was already handled is dropped unread, whatever it carries. The 500
    // coins below show that the spending inside it never ran.
    peer.line->send(toJson(again));
    EXPECT_EQ(coins(), 500);
}

TEST_F(SessionsTest, ASessionIsNotFoundWhenItIsOldOverfullOrAnothers) {
    peer.cut();
    server.run(601);
    EXPECT_EQ(peer.resume(), SessionStatus::NOT_FOUND);

    peer.restart();
    peer.cut();
    MessagesUpdatedMessage large;
    // 9 << 20 bytes are 9 MiB, more than the server keeps for one absent client; the 7.5 MiB in
    // the next test are still accepted.
    large.orderedIds = {std::string(9 << 20, 'x')};
    server.push(me.id, "messaging", large);
    std::string log;
    // The sink gathers lines for as long as it lives, so it has to exist before the clock runs and
    // the session is given up.
    const LogSink sink([&](LogLevel, const std::string& line) { log += line; });
    server.run(1);
    EXPECT_EQ(peer.resume(), SessionStatus::NOT_FOUND);
    EXPECT_THAT(log, testing::HasSubstr(me.id));

    peer.restart();
    const Peer thief = server.peer();
    // The opening is now another user's while the rest of the peer is unchanged; the two don't
    // belong together, and no session is found.
    peer.opening = thief.opening;
    EXPECT_EQ(peer.resume(), SessionStatus::NOT_FOUND);
}

TEST_F(SessionsTest, GuestsWhoAcknowledgeNothingLoseTheirSessionsBeforeTheyFillTheMemory) {
    MessagesUpdatedMessage large;
    large.orderedIds = {std::string(150 << 10, 'x')};
    // Reading first clears his backlog, so that the 150 KiB pushed next are all he has
    // outstanding.
    peer.received();
    peer.cut();
    server.push(me.id, "messaging", large);
    server.run(300);  // so that he has held it for much longer than they
    std::vector<Peer> greedy;
    large.orderedIds = {std::string(7 << 20, 'x')};
    // Twenty guests with 7 MiB each come to 140 MiB. The 17 who may resume hold 119 MiB and one
    // more would make 126, so the common limit lies about there.
    for (int guest = 0; guest < 20; ++guest) {
        greedy.push_back(server.peer());
        greedy.back().cut();
        server.push(greedy.back().id(), "messaging", large);
    }
    server.run(1);
    EXPECT_EQ(peer.resume(), SessionStatus::RESUMED);
    peer.received();
    // The projection calls resume once on each guest, so this line does the resuming as well as
    // the counting.
    EXPECT_EQ(std::ranges::count(greedy, SessionStatus::RESUMED, &Peer::resume), 17);

    // 15 << 19 bytes are 7.5 MiB, more than any guest holds. Size alone must not decide who goes,
    // nor age alone, as his 300 seconds showed above.
    large.orderedIds = {std::string(15 << 19, 'x')};
    server.push(me.id, "messaging", large);
    server.run(0.1);
    EXPECT_EQ(peer.resume(), SessionStatus::RESUMED) << "more than theirs, but only just sent";
}

TEST_F(SessionsTest, ACrowdOfGuestsWhoHaveLeftPushesOutNobodyAtTheFullHour) {
    MessagesUpdatedMessage large;
    large.orderedIds = {std::string(120 << 10, 'x')};
    // Each Peer is destroyed at the end of its round with its push unread. 1110 times 120 KiB
    // leaves about 130 MiB waiting for people who have gone.
    for (int guest = 0; guest < 1110; ++guest) {
        Peer leaving = server.peer();
        leaving.received();
        server.push(leaving.id(), "messaging", large);
    }
    server.run(2);
    // His 270 KiB make the largest single backlog of them all, yet he is connected and must keep
    // his line.
    large.orderedIds = {std::string(270 << 10, 'x')};
    server.push(me.id, "messaging", large);
    server.run(0.3);
    EXPECT_TRUE(peer.line->isOpen());
}

TEST_F(SessionsTest, ANewSessionEndsTheOldAndHearsNothingBeforeItsLogin) {
    // This opens a session for the same user without logging in, which is enough to end the first
    // one.
    Peer second(server.dialer(), me.token);
    givePin();
    EXPECT_TRUE(second.received().empty());
    ASSERT_EQ(peer.received().size(), 1);
    EXPECT_EQ(peer.take<ServerErrorMessage>().at(0)->exception->errorCode, "INVALID_SESSION_ID");
    EXPECT_EQ(peer.refusalOf<SpendCommand>({1, false}), "INVALID_SESSION_ID");
    // The old line closes only now; that must not take the new session down with it.
    peer.cut();
    server.run(10);
    // The pin earned before the login was not pushed, but it is part of the state that the login
    // returns.
    EXPECT_EQ(second.logIn().user->numberOfPinsEarned, 1);
}

TEST_F(SessionsTest, BadCredentialsGetConsentAndLogButNoLogin) {
    const std::pair<std::string, std::string> wrongHeaders[] = {
        {"authorization", "not his token"}, {"network-id", "FACEBOOK"}, {"network-user-id", me.id}};
    std::vector<std::string> lines;
    const LogSink sink([&](LogLevel, const std::string& line) { lines.push_back(line); });
    // Each round spoils a single header and leaves the others right, so every one of them has to
    // be checked by itself.
    for (const auto& [name, value] : wrongHeaders) {
        Peer impostor(
            [&](server::Query opening) {
                opening.headers[name] = value;
                // The claimed user id is the real one and still must not help.
                opening.headers["client-userid"] = me.id;
                return server.dialer()(opening);
            },
            me.token);
        EXPECT_FALSE(impostor.run<GetPrivacyConsentRequiredCommand>().requiresConsent);
        EXPECT_EQ(impostor.refusalOf<UserLoginCommand>(), "NOT_SIGNED_IN");
        impostor.run<LogCommand>({"one\nline, Receipt: secret", {}});
        // The line break became a space, so one entry stays on one line, and the text from the
        // word Receipt onwards was cut away.
        EXPECT_EQ(lines.back(), "Client : one line, ");
        impostor.run<ClientTimingInfoCommand>({{"a slow phone", "its system"}});
        EXPECT_THAT(lines.back(), testing::HasSubstr("a slow phone"));
    }
    EXPECT_TRUE(peer.received().empty());
}

TEST_F(SessionsTest, DueDocumentsRunInOrderAndABrokenOneHoldsNobodyUp) {
    rung.clear();
    server.transact([](Transaction& tx) {
        // Opened in the reverse of their due order, so that running them as they were created
        // would be noticed.
        for (const auto& [id, seconds] : {std::pair("late", 30), {"broken", 20}, {"early", 10}})
            tx.open<Alarm>(id).due = tx.now() + Duration::fromSeconds(seconds);
    });
    // Nothing is due yet. After the restart the timers can only come from the stored documents.
    server.restart();
    server.jump(Duration::fromSeconds(31));
    EXPECT_THAT(rung, ElementsAre("early", "broken", "late"));
    server.run(60);
    // The broken one is tried again within the minute, while those that succeeded don't ring
    // twice.
    EXPECT_THAT(rung, ElementsAre("early", "broken", "late", "broken"));
}

TEST_F(SessionsTest, TheClockNeverRunsBack) {
    const Instant start = server.now();
    // The setting puts the server three days ahead and is read at a restart, which logIn brings
    // about.
    server.settings.later = Duration::fromDays(3);
    peer = logIn();
    server.settings.later = {};
    server.restart();
    // Without the setting the clock would now stand five hours before the start. The server keeps
    // the latest time it has reached and adds the ten seconds that really pass.
    server.jump(Duration::fromHours(-5));
    server.run(10);
    EXPECT_EQ(server.now() - start, Duration::fromDays(3) + Duration::fromSeconds(10));
    server.jump(Duration::fromDays(4));  // the clock is put right, and counts again
    // The clock has overtaken the kept time: 4 days less 5 hours is 91 hours, against 72. The jump
    // is not added on top of the three days, which would give seven.
    EXPECT_EQ(server.now() - start, Duration::fromDays(4) - Duration::fromHours(5) + Duration::fromSeconds(10));
}

TEST_F(SessionsTest, ADeletedUserLeavesNothingAndHisTokenStartsAnew) {
    // Leaves a remembered answer behind, so that there is a row in the last of the three tables
    // counted below.
    peer.run<SpendCommand>({1, false});
    server.transact([&](Transaction& tx) { tx.deleteUser(me.id); });
    EXPECT_EQ(peer.take<ServerErrorMessage>().size(), 1);
    server.transact([&](Transaction& tx) {
        EXPECT_EQ(tx.database()
                      .row("SELECT (SELECT count(*) FROM documents) + (SELECT count(*) FROM identities) + count(*) "
                           "FROM answers")
                      ->number(0),
                  0);
    });
    // The token is still good, but no identity belongs to it any more, so it makes a new user.
    EXPECT_TRUE(server.peer(me).login.isNewUser);
}

}  // namespace
