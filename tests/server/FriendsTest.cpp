/*
 * Plays through requests, friendships, blocks, presence, gifts, referrals, pictures, badges and
 * daily messages by sending the commands of a client. The fixture holds two new players, ann and
 * bob, on one server; results are read from replies, from messages pushed to a peer or from the
 * stored friend list. server.run() moves the time forward, which is how tests wait for hours.
 * Pushed messages gather at a peer, so tests clear them before the step they watch.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/AddFlaggedContentCommand.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/FriendTopic.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/news/api/MessagingCommands.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/features/rewards/api/PromoCodeCommands.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/Store.h"
#include "game/online/models/UserSummary.h"
#include "server/catalogue/Population.h"
#include "server/features/Friends.h"
#include "tests/support/MatchPeer.h"

namespace {

using testing::ElementsAre;

class FriendsTest : public testing::Test {
protected:
    // Returns a copy, so it shows the list as it was at the call; call it again after a change.
    FriendData listOf(const Peer& peer) {
        FriendData data;
        server.transact([&](server::Transaction& tx) { data = tx.open<server::FriendList>(peer.id()).data; });
        return data;
    }
    static std::string codeOf(const Peer& peer) { return peer.login.user->referralUserData->code; }
    // Uses the other one's referral code, which makes both friends at once, without a request to
    // accept.
    static void befriend(Peer& peer, const Peer& other) {
        ASSERT_EQ(peer.refusalOf<ConsumeFriendReferralCodeCommand>({codeOf(other)}), "");
    }
    // The code of the refusal, or "".
    static std::string gift(Peer& from, const std::string& toId, bool isFirst) {
        // A refused gift doesn't refuse the command: the error stands in the result of that
        // receiver. With isFirst the gift is sent unasked, without it one that came is accepted
        // and returned.
        const GiftResultNode result = from.run<AcceptAndSendGiftsCommand>({isFirst, {toId}}).giftResults.at(toId);
        return result.exception ? result.exception->errorCode : "";
    }
    // Lists, in the order of arrival, whether he was shown as connected; messages that don't
    // mention him are skipped.
    static std::vector<bool> presenceSeenBy(Peer& peer, const std::string& id) {
        std::vector<bool> seen;
        for (const auto& message : peer.take<FriendPresenceUpdatedMessage>())
            if (const auto* info = message->updatedPresenceInfo.find(id)) seen.push_back(info->connected);
        return seen;
    }
    std::int64_t coins(const Peer& peer) { return server.user(peer.id()).globalProgress->virtualCoins; }

    TestServer server;
    MatchPeer ann{server.peer()}, bob{server.peer()};
};

TEST_F(FriendsTest, OfARestlessStrangerOneHearsTwiceASecondAndOnceWhenOneWasAway) {
    // Asks and cancels ten times a second and ends with a request that stands, so the last list
    // must show one.
    const auto changeFor = [&](double seconds) {
        for (double time = 0; time < seconds; time += 0.1) {
            ann.run<SendFriendRequestCommand>({bob.id()});
            ann.run<CancelFriendRequestCommand>({bob.id()});
            server.run(0.1);
        }
        ann.run<SendFriendRequestCommand>({bob.id()});
    };
    const auto requestsIn = [&](const FriendDataUpdatedMessage& message) {
        return message.updatedFriendData->receivedFriendRequestMessages().size();
    };
    server.run(1);
    bob.received().clear();
    ann.run<SendFriendRequestCommand>({bob.id()});
    EXPECT_EQ(bob.take<FriendDataUpdatedMessage>().size(), 1) << "the first at once";
    changeFor(5);
    // Longer than the half second between two messages, so that the last change gets out as well.
    server.run(0.6);
    const auto lists = bob.take<FriendDataUpdatedMessage>();
    // The 5.6 seconds allow two messages a second, which makes 11 at most, for about a hundred
    // changes.
    EXPECT_LE(lists.size(), 11);
    EXPECT_EQ(requestsIn(*lists.back()), 1) << "as it is now";

    bob.cut();
    ann.run<CancelFriendRequestCommand>({bob.id()});
    changeFor(5);
    // Cancels the request that changeFor() left standing, so the one list he gets on his return
    // must be empty.
    ann.run<CancelFriendRequestCommand>({bob.id()});
    ASSERT_EQ(bob.resume(), SessionStatus::RESUMED);
    server.run(0.1);
    const auto missed = bob.take<FriendDataUpdatedMessage>();
    ASSERT_EQ(missed.size(), 1);
    EXPECT_EQ(requestsIn(*missed[0]), 0);
}

TEST_F(FriendsTest, ARequestIsAcceptedOnlyByWhoGotItAndABlockKeepsTheNextAway) {
    ann.run<SendFriendRequestCommand>({bob.id()});
    EXPECT_EQ(ann.refusalOf<AcceptFriendRequestCommand>({bob.id()}), "NO_SUCH_REQUEST");
    ann.run<CancelFriendRequestCommand>({bob.id()});
    EXPECT_EQ(bob.refusalOf<AcceptFriendRequestCommand>({ann.id()}), "NO_SUCH_REQUEST");

    ann.run<SendFriendRequestCommand>({bob.id()});
    // The true also blocks her, and from then on neither a request nor his referral code helps
    // her.
    bob.run<DeclineFriendRequestCommand>({ann.id(), true});
    EXPECT_TRUE(listOf(ann).messages.empty());
    EXPECT_EQ(ann.refusalOf<SendFriendRequestCommand>({bob.id()}), "NOT_TAKING_REQUESTS");
    EXPECT_EQ(ann.refusalOf<ConsumeFriendReferralCodeCommand>({codeOf(bob)}), "INVALID_REFERRAL_CODE");

    // Asking her himself lifts his block, and her request in return makes them friends with no
    // need to accept.
    bob.run<SendFriendRequestCommand>({ann.id()});
    ann.run<SendFriendRequestCommand>({bob.id()});
    EXPECT_TRUE(listOf(ann).isFriend(bob.id()) && listOf(bob).isFriend(ann.id()) && !listOf(bob).isBlocked(ann.id()));
    // Deleting an account must also take it out of the lists of its friends.
    server.transact([&](server::Transaction& tx) { tx.deleteUser(bob.id()); });
    EXPECT_TRUE(listOf(ann).friends.empty());
}

TEST_F(FriendsTest, TheOldestRequestMakesRoomForTheNext) {
    std::vector<Peer> guests;
    // Fills the list of requests to its limit, so that bob's is one too many and pushes out that
    // of the first guest.
    for (int n = 0; n < server.catalogue().global().friendConfig.maxFriendRequests; ++n)
        guests.emplace_back(server.peer()).run<SendFriendRequestCommand>({ann.id()});
    EXPECT_EQ(bob.refusalOf<SendFriendRequestCommand>({ann.id()}), "");
    EXPECT_EQ(ann.refusalOf<AcceptFriendRequestCommand>({bob.id()}), "");
    EXPECT_EQ(ann.refusalOf<AcceptFriendRequestCommand>({guests.front().id()}), "NO_SUCH_REQUEST");
}

TEST_F(FriendsTest, NobodyGetsMoreFriendsThanTheLimit) {
    // Writes the friends straight into the list. Their ids are plain numbers with no player behind
    // them, as only the count matters.
    server.transact([&](server::Transaction& tx) {
        for (int n = 0; n < tx.catalogue().global().friendConfig.maxFriends; ++n)
            tx.open<server::FriendList>(ann.id()).data.friends[std::to_string(n)];
    });
    // The code tells whose list is full: MAX_FRIENDS_REACHED means one's own, FRIEND_LIST_FULL in
    // the next line the other one's.
    EXPECT_EQ(ann.refusalOf<ConsumeFriendReferralCodeCommand>({codeOf(bob)}), "MAX_FRIENDS_REACHED");
    EXPECT_EQ(bob.refusalOf<ConsumeFriendReferralCodeCommand>({codeOf(ann)}), "FRIEND_LIST_FULL");
    bob.run<SendFriendRequestCommand>({ann.id()});
    EXPECT_EQ(ann.refusalOf<AcceptFriendRequestCommand>({bob.id()}), "MAX_FRIENDS_REACHED");
}

TEST_F(FriendsTest, FriendsSeeEachOtherComeAndGoUnlessHeHides) {
    befriend(ann, bob);
    bob.cut();
    server.run(1);
    bob.resume();
    ClientSettings hidden;
    hidden.showOnlineStatus = false;
    bob.run<UpdateClientSettingsCommand>({hidden});
    bob.restart();
    // Befriended, cut, resumed and hidden give four messages. The restart adds none, since he is
    // hidden by then.
    EXPECT_THAT(presenceSeenBy(ann, bob.id()), ElementsAre(true, false, true, false));
}

TEST_F(FriendsTest, WhoWasCutHearsOnceHowHisFriendsStand) {
    befriend(ann, bob);
    ann.received().clear();
    ann.cut();
    // Three blinks and a last cut are seven changes, of which she must hear only the final state.
    for (int blink = 0; blink < 3; ++blink) bob.cut(), bob.resume();
    bob.cut();
    ASSERT_EQ(ann.resume(), SessionStatus::RESUMED);
    EXPECT_THAT(presenceSeenBy(ann, bob.id()), ElementsAre(false));
}

TEST_F(FriendsTest, ComputerPlayersAnswerRequestsComeAndGoAndReturnGifts) {
    const auto& ids = server.catalogue().population().idsOfTour(1);
    for (int n = 0; n < 20; ++n) ann.run<SendFriendRequestCommand>({ids[n]});
    // Twenty requests may be open at once, so the 21st is refused until some are answered.
    EXPECT_EQ(ann.refusalOf<SendFriendRequestCommand>({ids[20]}), "MAX_FRIEND_REQUESTS_REACHED");
    // After 4 seconds nobody has accepted yet; after 31 all have answered, and at least 8 of the
    // 20 with yes.
    server.run(4);
    EXPECT_TRUE(listOf(ann).friends.empty());
    server.run(27);
    EXPECT_TRUE(listOf(ann).messages.empty());
    ASSERT_GE(listOf(ann).friends.size(), 8u);

    const std::string id = listOf(ann).friends.begin()->first;
    EXPECT_EQ(gift(ann, id, true), "");
    EXPECT_EQ(gift(ann, id, false), "GIFT_NOT_READY");
    // Two minutes are enough for the computer player to send a gift back, which she can then
    // accept.
    server.run(120);
    EXPECT_EQ(gift(ann, id, false), "");

    ann.received().clear();
    server.run(1200);
    EXPECT_FALSE(ann.take<FriendPresenceUpdatedMessage>().empty());
}

TEST_F(FriendsTest, EveryFifthComputerOpponentAsksToBeHisFriend) {
    MatchPeer carl{server.peer([](User& user) { user.cueSchool->enabled = false; })};
    std::vector<std::size_t> requests;
    for (int match = 1; match <= 10; ++match) {
        carl.join();
        // Nobody else is waiting, so after 15 seconds he has a computer player as his opponent.
        server.run(15);
        ASSERT_EQ(carl.response(), "match");
        carl.act(carl.action<UserForfeitMatchAction>());
        requests.push_back(listOf(carl).messages.size());
    }
    // A request comes after the 5th and the 10th match. The first is still unanswered then, so the
    // count goes up to 2.
    EXPECT_THAT(requests, ElementsAre(0, 0, 0, 0, 1, 1, 1, 1, 1, 2));
    const std::string asker = listOf(carl).messages.front()->userId;
    EXPECT_EQ(carl.refusalOf<AcceptFriendRequestCommand>({asker}), "");
    EXPECT_TRUE(listOf(carl).isFriend(asker));
}

TEST_F(FriendsTest, AGiftIsPaidOnceAndComesBackEveryFourHours) {
    EXPECT_EQ(gift(ann, bob.id(), true), "NOT_FRIENDS");
    befriend(ann, bob);
    const std::int64_t before = coins(bob);
    EXPECT_EQ(gift(ann, bob.id(), true), "");
    EXPECT_EQ(gift(ann, bob.id(), true), "GIFT_ALREADY_SENT");
    EXPECT_EQ(gift(bob, ann.id(), false), "");
    EXPECT_EQ(gift(bob, ann.id(), false), "NO_GIFT");
    // Four calls went by, but he is paid once, the 5 coins of the gift he accepted.
    EXPECT_EQ(coins(bob), before + 5);
    EXPECT_EQ(gift(ann, bob.id(), false), "");
    // His last gift to her went out when he accepted the first one, so four hours, 4 * 3600
    // seconds, have to pass before the next.
    EXPECT_EQ(gift(bob, ann.id(), false), "GIFT_NOT_READY");
    server.run(4 * 3600);
    EXPECT_EQ(gift(bob, ann.id(), false), "");
}

TEST_F(FriendsTest, TheSixthGiftWaitsAlsoForThoseWhoBecomeFriendsAnew) {
    // Each round makes them friends again and parts them at the end. If parting wiped out the
    // count of gifts, the sixth would go through at once.
    for (int round = 1; round <= 6; ++round) {
        befriend(ann, bob);
        EXPECT_EQ(gift(ann, bob.id(), true), "");
        EXPECT_EQ(gift(bob, ann.id(), false), round <= 5 ? "" : "GIFT_NOT_READY") << round;
        ann.run<RemoveFriendCommand>({bob.id(), false});
    }
}

TEST_F(FriendsTest, WhoBringsANewcomerIsRewardedOnceWhenThatOneHasHisTrophies) {
    EXPECT_TRUE(bob.run<RedeemPromoCodeCommand>({codeOf(ann)}).referralCodeResult);
    // The second attempt isn't refused as a command; the error is part of its reply.
    EXPECT_TRUE(bob.run<RedeemPromoCodeCommand>({codeOf(ann)}).referralCodeError);
    // Sets bob's trophies directly and lets him finish a match, after which the server looks at
    // them. Returns how many rewards wait for ann: none at 10 trophies, one at 30, and still one
    // when he plays again.
    const auto grantsAfterAMatch = [&](int trophies) {
        server.edit(bob.id(), [&](User& user) {
            user.h2hUserData->getTour(TourType::eightball).getTourEntry(1).trophies = trophies;
        });
        bob.join();
        server.run(15);
        EXPECT_EQ(bob.response(), "match");
        bob.act(bob.action<UserForfeitMatchAction>());
        return server.user(ann.id()).rewards->rewardsToClaim.size();
    };
    EXPECT_EQ(grantsAfterAMatch(10), 0u);
    EXPECT_EQ(grantsAfterAMatch(30), 1u);
    EXPECT_EQ(grantsAfterAMatch(30), 1u);
}

TEST_F(FriendsTest, PicturesAndReportsAreChecked) {
    const auto png = [](char widthHigh) {
        // Builds the start of a PNG: signature, length and name of the IHDR chunk, then width and
        // height with the high byte first. widthHigh is the third byte of the width, so 1 makes
        // 256 by 256 and 100 makes 25600 by 256. The lengths 18 and 5 are needed because the text
        // contains zero bytes.
        const std::string header =
            std::string("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0", 18) + widthHigh + std::string("\0\0\0\1\0", 5);
        return Bytes(header.begin(), header.end());
    };
    EXPECT_EQ(ann.refusalOf<UpdateUserProfileImageCommand>({png(1), {}}), "");
    EXPECT_EQ(ann.refusalOf<UpdateUserProfileImageCommand>({png(100), {}}), "INVALID_IMAGE");
    EXPECT_EQ(ann.refusalOf<UpdateUserProfileImageCommand>({Bytes(40, 'x'), {}}), "INVALID_IMAGE");
    EXPECT_EQ(ann.refusalOf<AddFlaggedContentCommand>({{"nobody", {ReportedArea::CHAT}, "", {}}}), "UNKNOWN_USER");
}

TEST_F(FriendsTest, BadgesFollowFromWhatHeHasDone) {
    const TestUser old = server.makeUser([&](User& user) {
        // 800 days are more than two years (730) and less than three, so he gets the badges for
        // one and for two.
        user.dateJoined = server.now() - Duration::fromDays(800);
        // A thousand wins earn the badge for 500 as well, and playing on tour 4 earns the one for
        // reaching it.
        user.h2hUserData->getTour(TourType::fastbreak).getTourEntry(4).wins = 1000;
        user.leagueUserData->maxDivisionIdReached = 7;
    });
    using enum AchievementBadgeType;
    EXPECT_THAT(ann.run<UserSummaryCommand>({{old.id}}).userSummaries.at(old.id)->achievementBadges,
                ElementsAre(playedgamefor1year, playedgamefor2years, _500H2HWins_Fastbreak, _1000H2HWins_Fastbreak,
                            fastBreakReachedTour4, reachedVeteranDivision));
}

TEST(NewsOfTheServer, OneMessageOfTheDayASittingAndTheDaysGiftOnce) {
    TestServer server;
    server.settings.interruptsPlayers = true;
    server.restart();
    Peer player = server.peer({}, "veteran");
    // Keeps the last update between calls, since no new one may have come. One must have arrived
    // before the first call, as idsWhere() reads it unchecked.
    std::shared_ptr<MessagesUpdatedMessage> latest;
    const auto idsWhere = [&](const auto& isWanted) {
        for (const auto& message : player.take<MessagesUpdatedMessage>()) latest = message;
        std::vector<std::string> ids;
        for (const auto& [id, message] : latest->updatedMessages)
            if (isWanted(*message)) ids.push_back(id);
        return ids;
    };
    const auto announced = [&] { return idsWhere([](const MessageItem& item) { return !item.channels.empty(); }); };
    const auto gifts = [&] { return idsWhere([](const MessageItem& item) { return item.as<RewardMessageItem>(); }); };

    // With the whole chain bought, the offer has nothing left to announce, which the check for
    // "endless" relies on.
    server.edit(player.id(), [](User& user) {  // he has bought all of today's chain of offers
        auto& chain = user.store->endlessOffers.activeEntries.at(0);
        chain.itemsPurchased = chain.storeItemIds;
    });
    std::set<std::string> seen;
    // Each sitting shows one message; marking it leaves none until he logs in again, and the loop
    // ends when a login brings nothing.
    while (!announced().empty()) {
        ASSERT_EQ(announced().size(), 1u);
        // A message that came twice would keep the loop going forever, so it ends the test here.
        ASSERT_TRUE(seen.insert(announced()[0]).second);
        player.run<UpdateMessagingStateCommand>({announced()});
        EXPECT_TRUE(announced().empty());
        player.restart();
    }
    EXPECT_TRUE(seen.contains("nineBall"));
    EXPECT_FALSE(std::ranges::any_of(seen, [](const std::string& id) { return id.starts_with("endless"); }));

    const std::string today = gifts().at(0);
    const auto claim = [&] {
        return player.run<ClaimRewardMessageItemCommand>({today}).grantRewardsResponse.rewardedItems;
    };
    // The gift is worth half the fee of tour 12. A second claim is answered with an empty list and
    // pays nothing.
    EXPECT_EQ(claim().at(0).virtualCoins, server.catalogue().fees(0.5, 12));
    EXPECT_TRUE(claim().empty());
    EXPECT_TRUE(gifts().empty());
    // A day later there is one new gift, not the old one beside it.
    server.run(24 * 3600);
    EXPECT_EQ(gifts().size(), 1u);
}

}  // namespace
