#include <filesystem>

#include "engine/data/Files.h"
#include "game/core/events/ApplicationPauseEvent.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/StartupManager.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/flow/FatalMessageManager.h"
#include "game/flow/ReloadManager.h"
#include "game/flow/api/FlowSteps.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/TimingManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/Inventory.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/support/GameTest.h"

namespace {

using namespace TemplatePaths;

class BootTest : public GameTest {
public:
    BootTest() {
        for (const char* const path :
             {TutorialGameMode, LoadingVsMatch, H2HPoolGameMode, NineRuzuDuzuGameMode, LuckyShotGameMode, TablesScreen})
            replaceTemplate(path);
    }
    using GameTest::headless, GameTest::makePlayer, GameTest::replaceTemplate, GameTest::server, GameTest::waitUntil;

    void failWith(RequestErrorCode code) {
        FatalMessageManager::instance()->handleException(std::make_exception_ptr(RequestException(code)));
    }
    void expectToComeBack() {
        waitUntil("the client has ended", FlowManager::instanceInvalid);
        waitForFirstScreen();
        EXPECT_TRUE(findView(MainMenuScreen));
        EXPECT_EQ(currentUser()->id, player.id);
    }
};

template<class Case>
class BootCases : public BootTest, public testing::WithParamInterface<Case> {};
const auto byName = [](const auto& info) { return std::string(info.param.name); };

// ---- the first screen ----

struct Start {
    const char *name, *link, *screen;
    void (*prepare)(BootTest&);
};
using FirstScreenTest = BootCases<Start>;

void returning(BootTest& test) { test.makePlayer(); }
void beyondTheLocks(BootTest& test) { test.makePlayer("veteran"); }

const Start starts[] = {
    {"NewDevice", "", TutorialGameMode, [](BootTest&) {}},
    {"NoMatchYet", "", LoadingVsMatch,
     [](BootTest& test) { test.makePlayer("new", [](User& user) { user.ftueStages.insert("tutorialComplete"); }); }},
    {"Returning", "", MainMenuScreen, returning},
    {"LinkToAScreen", "corvane://tables", TablesScreen, beyondTheLocks},
    {"LinkToAGameMode", "corvane://lucky_shot", LuckyShotGameMode, beyondTheLocks},
    {"LinkToALockedScreen", "corvane://tables", CueSchoolFeatureLocked, returning},
    {"LinkToABrokenScreen", "corvane://store", GenericModal,
     [](BootTest& test) {
         test.replaceTemplate(StoreScreen, "object NoScreen\n  RectTransform");
         returning(test);
     }},
    {"UnknownLink", "corvane://nowhere", MainMenuScreen, returning},
};

TEST_P(FirstScreenTest, FollowsFromThePlayerAndHisLink) {
    GetParam().prepare(*this);
    headless.application.facts.launchLink = GetParam().link;
    startClient();
    waitForFirstScreen();
    waitForView(GetParam().screen);

    const std::string id = currentUser()->id;
    reload();
    EXPECT_EQ(currentUser()->id, id);
    EXPECT_TRUE(findView(*GetParam().link ? MainMenuScreen : GetParam().screen));
}
INSTANTIATE_TEST_SUITE_P(, FirstScreenTest, testing::ValuesIn(starts), byName);

TEST_F(BootTest, AnUnfinishedMatchIsEnteredAgain) {
    boot();
    service<H2HServiceApi>().joinMatch(currentGameData()->h2hConfigs.at(TourType::eightball).at(1),
                                       CurrencyType::Virtual);
    waitUntil("he has a match", [&] { return service<H2HServiceApi>().getCurrentMatchSession() != nullptr; }, 6000);
    reload();
    EXPECT_TRUE(findView(H2HPoolGameMode));
    EXPECT_FALSE(findView(MainMenuScreen));
}

TEST_F(BootTest, AStepThatFailsEndsTheStepsButNotTheBoot) {
    makePlayer();
    startClient();
    waitUntil("the services are there", FlowManager::instanceValid);
    bool hasGoneOn = false;
    service<FlowSteps>().afterLogin = {[]() -> Promise<> { throw Exception("no rewards today"); },
                                       [&] { return hasGoneOn = true, Promise<>::resolved(); }};
    waitForFirstScreen();
    EXPECT_FALSE(hasGoneOn);
}

TEST_F(BootTest, TenReloadsBringTheSamePlayerBackAndLeaveNothingBehind) {
    boot();
    const Ref<ReloadManager> survivor = ReloadManager::instance();
    const std::size_t components = findAll<Component>(true).size();
    const auto waitFor = [this](const auto& answer) {
        startTask(ui(), [answer]() -> Task<> { co_await answer; }).forget();
    };
    for (int i = 0; i < 10; ++i) {
        const auto oldService = dynamic_cast<Owner&>(service<ConnectionServiceApi>()).weak_from_this();
        const std::weak_ptr<User> oldUser = currentUser();
        const auto oldInterface = ui().object().weak_from_this();
        waitFor(askPlayer("Are you sure?"));
        waitFor(service<ConnectionServiceApi>().runCommand(ClientTimingInfoCommand()));
        reload();
        ASSERT_TRUE(findView(MainMenuScreen));
        EXPECT_EQ(currentUser()->id, player.id);
        EXPECT_TRUE(oldService.expired());
        EXPECT_TRUE(oldUser.expired());
        EXPECT_TRUE(oldInterface.expired());
    }
    EXPECT_EQ(ReloadManager::instance(), survivor.get());
    EXPECT_EQ(findAll<Component>(true).size(), components);
    EXPECT_TRUE(StartupManager::gameReady());
}

TEST_F(BootTest, ItsTimesAreSentOnce) {
    boot();
    for (int i = 0; i < 2; ++i) TimingManager::dump();
    settle();
    EXPECT_EQ(server.count<ClientTimingInfoCommand>(), 1);
}

// ---- when things go wrong ----

struct Trouble {
    const char *name, *told, *button;
    void (*cause)(BootTest&);
};
using BootTroubleTest = BootCases<Trouble>;

void cutWhen(BootTest& test, const std::function<bool()>& moment) {
    test.waitUntil("the moment has come", moment);
    test.server.cut();
}
template<const char* const& code>
void refuseLogin(BootTest& test) {
    test.server.refuseNext<UserLoginCommand>(code);
}
const char *const maintenance = "MAINTENANCE_MODE", *const tooOld = "UPGRADE_REQUIRED",
                  *const unsupported = "VERSION_NOT_SUPPORTED", *const suspended = "USER_SUSPENDED";

const Trouble troubles[] = {
    {"LostAfterTheConfiguration", "reach its server", "OK",
     [](BootTest& test) { cutWhen(test, StartupManager::instanceValid); }},
    {"LostBeforeTheSignIn", "reach its server", "OK",
     [](BootTest& test) { cutWhen(test, FlowManager::instanceValid); }},
    {"LostInTheLogin", "reach its server", "OK",
     [](BootTest& test) { cutWhen(test, [] { return currentGameData() != nullptr; }); }},
    {"Maintenance", "brushing the tables", "OK", refuseLogin<maintenance>},
    {"ServerTooNew", "Time to update", "Update", refuseLogin<tooOld>},
    {"VersionNotSupported", "no longer supported", "OK", refuseLogin<unsupported>},
    {"Suspended", "Account suspended", "OK", refuseLogin<suspended>},
};

TEST_P(BootTroubleTest, ThePlayerIsToldAndGetsBackToHisAccount) {
    makePlayer();
    startClient();
    GetParam().cause(*this);
    ASSERT_TRUE(waitToSee(GetParam().told, 120 * 60));
    waitForView(GenericModal);
    picture(std::string("boot-") + GetParam().name);
    server.mend();
    headless.takeFailures();  // what was under way has failed with it
    waitAndPress(GetParam().button);
    expectToComeBack();
}
INSTANTIATE_TEST_SUITE_P(, BootTroubleTest, testing::ValuesIn(troubles), byName);

TEST_F(BootTest, AServerOutOfReachIsTriedUntilItAnswers) {
    makePlayer();
    server.cut();
    startClient();
    headless.run(7);
    EXPECT_FALSE(sees("No connection"));
    ASSERT_TRUE(waitToSee("No connection", 120));
    picture("boot-no-connection");
    server.mend();
    waitForFirstScreen();
    EXPECT_EQ(currentUser()->id, player.id);
}

TEST_F(BootTest, StoredFilesFullOfRubbishDoNotStopTheBoot) {
    boot("veteran", [](User& user) { user.inventory->selectedBag().selectedTableId = "table_2"; });
    for (const bool isCutOff : {true, false}) {
        int spoilt = 0;
        for (const auto& file : std::filesystem::recursive_directory_iterator(application().settings.dataFolder)) {
            if (!file.is_regular_file()) continue;
            const std::string bytes = readFile(file.path());
            writeFile(file.path(), isCutOff ? bytes.substr(0, bytes.size() / 2) : std::string(bytes.size(), '\xAB'));
            ++spoilt;
        }
        EXPECT_GE(spoilt, 3);  // the game's data, the manifest and his table at least
        ReloadManager::reloadNextFrame("the files are spoilt");
        expectToComeBack();
    }
}

class NoRoomTest : public GameTest {
protected:
    NoRoomTest() : GameTest({.dataFolder = "/proc/nobody-writes-here"}) {}
};

TEST_F(NoRoomTest, ThePlayerIsToldWhatTheGameNeeds) {
    makePlayer();
    startClient();
    EXPECT_TRUE(waitToSee("Check your device space", 1800));
    settle();
    picture("boot-no-room");
}

TEST_F(BootTest, OfTwoFatalErrorsOnlyTheFirstIsShownAndAnExpiredSessionShowsNone) {
    boot();
    failWith(RequestErrorCode::INVALID_SESSION_ID);
    failWith(RequestErrorCode::SERVICE_ERROR);
    ASSERT_TRUE(waitToSee("another device"));
    EXPECT_FALSE(sees("Something went wrong"));
    waitAndPress("Continue");
    expectToComeBack();

    failWith(RequestErrorCode::SESSION_EXPIRED);
    expectToComeBack();
}

TEST_F(BootTest, APauseLocksTheGameUntilTheConnectionIsBack) {
    boot();
    std::vector<std::optional<Duration>> told;
    EventBusRef::instance()->eventBus().subscribe<ApplicationPauseEvent>(
        flow(), [&](const ApplicationPauseEvent& event) { told.push_back(event.durationPaused); });
    headless.pause();
    headless.run(20);
    EXPECT_TRUE(InputLockManager::hasLock("RESUME_MANAGER_LOCK"));
    headless.resume();
    settle();
    ASSERT_EQ(told.size(), 2u);
    EXPECT_FALSE(told[0]);
    EXPECT_NEAR(told[1].value().totalSeconds(), 20, 1);
}

}  // namespace
