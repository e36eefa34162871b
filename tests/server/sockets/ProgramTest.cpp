// The server as a process, and inside the game.
#include <csignal>
#include <cstring>
#include <future>
#include <gmock/gmock.h>
#include <thread>

#include "engine/base/Exception.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Instant.h"
#include "engine/data/LocalDateTime.h"
#include "engine/net/Url.h"
#include "game/app/GameTypes.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/models/RewardItem.h"
#include "game/online/models/User.h"
#include "server/LocalServer.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Peer.h"
#include "tests/support/RealServer.h"

using testing::HasSubstr;

namespace {

// Every server that a test starts through start() works in the one folder of that test, so a later
// one finds what an earlier one stored.
class ProgramTest : public testing::Test {
protected:
    ProgramTest() { registerGameTypes(); }
    ServerProgram start(std::vector<std::string> more = {}) {
        more.insert(more.end(), {"--data", folder.path});
        return ServerProgram(more);
    }

    ScratchFolder folder;
};

// Two players who do nothing but join, forfeit, claim and save their settings, and count what was answered.
class Rivals {
public:
    void play(int port, int matches) {
        MatchPeer winner = logIn(port, 0), loser = logIn(port, 1);
        // A kill between join and forfeit leaves a match open. verify() has already counted it in
        // begun, so it is forfeited first and only ended has to follow.
        if (const auto& open = loser.login.user->h2hUserData->activeMatch) {
            loser.info.id = open->matchToken;
            ended += loser.act(loser.action<UserForfeitMatchAction>());
        }
        while (matches-- > 0) playOnce(winner, loser);
    }
    // The count is as good as endless; the Exception of the cut connection ends the loop. If it
    // left the thread's function, it would terminate the whole test program.
    void playUntilCut(int port) try { play(port, INT32_MAX); } catch (const Exception&) {
    }

    // All that was answered is there, at most one step more, and no step by half.
    void verify(int port) {
        const User winner = *logIn(port, 0).login.user, loser = *logIn(port, 1).login.user;
        // Only the loser forfeits, so a finished match is a win of the winner: 5 begun with 4
        // ended are 4 wins and 1 open.
        const int wins = winner.h2hUserData->getAllTourWins(), isOpen = winner.h2hUserData->activeMatch.has_value();
        const int unclaimed = static_cast<int>(winner.rewards->rewardsToClaim.size());
        catchUp(begun, wins + isOpen);
        catchUp(ended, wins);
        catchUp(claimed, wins - unclaimed);
        catchUp(saved, winner.clientSettings->newFriendsHash);
        // From here on nothing may lag: a match changes both players, and if half of a step were
        // stored, their numbers would differ. The sums need the counts that catchUp() has just
        // corrected. With fee 50, purse 100, begun 3 and claimed 2 the loser has 1,000,350 coins
        // and the winner 1,000,550.
        EXPECT_EQ(loser.h2hUserData->getAllTourLosses(), wins);
        EXPECT_EQ(loser.h2hUserData->activeMatch.has_value(), isOpen);
        EXPECT_EQ(std::ssize(loser.rewards->rewardsToClaim), wins);
        EXPECT_EQ(loser.globalProgress->virtualCoins, startCoins - fee * begun);
        EXPECT_EQ(winner.globalProgress->virtualCoins, startCoins - fee * begun + purse * claimed);
    }

    std::string tour;
    int fee = 0, purse = 0;
    int begun = 0, ended = 0, claimed = 0, saved = 0;

private:
    static constexpr int startCoins = 1'000'500;

    MatchPeer logIn(int port, int who) {
        MatchPeer peer{Peer(dialPort(port), tour + " player " + std::to_string(who))};
        peer.logIn();
        return peer;
    }
    void playOnce(MatchPeer& winner, MatchPeer& loser) {
        for (MatchPeer* peer : {&winner, &loser}) {
            peer->join(tour);
            peer->run<GetBuildVersionsCommand>();
        }
        if (loser.response() != "match") throw Exception("no match");
        ++begun;
        ended += loser.act(loser.action<UserForfeitMatchAction>());
        // Grants are numbered from 1 upwards. A kill between forfeit and claim leaves one over, so
        // the next match claims two: with 6 ended and 4 claimed it asks for 5, then for 6.
        while (claimed < ended)
            claimed += winner.run<ClaimGlobalRewardGrantsCommand>({GrantReason::h2hMatch, {claimed + 1}})
                           .claimedRewardGrants.size();
        ClientSettings settings;
        // The hash serves as a running number, from which verify() reads how many saves were
        // stored.
        settings.newFriendsHash = saved + 1;
        winner.run<UpdateClientSettingsCommand>({settings});
        ++saved;
        winner.received().clear(), loser.received().clear();
    }
    // With 7 answered, 7 or 8 may be stored, as the last answer can be lost after its step was
    // kept; 6 would be a lost step. The stored number is the base for the next round.
    static void catchUp(int& answered, int stored) {
        EXPECT_THAT(stored, testing::AnyOf(answered, answered + 1));
        answered = stored;
    }
};

// SERVER_KILLS=50 makes the long run of it.
TEST_F(ProgramTest, KilledUnderLoadItHasAllThatItAnsweredAndNothingByHalf) {
    const int kills = std::getenv("SERVER_KILLS") ? std::atoi(std::getenv("SERVER_KILLS")) : 4;
    const int weekday = LocalDateTime::at(Instant::fromDeviceClock()).date.dayOfWeek();
    // On weekday 5 this gives 4d, on 2 it gives 0d. Counting from 9 and not from 2 keeps the
    // difference from falling below zero.
    const std::vector<std::string> options = {"--player", "veteran", "--later",
                                              std::to_string((9 - weekday) % 7) + "d"};  // a Tuesday: purses are plain
    Rivals tables[3];
    for (int i = 0; i < 3; ++i)
        tables[i].tour = "eightball-" + std::to_string(i + 1), tables[i].fee = 50 << i, tables[i].purse = 100 << i;
    Random random;
    for (int round = 0; round <= kills; ++round) {
        ServerProgram program = start(options);
        for (Rivals& rivals : tables) rivals.verify(program.port());
        if (round == kills) break;
        tables[round % 3].play(program.port(), 1);  // however slow the machine is, there is something to lose
        // Declared after program, so the threads are joined before it goes, and the counters are
        // read again only after that, without a lock. The kill must come before the join, which
        // would otherwise wait for matches without end.
        std::vector<std::jthread> threads;
        for (Rivals& rivals : tables) threads.emplace_back(&Rivals::playUntilCut, &rivals, program.port());
        std::this_thread::sleep_for(std::chrono::milliseconds(random.range(20, 400)));
        EXPECT_EQ(program.end(SIGKILL), -SIGKILL);
    }
    RecordProperty("matches", tables[0].ended + tables[1].ended + tables[2].ended);
}

TEST_F(ProgramTest, ItEndsCleanlyOnASignalAndKeepsItsFolderToItself) {
    ServerProgram program = start({"--port", "0"});
    const int port = program.port();
    EXPECT_EQ(program.firstLine, "Serving http://127.0.0.1:" + std::to_string(port));
    Peer peer(dialPort(port), "a device's token");
    peer.logIn();
    peer.run<GetCurrentSocialUserInfoCommand>();

    // It gets the same folder, so it only says where the first one serves and exits with 1, while
    // the first goes on.
    ServerProgram second = start();
    EXPECT_THAT(second.firstLine, HasSubstr("it serves http://127.0.0.1:" + std::to_string(port)));
    EXPECT_EQ(second.end(0), 1);

    EXPECT_EQ(program.end(SIGTERM), 0);
    EXPECT_EQ(readFile(folder.path + "/server.db").find("a device's token"), std::string::npos);
    // No port is asked for this time; the one that the system chose before comes back.
    EXPECT_EQ(start().port(), port);
}

TEST_F(ProgramTest, ForANetworkItNamesAnAddressThatOthersCanTypeInAndGamesOnThisMachineNeedNone) {
    const std::unique_ptr<FILE, int (*)(FILE*)> list(popen("hostname -I", "r"), pclose);
    char own[4096] = "";
    // Without a network the list is an empty line, and only the loopback address is left to be
    // named.
    if (!std::fgets(own, sizeof own, list.get()) || *own == '\n') std::strcpy(own, "127.0.0.1");
    for (const char* const all : {"0.0.0.0", "::"}) {
        const ServerProgram program = start({"--listen", all});
        const std::optional<Url> url = Url::parse(program.firstLine.substr(program.firstLine.find("http")));
        ASSERT_TRUE(url) << program.firstLine;
        EXPECT_THAT(own, HasSubstr(url->host));
        EXPECT_EQ(server::LocalServer({folder.path}).url(), "http://127.0.0.1:" + std::to_string(url->port));
    }
}

TEST_F(ProgramTest, WrongOptionsAreNamed) {
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"--player", "hero"}, "there are: new, beginner, veteran"},
        {{"--later", "soon"}, "is no duration"},
        {{"--country", "Germany"}, "is no country"},
        {{"--port", "70000"}, "is no port"},
        {{"--listen", "nowhere"}, "Can't listen on nowhere"},
    };
    for (const auto& [options, named] : cases) {
        ServerProgram program = start(options);
        EXPECT_THAT(program.firstLine, HasSubstr(named));
        EXPECT_EQ(program.end(0), 1);
    }
}

TEST_F(ProgramTest, ADatabaseThatItCannotReadIsNamedAndLeftUntouched) {
    const std::string path = folder.path + "/server.db";
    start().end(SIGINT);
    const std::string sound = readFile(path);
    const auto changed = [&](std::size_t place, const std::string& bytes) {
        return std::string(sound).replace(place, bytes.size(), bytes);
    };
    constexpr std::size_t versionByte = 63, secondPage = 4096;
    // No database at all, a damaged second page, a file cut 1904 bytes into that page, and two
    // other version numbers. The zero byte needs the count of 1, as a plain "\0" would become an
    // empty string and change nothing.
    for (const std::string& content :
         {std::string("not a database at all"), changed(secondPage, std::string(100, '\xFF')), sound.substr(0, 6000),
          changed(versionByte, "\x09"), changed(versionByte, std::string(1, '\0'))}) {
        writeFile(path, content);
        ServerProgram program = start();
        EXPECT_THAT(program.firstLine, HasSubstr(path + " can't be used and is left as it is"));
        EXPECT_EQ(program.end(0), 1);
        EXPECT_TRUE(readFile(path) == content);
    }
}

TEST_F(ProgramTest, ASecondGameJoinsTheFirstWhichStaysForItAndTakesOverAfterwards) {
    const auto dial = [](const std::string& url) { return dialPort(std::stoi(url.substr(url.rfind(':') + 1))); };
    const auto logIn = [&](const std::string& url) { return Peer(dial(url), "a device's token").logIn().user->id; };
    std::optional<server::LocalServer> first(std::in_place, server::ServerOptions{folder.path});
    server::LocalServer second({folder.path});
    const std::string url = first->url(), id = logIn(url);
    EXPECT_EQ(second.url(), url);
    EXPECT_EQ(first->url(), url);
    std::optional<Peer> other(std::in_place, dial(url), "another's token");
    other->logIn();
    // The Peer inside logIn() is gone after its line, so only other still holds the first server.
    // Closing blocks on it and therefore runs in a thread of its own; after 300 ms it still waits,
    // and a login still works.
    const auto closing = std::async(std::launch::async, [&] { first.reset(); });
    EXPECT_EQ(closing.wait_for(std::chrono::milliseconds(300)), std::future_status::timeout);
    EXPECT_EQ(logIn(url), id);
    // Must come before wait(), which would otherwise not return.
    other.reset();
    closing.wait();
    EXPECT_EQ(logIn(second.url()), id);
}

}  // namespace
