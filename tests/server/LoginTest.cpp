/*
 * Checks what a client gets from the server at login and around it: the account, the pushed
 * topics, the global data, maintenance, bundles and the ways to prove who one is. Tests of a
 * connected player go through a Peer, which runs commands and collects pushed messages until they
 * are taken. Requests that need no login go straight to the server's core. Time moves only when a
 * test runs or jumps the clock, and a test that changes the settings restarts the server before it
 * relies on them.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "engine/base/OrderedMap.h"
#include "engine/data/Base64.h"
#include "engine/data/Duration.h"
#include "engine/data/Files.h"
#include "engine/types/Json.h"
#include "engine/types/JsonValue.h"
#include "game/features/battles/api/BattleTopic.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/luckyshot/api/LuckyShotTopic.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/features/season/api/SeasonTopics.h"
#include "game/features/store/api/StoreTopic.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/accounts/CodeCommands.h"
#include "game/online/accounts/IdentityCommands.h"
#include "game/online/accounts/UpdateStageCommand.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/MaintenanceStatus.h"
#include "game/online/config/UpdatedGlobalDataRequest.h"
#include "game/online/config/VantelConfig.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/SidebandData.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"
#include "game/online/net/ApplicationMessage.h"
#include "game/online/net/Envelopes.h"
#include "server/core/Identities.h"
#include "server/core/Server.h"
#include "server/core/Sideband.h"
#include "server/core/Transaction.h"
#include "server/net/Host.h"
#include "tests/support/Peer.h"
#include "tests/support/RealServer.h"
#include "tests/support/TestServer.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LoginTest : public testing::Test {
protected:
    // Answers a request without a connection or a login. R says whether it is a POST and names its
    // path, and the result is unpacked twice: the body is a ServiceResponse whose text is again
    // JSON. The sender in from matters to the tests that count attempts by address.
    template<class R>
    typename R::Result request(const typename R::Params& params = {}, const std::string& from = "") {
        // The host is made up, but it comes back in the addresses that the server builds, such as
        // the web store's in the global data.
        const server::Reply reply =
            server.core().answer({R::isPost ? "POST" : "GET", R::path, {{"host", "pool:7"}}, toJson(params), from});
        const std::string result = fromJson<ServiceResponse>(reply.body.text()).result.text;
        return fromJson<typename R::Result>(result.empty() ? "{}" : result);  // a refused one has none
    }

    TestServer server;
};

TEST_F(LoginTest, AGuestGetsAWholeAccountOnceAndFindsItAgain) {
    Peer guest(server.dialer(), "a device's token");
    // Asked before the login, when there is no account yet that could hold an answer. Once the
    // choice has been stored, the same question gets a no at the end of the test.
    EXPECT_TRUE(guest.run<GetPrivacyConsentRequiredCommand>().requiresConsent);
    EXPECT_TRUE(guest.logIn().isNewUser);
    const User user = *guest.login.user;
    EXPECT_EQ(*user.globalProgress, (GlobalProgress{50, 500, 1, 10, 10, 2, 0, 1, 0}));
    EXPECT_THAT(user.username, testing::MatchesRegex("Player[0-9]{4}"));
    EXPECT_THAT(user.referralUserData->code, testing::MatchesRegex("[A-Z]{6}"));
    EXPECT_THAT(user.profilePicURL, testing::StartsWith("http://server.test/images/"));
    EXPECT_EQ(user.h2hUserData->tours.size(), 3);
    EXPECT_EQ(user.inventory->cueBalls.at("cueball_2")->quantity, 5);
    // Follows the selected bag to its table, so a new account can't begin with a table that it
    // doesn't own.
    EXPECT_TRUE(user.inventory->tables.at(user.inventory->selectedBag().selectedTableId)->purchased);
    EXPECT_GT(user.leagueUserData->currentLeague->endTime, server.now());
    EXPECT_EQ(guest.run<GetCurrentSocialUserInfoCommand>().socialUser->name, user.username);

    // The new state has to arrive beside the command's own result, in the sideband, because the
    // client updates its user from there.
    guest.run<UpdateTargetedAdsConsentStateCommand>({true, false});
    EXPECT_EQ(guest.sideband.targetedAdsConsentState->allow, true);
    ClientSettings settings;
    settings.aimSensitivity = 0.75f;
    guest.run<UpdateClientSettingsCommand>({settings});
    // Both sides start anew. The guest has nothing but his token to be recognised by, and the
    // server nothing but what it stored.
    server.restart();
    guest.restart();
    EXPECT_EQ(guest.id(), user.id);
    EXPECT_FALSE(guest.login.isNewUser);
    EXPECT_EQ(guest.login.user->clientSettings->aimSensitivity, 0.75f);
    EXPECT_FALSE(guest.run<GetPrivacyConsentRequiredCommand>().requiresConsent);
}

TEST_F(LoginTest, TheTopicsFollowTheAnswerWithConfigurationsFirst) {
    Peer peer = server.peer();
    std::vector<std::string> topics;
    for (const auto& message : peer.received()) {
        const ApplicationMessage& read = *message;
        // The reference matters: typeid then gives the type of the object behind it. A message
        // whose type is the bare base class is a topic for which the client has no class of its
        // own.
        EXPECT_NE(typeid(read), typeid(ApplicationMessage)) << "the client doesn't know it";
        topics.push_back(*message->topic);
    }
    ASSERT_FALSE(topics.empty());
    EXPECT_EQ(topics.front(), "vantel");
    // The order of the others is left open and more topics may come. A name that stands here twice
    // must have been received twice.
    EXPECT_THAT(topics, testing::IsSupersetOf({"achievement", "rewardseason", "checkpointchallenge", "h2hchallenge",
                                               "luckyshot", "store", "messaging", "tournament", "battle", "battle",
                                               "friend", "friend", "league"}));
    EXPECT_FALSE(peer.take<StoreItemsUpdatedMessage>().at(0)->storeItems.empty());
    EXPECT_EQ(peer.take<BattleScheduleUpdatedMessage>().at(0)->scheduledBattles.back()->config->divisions.size(), 5);
}

TEST_F(LoginTest, ATopicIsPushedAgainOnlyWhenUserOrCalendarChangeIt) {
    Peer peer = server.peer();
    // Drops what the login pushed, so that the counts below are those of the edits alone.
    peer.received().clear();
    server.edit(peer.id(), [](User& user) { user.numberOfPinsEarned = 3; });
    ASSERT_EQ(peer.received().size(), 1);
    // The push holds the changed slice and nothing else of the user, which is why the whole text
    // can be compared.
    EXPECT_EQ(peer.take<UserStateUpdatedMessage>().at(0)->sideband.text, R"({"pinsEarned":3})");

    server.edit(peer.id(),
                [](User& user) { user.h2hUserData->getTour(TourType::fastbreak).getTourEntry(2).unlocked = true; });
    EXPECT_EQ(peer.take<MessagesUpdatedMessage>().size(), 1);          // the day's gift grows with the tour
    EXPECT_EQ(peer.take<RewardSeasonDataUpdatedMessage>().size(), 1);  // and so do the season's rewards
    // Taking messages by type removes them from the received ones. After these three takes two are
    // left: the one that names the gold reward, and the user's own state.
    EXPECT_EQ(peer.take<LuckyShotDataUpdatedMessage>().at(0)->updatedLuckyShotData->config.difficultyLevel, 2);
    ASSERT_EQ(peer.received().size(), 2);
    EXPECT_THAT(toJson(*peer.received()[0]), HasSubstr("reward.store.cuePack.tier-2.gold"));
    // One tour was changed, so one entry is sent and not the list of all tours.
    EXPECT_EQ(
        fromJson<SidebandData>(peer.take<UserStateUpdatedMessage>().at(0)->sideband.text).updatedTourEntries->size(),
        1);

    server.jump(Duration::fromDays(3));  // Saturday
    EXPECT_EQ(peer.take<VantelConfigUpdatedMessage>().at(0)->vantelConfigs.at("h2hCoinRewardMultiplier").intVal, 2);
    // Nobody edited the user this time. The passing of days must itself bring a push, with a
    // league that ends after the new time.
    const auto caughtUp = fromJson<SidebandData>(peer.take<UserStateUpdatedMessage>().at(0)->sideband.text);
    EXPECT_GT(caughtUp.leagueUserData->currentLeague->endTime, server.now());
}

// Guards the server's list of user members against the model. The comparison works both ways: a
// new member that the list lacks fails, and so does a listed name that the model no longer has.
TEST_F(LoginTest, EveryMemberOfTheUserIsInTheTableOfSlices) {
    std::vector<std::string> members;
    // Nulls are written out because most optional members of a default user would otherwise be
    // missing from the JSON, and with them the check.
    for (const auto& [name, value] : fromJson<OrderedMap<std::string, RawJson>>(toJson(User(), {.writeNulls = true})))
        members.push_back(name);
    EXPECT_THAT(server::knownUserMembers(), testing::UnorderedElementsAreArray(members));
}

// The client sends a hash for each part that it holds. Parts with another hash come back whole,
// and keys that the server doesn't have are named as invalid so that they can be dropped.
TEST_F(LoginTest, OnlyThePartsOfTheGlobalDataThatDifferAreSent) {
    UpdatedGlobalDataParams held;
    OrderedMap<std::string, RawJson> whole;
    const auto first = request<UpdatedGlobalDataRequest>();
    // The first request names no hashes and so gets every part. Hashes and contents are kept
    // apart: the first for the next request, the second to be joined into one object.
    for (const auto& [key, part] : *first.dataParts) {
        held.shaHashes[key] = part.shaHash;
        whole[key] = part.jsonData;
    }
    // Parsing the joined parts as one GlobalGameData shows that the pieces fit together again.
    const auto global = fromJson<GlobalGameData>(toJson(whole));
    EXPECT_EQ(global.pinsEarnedRequired(), 8);
    EXPECT_EQ(global.serverSettings.webStoreUrl, "http://pool:7/webstore");
    EXPECT_THAT(global.inGameChatEmojis().at(0), testing::StartsWith("http://pool:7/images/emojis_"));

    // Two different cases with the same wrong hash: tables exists and must be sent again, gone
    // doesn't exist and must be reported.
    held.shaHashes["tables"] = held.shaHashes["gone"] = "old";
    const auto second = request<UpdatedGlobalDataRequest>(held);
    EXPECT_TRUE(second.dataParts->contains("tables"));
    EXPECT_TRUE(second.dataParts->contains("serverSettings")) << "the port may have changed";
    EXPECT_FALSE(second.dataParts->contains("rewards"));
    EXPECT_THAT(*second.invalidKeys, ElementsAre("gone"));

    // Without sales the part firstPartyIds is no longer offered. The client still holds its hash
    // from the first answer, so the server has to tell it to forget the part.
    server.settings.sellsForMoney = false;
    server.restart();
    const auto withoutProducts = request<UpdatedGlobalDataRequest>(held);
    EXPECT_THAT(*withoutProducts.invalidKeys, ElementsAre("firstPartyIds", "gone")) << "nobody pays in vain";
}

TEST_F(LoginTest, EveryIdHasANameAndASummary) {
    Peer peer = server.peer({}, "veteran");
    // Ids of different shapes: a player, three kinds of bot and one that belongs to nobody. Each
    // must get an entry in both answers, since at would throw for a missing one.
    const std::vector<std::string> ids = {peer.id(), "bot:ftue:1:1", "bot:intro:5", "bot:1001", "nobody"};
    const auto infos = peer.run<GetSocialUserInfoCommand>({ids}).socialUsers;
    const auto summaries = peer.run<UserSummaryCommand>({ids}).userSummaries;
    for (const std::string& id : ids) {
        EXPECT_NE(infos.at(id)->name, "");
        EXPECT_EQ(summaries.at(id)->id, id);
    }
    EXPECT_EQ(infos.at("bot:intro:5")->name, "Kwame");
    EXPECT_EQ(summaries.at(peer.id())->getAllTourTrophies(), 2370);
    EXPECT_EQ(summaries.at(peer.id())->division, 13);
    EXPECT_GT(summaries.at("bot:1001")->getAllTourGamesPlayed(), 0);
}

TEST_F(LoginTest, TheRewardForALinkedIdentityNeedsOneAndIsPaidOnce) {
    Peer peer = server.peer();
    // This claims as well as asks, so the order of the calls counts: too early, paid, already
    // paid.
    const auto isPaid = [&] {
        return peer.run<UpdateStageCommand>({"fbIncentiveGrant"}).response->rewardedItem.has_value();
    };
    EXPECT_FALSE(isPaid());
    // Links the number directly in a transaction, because the codes that a player would go through
    // have a test of their own.
    server.transact([&](server::Transaction& tx) { server::linkIdentity(tx, {SNID::SMS, "555"}, peer.id()); });
    EXPECT_TRUE(isPaid());
    EXPECT_TRUE(peer.sideband.updatedFtueStages->contains("fbIncentiveGrant"));
    EXPECT_FALSE(isPaid());
    EXPECT_THAT(*peer.run<GetConnectedNetworkIdentitiesCommand>().networkIdentities,
                ElementsAre(NetworkIdentity{SNID::SMS, "555"}));
    // A number linked to an account is taken. The device identity with which the peer opened its
    // connection is still reported as available.
    EXPECT_FALSE(request<CheckNetworkIdentityRequest>({SNID::SMS, "555"}).available);
    EXPECT_TRUE(
        request<CheckNetworkIdentityRequest>({SNID::ANONYMOUS_DEVICE, peer.opening.header("authorization")}).available);
}

TEST_F(LoginTest, MaintenanceIsAnnouncedBeforeItBegins) {
    server.settings.maintenanceAfter = Duration::fromMinutes(10);
    server.restart();
    Peer peer = server.peer();
    // Ten minutes are 600 seconds, and one more takes the clock past the beginning. The messages
    // taken below therefore hold the announcement and the beginning, in that order.
    server.run(601);
    std::vector<MaintenanceState> states;
    for (const auto& message : peer.take<MaintenanceStatusUpdatedMessage>())
        states.push_back(message->maintenanceStatus->state);
    EXPECT_THAT(states, ElementsAre(MaintenanceState::SCHEDULED, MaintenanceState::LIMITED));
    // The configuration is fetched without a connection, so it must show the maintenance to
    // clients that can't receive a push.
    EXPECT_THAT(server.core().answer({"GET", "/conf/conf.json"}).body.text(), HasSubstr(R"("inMaintenanceMode":true)"));
}

TEST_F(LoginTest, ARunningGameHearsOfNewBundlesThoughItAsksForAnOldOneFirst) {
    const ScratchFolder folder;
    const std::string manifest = folder.path + "/manifest.json";
    writeFile(manifest, R"({"deployedBundles":{"old":{"entryName":"old","size":1}}})");
    server.settings.bundleFolder = folder.path;
    server.restart();
    // Two clients with the same wish: one stays connected while the manifest changes, the other
    // has lost its connection and has to hear of it on its return.
    Peer playing = server.peer(), cut = server.peer();
    cut.cut();
    writeFile(manifest, "{}");
    // Both writes can fall within one tick of the file clock. A time an hour ahead makes the file
    // look changed to whoever compares times.
    std::filesystem::last_write_time(manifest, std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    // The new manifest has no bundles, so the old one isn't found. This request comes first, and
    // the news must still reach the connected client after it.
    EXPECT_EQ(server.core().answer({"GET", "/bundles/android/old"}).status, 404);
    EXPECT_EQ(playing.take<DLCManifestUpdatedMessage>().size(), 1);
    cut.resume();
    EXPECT_EQ(cut.take<DLCManifestUpdatedMessage>().size(), 1);
}

// The code must still work after 200 wrong ones, so nobody can lock a player out by guessing.
TEST_F(LoginTest, WrongRecoveryCodesShutNobodyOut) {
    Peer peer = server.peer();
    const Bytes code = peer.run<GenerateRecoveryCodeCommand>().recoveryCode;
    peer.run<ConfirmRecoveryCodeCommand>({code});
    // An empty token means that the code was refused.
    const auto tokenFor = [&](const Bytes& typed) {
        return request<UpgradeTokenRequest>({SNID::RECOVERY_CODE, std::nullopt, base64(typed)}).token;
    };
    // Each guess is eight bytes of one value, from 0 to 199.
    for (int guess = 0; guess < 200; ++guess) EXPECT_EQ(tokenFor(Bytes(8, guess)), "");
    EXPECT_NE(tokenFor(code), "");
}

// Attempts are counted by the sender's address and a code belongs to the address that asked for
// it. A stranger can use up his own attempts but not the owner's, and his guesses leave the
// owner's code as it was.
TEST_F(LoginTest, WhoKnowsAPhoneNumberCanNeitherVoidNorBlockItsCodes) {
    std::string code;
    // Stands in for the sending of a text message and keeps the latest code, so every new one
    // replaces the one before.
    server.settings.sendCode = [&](const std::string&, const std::string& sent) { code = sent; };
    server.restart();
    Peer owner = server.peer();
    const PhoneNumberParams number{"+14165550100"};
    // Links the number to the owner's account. The code handed to the second command is the one
    // that the first has just caused to be sent.
    owner.run<StartAccountVerificationCommand>(number);
    owner.run<CompleteAccountVerificationCommand>({code});
    const auto ask = [&](const std::string& from) { return request<InitiateSmsAuthRequest>(number, from); };
    // Packs the proof as the client does: number hash and typed code as JSON, then as bytes, then
    // in base64. The hash comes from the answer to the request, so it matters whose answer is
    // passed.
    const auto canSignIn = [&](const InitiateSmsAuthResult& asked, const std::string& typed) {
        const SmsCodeCredentials proof{asked.phoneNumberHash, typed};
        return !request<UpgradeTokenRequest>({SNID::SMS, std::nullopt, base64(bytesOf(toJson(proof)))}).token.empty();
    };

    const InitiateSmsAuthResult his = ask("home");
    // Copied at once, as the stranger's requests below overwrite the variable.
    const std::string first = code;
    for (int round = 0; round < 3; ++round) {
        const InitiateSmsAuthResult stranger = ask("elsewhere");
        for (int guess = 0; guess < 3; ++guess) EXPECT_FALSE(canSignIn(stranger, "AAAAAA"));
        // The right code, but with the stranger's request: it fails because it was sent for the
        // one from home.
        EXPECT_FALSE(canSignIn(stranger, first)) << "nobody tries another's codes";
    }
    // The fourth request from this address, after three that were let through.
    EXPECT_EQ(ask("elsewhere").exception->errorCode, "MAX_SMS_SEND_ATTEMPTS");
    const InitiateSmsAuthResult again = ask("home");
    EXPECT_FALSE(again.exception);
    EXPECT_FALSE(canSignIn(his, "AAAAAA"));
    // Asking again doesn't void the first code, and neither does the wrong guess just before. A
    // slow message therefore still works when it arrives late.
    EXPECT_TRUE(canSignIn(again, first)) << "the earlier code is still good";

    // Ten more addresses with three requests each make 30 for the same number. The third from home
    // must still be answered, so the number itself has no limit that strangers could use up.
    for (int address = 0; address < 10; ++address)
        for (int time = 0; time < 3; ++time) ask(std::to_string(address));
    EXPECT_FALSE(ask("home").exception);
}

}  // namespace
