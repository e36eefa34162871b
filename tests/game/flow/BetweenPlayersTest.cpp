// The ways by which one player reaches another, who has the whole client open: however often somebody goes one, nothing
// piles up in what is stored for him.
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/features/rewards/api/AcceptAndSendGiftsCommand.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeManager.h"
#include "tests/support/GameTest.h"
#include "tests/support/MatchPeer.h"

namespace {

class BetweenPlayersTest : public GameTest {
protected:
    using Way = std::function<void(MatchPeer& stranger)>;
    static constexpr float secondsToHear = 0.6f;  // a list of friends is pushed twice a second

    static void unlockAll(User& user) { user.cueSchool->enabled = false; }
    MatchPeer stranger() { return MatchPeer(server.peer(unlockAll)); }
    static void befriend(Peer& other) {
        other.run<ConsumeFriendReferralCodeCommand>({currentUser()->referralUserData->code});
    }
    void challenge(MatchPeer& other) {
        befriend(other);
        other.joinLobby(other.run<InitiateFriendMatchCommand>({"eightball-1", player.id, {}}).userLobbyId);
    }
    void sitDownWithFounder() {
        challenge(founder);
        waitForView(TemplatePaths::FriendChallengeModal);
        waitAndPress("Accept");
        waitAndPress("10 \uFFFC");
        waitUntil("the match is made", [&] { return founder.response() == "match"; });
        founder.sitDown();
        waitUntil("the table", [] { return GameModeManager::getCurrentGameMode() != nullptr; }, 3600);
        settle(1800);
    }
    void leave(Peer& other) {
        other.run<CancelFriendRequestCommand>({player.id});
        other.run<RemoveFriendCommand>({player.id, false});
        other.run<LeaveGuildCommand>({club});
    }

    // His record with the settings, and each other document of his, by its kind. Digits don't count: times and balances
    // differ in length.
    std::map<std::string, std::size_t> sizes() {
        std::map<std::string, std::size_t> sizes;
        server.transact([&](server::Transaction& tx) {
            const std::string_view id = player.id;
            for (const auto& row : tx.database().rows("SELECT kind, json FROM documents WHERE id = ?", {id}))
                sizes[row.text(0)] = std::ranges::count_if(row.text(1), [](char sign) {
                    return std::string_view("0123456789.-").find(sign) == std::string_view::npos;
                });
        });
        return sizes;
    }
    void expectNoGrowth(const std::string& name, const Way& way) {
        const auto before = sizes();
        for (const int times : {5, 50}) {
            for (int time = 0; time < times; ++time) {
                MatchPeer other = stranger();
                way(other);
                headless.run(secondsToHear);
                leave(other);
            }
            headless.run(2 * secondsToHear);
            EXPECT_EQ(sizes(), before) << name << ", " << times << " times";
        }
    }

    MatchPeer founder = stranger();
    const std::string club =
        founder.run<CreateGuildCommand>({{"Night Owls", "", "Global", GuildSettings::GuildJoinMode::PUBLIC, 1, {}, ""}})
            .guildId;
};

TEST_F(BetweenPlayersTest, NothingThatOthersDoPilesUp) {
    boot("beginner", unlockAll);
    await(service<GuildServiceApi>().joinGuild(club));
    befriend(founder);
    headless.run(15);  // what he is shown at first is marked as seen
    const std::string chat = founder.run<GetGuildInfoCommand>({club}).guildInfo->chatChannelId;

    const std::pair<const char*, Way> ways[] = {
        {"friend request", [&](MatchPeer& other) { other.run<SendFriendRequestCommand>({player.id}); }},
        {"friend code", [&](MatchPeer& other) { befriend(other); }},
        {"gift", [&](MatchPeer& other) { befriend(other), other.run<AcceptAndSendGiftsCommand>({true, {player.id}}); }},
        {"challenge", [&](MatchPeer& other) { challenge(other); }},
        {"presence", [&](MatchPeer& other) { befriend(other), other.cut(), other.resume(); }},
        {"club", [&](MatchPeer& other) { other.run<JoinGuildCommand>({club}); }},
        {"chat",
         [&](MatchPeer& other) {
             other.run<JoinGuildCommand>({club});
             other.run<SendChatMessageCommand>({chat, ChatMessage("Play tonight?").payload});
         }},
    };
    for (const auto& [name, way] : ways) expectNoGrowth(name, way);

    sitDownWithFounder();
    expectNoGrowth("match", [&](MatchPeer&) {
        founder.cut(), founder.resume();
        founder.act(founder.action<H2HUserStartAimAction>());
    });
}

}  // namespace
