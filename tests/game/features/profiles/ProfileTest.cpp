#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "engine/graphics/Texture.h"
#include "game/features/cup/api/TemplatePaths.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/profiles/api/TemplatePaths.h"
#include "game/features/profiles/screens/ProfileStats.h"
#include "game/features/profiles/screens/ProfileTournaments.h"
#include "game/features/profiles/screens/UserProfileModalController.h"
#include "game/features/profiles/screens/WebViewModalController.h"
#include "game/features/profiles/widgets/ImagePicker.h"
#include "game/online/links/DeepLinkingServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/GuildUserData.h"
#include "server/catalogue/Population.h"
#include "tests/support/GameTest.h"

namespace {

using ProfileTest = GameTest;

TEST(ProfileActions, DependOnBothRoles) {
    using enum GuildRole;
    using Actions = ProfileUserOptionsWidget::Actions;
    const struct {
        GuildRole viewer;
        std::string target;
        Actions expected;
    } cases[] = {
        {MEMBER, "me", {.changeName = true}},
        {PRESIDENT, "bot:7", {}},
        {CAPTAIN, "member", {.report = true, .editMember = true, .kick = true}},
        {VICE_CAPTAIN, "member", {.report = true, .kick = true}},
        {CAPTAIN, "captain", {.report = true}},
        {VICE_CAPTAIN, "stranger", {.report = true, .invite = true}},
        {MEMBER, "stranger", {.report = true}},
        {PRESIDENT, "invited", {.report = true}},
    };
    for (const auto& one : cases) {
        GuildInfo club;
        club.members = {{"me", one.viewer}, {"member", MEMBER}, {"captain", CAPTAIN}};
        club.invitations = {{"invited", {}}};
        EXPECT_EQ(ProfileUserOptionsWidget::actionsOf("me", one.target, &club), one.expected) << one.target;
    }
    EXPECT_EQ(ProfileUserOptionsWidget::actionsOf("me", "stranger", nullptr), Actions());
}

TEST_F(ProfileTest, HisPictureOpensHisOwnProfileWhoseBadgesExplainThemselves) {
    boot("veteran", [](User& user) { user.username = "Juniper"; });
    headless.run(1);
    press("Player");
    frames(6);
    EXPECT_TRUE(sees("Juniper")) << "within 100 ms";
    scrollTo("Tour badges (6/6)");
    scrollTo("Tour badges (0/6)");
    headless.run(1);
    waitAndPress("reachedTour4");
    ASSERT_TRUE(waitToSee("Play 8-ball in tour 4."));
    pictureAfter(0.5f, "profile-bubble");
    waitAndPress("reachedTour9");
    ASSERT_TRUE(waitToSee("Play 8-ball in tour 9."));
    headless.run(0.5f);
    tryPress("Profile");
    EXPECT_TRUE(waitUntilGone("Play 8-ball"));
    scrollTo("Perfect levels");
    picture("profile-middle");
    scrollTo("Overall");
    pictureAfter(1, "profile-end");
    waitAndPress("Overall");
    waitForView(TemplatePaths::CorvaneCupScreen);
    waitUntil("the profile has gone", [&] { return !findView(TemplatePaths::UserProfileModal); });
}

TEST_F(ProfileTest, ALinkOpensHisOwnAndAnotherPlayersShowsThatOnesFigures) {
    boot("veteran");
    service<DeepLinkingServiceApi>().setDeepLinkDescriptionFromString("corvane://profile");
    waitForView(TemplatePaths::UserProfileModal);
    pressBack();
    settle();
    const server::Population& population = server.catalogue().population();
    const server::ComputerPlayer& other = *population.find(population.idsOfTour(7).at(0));
    openModal(TemplatePaths::UserProfileModal, UserProfileLoadData{other.id});
    EXPECT_TRUE(sees(other.name));
    EXPECT_THROW(press("Edit"), Exception);
    picture("profile-other");
    waitAndPress("View all");
    ASSERT_TRUE(waitUntilGone("Rounds played"));
    pictureAfter(1, "profile-history");
    waitAndPress("Overview");
    scrollTo("Tour badges (4/6)");
}

TEST_F(ProfileTest, ACaptainInvitesAStrangerAndMayReportHim) {
    const TestUser stranger = server.makeUser([](User& user) {
        user.leagueUserData->currentLeague->divisionId = user.leagueUserData->maxDivisionIdReached = 13;
    });
    boot("veteran");
    openModal(TemplatePaths::UserProfileModal, UserProfileLoadData{stranger.id});
    waitAndPress("Options");
    ASSERT_TRUE(waitToSee("Invite to club"));
    picture("profile-options");
    waitAndPress("Invite to club");
    waitUntil("he is invited", [&] { return !server.user(stranger.id).guildUserData->invitations.empty(); });
    waitAndPress("Report");
    waitForView(TemplatePaths::ReportUserModal);
}

AddFlaggedContentParams lastReport;

TEST_F(ProfileTest, AReportNeedsAnAreaAndTheOathAndIsConfirmedOnlyWhenItHasArrived) {
    server.moreRoutes = [](server::Routes& routes) {
        routes.command<AddFlaggedContentCommand>([](server::Transaction&, const AddFlaggedContentParams& asked) {
            lastReport = asked;
            return AddFlaggedContentResult{true, {}};
        });
    };
    server.restart();
    boot("veteran");
    const UIView& report =
        openModal(TemplatePaths::ReportUserModal, ReportUserLoadData{"rude", {ReportedArea::CHAT}, {{"oh my", {}, 7}}});
    const auto flip = [&](const std::string& row) {
        press(*report.object().findChild("Frame/Body/" + row + "/Toggle"));
    };
    for (const char* row : {"Areas/Name", "Areas/Logo", "Areas/Logo"}) flip(row);
    tryPress("Send report");
    headless.run(1);
    EXPECT_EQ(server.count<AddFlaggedContentCommand>(), 0);

    flip("Oath");
    server.refuseNext<AddFlaggedContentCommand>("UNKNOWN_USER");
    waitAndPress("Send report");
    ASSERT_TRUE(waitToSee("Sorry"));
    EXPECT_FALSE(sees("Report sent"));
    waitAndPress("OK");
    waitAndPress("Send report");
    ASSERT_TRUE(waitToSee("Report sent"));
    EXPECT_THAT(lastReport.flaggedContentParams.reasons,
                testing::ElementsAre(ReportedArea::CHAT, ReportedArea::PLAYER_NAME));
    EXPECT_EQ(lastReport.flaggedContentParams.context, R"({"message":"oh my","id":7})");
}

TEST_F(ProfileTest, APickedPictureIsUploadedSmallAndABadOneIsRefusedWithANotice) {
    boot("veteran");
    ImagePicker& picker = flow().object().addComponent<ImagePicker>();
    const auto pick = [&](const char* button, const char* notice) {
        picker.changeImage();
        waitAndPress(button);
        if (notice) ASSERT_TRUE(waitToSee(notice));
        if (notice) waitAndPress("OK");
        headless.run(1);
    };
    const std::string before = currentUser()->profilePicURL;
    device().picturePicker.picture.failNext("The file is no picture.");
    pick("Continue", "can’t be used");
    device().picturePicker.picture.answerNext(std::make_shared<Texture>(2000, 2000));
    server.refuseNext<UpdateUserProfileImageCommand>("INVALID_IMAGE");
    pick("Continue", "can’t be used");
    EXPECT_EQ(currentUser()->profilePicURL, before);

    device().picturePicker.picture.answerNext(std::make_shared<Texture>(2000, 2000));
    pick("Continue", "Your new picture is up");
    EXPECT_THAT(currentUser()->profilePicURL, testing::HasSubstr("/pictures/"));
    pick("Reset", nullptr);
    EXPECT_EQ(server.user(player.id).profilePicURL, "");

    for (int failure = 1; failure <= 3; ++failure) {
        device().picturePicker.picture.failNext("No access.");
        const auto logo = picker.pickClubImage().toPromise();
        waitAndPress("Continue");
        EXPECT_THROW(await(logo), CancelledException);
        ASSERT_TRUE(waitToSee("can’t be used"));
        EXPECT_EQ(static_cast<bool>(sees("Settings")), failure == 3);
        waitAndPress("OK");
        settle();
    }
}

TEST_F(ProfileTest, AWebPageLiesOverItsModalAndGoesWithIt) {
    EXPECT_EQ(WebViewModalController::marginsOf({81, 144, 648, 1152}, {810, 1440}, {1080, 1920}),
              (WebView::Margins{108, 192, 108, 192}));
    boot();
    openModal(TemplatePaths::WebViewModal, WebViewLoadData{"https://example.org", "Rules"});
    pictureAfter(1, "web-page");
    EXPECT_EQ(device().webView.address(), "https://example.org");
    pressBack();
    settle();
    EXPECT_EQ(device().webView.address(), "");
}

TEST_F(ProfileTest, APlaceInATournamentTellsMoreWhenTapped) {
    EXPECT_EQ(ProfileTournamentsListItem::iconUrlOf("https://a.png.org/cup.png"), "https://a.png.org/cup_icon.png");
    boot();
    addTemplate("Places", R"(
use widgets/ModalFrame as Places
  UIScreen
  use profile/ProfileTournamentsListItem as Place
  use profile/TournamentInfo
)");
    UIView& view = openModal("Places");
    const auto place = std::make_shared<ProfileTournamentsListItemData>();
    place->badgeSummary = {.rank = 2, .score = 12500, .imageUrl = {}, .dateAwarded = {}};
    place->division = currentGameData()->leagueDivisions.at(6);
    place->info = view.getComponentInChildren<TournamentHistoryInfo>(true);
    view.getComponentInChildren<ProfileTournamentsListItem>()->Setup(place);
    waitAndPress("2nd");
    EXPECT_TRUE(waitToSee("Score: 12,500"));
    pictureAfter(0.5f, "tournament-place");
}

TEST_F(ProfileTest, SharesOfHisClubPointsMakeAHundredTogether) {
    boot();
    addTemplate("Bar", R"(
use widgets/ModalFrame as Bar
  UIScreen
  use profile/PointsBar
)");
    auto* const bar = openModal("Bar").getComponentInChildren<GuildSectionUIBarWidget>();
    bar->setData(1, 8);
    EXPECT_TRUE(waitToSee("12%"));
    bar->setData(7, 8);
    EXPECT_TRUE(waitToSee("88%"));
}

}  // namespace
