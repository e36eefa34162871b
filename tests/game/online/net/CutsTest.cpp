// The real client and the real server, with a line between them that keeps failing.
#include <netinet/in.h>
#include <numeric>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "engine/base/Random.h"
#include "engine/preferences/Preferences.h"
#include "game/online/UserServiceApi.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/config/VantelService.h"
#include "server/core/Server.h"
#include "server/net/Listener.h"
#include "tests/support/HeadlessTest.h"
#include "tests/support/LinkServices.h"
#include "tests/support/TestServer.h"

namespace {

// Long enough for the cut lengths below to run twice through their cycle of 100.
constexpr int streamLength = 200;

struct Number {
    static void describe(TypeDescription<Number>& type) { type.field("value", &Number::value); }
    int value = 0;
};
// Each earns a pin, is answered with its number, and is followed by a push of it.
struct CountCommand : ClientCommand<Number, Number, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};
// Differs from CountCommand only in its kind, which is what lets it outlast a killed game: the
// last part of the way it goes through the preferences.
struct KeptCountCommand : ClientCommand<Number, Number, CommandKind::persistent> {
    using ClientCommand::ClientCommand;
};
struct CountedMessage : ApplicationMessage {
    static void describe(TypeDescription<CountedMessage>& type) {
        type.variantOf<ApplicationMessage>("CountedMessage").field("value", &CountedMessage::value);
    }
    int value = 0;
};

// Leaves three traces of one command: a pin, a push and the answer. Carried out twice, a command
// would show as a pin too many and as a repeated number in the pushes.
Number count(server::Transaction& tx, const Number& asked) {
    ++tx.user().numberOfPinsEarned;
    CountedMessage counted;
    counted.value = asked.value;
    tx.send(tx.userId(), "vantel", counted);
    return asked;
}

// Holds one user, one link and the tally of what was sent, answered and pushed. A test calls
// prepare, then start, then sends; the tally outlives the link, so a test may start again with a
// new one.
class Cuts : public HeadlessTest {
protected:
    explicit Cuts(WorkerMode workers = WorkerMode::immediate) : HeadlessTest({.workers = workers}) {
        registerType<CountCommand>();
        registerType<KeptCountCommand>();
        registerType<CountedMessage>();
    }

    // The routes are handed over before the restart and the user is made after it. Starting from
    // zero pins, the user's pins must equal the number of commands.
    void prepare(TestServer& server) {
        server.moreRoutes = [](server::Routes& routes) {
            routes.command<CountCommand>(count, {.isRemembered = false});  // only the link prevents a second time
            routes.command<KeptCountCommand>(count);
        };
        server.restart();
        me = server.makeUser([](User& user) { user.numberOfPinsEarned = 0; });
    }
    // The push handler is in place before signIn, so that no early push is missed. The promise is
    // settled by the login, which is asked for only once the global data has come.
    Promise<UserLoginData> start(std::string url = TestServer::url) {
        link = makeOwner<LinkServices>(std::move(url));
        link->topic<VantelTopic>().on<CountedMessage>(*link,
                                                      [this](const auto& counted) { pushed.push_back(counted.value); });
        link->signIn(AuthCredentials{SNID::ANONYMOUS_DEVICE, me.token, me.token});
        return service<GlobalDataServiceApi>().getData().then(*link,
                                                              [] { return service<UserServiceApi>().loginUser({}); });
    }
    // The number is taken before it is raised: the first command carries 0, and after n calls the
    // numbers 0 to n - 1 are under way.
    void sendNext() {
        link->runCommand(CountCommand({sent++})).done(*link, [this](const Number& result) {
            answered.push_back(result.value);
        });
    }
    // At least as many, not exactly as many: with a duplicate the wait still ends, and the exact
    // comparison in expectEachOnceAndInOrder then reports it.
    bool allHasCome() const { return std::ssize(answered) >= sent && std::ssize(pushed) >= sent; }
    bool isConnected() const { return service<ConnectionServiceApi>().serverProxy().connected(); }

    // With zero quarters the line is cut and mended without a frame between, so connections are
    // lost though the line is up again at once. A hundred quarters make 25 seconds.
    void cutFor(TestServer& server, TestServer::Cut how, int quarterSeconds) {
        server.cut(how);
        for (int i = 0; i < quarterSeconds; ++i) headless.longFrame(0.25f);
        server.mend();
    }
    // Comparing whole vectors with 0, 1, 2 and so on finds a loss, a repeat and a swap alike. The
    // pins are compared on both sides, because the client keeps a count of its own.
    void expectEachOnceAndInOrder(TestServer& server) {
        std::vector<int> numbers(sent);
        std::iota(numbers.begin(), numbers.end(), 0);
        EXPECT_EQ(answered, numbers);
        EXPECT_EQ(pushed, numbers);
        EXPECT_EQ(currentUser()->numberOfPinsEarned, sent);
        EXPECT_EQ(server.user(me.id).numberOfPinsEarned, sent);
        EXPECT_TRUE(link->failures.empty());
    }

    TestUser me;
    std::shared_ptr<LinkServices> link;
    int sent = 0;
    std::vector<int> answered, pushed;
};

// Each command of a stream is cut in one frame of its way there and back; the next stream takes the next frame.
TEST_F(Cuts, ACommandActsOnceWhereverItsWayIsCut) {
    TestServer server(headless);
    prepare(server);
    server.delay(Duration::fromMilliseconds(20));
    ASSERT_TRUE(headless.runUntil(start()));
    int framesOfTheWay = 3;  // the acknowledgement of the push is still under way when the push has come
    // Measures the way with one uncut command. If answer and push are both there after 5 frames,
    // framesOfTheWay is 3 + 5 = 8. The bound of 100 ends the loop if something never comes.
    for (sendNext(); !allHasCome() && framesOfTheWay < 100; frames()) ++framesOfTheWay;

    for (int stream = 0; stream < framesOfTheWay; ++stream) {
        for (const auto how : {TestServer::Cut::closed, TestServer::Cut::silent}) {
            for (int i = 0; i < streamLength; ++i) {
                sendNext();
                // With a way of 8 frames, stream 0 cuts command 0 after 0 frames, command 1 after
                // 1 and command 8 after 0 again. Stream 1 begins with 1 frame, so over the streams
                // each command meets each frame.
                frames((i + stream) % framesOfTheWay);
                // Between 1 and 100 quarters of a second. In stream 0 the commands 0, 1 and 14 get
                // 1, 8 and 99, and command 15 wraps round to 6.
                cutFor(server, how, 1 + (i * 7 + stream) % 100);
                // Waits up to ten seconds for a new connection. After a silent cut the client may
                // still believe in the old one, and then this loop ends at once.
                for (int waited = 0; waited < 40 && !isConnected(); ++waited) headless.longFrame(0.25f);
                headless.longFrame(8);  // a silent cut has been noticed
                ASSERT_TRUE(headless.runUntil([&] { return allHasCome() && isConnected(); })) << sent;
            }
        }
    }
    expectEachOnceAndInOrder(server);
}

TEST_F(Cuts, AFullQueueSurvivesCutsThatAlsoHitTheHandshake) {
    TestServer server(headless);
    prepare(server);
    server.delay(Duration::fromMilliseconds(20));
    ASSERT_TRUE(headless.runUntil(start()));
    while (sent < streamLength) sendNext();
    // A fixed seed, so that a failing run can be repeated.
    Random random(1);
    int cuts = 0;
    // Each round makes two cuts, hence the step of 2. The bound of 1000 keeps a queue that never
    // empties from running for ever.
    for (; !allHasCome() && cuts < 1000; cuts += 2) {
        cutFor(server, TestServer::Cut::closed, 0);
        headless.run(2);
        frames(random.range(0, 14));  // somewhere in the next socket's first moments
        cutFor(server, TestServer::Cut::closed, random.range(0, 80));
        frames();
        ASSERT_TRUE(headless.runUntil([&] { return isConnected(); }));
        frames(random.range(0, 14));
    }
    // Without this the test could pass with a queue that was empty after the first few cuts. More
    // than 20 means at least eleven rounds.
    EXPECT_GT(cuts, 20);
    expectEachOnceAndInOrder(server);
}

TEST_F(Cuts, APersistentCommandActsOnceWheneverTheGameIsKilled) {
    const std::string folder = application().settings.dataFolder;
    preferences().open(folder);
    TestServer server(headless);
    prepare(server);
    server.delay(Duration::fromMilliseconds(20));
    ASSERT_TRUE(headless.runUntil(start()));
    // The number of the shot is also the number of frames before the kill, so the twelve rounds
    // kill the game at twelve different moments. The pins are never reset, and so must equal the
    // shot after each round.
    for (int shot = 1; shot <= 12; ++shot) {
        link->runCommand(KeptCountCommand({shot}));
        frames(shot);
        // The line goes down first, so that nothing the link does while it is destroyed can reach
        // the server.
        server.cut();
        link->destroy();
        frames(2);
        preferences() = {};  // only the file is left
        preferences().open(folder);
        server.mend();

        // Nothing here sends the command again. If the kill came before the server had it, the new
        // session must find it in the file and send it by itself.
        ASSERT_TRUE(headless.runUntil(start()));
        headless.run(0.5f);
        EXPECT_EQ(server.user(me.id).numberOfPinsEarned, shot);
        EXPECT_EQ(currentUser()->numberOfPinsEarned, shot);
        // A command left under this key would be sent again at the next start.
        EXPECT_FALSE(preferences().has("RESEND_COMMANDS"));
    }
}

// Passes bytes between its own port and the server's. While it is cut it drops every connection, with what was in it.
class Relay {
public:
    // Port 0 lets the system choose a free port, and getsockname reads which one it was. That has
    // to be done before the thread starts, since the test reads port without a lock.
    explicit Relay(int serverPort) : target(loopback(serverPort)) {
        sockaddr_in own = loopback(0);
        socklen_t size = sizeof own;
        EXPECT_EQ(bind(entrance, reinterpret_cast<sockaddr*>(&own), size), 0);
        listen(entrance, 8);
        getsockname(entrance, reinterpret_cast<sockaddr*>(&own), &size);
        port = ntohs(own.sin_port);
        thread = std::jthread([this](std::stop_token stop) {
            while (!stop.stop_requested()) step();
            // The entrance is the first of the ends, so this closes it too.
            for (const pollfd& end : ends) close(end.fd);
        });
    }

    int port = 0;
    // Written by the test and read by the relay's thread.
    std::atomic<bool> isCut = false;

private:
    static sockaddr_in loopback(int port) { return {AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}, {}}; }

    // One round: pass on what has come, drop broken pairs, then let in at most one newcomer. A
    // newcomer during a cut is accepted too, and dropped in the next round.
    void step() {
        // The wait is at most 2 milliseconds, so that a stop or a cut is noticed on a quiet line.
        poll(ends.data(), ends.size(), 2);
        // The entrance stays at index 0, so the pairs are 1 and 2, 3 and 4, and so on.
        for (std::size_t i = 1; i < ends.size(); i += 2) {
            if (!isCut && pass(ends[i], ends[i + 1]) && pass(ends[i + 1], ends[i])) continue;
            // Both ends are only marked here and erased after the loop. Erasing one at once would
            // shift the others and break up the pairs.
            for (pollfd* end : {&ends[i], &ends[i + 1]}) close(std::exchange(end->fd, -1));
        }
        std::erase_if(ends, [](const pollfd& end) { return end.fd < 0; });
        if (!ends[0].revents) return;
        ends.push_back({accept(entrance, nullptr, nullptr), POLLIN, 0});
        ends.push_back({socket(AF_INET, SOCK_STREAM, 0), POLLIN, 0});
        connect(ends.back().fd, reinterpret_cast<const sockaddr*>(&target), sizeof target);
    }
    // False means that the pair is finished: the sender has closed (0), an error came (-1) or not
    // all bytes went out. More than 4096 bytes are no loss, as poll reports the rest again.
    // MSG_NOSIGNAL turns a write to a closed socket into an error instead of a signal that ends
    // the process.
    static bool pass(const pollfd& from, const pollfd& to) {
        if (!from.revents) return true;
        char bytes[4096];
        const ssize_t size = recv(from.fd, bytes, sizeof bytes, 0);
        return size > 0 && send(to.fd, bytes, size, MSG_NOSIGNAL) == size;
    }

    const sockaddr_in target;
    const int entrance = socket(AF_INET, SOCK_STREAM, 0);
    // Initialised from entrance, which therefore must be declared before it.
    std::vector<pollfd> ends{{entrance, POLLIN, 0}};  // then in pairs
    // Declared last and so destroyed first: it is stopped and joined while the ends it uses still
    // exist.
    std::jthread thread;
};

class RealCuts : public Cuts {
protected:
    RealCuts() : Cuts(WorkerMode::threads) {}
    bool runUntil(const std::function<bool()>& condition) {
        // Real threads and sockets need real time, so each look at the condition is preceded by 4
        // milliseconds of sleep.
        return headless.runUntil([&] { return usleep(4000), condition(); }, 10'000);
    }
};

TEST_F(RealCuts, AStreamSurvivesThreeCutsOfASecond) {
    TestServer server;
    prepare(server);
    {
        // The block's objects go in reverse order: first the relay, then the serving thread, then
        // the listener it runs. The final checks come after that, when no other thread works on
        // the server.
        server::Listener listener("127.0.0.1", 0);
        const std::jthread serving([&](std::stop_token stop) {
            // Turns the thread's stop request into a stop of the listener. Without it run would
            // not return, and the join at the end of the block would hang.
            const std::stop_callback onStop(stop, [&] { listener.stop(); });
            listener.run(server.core(), {});
        });
        Relay relay(listener.port());
        const auto login = start("http://127.0.0.1:" + std::to_string(relay.port));
        ASSERT_TRUE(runUntil([&] { return !login.isPending(); }));

        while (sent < streamLength) sendNext();
        // Each mark lies below the 200 commands sent, so the waits can be met while the stream is
        // still running.
        for (const std::size_t after : {40, 90, 140}) {
            ASSERT_TRUE(runUntil([&] { return answered.size() >= after; }));
            relay.isCut = true;
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
            // A full second of the real clock has to pass, and the client must have noticed the
            // loss, before the line comes back.
            ASSERT_TRUE(runUntil([&] { return std::chrono::steady_clock::now() > end && !isConnected(); }));
            relay.isCut = false;
        }
        ASSERT_TRUE(runUntil([&] { return allHasCome(); }));
    }
    expectEachOnceAndInOrder(server);
}

}  // namespace
