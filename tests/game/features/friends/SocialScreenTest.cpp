#include <chrono>
#include <gmock/gmock.h>

#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/friends/api/FriendChallengeUserData.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/friends/screens/FriendRows.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/match/api/MatchTopicMessages.h"
#include "game/features/match/api/UserLobby.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/store/screens/StoreItemController.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/table/modes/GameModeManager.h"
#include "server/catalogue/Population.h"
#include "server/features/Friends.h"
#include "server/features/Profiles.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"

namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;

class SocialScreenTest : public GameTest {
protected:
    MatchPeer person(const std::string& name, const TestServer::Edit& edit = {}) {
        return MatchPeer{server.peer([&](User& user) {
            user.username = name;
            if (edit) edit(user);
        })};
    }
    // A veteran who knows nobody.
    void bootAlone() {
        makePlayer("veteran");
        server.transact([&](server::Transaction& tx) {
            tx.open<server::FriendList>(player.id).data = {};
            *tx.user(player.id).giftUserData = {};
        });
        startClient();
        waitForFirstScreen();
    }
    void befriend(Peer& other) {
        other.run<ConsumeFriendReferralCodeCommand>({server.user(player.id).referralUserData->code});
    }
    void openSocial() {
        waitAndPress("Social");
        waitForView(TemplatePaths::SocialScreen);
    }
    Names listedNames() {
        headless.run(1);
        Names names;
        for (const auto& item :
             findView(TemplatePaths::SocialScreen)->getComponentInChildren<ListViewController>()->data())
            if (const auto* const row = dynamic_cast<SocialFriendViewItemData*>(item.get()))
                names.push_back(row->socialUserInfo->name);
        return names;
    }
    void enterCode(const std::string& code) {
        findView(TemplatePaths::FriendCodeInputModal)->getComponentInChildren<InputField>()->setText(code);
        waitAndPress("Add friend");
    }
    void challengeBy(MatchPeer& other) {
        other.joinLobby(other.run<InitiateFriendMatchCommand>({"eightball-1", player.id, {}}).userLobbyId);
    }
    void sitDownWith(MatchPeer& other) {
        waitUntil("the match is made", [&] { return other.response() == "match"; });
        other.sitDown();
        waitUntil("the table", [] { return GameModeManager::getCurrentGameMode() != nullptr; }, 3600);
        settle(1800);
    }
    int socialBadge() { return std::stoi(find("Social").getComponentInChildren<Text>()->shownText()); }
};

TEST_F(SocialScreenTest, TwoPeopleBecomeFriendsExchangeAGiftAndPlay) {
    MatchPeer bea = person("Bea");
    bootAlone();
    openSocial();
    ASSERT_TRUE(waitToSee("No friends yet"));
    waitAndPress("Friend code");
    waitForView(TemplatePaths::FriendCodeInputModal);
    waitAndPress("Copy");
    EXPECT_EQ(device().clipboard.text(), currentUser()->referralUserData->code);
    device().clipboard.setText(toLower(bea.login.user->referralUserData->code));
    waitAndPress("Paste");
    ASSERT_TRUE(waitToSee("You’re friends now!"));
    picture("friend-code-valid");
    pressBack();
    ASSERT_TRUE(waitToSee("Online · 0 - 0 - 0"));

    waitAndPress("Gift");
    waitUntil("she has his gift", [&] { return !server.user(bea.id()).giftUserData->pendingGifts.empty(); });
    bea.run<AcceptAndSendGiftsCommand>({false, {player.id}});
    const std::int64_t before = coins();
    waitAndPress("Gifts");
    waitAndPress("Accept & send");
    ASSERT_TRUE(waitToSee("No gifts just now"));
    picture("gifts-empty");
    EXPECT_EQ(coins(), before + server.catalogue().fees(0.1, 12));

    waitAndPress("Friends");
    waitAndPress("Challenge");
    waitForView(TemplatePaths::TourSelectionScreen);
    server.edit(bea.id(), [](User& user) { user.globalProgress->virtualCoins = 1'000'000; });
    waitAndPress("Play");
    waitForView(TemplatePaths::EquipmentSelectModal);
    waitAndPress("Enter");
    std::vector<std::shared_ptr<UserLobbyInvitesReceivedMessage>> invitations;
    waitUntil("she is invited", [&] { return !(invitations = bea.take<UserLobbyInvitesReceivedMessage>()).empty(); });
    const std::string lobbyId = invitations[0]->userLobbies.at(0)->id;
    waitForView(TemplatePaths::LoadingVsMatch);
    bea.run<DeferMatchInviteCommand>({lobbyId, "in-h2h"});
    EXPECT_TRUE(waitToSee("Finishing a match"));
    picture("challenge-waiting");
    bea.joinLobby(lobbyId);
    sitDownWith(bea);
    bea.act(bea.action<UserForfeitMatchAction>());
    ASSERT_TRUE(waitToSee("Victory", 1800));
    waitAndPress("Continue");
    waitUntil("the match has gone", [] { return !GameModeManager::getCurrentGameMode(); });
    EXPECT_EQ(currentUser()->friendChallenge->stats.at(bea.id()).wins, 1);
}

TEST_F(SocialScreenTest, EachWayOfClosingAChallengeGivesItsOwnAnswer) {
    MatchPeer bea = person("Bea");
    bootAlone();
    befriend(bea);
    const auto offered = [&] { waitForView(TemplatePaths::FriendChallengeModal); };
    const auto gone = [&] { waitUntil("it has gone", [&] { return !findView(TemplatePaths::FriendChallengeModal); }); };
    const auto answer = [&] {
        headless.run(2);
        return bea.response() + (bea.take<UserLobbyUpdatedMessage>().empty() ? "" : ", put off");
    };

    challengeBy(bea);
    offered();
    EXPECT_TRUE(sees("Bea challenges you to 8-ball in Tour 1."));
    waitAndPress("Later");
    EXPECT_EQ(answer(), "waiting, put off");
    EXPECT_FALSE(findView(TemplatePaths::FriendChallengeModal));
    waitAndPress("Social");
    offered();
    waitAndPress("Decline");
    EXPECT_EQ(answer(), "REJECTED_MATCH_REQUEST");

    challengeBy(bea);
    offered();
    pressBack();
    EXPECT_EQ(answer(), "REJECTED_MATCH_REQUEST");

    // It runs out while he looks at it, or she withdraws it while he is asked how to pay, or just as he has said so.
    const std::int64_t before = coins();
    for (const int presses : {0, 1, 2}) {
        challengeBy(bea);
        offered();
        if (presses > 0) {
            waitAndPress("Accept");
            ASSERT_TRUE(waitToSee("Entry fee"));
        }
        if (presses > 1) waitAndPress("10 \uFFFC");
        CancelH2HMatchRequest cancel;
        presses > 0 ? void(bea.send("h2h", cancel)) : server.run(301);
        ASSERT_TRUE(waitToSee("This challenge is no longer open."));
        gone();
        ASSERT_TRUE(waitUntilGone("This challenge is no longer open."));
        EXPECT_FALSE(sees("Entry fee"));
        bea.received().clear();
    }
    EXPECT_EQ(coins(), before);
    waitAndPress("Challenge");
    waitForView(TemplatePaths::TourSelectionScreen);  // the dead challenge doesn't stand in the way of his own
}

TEST_F(SocialScreenTest, AChallengeThatRunsOutWhileHeBuysCoinsForItIsNotEntered) {
    MatchPeer bea = person("Bea");
    bootAlone();
    befriend(bea);
    server.edit(player.id, [](User& user) { user.globalProgress->virtualCoins = 0; });
    challengeBy(bea);
    waitForView(TemplatePaths::FriendChallengeModal);
    for (const char* const button : {"Accept", "10 \uFFFC", "Get Coins"}) waitAndPress(button);
    const UIView& store = waitForView(TemplatePaths::StoreScreenModal);
    settle();
    server.run(301);
    headless.run(1);
    for (const auto* const pack : store.object().getComponentsInChildren<StoreItemController>())
        if (pack->storeItemDefn()->storeItemId == "store.virtualPack.1") press(*pack->object().findChild("Buy"));
    const UIView& question = waitForView(TemplatePaths::PurchaseConfirmationModal);
    settle();
    press(*question.object().findChild("Frame/Buttons/Buy"));
    EXPECT_TRUE(waitToSee("Too late"));
    picture("challenge-too-late");
    EXPECT_FALSE(findView(TemplatePaths::LoadingVsMatch));
}

TEST_F(SocialScreenTest, WhoWaitsForAFriendThatPrefersAnotherTourIsAskedToJoinHim) {
    MatchPeer bea = person("Bea");
    bootAlone();
    befriend(bea);
    openSocial();
    waitAndPress("Challenge");
    waitForView(TemplatePaths::TourSelectionScreen);
    waitAndPress("Play");
    waitForView(TemplatePaths::EquipmentSelectModal);
    waitAndPress("Enter");
    ASSERT_TRUE(waitToSee("Pending"));
    headless.run(1);
    challengeBy(bea);
    waitForView(TemplatePaths::FriendChallengeModal);
    EXPECT_FALSE(sees("Challenge declined"));
    waitAndPress("Accept");
    waitAndPress("10 \uFFFC");
    sitDownWith(bea);
}

TEST_F(SocialScreenTest, AFriendWhoChallengesAgainAndAgainHoldsNobodyUp) {
    MatchPeer bea = person("Bea"), lou = person("Lou");
    bootAlone();
    befriend(bea);
    befriend(lou);
    for (int n = 0; n < 30; ++n) bea.run<InitiateFriendMatchCommand>({"eightball-1", player.id, {}});
    challengeBy(lou);
    waitForView(TemplatePaths::FriendChallengeModal);
    waitAndPress("Decline");
    ASSERT_TRUE(waitToSee("Lou challenges you", 300));
}

TEST_F(SocialScreenTest, DuringAMatchAChallengeIsAToast) {
    MatchPeer bea = person("Bea"), lou = person("Lou");
    bootAlone();
    befriend(bea);
    befriend(lou);
    challengeBy(bea);
    waitForView(TemplatePaths::FriendChallengeModal);
    waitAndPress("Accept");
    waitAndPress("10 \uFFFC");
    sitDownWith(bea);

    challengeBy(lou);
    ASSERT_TRUE(waitToSee("Lou challenges you"));
    pictureAfter(1, "challenge-toast");
    waitAndPress("Later");
    headless.run(1);
    EXPECT_EQ(lou.take<UserLobbyUpdatedMessage>().at(0)->userLobby->gameStates.at(player.id), "in-h2h");
}

TEST_F(SocialScreenTest, CodesAreCheckedHereFirstAndThenByTheServer) {
    boot("veteran");
    openModal(TemplatePaths::FriendCodeInputModal);
    enterCode("");
    enterCode(toLower(currentUser()->referralUserData->code));
    ASSERT_TRUE(waitToSee("your own code"));
    waitAndPress("OK");
    EXPECT_EQ(server.count<ConsumeFriendReferralCodeCommand>(), 0);
    enterCode("NOBODY1");
    ASSERT_TRUE(waitToSee("Nobody has this code"));
    enterCode("NOBODY1");
    headless.run(1);
    EXPECT_EQ(server.count<ConsumeFriendReferralCodeCommand>(), 1);
    server.refuseNext<ConsumeFriendReferralCodeCommand>("SOMETHING_NEW");
    enterCode("NOBODY2");
    ASSERT_TRUE(waitToSee("couldn’t be checked"));
    enterCode("NOBODY2");
    EXPECT_TRUE(waitToSee("Nobody has this code"));

    MatchPeer kim = person("Kim");
    const std::string code = kim.login.user->referralUserData->code;
    enterCode(code);
    ASSERT_TRUE(waitToSee("You’re friends now!"));
    kim.run<RemoveFriendCommand>({player.id, true});
    enterCode(code);
    EXPECT_TRUE(waitToSee("Nobody has this code")) << "she has blocked him since";
}

TEST_F(SocialScreenTest, AnInvitationCarriesHisCodeAndCountsOnceItIsShared) {
    boot("veteran");
    openSocial();
    device().shareSheet.result.answerNext({ShareResult::Outcome::NotShared});
    waitAndPress("Invite");
    headless.run(1);
    EXPECT_EQ(server.count<SendAppInviteCommand>(), 0);
    device().shareSheet.result.answerNext({ShareResult::Outcome::Shared, "mail"});
    waitAndPress("Invite");
    waitUntil("the server counts it", [&] { return server.count<SendAppInviteCommand>() == 1; });
    EXPECT_THAT(device().shareSheet.calls().back(), testing::HasSubstr(currentUser()->referralUserData->code));
}

TEST_F(SocialScreenTest, RequestsStayOnTopInEveryOrderAndAreAnswered) {
    const auto withCoins = [](int amount) { return [=](User& user) { user.globalProgress->virtualCoins = amount; }; };
    MatchPeer amy = person("amy", withCoins(900)), bea = person("Bea", withCoins(10)),
              cal = person("Cal", withCoins(50));
    MatchPeer asker = person("Kwame"), asked = person("Ilse");
    bootAlone();
    for (Peer* other : {&bea, &amy, &cal}) befriend(*other);
    asker.run<SendFriendRequestCommand>({player.id});
    await(service<FriendServiceApi>().sendFriendRequest(asked.id()));
    waitAndPress("Home");
    ASSERT_TRUE(waitToSee("New friends and requests!"));
    picture("new-friends-tooltip");
    openSocial();
    EXPECT_THAT(listedNames(), ElementsAre("Kwame", "Ilse", "Cal", "Bea", "amy"));
    EXPECT_TRUE(sees("Requests"));
    picture("friends");
    waitAndPress("Order");
    waitAndPress("Order");
    EXPECT_THAT(listedNames(), ElementsAre("Kwame", "Ilse", "amy", "Cal", "Bea"));
    waitAndPress("Direction");
    EXPECT_THAT(listedNames(), ElementsAre("Kwame", "Ilse", "Bea", "Cal", "amy"));

    server.refuseNext<AcceptFriendRequestCommand>("FRIEND_LIST_FULL");
    waitAndPress("Accept");
    ASSERT_TRUE(waitToSee("Not accepted"));
    waitAndPress("OK");
    waitAndPress("Accept");
    waitAndPress("Cancel");
    EXPECT_THAT(listedNames(), ElementsAre("Bea", "Cal", "Kwame", "amy"));
    EXPECT_TRUE(sees("4 / 50"));
    EXPECT_FALSE(sees("Requests"));

    asked.run<SendFriendRequestCommand>({player.id});
    waitAndPress("Decline");
    ASSERT_TRUE(waitToSee("Decline the friend request from Ilse?"));
    pictureAfter(1, "decline-or-block");
    waitAndPress("Block");
    EXPECT_TRUE(waitUntilGone("Ilse"));
    EXPECT_EQ(asked.refusalOf<SendFriendRequestCommand>({player.id}), "NOT_TAKING_REQUESTS");
}

TEST_F(SocialScreenTest, AFriendIsSeenComingOnlineAndCanBeRemoved) {
    MatchPeer bea = person("Bea");
    bootAlone();
    befriend(bea);
    ASSERT_TRUE(waitToSee("Bea is online"));
    pictureAfter(0.5f, "friend-online");
    openSocial();
    bea.cut();
    ASSERT_TRUE(waitToSee("Less than"));
    waitAndPress("Challenge");
    ASSERT_TRUE(waitToSee("Bea isn’t online"));
    waitAndPress("No");
    waitAndPress("Remove");
    waitAndPress("Block");
    ASSERT_TRUE(waitToSee("No friends yet"));
    picture("friends-empty");
    bea.resume();
    EXPECT_EQ(bea.refusalOf<SendFriendRequestCommand>({player.id}), "NOT_TAKING_REQUESTS");
}

TEST_F(SocialScreenTest, GiftsAreAcceptedTogetherAndFirstOnesGoToThoseChosen) {
    boot("veteran");
    EXPECT_EQ(socialBadge(), 7) << "four gifts, two pieces of news and the day's reward";
    const std::int64_t before = coins();
    service<DeepLinkingServiceApi>().setDeepLinkDescriptionFromString("corvane://gifts");
    ASSERT_TRUE(waitToSee("Gifts: 4"));
    pictureAfter(1, "gifts");
    waitAndPress("Accept all");
    tryPress("Accept all");
    ASSERT_TRUE(waitToSee("No gifts just now"));
    EXPECT_EQ(coins(), before + 4 * server.catalogue().fees(0.1, 12));
    EXPECT_EQ(server.count<AcceptAndSendGiftsCommand>(), 1);

    waitAndPress("Send gifts");
    InputField& search = *waitForView(TemplatePaths::FriendSelectorModal).getComponentInChildren<InputField>();
    search.setText("no such name");
    EXPECT_TRUE(waitToSee("None of your friends has that name."));
    const std::string firstId = service<FriendServiceApi>().getFriendUserIds().at(0);
    search.setText(toUpper(server.catalogue().population().find(firstId)->name.substr(1)));
    waitAndPress("Select all");
    search.setText("");
    pictureAfter(1, "gifts-chosen");
    waitAndPress("Send");
    headless.run(1);
    const auto sentTo = server.user(player.id).giftUserData->sentInitialGiftUserIds;
    EXPECT_EQ(Names(sentTo.begin(), sentTo.end()), Names{firstId});
    pressBack();
    waitAndPress("Back");
    waitForView(TemplatePaths::MainMenuScreen);
    EXPECT_EQ(socialBadge(), 3);
}

TEST_F(SocialScreenTest, WhileFriendsAreLockedTheScreenShowsMessages) {
    boot("beginner");
    openSocial();
    EXPECT_TRUE(waitToSee("Welcome to Corvane"));
    waitAndPress("Friends");
    waitForView(TemplatePaths::CueSchoolFeatureLocked);
    pressBack();
    settle();
    EXPECT_TRUE(sees("Welcome to Corvane"));
}

// It knows nobody called "gone", and gives the others names that no server should.
GetSocialUserInfoResult oddInfos(server::Transaction& tx, const GetSocialUserInfoParams& asked) {
    const Names odd = {"<size=300><sprite=1>zz", std::string(10'000, 'z'), "zz\u202Eabc\u200F", "zz\xFF\xC3(",
                       "zz\n\n\nz"};
    GetSocialUserInfoResult result;
    for (const std::string& id : asked.userIds) {
        if (id == "gone") continue;
        const auto info = result.socialUsers[id] = std::make_shared<SocialUserInfo>(server::socialInfoOf(tx, id));
        if (id.starts_with("odd")) info->name = odd.at(id.back() - '0');
    }
    return result;
}

TEST_F(SocialScreenTest, ALongListShowsAllWhoCanBeFetchedAndTheirNamesAsText) {
    server.moreRoutes = [](server::Routes& routes) { routes.command<GetSocialUserInfoCommand>(oddInfos); };
    server.restart();
    makePlayer("veteran");
    server.transact([&](server::Transaction& tx) {
        FriendData& data = tx.open<server::FriendList>(player.id).data = {};
        for (const char* id : {"gone", "odd0", "odd1", "odd2", "odd3", "odd4"}) data.friends[id];
        for (int n = 0; data.friends.size() < 200; ++n)
            data.friends[tx.catalogue().population().idsOfTour(1 + n % 4).at(n)];
    });
    startClient();
    waitForFirstScreen();
    headless.run(5);
    press("Social");
    frames(6);
    const UIView& screen = *findView(TemplatePaths::SocialScreen);
    EXPECT_EQ(screen.getComponentInChildren<ListViewController>()->data().size(), 200u)
        << "the heading and all friends within 100 ms";
    EXPECT_EQ(listedNames().size(), 199u);
    EXPECT_LT(screen.object().getComponentsInChildren<SocialFriendViewItem>(true).size(), 20u);
    waitAndPress("Direction");
    headless.run(1);
    EXPECT_TRUE(sees("<size=300>"));
    waitAndPress("Direction");
    pictureAfter(1, "friends-odd-names");
}

}  // namespace
