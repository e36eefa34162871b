// What anyone on the network may send, over real sockets.
#include <deque>
#include <gmock/gmock.h>
#include <thread>

#include "engine/base/Exception.h"
#include "engine/data/Base64.h"
#include "engine/data/Files.h"
#include "engine/data/Gzip.h"
#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "game/app/GameTypes.h"
#include "game/features/store/api/StoreCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/TransportMessages.h"
#include "server/core/Database.h"
#include "server/core/Server.h"
#include "server/core/ServerSettings.h"
#include "server/features/Features.h"
#include "server/net/Listener.h"
#include "tests/support/Peer.h"
#include "tests/support/RealServer.h"

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Runs a complete server with its listener on a thread of its own, and talks to it through sockets
// as a client would. Peer speaks the game's protocol; RawConnection writes bytes as they are,
// valid or not.
class BadInputTest : public testing::Test {
protected:
    // Called from the initializer of core, before the constructor's body or any test runs. It
    // writes two bundle files but lists only cues/a in the manifest, so that a test can ask for
    // one that exists but isn't offered. Both clocks stand still, which keeps the stored data
    // comparable.
    server::ServerSettings prepare() {
        registerGameTypes();
        writeFile(folder.path + "/bundles/manifest.json",
                  R"({"deployedBundles":{"cues/a":{"entryName":"cues/a","size":10}}})");
        writeFile(folder.path + "/bundles/cues/a", "0123456789");
        writeFile(folder.path + "/bundles/unlisted", "secret");
        server::ServerSettings settings = server::standardSettings();
        settings.bundleFolder = folder.path + "/bundles";
        settings.databaseFile = folder.path + "/server.db";
        settings.clock = [] { return Instant::fromUnixSeconds(1'800'000'000); };
        settings.steadyClock = [] { return Duration(); };
        return settings;
    }
    // Each test must call this exactly once. TearDown() joins the thread, which throws if none was
    // started, and assigning to a thread that is still running ends the program.
    void start(server::Listener::Patience patience = {}) {
        thread = std::thread([this, patience] { listener.run(core, patience); });
    }
    void TearDown() override {
        // The listener must be stopped first, or join() would wait for a run() that doesn't
        // return.
        listener.stop();
        thread.join();
    }

    Peer logIn(const std::string& token) {
        Peer peer(dialPort(port), token);
        peer.logIn();
        peer.run<GetBuildVersionsCommand>();
        // Drops what has come in up to here, so that a later look at received() shows only what
        // the test itself caused.
        peer.received().clear();
        return peer;
    }
    // Opens the running server's database file a second time and makes one string of it: the JSON
    // of the documents followed by the number of answers and chat lines. In SQL, joining with NULL
    // gives NULL, and group_concat is NULL without rows, so somebody must have logged in before.
    std::string everythingStored() {
        return server::Database(folder.path + "/server.db")
            .row(
                "SELECT group_concat(json) || (SELECT count(*) FROM answers) || (SELECT count(*) FROM chat) FROM "
                "documents")
            ->text(0);
    }

    // The first line of the answer, or "closed".
    std::string overHttp(const std::string& bytes) {
        RawConnection connection(port);
        connection.write(bytes);
        // Reads until the server closes the connection. The helpers below ask with HTTP/1.0 so
        // that it does so after its answer.
        const std::string answer = connection.readToEnd();
        if (answer.find("INVALID_REQUEST") != std::string::npos) return "INVALID_REQUEST";
        // In "HTTP/1.1 404 Not Found" the status code is the three characters from position 9.
        return answer.empty() ? "closed" : answer.substr(9, 3);
    }
    std::string get(const std::string& path) { return overHttp("GET " + path + " HTTP/1.0\r\n\r\n"); }
    std::string post(const std::string& path, const std::string& body) {
        return overHttp("POST " + path + " HTTP/1.0\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                        body);
    }
    // On a socket without a session.
    std::string onSocket(const std::string& bytes) {
        RawConnection connection(port);
        connection.upgrade({.target = "/ws-api/", .headers = {{"host", "pool"}}});
        connection.write(bytes);
        // Waits for the first bytes or for the end of the connection, whichever comes first.
        while (connection.unread.empty() && connection.read()) {
        }
        // 0x88 is the first byte of a WebSocket close frame, so a polite goodbye counts as closed
        // just like a dropped connection.
        return connection.isClosed || connection.unread.starts_with("\x88") ? "closed" : "open";
    }

    // The order of these members matters. prepare() writes into the folder while core is being
    // built, and the port is read from the listener. Destruction runs backwards, so the folder
    // goes last, after the server that keeps its database there.
    ScratchFolder folder;
    server::Server core{prepare(), server::addAllFeatures};
    // Port 0 lets the system choose a free one, so tests can run side by side.
    server::Listener listener{"127.0.0.1", 0};
    const int port = listener.port();
    std::thread thread;
};

// Puts a payload into the compressed form of the envelope. The payload field holds raw JSON, which
// is why the Base64 text goes through toJson() to get its quotes.
std::string packed(std::string_view payload) {
    EncapsulatedMessage carrier;
    carrier.sequenceNumber = 1'000'000;
    carrier.payloadFormat = EncapsulatedMessage::PayloadFormat::BASE64_GZIP;
    carrier.payload.text = toJson(base64(gzip(payload)));
    return toJson(carrier);
}

// Sends malformed, oversized and forbidden input in turn and collects how each is answered. The
// witness does nothing meanwhile: her data, her connection and her silence show that the villain's
// attempts reached nobody else.
TEST_F(BadInputTest, EachGetsARefusalOrAClosedSocketAndChangesNothing) {
    start();
    Peer witness = logIn("the witness"), villain = logIn("the villain");
    // Returns the code of the answer; an empty string is a command that was accepted, which for
    // some cases is right as long as nothing changes.
    const auto command = [&](const std::string& type, const std::string& params) {
        return Peer::codeOf(
            villain.ask(R"({"type":")" + type + R"(","id":")" + newGuid() + R"(","params":)" + params + "}"));
    };
    // What follows tells whether the socket is still there.
    const auto outcome = [&]() -> std::string {
        // A harmless command follows the bad input. If it fails, the socket is gone, and a new one
        // is opened for the next case, but without a login. If it succeeds, an error message that
        // came before it tells how the input was refused.
        try {
            villain.run<GetBuildVersionsCommand>();
        } catch (const Exception&) {
            villain = Peer(dialPort(port), "the villain");
            return "closed";
        }
        const auto errors = villain.take<ServerErrorMessage>();
        return errors.empty() ? "ignored" : errors[0]->exception->errorCode;
    };
    // The first helper wraps the text in a proper envelope, the second sends it as the whole
    // frame. The comma sends before outcome() looks.
    const auto payload = [&](const std::string& text) { return villain.sendPayload(text), outcome(); };
    const auto frame = [&](const std::string& text) { return villain.line->send(text), outcome(); };
    // Taken after both logins, so that their own records don't count as a change.
    const std::string stored = everythingStored(), deep = std::string(5000, '[') + std::string(5000, ']');

    // The rows run in the order in which they are written, since a braced list is evaluated from
    // left to right, and that order matters. Cases that need a login come before the first frame
    // that closes the villain's socket. The last one needs the opposite: the row before it ends in
    // "closed", so its join goes out on a new connection that hasn't logged in.
    const struct {
        const char* name;
        std::string got, expected;
    } cases[] = {
        {"not HTTP", overHttp("\x16\x03\x01 hello\r\n\r\n"), "closed"},
        {"endless header", overHttp("GET / HTTP/1.1\r\nA: " + std::string(100'000, 'a')), "closed"},
        {"negative length", overHttp("POST /api/gameData/updated HTTP/1.1\r\nContent-Length: -1\r\n\r\n"), "closed"},
        {"huge body", post("/api/gameData/updated", std::string(1 << 20, ' ')), "closed"},
        {"broken body", post("/api/gameData/updated", "{\"shaHashes\":"), "INVALID_REQUEST"},
        {"unknown path", get("/api/auth/generateTestJwt"), "404"},
        {"unknown method", overHttp("DELETE /images/gift.png HTTP/1.0\r\n\r\n"), "404"},
        {"up from the pictures", get("/images/../players.json"), "404"},
        {"up, encoded", get("/images/%2e%2e/players.json"), "404"},
        {"up from the bundles", get("/bundles/android/../server.db"), "404"},
        {"a file beside the bundles", get("/bundles/android/unlisted"), "404"},
        {"SQL as a name", get("/pictures/'or'1'='1.png"), "404"},

        {"no frame", onSocket(std::string(64, '\xFF')), "closed"},
        {"binary frame", onSocket(RawConnection::frame("{}", 2)), "closed"},
        {"not UTF-8", onSocket(RawConnection::frame("\"\xC3\x28\"")), "closed"},
        {"frame of 9 MB", onSocket(RawConnection::frame(std::string(9 << 20, ' '))), "closed"},
        {"no handshake", onSocket(RawConnection::frame(toJson(StartMessage()))), "closed"},

        {"unknown command", command("SetUserValueCommand", "{}"), "NOT_IMPLEMENTED"},
        {"parameters of another shape", command("UpdateStageCommand", R"({"stage":[1]})"), "INVALID_REQUEST"},
        {"huge settings",
         command("UpdateClientSettingsCommand", R"({"settings":{"flags":[")" + std::string(1 << 20, 'a') + "\"]}}"),
         "TOO_LARGE"},
        {"a thousand ids",
         command("UserSummaryCommand", toJson(UserSummaryParams{std::vector<std::string>(1000, witness.id())})),
         "TOO_LARGE"},
        {"grants that aren't his",
         command("ClaimGlobalRewardGrantsCommand", R"({"grantIds":[-1,1,9223372036854775807]})"), ""},
        {"another's id",
         command("ProcessUserMatchActionCommand",
                 R"({"action":{"type":"UserForfeitMatchAction","userId":")" + witness.id() + "\"}}"),
         ""},
        {"no action", command("ProcessUserMatchActionCommand", "null"), ""},
        {"negative price", villain.run<PurchaseItemCommand>({"store.virtualPack.1", "premium", -9}).errorCode,
         "PRICE_CHANGED"},
        {"another's chat",
         command("SendChatMessageCommand", R"({"channelId":"match:x","payload":{"type":"TextPayload","text":"hi"}})"),
         "CHAT_DISABLED"},
        {"unknown message", payload(R"({"type":"UserStateUpdatedMessage","topic":"user"})"), "NOT_IMPLEMENTED"},
        {"payload that is no message", payload("[1,2]"), "INVALID_REQUEST"},
        {"an aim that his opponent couldn't read",
         payload(R"({"type":"MatchPlayerStateUpdateMessage","update":{"updatedState":)" + std::string(150, '[') +
                 std::string(150, ']') + "}}"),
         "INVALID_REQUEST"},

        {"broken JSON", frame("{\"type\":\"PingMessage\""), "closed"},
        {"bottomless JSON", frame(R"({"type":"EncapsulatedMessage","sequenceNumber":1000000,"payload":)" + deep + "}"),
         "closed"},
        {"unknown frame", frame(R"({"type":"Hello"})"), "closed"},
        {"second handshake", frame(toJson(ClientInitMessage())), "closed"},
        {"gzip bomb", frame(packed(std::string(64 << 20, ' '))), "closed"},
        {"broken gzip",
         frame(R"({"type":"EncapsulatedMessage","sequenceNumber":1000000,"format":"BASE64_GZIP","payload":"AAAA"})"),
         "closed"},
        {"a join before the login", payload(R"({"type":"JoinH2HMatchRequest","matchConfigId":"eightball-1"})"),
         "NOT_SIGNED_IN"},
    };
    for (const auto& one : cases) EXPECT_EQ(one.got, one.expected) << one.name;
    EXPECT_EQ(everythingStored(), stored);
    EXPECT_EQ(stored.find("the witness"), std::string::npos) << "a token is a secret";
    EXPECT_EQ(witness.refusalOf<GetBuildVersionsCommand>(), "");
    EXPECT_TRUE(witness.received().empty());

    // The same envelope as the gzip bomb's, but with a sensible command inside, is carried out.
    // This comes last because it changes what is stored.
    witness.line->send(
        packed(R"({"type":"ClientCommandRequest","command":)" + Peer::textOf<UpdateStageCommand>({"packed"}) + "}"));
    while (witness.take<ClientCommandResponse>().empty()) ASSERT_TRUE(witness.line->isOpen());
    EXPECT_THAT(everythingStored(), HasSubstr("packed"));
}

// Three guests stall in different ways: one says nothing, one sends a header that never ends, and
// one stops inside a WebSocket frame. Each must be closed.
TEST_F(BadInputTest, WhoIsSlowOrSilentIsClosedWhileOthersAreServed) {
    start({.toAsk = Duration::fromSeconds(1), .silence = Duration::fromSeconds(1)});
    RawConnection mute(port), dripping(port), halfFrame(port);
    halfFrame.upgrade({.target = "/ws-api/", .headers = {{"host", "pool"}}});
    halfFrame.write(RawConnection::frame("{}").substr(0, 3));
    dripping.write("GET /api/boot/config HTTP/1.1\r\nA: ");
    // A byte every 100 ms is never a second of silence, so it is the limit for the whole request
    // that has to end this. 300 rounds, about 30 seconds, bound the test, and the request in each
    // round shows that others are still served.
    for (int bytes = 0; !dripping.read(false) && !dripping.isClosed; ++bytes) {
        ASSERT_LT(bytes, 300);
        dripping.write("a");
        EXPECT_EQ(get("/api/boot/config"), "200");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    EXPECT_EQ(dripping.readToEnd() + mute.readToEnd(), "");
    // Returning at all is the proof that the server closed the line. The content isn't compared,
    // since a goodbye may come before the end.
    EXPECT_NO_THROW(halfFrame.readToEnd());
}

TEST_F(BadInputTest, WhoSaysGoodbyeAndStaysOnTheLineStopsNobody) {
    start({.toAsk = Duration::fromSeconds(0.5)});
    RawConnection guest(port);
    guest.upgrade({.target = "/ws-api/", .headers = {{"host", "pool"}}});
    guest.write(RawConnection::frame("no message"));
    ASSERT_TRUE(guest.read());
    ASSERT_THAT(guest.unread, StartsWith("\x88")) << "the server has said goodbye";
    // Opcode 8 is a close frame: the guest answers the goodbye as the protocol asks, but leaves
    // the connection open. One second is twice the patience given above, and the server must still
    // answer somebody else.
    guest.write(RawConnection::frame("", 8));
    std::this_thread::sleep_for(std::chrono::seconds(1));
    EXPECT_EQ(get("/api/boot/config"), "200");
}

TEST_F(BadInputTest, MessagesThatNeverEndDontFillTheMemory) {
    // With five minutes of patience, time can't be what closes the connections here; only the
    // amount of unfinished data can.
    start({.silence = Duration::fromMinutes(5)});
    const auto begin = [](RawConnection& connection, std::size_t bytes) {
        connection.upgrade({.target = "/ws-api/", .headers = {{"host", "pool"}}});
        // The frame's header takes a few bytes, so cutting the whole to the payload's size leaves
        // off its end, and the message stays incomplete.
        connection.write(RawConnection::frame(std::string(bytes, ' ')).substr(0, bytes));
    };
    RawConnection greediest(port);
    begin(greediest, 7 << 20);
    // A deque builds its elements in place and never moves them when it grows.
    std::deque<RawConnection> others;
    // 24 guests with 3 MB each and the first with 7 hold 79 MB between them. The one with the most
    // must be closed, and a new player must still get in.
    for (int guest = 0; guest < 24; ++guest) begin(others.emplace_back(port), 3 << 20);
    EXPECT_NO_THROW(greediest.readToEnd());
    EXPECT_EQ(logIn("a player").refusalOf<GetBuildVersionsCommand>(), "");
}

TEST_F(BadInputTest, NorDoRequestsThatNeverEnd) {
    start({.toAsk = Duration::fromMinutes(5)});
    const auto begin = [](RawConnection& connection) {
        // Announces 262,144 bytes and sends one less, so the server has nearly all of the body but
        // can't begin to answer.
        connection.write("POST /api/gameData/updated HTTP/1.1\r\nContent-Length: 262144\r\n\r\n" +
                         std::string(262'143, ' '));
    };
    RawConnection first(port);
    begin(first);
    std::deque<RawConnection> others;
    // With the first caller these are 257 bodies of 256 KB, a little over 64 MB. The first must be
    // closed without an answer, and a new request must be served.
    for (int caller = 0; caller < 256; ++caller) begin(others.emplace_back(port));
    EXPECT_EQ(first.readToEnd(), "");
    EXPECT_EQ(get("/api/boot/config"), "200");
}

TEST_F(BadInputTest, ConfigurationManifestBundlesAndPicturesAreServed) {
    start();
    EXPECT_THAT(fetch(port, "GET /conf/app/android/1.2/conf.json"), HasSubstr(R"("GameServerURL":"http://pool:7")"));
    // The answer's body is just the manifest's number, so it is what follows the last line break.
    // The next request needs it in the manifest's name.
    const std::string released = fetch(port, "GET /released/android/app"),
                      id = released.substr(released.rfind('\n') + 1);
    EXPECT_GT(std::stoi(id), 0);
    EXPECT_THAT(fetch(port, "GET /bundles/android/manifest_" + id + ".json"),
                AllOf(HasSubstr("\"manifestId\":" + id), HasSubstr("cues/a")));
    // HEAD gives the length of the file but no body, so the answer must end with the blank line
    // after the headers.
    EXPECT_THAT(fetch(port, "HEAD /bundles/android/cues/a"),
                AllOf(HasSubstr("Content-Length: 10"), HasSubstr("accept-ranges: bytes"), EndsWith("\r\n\r\n")));
    // The file is ten bytes long, 0 to 9. From 7 on that leaves three, "789"; a start at 10 lies
    // just past the end and gets 416.
    EXPECT_THAT(fetch(port, "GET /bundles/android/cues/a", "Range: bytes=7-\r\n"),
                AllOf(StartsWith("HTTP/1.1 206"), HasSubstr("bytes 7-9/10"), EndsWith("\n789")));
    EXPECT_THAT(fetch(port, "GET /bundles/android/cues/a", "Range: bytes=10-\r\n"), StartsWith("HTTP/1.1 416"));
    // A range that counts from the end isn't applied, and the whole file is sent.
    EXPECT_THAT(fetch(port, "GET /bundles/android/cues/a", "Range: bytes=-3\r\n"), EndsWith("\n0123456789"));
    EXPECT_THAT(fetch(port, "GET /images/STOCK_LOGO_crest_12.png"), HasSubstr("\r\n\r\n\x89PNG"));
    server::Database(folder.path + "/server.db").run("INSERT INTO pictures VALUES('p1', 'someone', 'drawn')");
    EXPECT_THAT(fetch(port, "GET /pictures/p1.png"), EndsWith("\ndrawn"));

    // The headers passed in must each end with their own line break, because the blank line
    // follows directly. The body {"shaHashes":{}} is the 16 bytes announced.
    const auto gameData = [&](const std::string& headers) {
        RawConnection connection(port);
        connection.write("POST /api/gameData/updated HTTP/1.0\r\nContent-Length: 16\r\n" + headers +
                         "\r\n{\"shaHashes\":{}}");
        const std::string answer = connection.readToEnd();
        return answer.substr(answer.find("\r\n\r\n") + 4);
    };
    // Compression may change only the transport: unpacked, the answer must be the same as the one
    // sent plain.
    EXPECT_EQ(gunzip(bytesOf(gameData("Accept-Encoding: gzip\r\n"))), gameData(""));
}

}  // namespace
