// Pictures of players, items and rewards in the whole client, with the bundles that the build has packed.
#include <gmock/gmock.h>

#include "engine/canvas/Image.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Template.h"
#include "game/features/friends/api/SocialUserCommands.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/rewards/api/IReward.h"
#include "game/features/rewards/widgets/GlobalRewardImage.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/table/render/loading/TableDownloads.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/widgets/DownloadBarController.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"
#include "tests/support/GameTest.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// Every test boots the whole game anew, so downloads and changes to the player start from the same
// state.
class PicturesTest : public GameTest {
protected:
    void SetUp() override { boot(); }

    static AssetManager& assets() { return *AssetManager::instance(); }
    // The name of the texture tells where a picture came from: a path for a built-in one, an
    // address for one from the web. It is empty while no sprite is set.
    static std::string pictureOn(const Object& widget) {
        const auto sprite = widget.findChild("Picture")->getComponent<Image>()->sprite();
        return sprite ? sprite->texture->name : "";
    }
};

TEST_F(PicturesTest, TheFirstTableIsBuiltInAndALaterOneComesBehindTheBar) {
    const auto& tables = currentGameData()->tables;
    // Nothing is missing for this table, so the promise is settled on return and no bar comes up.
    EXPECT_FALSE(PoolUIUtil::downloadTableAssetIfRequired(**tables.find("table_1")).isPending());
    const TableItem& later = **tables.find("table_4");

    // Points the downloads at a place that has no bundles and keeps the real one. The
    // configuration is shared, so it has to be put back before the second attempt.
    const std::string storage =
        std::exchange(AssetManager::configuration().assetUrlBase, "http://server.test/nowhere/");
    // Held and not awaited here, because the player has to answer the popup first.
    const Promise<> failed = PoolUIUtil::downloadTableAssetIfRequired(later);
    ASSERT_TRUE(waitToSee("There was a problem downloading"));
    waitAndPress("OK");
    EXPECT_THROW(await(failed), NonFatalException);
    settle();

    AssetManager::configuration().assetUrlBase = storage;
    // Without the delay the local server could answer before the bar has been seen.
    server.delay(Duration::fromSeconds(0.5));
    // The same table again: the failed attempt must not keep it from being downloaded now.
    const Promise<> done = PoolUIUtil::downloadTableAssetIfRequired(later);
    ASSERT_TRUE(waitToSee("Downloading assets"));
    await(done);
    picture("download-bar-full");
    EXPECT_TRUE(waitUntilGone("Downloading assets"));
    settle();
    EXPECT_FALSE(assets().downloadRequiredForAssets(requiredResourcesForTable(later)));
}

TEST_F(PicturesTest, ABarWithNothingToDownloadAnswersAndLeaves) {
    // The modal reports through the promise inside this data, which is why the test keeps the data
    // and awaits it after opening. With an empty list the promise still has to be settled, or the
    // caller would wait for ever.
    const DownloadBarController::LoadData nothing{};
    ui().loadViewIntoLayer(TemplatePaths::DownloadDLCModal, LayerType::Popups, nothing).done();
    await(nothing.downloadDonePromise);
    settle();
    EXPECT_THAT(layer(LayerType::Popups).views(), IsEmpty());
}

TEST_F(PicturesTest, EveryTemplateAndPictureOfTheBundlesLoads) {
    await(assets().downloadAllBundlesForNewManifest());
    // With an empty manifest the loop below would pass without having tested anything.
    ASSERT_GT(assets().allManifestAssets().size(), 500u);
    // Holds on to what was loaded, so that nothing is released while the rest is still loading.
    std::vector<std::shared_ptr<void>> kept;
    for (const std::string& path : assets().allManifestAssets()) {
        // Prefabs are loaded as templates and PNG files as sprites; paths with another ending are
        // passed over.
        if (path.ends_with(".prefab")) EXPECT_TRUE(kept.emplace_back(assets().load<Template>(path))) << path;
        if (path.ends_with(".png")) EXPECT_TRUE(kept.emplace_back(assets().load<Sprite>(path))) << path;
    }
}

TEST_F(PicturesTest, ARewardShowsTheNewestItemThoughAnOlderOneIsStillDownloading) {
    auto& cell = *open("views/RewardImage").getComponent<GlobalRewardImage>();
    cell.setData(std::make_shared<CueItemReward>("", CueCardPack{"cue_20", 3}));
    // Follows at once, while the picture of cue_20 is still on its way.
    cell.setData(std::make_shared<CueItemReward>("", CueCardPack{"cue_2", 1200}));
    headless.run(1);
    EXPECT_EQ(pictureOn(cell.object()), "art/cues/upright/2");
    EXPECT_EQ(textOf("RewardImage"), "1,200");
    // The older bundle did arrive, so the cell has really ignored a late answer and not just been
    // spared one.
    EXPECT_THAT(assets().getDownloadedBundleNames(), testing::Contains(HasSubstr("cues/20")));

    // The same cell now gets a reward of another kind and has to replace the cue with a table.
    cell.setData(std::make_shared<TableItemReward>("", TablePack{"table_4", {}, {}, 0, 1}));
    headless.run(1);
    EXPECT_THAT(pictureOn(cell.object()), HasSubstr("_table"));
    picture("reward-image");
}

TEST_F(PicturesTest, AnAvatarEndsWithThePlayerItWasGivenLast) {
    const TestUser other = server.makeUser([](User& user) { user.profilePicURL = "origin://images/avatar_1.png"; });
    auto& avatar = *open("views/ProfilePic").getComponent<ProfilePicController>();
    // Not awaited, so that the next call overtakes it. Its promise must be settled all the same,
    // though its picture is no longer wanted.
    const Promise<> overtaken = avatar.setUserAndImage(other.id);
    await(avatar.setUserAndImage("bot:intro:-5"));
    await(overtaken);
    EXPECT_EQ(pictureOn(avatar.object()), "Images/bot-photos/ilse");

    await(avatar.setUserAndImage(other.id));
    // The address in the profile was relative to the origin; it is resolved to the local server
    // before loading.
    EXPECT_EQ(pictureOn(avatar.object()), "http://server.test/images/avatar_1.png");

    WebImage& image = *avatar.object().getComponentInChildren<WebImage>();
    // This host merely begins like the local server's, so it counts as a foreign one and is asked
    // over https. As no picture can be had there, the widget falls back to the unknown one, and
    // the promise is still fulfilled.
    await(image.setImageUrl("http://server.test.example/images/none.png"));
    EXPECT_EQ(image.imageUrl, "https://server.test.example/images/none.png");
    EXPECT_EQ(pictureOn(avatar.object()), UserInfoManager::UNKNOWN_IMAGE);
}

TEST_F(PicturesTest, OthersAreLookedUpTogetherAndOnce) {
    const TestUser wordy = server.makeUser([](User& user) { user.username = "Bartholomew Ignatius"; });
    // Booting may have sent such commands already, so the test counts from here.
    const int before = server.count<GetSocialUserInfoCommand>();
    // Left open until the second request is made, so that both can travel in one command.
    const auto first = UserInfoManager::instance()->getSocialUserInfoData(wordy.id);
    await(UserInfoManager::instance()->getSocialUserInfoData("bot:1001"));
    // The manager cuts long names for display, here to 14 characters and three dots. The service
    // still has the whole name and answers without asking the server again, as the count below
    // shows.
    EXPECT_EQ(await(first)->name, "Bartholomew Ig...");
    EXPECT_EQ(await(service<SocialUserServiceApi>().getSocialUserInfo(wordy.id))->name, "Bartholomew Ignatius");
    EXPECT_EQ(server.count<GetSocialUserInfoCommand>(), before + 1);
}

TEST_F(PicturesTest, ThePlayerChangesHisNameAndPicture) {
    auto& profiles = service<SocialUserServiceApi>();
    // The message of each exception is the code of the rule that was broken. A refused name must
    // be reported by the promise and not dropped silently.
    for (const auto& [name, code] : {std::pair{"  a  ", "INVALID_NAME"},
                                     {"<b>Ada</b>", "INVALID_NAME"},
                                     {"BullShitter", "INVALID_PROFANE"},
                                     {"Ada Ada Ada Ada Ada Ada", "INVALID_MAX_SIZE_EXCEEDED"}})
        EXPECT_THAT([&] { await(profiles.updateUserName(name)); }, testing::ThrowsMessage<Exception>(code)) << name;

    await(profiles.updateUserName("Ada"));
    EXPECT_EQ(currentUser()->username, "Ada");
    // The service may hold the player's info from before, so a change of name has to reach that
    // too.
    EXPECT_EQ(await(profiles.getSocialUserInfo(player.id))->name, "Ada");

    // A width of 5 makes the uploaded picture easy to tell from a default one.
    await(profiles.updateUserProfileImage(Texture(5, 5).encodePng(), {}));
    EXPECT_EQ(await(assets().loadTexture(currentUser()->profilePicURL).toPromise())->width(), 5);
    // Empty data takes the picture away: the server ends up with no address for it.
    await(profiles.updateUserProfileImage({}, {}));
    EXPECT_THAT(server.user(player.id).profilePicURL, IsEmpty());
}

TEST_F(PicturesTest, APopupShowsAPictureFromAnAddress) {
    ui().openGenericPopup(
        {.title = "News", .message = "A new tour", .imageURL = "http://server.test/images/scene_tour_1.png"});
    ASSERT_TRUE(waitToSee("A new tour"));
    // The text is there before the picture, which has to be fetched first.
    settle();
    EXPECT_THAT(pictureOn(find("Illustration")), HasSubstr("scene_tour_1.png"));
    picture("popup-with-picture");
}

}  // namespace
