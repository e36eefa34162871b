/*
 * Plays the club's screens from end to end: the player presses buttons in a booted game, while
 * peers act on the same test server through commands. What a peer does must reach the open screens
 * by itself, and what the player does is checked both on the screen and in the server's data. The
 * fixture's helpers press, wait for the view and let it settle, so that the next step does not
 * meet a half-open screen. Refusals and delays are set on the server just before the step they are
 * meant for.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "game/features/chat/api/ChatCommands.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/cueschool/api/CueSchoolUserData.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/guilds/api/GuildLoadData.h"
#include "game/features/guilds/api/GuildServiceApi.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/features/rewards/api/ClaimGlobalRewardGrantsCommand.h"
#include "game/features/rewards/api/RewardServiceApi.h"
#include "game/features/rewards/api/TemplatePaths.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/User.h"
#include "server/core/Routes.h"
#include "server/features/Rewards.h"
#include "tests/support/GameTest.h"
#include "tests/support/TextFit.h"

namespace {

namespace Paths = TemplatePaths;
using JoinMode = GuildSettings::GuildJoinMode;

class ClubScreensTest : public GameTest {
protected:
    static void openClubs(User& user) { user.cueSchool->enabled = false; }
    // Returns once the club screen is there; anything that the screen should find on opening has
    // to be on the server before this call.
    void bootToClubs(const std::string& preset = "beginner") {
        boot(preset, openClubs);
        press("Club");
        waitForView(Paths::GuildScreen);
    }
    Peer person(const std::string& name) {
        return server.peer([&](User& user) {
            openClubs(user);
            user.username = name;
        });
    }
    // Founds the club by command, without the form. The searches in the tests look for parts of
    // the name given here, so a change to it breaks them.
    static std::string found(Peer& founder, JoinMode mode) {
        return founder.run<CreateGuildCommand>({{"Night Owls", "We play late.", "GBR", mode, 1, {}, "crest.3"}})
            .guildId;
    }
    // Reads the server's record and not the game's own copy; an empty text means that he is in no
    // club.
    std::string ownClub() { return server.user(player.id).guildUserData->activeGuild.value_or(""); }
    // Pays the points as a reward directly on the server, so no game has to be played for them.
    void earn(int points) {
        server.transact([&](server::Transaction& tx) {
            RewardItem item;
            item.guildPoints = points;
            server::pay(tx, tx.user(player.id), item);
        });
    }
    // The clock jumps first and the game reloads afterwards, so it starts up with the season
    // already over.
    void endSeason() {
        server.jump(Duration::fromDays(3));
        reload();
    }

    // Counts 60 frames to the second and drops a fraction of a frame: 1.5 gives 90.
    void wait(float time) { frames(static_cast<int>(time * 60)); }
    // Time passes here only when pictures or text checks are wanted. A test must not lean on this
    // call as a pause, since an ordinary run skips it.
    void look(const char* name) {
        if (wantsPictures() || TextFit::isWanted()) wait(1.5f), picture(name);
    }
    // The End key puts the cursor behind what is already there, so the text is added and not
    // replaced: "Harbour" followed by " Chalkers" makes "Harbour Chalkers".
    void write(const char* field, const std::string& text) {
        waitAndPress(field);
        wait(0.1f);
        hit(Key::End);
        type(text);
        hit(Key::Enter);
    }
    // Press and release get frames of their own, so the game can see the key go down before it
    // comes up.
    void hit(Key key) {
        gameInput().press(key);
        frames();
        gameInput().release(key);
        frames();
    }
    void openWith(const char* button, const char* path) {
        waitAndPress(button);
        waitForView(path);
        settle();
    }
    // Waits for the view to be gone, which also proves that the button's work was accepted; a form
    // that stays open after a refusal fails here.
    void closeWith(const char* button, const char* path) {
        waitAndPress(button);
        waitUntil("it has closed", [&] { return !findView(path); });
        settle();
    }
    // Settles before the key as well as after it, so that the key goes to the screen that has come
    // to rest.
    void back() {
        settle();
        pressBack();
        settle();
    }
    // The view must be open and must hold the button at this path, because neither lookup is
    // checked before it is used.
    bool isEnabled(const char* path, const char* button) {
        return findView(path)->object().findChild(button)->getComponent<Button>()->interactable();
    }
    bool canCreate() { return isEnabled(Paths::GuildSettings, "Frame/Buttons/Create"); }
    // An ASSERT inside a helper ends only the helper. The calling test goes on after a failure
    // here, and its next steps may then fail too.
    void celebrate(const char* headline) {
        waitForView(Paths::GuildCelebration);
        EXPECT_TRUE(sees(headline));
        closeWith("Continue", Paths::GuildCelebration);
        ASSERT_TRUE(waitToSee("See the standings"));
    }
};

// The tags in the name and later in the chat line must appear as typed; if they were taken for
// markup, the texts that the test waits for would not be found.
TEST_F(ClubScreensTest, HeFoundsAClubAndASecondPlayerAppliesChatsIsPromotedAndLeaves) {
    bootToClubs();
    ASSERT_TRUE(waitToSee("/25"));
    look("club-join");
    openWith("Create a club", Paths::GuildSettings);
    write("NameField", "Night Owls");
    ASSERT_TRUE(waitToSee("This name is free"));
    openWith("Logo", Paths::GuildAvatarUpload);
    press("crest.5");
    look("club-crests");
    closeWith("Save", Paths::GuildAvatarUpload);
    openWith("Location", Paths::GuildLocationSelect);
    press("Europe");
    closeWith("Save", Paths::GuildLocationSelect);
    press("JoinMode");
    waitAndPress("On request");
    look("club-form");
    waitAndPress("Create");
    celebrate("Your club is open");
    EXPECT_EQ(server.user(player.id).globalProgress->premium, 15);

    Peer nia = person("Nia <b>W");
    const std::string id = ownClub();
    // Asked as the second player, so it shows what others get to see of the new club and not what
    // the founder's game remembers.
    const GuildInfo club = *nia.run<GetGuildInfoCommand>({id}).guildInfo;
    EXPECT_TRUE(club.location == "Europe" && club.logo.ends_with("crest_5.png"));
    // An empty refusal means that the server accepted the command.
    ASSERT_EQ(nia.refusalOf<SubmitGuildApplicationCommand>({id}), "");
    const Object& badge = *find("Hub").findChild("Banner/Actions/Messages/Badge");
    // Nothing is pressed or reloaded between the request and the badge, so the news has to come
    // from the server.
    waitUntil("the badge counts the request", [&] { return badge.isActive(); });
    openWith("Messages", Paths::GuildMessages);
    write("Write a message", "Two battles tonight, please.");
    ASSERT_TRUE(waitToSee("Two battles tonight"));
    ASSERT_TRUE(waitToSee("Nia <b>W"));
    look("club-messages");
    // Only the next command is refused. The first Accept ends in a message, and the request must
    // stay in the list for the second Accept to go through.
    server.refuseNext<ResolveGuildApplicationCommand>("GUILD_FULL");
    waitAndPress("Accept");
    waitAndPress("OK");
    waitAndPress("Accept");
    ASSERT_TRUE(waitUntilGone("would like to join"));
    back();
    EXPECT_TRUE(waitToSee("2/25"));

    waitAndPress("Chat");
    nia.run<SendChatMessageCommand>(
        {club.chatChannelId, ChatMessage("Hello <size=900>all! Thanks for having me, I am glad to be here.").payload});
    EXPECT_TRUE(waitToSee("Hello <size=900>all!"));
    waitAndPress("Write to your club");
    frames();
    type("Welcome, Nia!");
    tryPress("Send");
    EXPECT_TRUE(waitToSee("Welcome, Nia!"));
    EXPECT_TRUE(waitUntilGone("Just now", 7260));

    // The modal is opened directly with both roles in its load data, so these must agree with what
    // the server holds at this point.
    openModal(Paths::GuildMemberSettings,
              GuildMemberSettingsLoadData{{nia.id(), GuildRole::MEMBER}, {player.id, GuildRole::PRESIDENT}});
    press("Captain");
    // After the refusal the role is not chosen again: the modal has to stay open and keep Captain
    // selected for the second Confirm.
    server.refuseNext<UpdateGuildMemberRoleCommand>("PERMISSION_DENIED");
    press("Confirm");
    ASSERT_TRUE(waitToSee("could not be saved"));
    waitAndPress("OK");
    closeWith("Confirm", Paths::GuildMemberSettings);
    EXPECT_TRUE(waitToSee("was promoted to Captain"));
    nia.run<LeaveGuildCommand>({id});
    EXPECT_TRUE(waitToSee("left the club"));
    EXPECT_TRUE(waitToSee("1/25"));
    look("club-chat");
}

// The member's profile stays open through removal, invitation and handover, so its options have to
// change with her standing in the club.
TEST_F(ClubScreensTest, FromAMembersProfileHePromotesRemovesInvitesAndHandsOver) {
    boot("beginner", openClubs);
    // The club is made through the game's own service before its screen is opened, which leaves
    // the founding form out of this test.
    const std::string id =
        await(service<GuildServiceApi>().createGuild({"Night Owls", "", "GBR", JoinMode::PUBLIC, 1, {}, "crest.3"}));
    Peer nia = person("Nia");
    nia.run<JoinGuildCommand>({id});
    // Asks the server anew through the other player, so the answer does not depend on what the
    // player's game has cached.
    const auto roleOf = [&](const std::string& userId) {
        return nia.run<GetGuildInfoCommand>({id}).guildInfo->getGuildMemberRole(userId);
    };
    const auto choose = [&](const char* option) {
        headless.run(1);  // the options follow the club
        waitAndPress("Options");
        look("member-options");
        waitAndPress(option);
    };
    // Stops after Confirm without waiting for the modal to close, because President brings up a
    // question first while Captain does not.
    const auto giveRole = [&](const char* role) {
        choose("Member settings");
        waitForView(Paths::GuildMemberSettings);
        waitAndPress(role);
        look("member-role");
        waitAndPress("Confirm");
    };
    openWith("Club", Paths::GuildScreen);
    openWith("Members", Paths::GuildSummary);
    openWith("Nia", Paths::UserProfileModal);
    ASSERT_TRUE(waitToSee("0%")) << "her share of the club's points";
    look("member-profile");

    giveRole("Captain");
    waitUntil("she is a captain", [&] { return !findView(Paths::GuildMemberSettings); });
    EXPECT_EQ(roleOf(nia.id()), GuildRole::CAPTAIN);
    back();
    EXPECT_TRUE(waitToSee("Captain"));

    openWith("Nia", Paths::UserProfileModal);
    choose("Remove from club");
    ASSERT_TRUE(waitToSee("Remove Nia from the club?"));
    look("member-remove");
    waitAndPress("Remove");
    EXPECT_TRUE(waitToSee("No club points"));
    // The server is asked too, since the changed profile alone would not prove that she is out.
    EXPECT_FALSE(server.user(nia.id()).hasActiveGuild());
    look("member-removed");

    choose("Invite to club");
    ASSERT_TRUE(waitToSee("Invitation sent!"));
    look("member-invited");
    // Accepts on her behalf; she has to be a member again before she can be made president.
    ASSERT_EQ(nia.refusalOf<ResolveGuildInvitationCommand>({id, true}), "");

    giveRole("President");
    ASSERT_TRUE(waitToSee("you become a captain"));
    look("member-hand-over");
    waitAndPress("Yes");
    waitUntil("he has handed over", [&] { return !findView(Paths::GuildMemberSettings); });
    // Both roles change in one step: the new president takes over and the old one becomes captain,
    // so the club has one president.
    EXPECT_EQ(roleOf(nia.id()), GuildRole::PRESIDENT);
    EXPECT_EQ(roleOf(player.id), GuildRole::CAPTAIN);
    openWith("Report", Paths::ReportUserModal);  // all that is left to him
}

// The club exists before the boot, and a lower-case part of its name is enough to find it.
TEST_F(ClubScreensTest, HeAppliesIsAcceptedAndLeaves) {
    Peer bea = person("Bea");
    const std::string id = found(bea, JoinMode::PRIVATE);
    bootToClubs();
    write("NameField", "owls");
    ASSERT_TRUE(waitToSee("Night Owls"));
    openWith("Night Owls", Paths::GuildSummary);
    waitAndPress("Ask to join");
    ASSERT_TRUE(waitToSee("Request sent"));
    waitAndPress("OK");
    // The button is still there after the first request; the second press must be answered with
    // the reason and not with another request.
    waitAndPress("Ask to join");
    ASSERT_TRUE(waitToSee("already asked"));

    // The player is accepted while he is still looking at the club's summary, and the celebration
    // opens without a press of his.
    bea.run<ResolveGuildApplicationCommand>({player.id, true});
    celebrate("Welcome to the club");
    waitAndPress("Settings");
    ASSERT_TRUE(waitToSee("Only the president"));
    waitAndPress("OK");
    openWith("Members", Paths::GuildSummary);
    // The first press asks and the second one, in the question, confirms.
    waitAndPress("Leave");
    ASSERT_TRUE(waitToSee("Leave the club?"));
    waitAndPress("Leave");
    ASSERT_TRUE(waitToSee("Join a club"));
    EXPECT_EQ(ownClub(), "");
}

TEST_F(ClubScreensTest, AnInvitationBringsHimInAndAKickOut) {
    Peer bea = person("Bea");
    const std::string club = found(bea, JoinMode::CLOSED);
    // Sends the whole settings with only the division changed. The club stays closed, so the
    // invitation remains the way in.
    const auto askForLeague = [&](int division) {
        bea.run<ModifyGuildSettingsCommand>({club, {"Night Owls", "", "GBR", JoinMode::CLOSED, division, {}, ""}});
    };
    bootToClubs();
    bea.run<InviteToGuildCommand>({player.id});
    openWith("Messages", Paths::GuildMessages);
    ASSERT_TRUE(waitToSee("Night Owls invites you"));
    look("club-invitation");
    // Raised after the invitation was sent, so the league is checked on accepting. The refusal
    // does not use the invitation up: once the division is 1 again, the same one is accepted.
    askForLeague(5);
    waitAndPress("Accept");
    ASSERT_TRUE(waitToSee("You haven’t reached the league"));
    look("club-invitation-refused");
    waitAndPress("OK");
    askForLeague(1);
    waitAndPress("Accept");
    celebrate("Welcome to the club");

    // This view is left open on purpose: the kick has to close it, since it belongs to a club that
    // is no longer his.
    openWith("Info", Paths::GuildInfo);
    bea.run<KickGuildMemberCommand>({player.id});
    ASSERT_TRUE(waitToSee("Join a club"));
    EXPECT_FALSE(findView(Paths::GuildInfo));
    ASSERT_TRUE(waitToSee("You were removed from Night Owls"));
    look("club-removal");
    waitAndPress("OK");
    // The notice must also remain among the messages after its popup was dismissed.
    openWith("Messages", Paths::GuildMessages);
    EXPECT_TRUE(waitToSee("You were removed from Night Owls"));
}

TEST_F(ClubScreensTest, AJoinThatIsRefusedOrNotCelebratedLeavesNothingLocked) {
    Peer bea = person("Bea");
    found(bea, JoinMode::PUBLIC);
    bootToClubs();
    openWith("Filters", Paths::GuildSearch);
    // Without any filter filled in there is nothing to search by, so the button waits for the
    // name.
    EXPECT_FALSE(isEnabled(Paths::GuildSearch, "Frame/Buttons/Search"));
    write("NameField", "night o");
    closeWith("Search", Paths::GuildSearch);
    // The summary's first load fails, and Retry must fetch the club for the Join button to appear.
    server.refuseNext<GetGuildInfoCommand>("BUSY");
    openWith("Night Owls", Paths::GuildSummary);
    waitAndPress("Retry");
    server.refuseNext<JoinGuildCommand>("GUILD_FULL");
    waitAndPress("Join");
    ASSERT_TRUE(waitToSee("This club is full"));
    waitAndPress("OK");
    settle();

    // The join itself succeeds and only the summaries fail. He must reach his club without the
    // celebration.
    server.refuseNext<GetGuildSummariesCommand>("BUSY");
    waitAndPress("Join");
    ASSERT_TRUE(waitToSee("See the standings"));
    EXPECT_FALSE(findView(Paths::GuildCelebration));
    settle();
}

// The id belongs to no club on the server. That is a final answer and not a failed request, hence
// no Retry, unlike after a BUSY.
TEST_F(ClubScreensTest, AClubThatHasEndedOffersNoSecondTry) {
    bootToClubs();
    openModal(Paths::GuildSummary, GuildSummaryLoadData{"ended", ""});
    ASSERT_TRUE(waitToSee("No members"));
    EXPECT_TRUE(sees("Former club"));
    EXPECT_FALSE(sees("Retry"));
    look("club-ended");
}

TEST_F(ClubScreensTest, OnlyTheAnswerAboutThePresentNameCountsAndAPhotoOutlivesACancelledPick) {
    bootToClubs();
    openWith("Create a club", Paths::GuildSettings);
    // With answers a second late, the one about "Harbour" is still on its way when the name has
    // become "Harbour Chalkers".
    server.delay(Duration::fromSeconds(1));
    write("NameField", "Harbour");
    write("NameField", " Chalkers");
    // Looks at each frame, for up to ten seconds, since an outdated answer could enable the button
    // for a moment only.
    for (int frame = 0; frame < 600 && !sees("This name can’t be used"); ++frame) {
        ASSERT_FALSE(canCreate());
        frames(1);
    }
    EXPECT_TRUE(sees("This name can’t be used"));
    server.delay({});
    write("NameField", " 2");
    ASSERT_TRUE(waitToSee("This name is free"));

    openWith("Logo", Paths::GuildAvatarUpload);
    // The empty pointer plays the cancelled pick. It comes second, so the first photo must survive
    // it to be the one that is saved.
    for (const auto& photo : {std::make_shared<Texture>(64, 64), std::shared_ptr<Texture>()}) {
        device().picturePicker.picture.answerNext(photo);
        waitAndPress("Use a photo");
        waitAndPress("Continue");
        settle();
    }
    closeWith("Save", Paths::GuildAvatarUpload);
    waitAndPress("Create");
    celebrate("Your club is open");
    EXPECT_TRUE(person("Bea").run<GetGuildInfoCommand>({ownClub()}).guildInfo->logo.find("/pictures/") !=
                std::string::npos);

    openWith("Settings", Paths::GuildSettings);
    // Save needs a change; the "0" written next turns "Harbour Chalkers 2" into "Harbour Chalkers
    // 20".
    EXPECT_FALSE(isEnabled(Paths::GuildSettings, "Frame/Buttons/Save"));
    write("NameField", "0");
    ASSERT_TRUE(waitToSee("This name is free"));
    closeWith("Save", Paths::GuildSettings);
    EXPECT_TRUE(waitToSee("Harbour Chalkers 20"));
}

TEST_F(ClubScreensTest, TheTabsShowTheSeasonAndTheBackKeyRetracesThem) {
    bootToClubs("veteran");
    earn(9000);
    ASSERT_TRUE(waitToSee("See the standings"));
    look("club-seasons");
    waitAndPress("See the standings");
    ASSERT_TRUE(waitToSee("Division 10")) << "the line above which a club goes up two divisions";
    look("club-standings");
    // Refused before the tab is pressed, so the list's first load fails and Retry has to bring it.
    server.refuseNext<GetGuildLeagueLeaderboardCommand>("BUSY");
    waitAndPress("All clubs");
    waitAndPress("Retry");
    ASSERT_TRUE(waitUntilGone("Retry"));
    look("club-all-standings");

    openWith("Charts", Paths::GuildDetails);
    ASSERT_TRUE(waitToSee("League average"));
    look("club-charts");
    waitAndPress("Club");
    waitAndPress("You");
    EXPECT_TRUE(waitToSee("All your points"));
    // The bar shows exactly what earn paid, with a thousands separator, so no other points may
    // slip into the total.
    EXPECT_EQ(find("Total").findChild("Line/Bar/Label")->getComponent<Text>()->text(), "9,000");
    look("club-charts-own");
    back();

    waitAndPress("Divisions");
    ASSERT_TRUE(waitToSee("Your division"));
    look("club-divisions");
    openWith("Your division", Paths::GuildRewards);
    back();
    openWith("Members", Paths::GuildSummary);
    look("club-members");
    back();
    // Keeps the chat's lines away for a second, during which the screen must not claim that there
    // are none.
    server.delay(Duration::fromSeconds(1));
    waitAndPress("Chat");
    ASSERT_TRUE(waitToSee("Write to your club"));
    EXPECT_FALSE(sees("It’s quiet here")) << "its lines are on their way";
    EXPECT_TRUE(waitToSee("joined the club"));
    server.delay({});
    back();
    ASSERT_TRUE(waitToSee("See the standings"));
    waitAndPress("Standings");
    waitAndPress("Club");
    ASSERT_TRUE(waitToSee("See the standings")) << "the club's tab steps back too";
    back();
    // The tab's step back leaves no earlier page to return to, so one more back leaves the club
    // altogether.
    waitForView(Paths::MainMenuScreen);
}

TEST_F(ClubScreensTest, ASeasonEndsAndItsRewardIsClaimed) {
    bootToClubs("veteran");
    earn(9000);
    ASSERT_TRUE(waitToSee("See the standings"));
    // Leaves the first tab before the season ends, so the results have to show up on a later visit
    // to the club.
    waitAndPress("Chat");
    // Read before the season ends, so that the claim's gain can be measured against it.
    const std::int64_t cash = server.user(player.id).globalProgress->premium;
    endSeason();
    waitAndPress("Club");
    ASSERT_TRUE(waitToSee("Your club finished 1st"));
    EXPECT_TRUE(waitToSee("Promoted!"));
    look("club-results");
    waitAndPress("Claim");
    waitForView(Paths::OpenMysteryRewards);
    waitAndPress("Open all");
    // The condition acts as well as checks: it presses Continue whenever that appears, because the
    // number of reveals is not fixed, and it holds once the rewards and all popups are gone.
    waitUntil("all that the case has brought is seen", [&] {
        if (sees("Continue")) tryPress("Continue");
        return !findView(Paths::OpenMysteryRewards) && layer(LayerType::Popups).views().empty();
    });
    // Two divisions up to division 10 means that the club played in division 8.
    ASSERT_TRUE(waitToSee("+2"));
    EXPECT_TRUE(waitToSee("Division 10"));
    look("club-promoted");
    EXPECT_GE(server.user(player.id).globalProgress->premium, cash + 16);
    settle();
}

TEST_F(ClubScreensTest, ResultsThatCantBeShownOrClaimedLetHimIntoHisClub) {
    static bool losesClaims;
    // Set apart from the declaration because a static is initialised once, and the test leaves it
    // false; a repeated run in the same process would start wrong otherwise.
    losesClaims = true;
    // The routes must be in place before the restart, and the restart must come before the boot.
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<ClaimGlobalRewardGrantsCommand>(
            [](server::Transaction& tx, const ClaimGlobalRewardGrantsParams&) {
                ClaimGlobalRewardGrantsResult result;
                // While claims are lost the reply is a success without any rewards, and the grant
                // stays on the server. Otherwise the loop runs over a copy of the list, so
                // claiming may change the user's own list meanwhile.
                for (const auto& grant : losesClaims ? RewardGrants() : tx.user().rewards->rewardsToClaim)
                    result.claimedRewardGrants.push_back({grant->grantId, server::claim(tx, tx.user(), grant)});
                return result;
            });
    };
    server.restart();
    boot("veteran");
    earn(100);
    endSeason();
    const auto grantsLeft = [&] {
        return std::ranges::count(server.user(player.id).rewards->rewardsToClaim, GrantReason::guildSeasonComplete,
                                  &RewardGrant::reason);
    };
    waitAndPress("Club");
    waitAndPress("Claim");
    ASSERT_TRUE(waitToSee("See the standings"));
    // Gives the results three seconds in which they could wrongly come back for the grant that is
    // still unclaimed.
    wait(3);
    EXPECT_FALSE(sees("Your club finished"));
    EXPECT_EQ(grantsLeft(), 1);

    losesClaims = false;
    reload();
    frames(60);
    // The cached club has to be forgotten first; otherwise the next press would need no request
    // and the refusal would not be met.
    service<GuildServiceApi>().invalidateGuildInfo(ownClub());
    server.refuseNext<GetGuildInfoCommand>("BUSY");
    waitAndPress("Club");
    ASSERT_TRUE(waitToSee("See the standings"));
    settle();
    // The results could not be shown, yet the reward is claimed and not left behind.
    EXPECT_EQ(grantsLeft(), 0);
}

}  // namespace
