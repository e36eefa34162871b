#include "game/core/startup/StartupManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/UserServiceApi.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "tests/support/GameTest.h"

namespace {

class BootTest : public GameTest {};

TEST_F(BootTest, TenReloadsBringTheSamePlayerBackAndLeaveNothingBehind) {
    boot();
    const Ref<ReloadManager> survivor = ReloadManager::instance();
    const std::size_t objects = findAll<Component>(true).size();
    for (int i = 0; i < 10; ++i) {
        const auto oldService = dynamic_cast<Owner&>(service<ConnectionServiceApi>()).weak_from_this();
        const std::weak_ptr<User> oldUser = currentUser();
        reload();
        ASSERT_TRUE(findView(TemplatePaths::MainMenuScreen));
        EXPECT_EQ(currentUser()->id, player.id);
        EXPECT_TRUE(oldService.expired());
        EXPECT_TRUE(oldUser.expired());
    }
    EXPECT_EQ(ReloadManager::instance(), survivor.get());
    EXPECT_EQ(findAll<Component>(true).size(), objects);
    EXPECT_TRUE(StartupManager::gameReady());
}

}  // namespace
