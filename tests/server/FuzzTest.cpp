// Takes what honest clients send, damages it, and sends that. SERVER_FUZZ_SECONDS=600 makes the long run of it, which
// belongs under `./check --sanitize server`.
#include <gmock/gmock.h>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/Base64.h"
#include "engine/data/Gzip.h"
#include "engine/data/Instant.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/H2HShotResult.h"
#include "game/features/h2h/api/H2HTopicMessages.h"
#include "game/features/match/api/MatchCommands.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/LogCommand.h"
#include "game/online/config/UpdatedGlobalDataRequest.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/RewardGrant.h"
#include "game/online/net/TransportMessages.h"
#include "server/catalogue/Population.h"
#include "server/core/Server.h"
#include "server/core/Transaction.h"
#include "server/features/Friends.h"
#include "tests/support/MatchPeer.h"
#include "tests/support/Peer.h"
#include "tests/support/TestServer.h"

using server::pickOne;

namespace {

// JSON texts at the edges of what a reader expects: the limits of 32 and 64 bit integers, half a
// surrogate pair, wrong kinds, deep nesting. An entry has to be complete JSON by itself, as
// changeNode parses it and valueFor pastes it into a command unread.
const std::vector<std::string> oddValues = {"null",
                                            "true",
                                            "0",
                                            "-1",
                                            "1",
                                            "2",
                                            "6",
                                            "2147483647",
                                            "-2147483648",
                                            "9223372036854775807",
                                            "1e308",
                                            "-0.5",
                                            "\"NaN\"",
                                            "\"\"",
                                            "\"bot:1\"",
                                            "\"\\ud800\\u0000'\"",
                                            "\"origin://\"",
                                            "\"9999-12-31T23:59:59Z\"",
                                            "\"P9999999999Y\"",
                                            "[]",
                                            "[null]",
                                            "{}",
                                            R"({"type":"x"})",
                                            "[[[[[[[[0]]]]]]]]"};

// Damages a message first as a tree, which leaves valid JSON with wrong contents, then now and
// then as raw bytes, which the parser has to cope with. Values are kept between calls, so one
// instance should see all messages of a test.
class Mutator {
public:
    explicit Mutator(Random& random) : random(random) {}

    // The text has to be valid JSON. Upper bounds of range are exclusive: up to three nodes are
    // replaced, and one message in eight gets one to three byte changes as well. No change at all
    // has a chance of 1/4 times 7/8, so about 22 percent keep their values and play goes on.
    std::string damage(const std::string& text) {
        auto tree = fromJson<JsonValue>(text);
        for (int count = random.range(0, 4); count > 0; --count) changeNode(tree);
        std::string result = toJson(tree);
        // A cut at place 0 leaves nothing, and changeBytes needs a byte to pick, so the loop stops
        // there.
        for (int count = random.range(0, 8) == 0 ? random.range(1, 4) : 0; count > 0 && !result.empty(); --count)
            changeBytes(result);
        return result;
    }

private:
    // The root comes first, so nodes has at least one entry. The pointers lead into the tree, and
    // those below a replaced node dangle, which is why changeNode collects anew on each call.
    static void collect(JsonValue& value, std::vector<JsonValue*>& nodes) {
        nodes.push_back(&value);
        if (auto* items = std::get_if<JsonValue::List>(&value.content)) {
            for (JsonValue& item : *items) collect(item, nodes);
        } else if (auto* members = std::get_if<JsonValue::Members>(&value.content)) {
            for (auto& [name, member] : *members) collect(member, nodes);
        }
    }

    // Values of earlier messages bring ids and names that mean something.
    void changeNode(JsonValue& tree) {
        std::vector<JsonValue*> nodes;
        collect(tree, nodes);
        if (known.size() > 200) known.erase(known.begin());
        // Copied before anything is replaced. Long values stay out, or messages would grow as big
        // parts are nested in one another.
        if (const JsonValue& seen = *pickOne(random, nodes); toJson(seen).size() < 2000) known.push_back(seen);
        JsonValue& node = *pickOne(random, nodes);
        // Groups as (known.empty() || range) ? odd : known, so both sources have even chances once
        // something is known. If the root was picked, the whole message is replaced.
        node = known.empty() || random.range(0, 2) ? fromJson<JsonValue>(pickOne(random, oddValues))
                                                   : pickOne(random, known);
    }

    void changeBytes(std::string& text) {
        // The length may reach past the end, where erase and substr stop: with 10 bytes, place 8
        // and length 15, the last two are removed or doubled.
        const int place = random.range(0, static_cast<int>(text.size())), length = random.range(1, 20);
        switch (random.range(0, 4)) {
            case 0:
                text[place] = static_cast<char>(random.range(0, 256));
                break;
            case 1:
                text.erase(place, length);
                break;
            case 2:
                text.insert(place, text.substr(place, length));
                break;
            default:
                text.resize(place);
        }
    }

    Random& random;
    std::vector<JsonValue> known;
};

// Makes up any command that the client knows, from values that the server has shown under the same name, so that many
// get past the first check.
class Inventor {
public:
    explicit Inventor(Random& random) : random(random) {}

    // Has to come before command(), since plainValue falls back on values seen as "id" and needs
    // at least one.
    void learn(const std::string& json) { learn("", fromJson<JsonValue>(json)); }

    std::string command() {
        // The choice is made from the registered variants, so a new command is covered without a
        // change here. It has to have a params field, whose type shapes the rest.
        const auto& [name, type] = pickOne(random, typeOf<SerializableClientCommand>().variants()->variants);
        return R"({"type":")" + std::string(name) + R"(","id":")" + newGuid() + R"(","params":)" +
               valueFor("", *type->findField("params")->type) + "}";
    }

private:
    // Files plain values under the innermost member name, whatever object they were in; list items
    // go under the name of the list. {"userIds":["a","b"]} gives two values for userIds.
    void learn(const std::string& name, const JsonValue& value) {
        if (const auto* items = value.as<JsonValue::List>()) {
            for (const JsonValue& item : *items) learn(name, item);
        } else if (const auto* members = value.as<JsonValue::Members>()) {
            for (const auto& [inner, member] : *members) learn(inner, member);
        } else if (std::vector<std::string>& values = seen[name]; values.size() < 60) {
            if (const std::string text = toJson(value); !holds(values, text)) values.push_back(text);
        } else {
            // Here values holds exactly 60 texts. A random one gives way, so fresh ids get in
            // while older ones can stay.
            values[random.range(0, 60)] = toJson(value);
        }
    }

    // A record is built member by member and not swapped as a whole, so the shape holds and the
    // odd values, 1 in 12, land on the members.
    std::string valueFor(std::string name, const ValueType& type) {
        if (type.kind == ValueKind::record) return recordOf(static_cast<const TypeInfo&>(type));
        if (random.range(0, 12) == 0) return pickOne(random, oddValues);
        if (type.kind != ValueKind::list) return plainValue(name, type.kind);
        // A list gets one item, looked up in the singular: userIds becomes userId, where single
        // members were filed. It is made as text, whatever kind the list declares.
        if (name.ends_with('s')) name.pop_back();
        return "[" + plainValue(name, ValueKind::text) + "]";
    }

    std::string recordOf(const TypeInfo& type) {
        std::string members;
        for (const Field& field : type.fields())
            members +=
                (members.empty() ? "" : ",") + field.jsonKey + valueFor(std::string(field.jsonName()), *field.type);
        return "{" + members + "}";
    }

    std::string plainValue(const std::string& name, ValueKind kind) {
        // A value seen under the name wins over the declared kind. contains comes first because
        // seen[name] would add an empty list.
        if (seen.contains(name)) return pickOne(random, seen[name]);
        if (kind == ValueKind::boolean) return random.range(0, 2) ? "true" : "false";
        return kind == ValueKind::text ? pickOne(random, seen["id"]) : std::to_string(random.range(0, 4));
    }

    Random& random;
    std::map<std::string, std::vector<std::string>> seen;
};

// Holds what both tests share. A test fails if a log line is not at info level, if an answer
// cannot be read or if a peer cannot go on after a restart; refusals and lost connections are
// normal here.
class FuzzTest : public testing::Test {
protected:
    template<class C>
    static std::string request(typename C::Params params = {}) {
        return R"({"type":"ClientCommandRequest","id":"1","command":)" + Peer::textOf<C>(std::move(params)) + "}";
    }
    template<class A>
    static std::string acting(const A& action) {
        return request<ProcessUserMatchActionCommand>({std::make_shared<A>(action)});
    }

    // index does several jobs: the shot's number, the kind of join and the choice between two
    // commands in one maker. Before a first match or invitation the ids are empty and are sent so.
    std::string honestMessage(MatchPeer& peer, MatchPeer& other) {
        const int index = random.range(0, 3);
        const std::string actor = peer.info.players.empty() ? "" : pickOne(random, peer.info.players).userId;
        auto shot = peer.shot(index, static_cast<H2HShotResult>(random.range(0, 4)), actor);
        shot.shotData->ballsMechStateBeforeShot.resize(2);
        shot.shotStats = {.ballsPocketed = 1};
        shot.tableBonuses = {{.rewardedItem = {}}};
        JoinH2HMatchRequest join;
        join.allowBot = true;
        join.currencyType = CurrencyType::Virtual;
        (index == 0   ? join.matchConfigId
         : index == 1 ? join.matchIdForRematch
                      : join.userLobbyId) = index == 0   ? "eightball-2"
                                            : index == 1 ? peer.info.id
                                                         : lobbyId;
        MatchPlayerStateUpdateMessage aim;
        aim.matchId = peer.info.id;
        // Just one maker runs, picked at the end. Joins and shots stand twice, which gives them 2
        // chances in 23.
        const std::function<std::string()> makers[] = {
            [&] { return toJson(join); },
            [&] { return toJson(join); },
            [&] { return toJson(aim); },
            [&] { return toJson(CancelH2HMatchRequest()); },
            [&] { return R"({"type":"RejectH2HRematchMatchRequest","matchId":)" + toJson(peer.info.id) + "}"; },
            [&] { return acting(shot); },
            [&] { return acting(shot); },
            [&] { return acting(peer.action<H2HUserStageReadyAction>()); },
            [&] { return acting(peer.action<UserShotReadyAction>(index, actor)); },
            [&] { return acting(peer.action<H2HCallShotAction>(index, actor)); },
            [&] { return acting(peer.action<H2HCueBallPlacedAction>(index, actor)); },
            [&] { return acting(peer.action<H2HUserShotTakenAction>(index, actor)); },
            [&] {
                // A forfeit would end the match, so it comes for index 0 alone: 1/23 times 1/3, or
                // one message in 69.
                return index ? acting(peer.action<H2HUserStartAimAction>())
                             : acting(peer.action<UserForfeitMatchAction>());
            },
            [&] {
                return index ? request<GetMatchInfoCommand>({peer.info.id})
                             : request<StartMatchSubscriptionCommand>({peer.info.id});
            },
            [&] { return request<InitiateFriendMatchCommand>({"eightball-1", other.id(), {}}); },
            [&] {
                return index ? request<DeferMatchInviteCommand>({lobbyId, "busy"})
                             : request<RejectUserLobbyInviteCommand>({lobbyId});
            },
            [&] { return request<StartChatChannelSubscriptionCommand>({peer.info.chatChannelId}); },
            [&] {
                return request<SendChatMessageCommand>(
                    {peer.info.chatChannelId, ChatMessage(std::make_shared<EmojiChatItem>(index, "")).payload});
            },
            [&] { return request<ClaimGlobalRewardGrantsCommand>({GrantReason::h2hMatch, {index, index + 1}}); },
            [&] { return request<UpdateClientSettingsCommand>(); },
            [&] { return request<UpdateStageCommand>({"fbIncentiveGrant"}); },
            [&] { return request<UserSummaryCommand>({{other.id(), "bot:9"}}); },
            [&] { return index ? request<LogCommand>({"a receipt", {}}) : request<UserLoginCommand>(); },
        };
        return makers[random.range(0, static_cast<int>(std::size(makers)))]();
    }

    // The client's own reader must be able to read all that comes back.
    void follow(MatchPeer& peer) {
        for (const auto& invitation : peer.take<UserLobbyInvitesReceivedMessage>())
            lobbyId = invitation->userLobbies.at(0)->id;
        if (peer.response() == "match") peer.sitDown(), ++matches;
        peer.received().clear();
    }

    // In 100 steps, on average 80 send a damaged payload, 12 a damaged frame, 3 call the server
    // without a connection and 5 let time pass.
    void step(MatchPeer& peer, MatchPeer& other) {
        const int way = random.range(0, 100);
        if (way < 80) {
            const std::string payload = mutator.damage(honestMessage(peer, other));
            // Damaged first and compressed afterwards, so that the damage survives unpacking and
            // reaches the reader behind it.
            peer.sendPayload(way < 3 ? toJson(base64(gzip(payload))) : payload);
        } else if (way < 92) {
            EncapsulatedMessage carrier;
            carrier.payload.text = toJson(base64(gzip(honestMessage(peer, other))));
            carrier.payloadFormat = EncapsulatedMessage::PayloadFormat::BASE64_GZIP;
            carrier.sequenceNumber = INT32_MAX;
            peer.line->send(mutator.damage(
                pickOne(random, std::vector<std::string>{toJson(carrier), toJson(PingMessage()), toJson(AckMessage()),
                                                         toJson(ClientInitMessage())})));
            if (way < 83) peer.restart();
        } else if (way < 95) {
            server.core().answer({"POST",
                                  way == 92 ? UpdatedGlobalDataRequest::path : CheckNetworkIdentityRequest::path,
                                  {},
                                  mutator.damage(R"({"shaHashes":{"a":"b"},"networkId":"SMS","networkUserId":"5"})")});
        } else {
            server.run(pickOne(random, std::vector<double>{1, 4, 16, 70}));
        }
        ++inputs;
    }

    void playRound() {
        MatchPeer peers[] = {MatchPeer(server.peer({}, "veteran")), MatchPeer(server.peer({}, "veteran"))};
        server.transact(
            [&](server::Transaction& tx) { tx.open<server::FriendList>(peers[0].id()).data.friends[peers[1].id()]; });
        for (int count = 0; count < 500; ++count) {
            // At 50, 150 and so on to 450 both join undamaged: five chances a round to meet, even
            // if damage spoils the random joins.
            if (count % 100 == 50) peers[0].join(), peers[1].join();
            const int who = random.range(0, 2);
            step(peers[who], peers[1 - who]);
            if (!isServed(peers[who])) peers[who].restart();
            for (MatchPeer& peer : peers) follow(peer);
        }
        for (MatchPeer& peer : peers) peer.restart();  // what was stored can still be read
    }

    void sendInventedCommands() {
        // Catalogue and logins fill the inventor before the first command; later it learns from
        // the replies, so commands can name what earlier ones created.
        Inventor inventor(random);
        inventor.learn(toJson(server.catalogue().global()));
        Peer peers[] = {server.peer({}, "veteran"), server.peer({}, "veteran"), server.peer()};
        for (Peer& peer : peers) inventor.learn(toJson(peer.login));
        for (int count = 1; count <= 1500; ++count, ++inputs) {
            Peer& peer = peers[random.range(0, 3)];
            const std::string command = inventor.command();
            SCOPED_TRACE(command);
            peer.sendPayload(R"({"type":"ClientCommandRequest","id":"1","command":)" + command + "}");
            if (!isServed(peer)) peer.restart();
            for (const auto& message : std::exchange(peer.received(), {})) inventor.learn(toJson(message));
            // Counting from 1 lets time pass after commands 300, 600 and so on to 1500, the last
            // time just before the balances are read.
            if (count % 300 == 0) server.run(pickOne(random, std::vector<double>{5, 200, 4000}));
        }
        for (Peer& peer : peers) {
            peer.restart();
            const GlobalProgress& balances = *peer.login.user->globalProgress;
            EXPECT_GE(std::min<std::int64_t>({balances.virtualCoins, balances.premium, balances.tickets}), 0);
        }
    }

    // Without a complaint in the server's log, at least so often.
    void repeat(int rounds, const std::function<void()>& round) {
        const LogSink sink([](LogLevel level, const std::string& line) { EXPECT_EQ(level, LogLevel::info) << line; });
        const char* const seconds = std::getenv("SERVER_FUZZ_SECONDS");
        // If the variable is unset, end is now and rounds alone decides. The clock is read between
        // rounds, so 600 means ten minutes and the rest of the last round.
        const Instant end = Instant::fromDeviceClock() + Duration::fromSeconds(seconds ? std::atof(seconds) : 0);
        for (int done = 0; !HasFailure() && (done < rounds || Instant::fromDeviceClock() < end); ++done) {
            round();
            // After rounds 4, 8 and so on: twice in the short run of playRound, not once in that
            // of sendInventedCommands.
            if (done % 4 == 3) server.restart();
        }
        RecordProperty("inputs", inputs);
    }

    // Asks whether an intact command still gets through. An unreadable answer is rethrown and
    // fails the test, so its handler has to stand before the general one, which takes other
    // exceptions for a lost connection.
    static bool isServed(Peer& peer) try {
        return peer.refusalOf<GetBuildVersionsCommand>().empty();
    } catch (const JsonException&) {
        throw;
    } catch (const Exception&) {
        return false;
    }

    TestServer server;
    // The fixed seed repeats the same choices in a test. Mutator and Inventor refer to this
    // object, so one added draw shifts all later ones.
    Random random{1};
    Mutator mutator{random};
    std::string lobbyId;
    int inputs = 0, matches = 0;
};

// 8 rounds of 500 steps give 4000 inputs. The count of matches guards against a run in which
// nobody gets to play.
TEST_F(FuzzTest, DamagedFramesAndCommandsBreakNothing) {
    repeat(8, [this] { playRound(); });
    EXPECT_GT(matches, 0);
    RecordProperty("matches", matches);
}

TEST_F(FuzzTest, NoCommandWithAnyParametersBreaksAnything) {
    repeat(2, [this] { sendInventedCommands(); });
}

}  // namespace
