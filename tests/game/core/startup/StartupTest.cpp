// Start-up as a whole, and the order in which its steps run.
#include "game/core/startup/ServiceLocator.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/startup/StartupManager.h"
#include "tests/game/core/CoreTest.h"

namespace {

using testing::ElementsAre;

struct Api {
    virtual ~Api() = default;
};

// Builds graphs of small steps and records what the manager reports. A bare number in the trace is
// a start, one with an exclamation mark an end, and the percentages go into two separate lists.
class InitializerTest : public CoreTest {
protected:
    struct Base : Component {};
    // The number makes each step a type of its own, which is needed because the manager tells
    // steps apart, and names them in its messages, by type.
    template<int N>
    class Step : public Base {
    public:
        Routine run() {
            for (int i = 0; i < waits; ++i) co_yield nextFrame();
            if (fails) throw Exception("no");
        }
        int waits = 0;
        bool fails = false;
    };

    // The types after the number are the steps this one waits for; they need not have been added
    // yet.
    template<int N, class... Dependencies>
    Step<N>& step() {
        Step<N>& step = add<Step<N>>();
        manager.addInitializer<Dependencies...>(step, &Step<N>::run);
        return step;
    }
    template<int... N>
    void steps(std::integer_sequence<int, N...>) {
        (step<N>(), ...);
    }
    // Cuts the number out of the type name: for "Step<12>", 8 characters long, it takes 2 from
    // position 5.
    static std::string number(const std::string& name) { return name.substr(5, name.size() - 6); }

    StartupInitializerManager& manager = add<StartupInitializerManager>();
    std::vector<int> started, completed;
    bool allDone = false;

    InitializerTest() {
        manager.onInitializerStart.add(manager, [this](const std::string& name, int percent) {
            trace += number(name) + " ";
            started.push_back(percent);
        });
        manager.onInitializerComplete.add(manager, [this](const std::string& name, int percent) {
            trace += number(name) + "! ";
            completed.push_back(percent);
        });
        manager.initializationComplete.add(manager, [this] { allDone = true; });
    }
};

TEST_F(InitializerTest, EachStepRunsOnceAfterAllThatItWaitsFor) {
    // Added before the steps it names, to show that the order of adding does not matter where
    // steps depend on each other.
    step<4, Step<2>, Step<3>>();
    step<2, Step<1>>();
    step<3, Step<1>>().waits = 2;
    step<1>();
    step<5>();
    frames();
    // Step 3 waits two frames, so 5, which depends on nothing, passes it, while 4 must stay back
    // until both 2 and 3 have ended.
    EXPECT_EQ(takeTrace(), "1 1! 2 2! 3 5 5! ") << "children run inside the end of their parent";
    EXPECT_TRUE(manager.isStarted<Step<3>>());
    EXPECT_FALSE(manager.isComplete<Step<3>>());
    frames(2);
    EXPECT_EQ(takeTrace(), "3! 4 4! ");
    EXPECT_TRUE(allDone && manager.finished());
    // Once everything has finished, the manager takes no further steps.
    EXPECT_THROW(step<6>(), Exception);
}

TEST_F(InitializerTest, ProgressCountsTheBeginningAsAStep) {
    steps(std::make_integer_sequence<int, 13>());
    frames();
    // Thirteen steps and the beginning make 14 parts. The first start stands at 1/14, or 7
    // percent, its end at 2/14, or 14, and the last end at 100.
    EXPECT_THAT(started, ElementsAre(7, 14, 21, 29, 36, 43, 50, 57, 64, 71, 79, 86, 93));
    EXPECT_THAT(completed, ElementsAre(14, 21, 29, 36, 43, 50, 57, 64, 71, 79, 86, 93, 100));
}

TEST_F(InitializerTest, HalvesOfAPercentGoToTheEvenNumber) {
    steps(std::make_integer_sequence<int, 7>());
    frames();
    // With 8 parts each start falls on an eighth: 12.5 becomes 12 and 37.5 becomes 38, while 62.5
    // becomes 62 and 87.5 becomes 88.
    EXPECT_THAT(started, ElementsAre(12, 25, 38, 50, 62, 75, 88));
}

TEST_F(InitializerTest, ACircleIsRefusedAndTheRestStarts) {
    step<1, Step<2>>();
    step<2, Step<3>>();
    const auto refused = [](const auto& call) -> std::string {
        try {
            call();
        } catch (const Exception& exception) {
            return exception.message();
        }
        return "";
    };
    // Step 1 waits for 2 and 2 for 3, so 3 may not wait for 1. The message names the refused link
    // first and then the way back along which the circle would close.
    EXPECT_EQ(refused([&] { step<3, Step<1>>(); }),
              "Adding Step<3> to Step<1> forms a cycle in the graph: Step<1> -> Step<3>->Step<2>->Step<1>");
    EXPECT_EQ(refused([&] { step<4, Step<4>>(); }),
              "Adding Step<4> to Step<4> forms a cycle in the graph: Step<4> -> Step<4>");
    EXPECT_EQ(refused([&] { step<1>(); }), "Callback already added for Type: Step<1>");
    frames();
    // Steps 3 and 4 lost just the refused link. They stay in the graph as steps that wait for
    // nothing, so 3 can release 2 and then 1.
    EXPECT_EQ(takeTrace(), "3 3! 2 2! 1 1! 4 4! ");
}

TEST_F(InitializerTest, AStepThatFailsIsNamedAndHoldsBackTheRest) {
    step<1>().fails = true;
    step<2, Step<1>>();
    // Step 3 is named here but not added anywhere, so step 4 could wait for ever; the manager
    // reports this instead of staying silent.
    step<4, Step<3>>();
    frames(2);
    EXPECT_TRUE(logged("Start-up stops at the initializer of Step<1>: no"));
    EXPECT_TRUE(logged("Start-up stops at the initializer of Step<3>: others wait for it, but it was never added"));
    EXPECT_FALSE(manager.isStarted<Step<2>>() || allDone);
}

// ---- the whole of start-up ----

std::string story;

// Stands for the core of the game: its step waits for the service locator, takes a frame and needs
// the Api service to be there. What it and the login do is noted in the shared story.
class CoreSystemsManager : public ComponentSingleton<CoreSystemsManager> {
public:
    void onWake() override {
        ComponentSingleton::onWake();
        StartupInitializerManager::instance()->addInitializer<ServiceLocator>(*this, &CoreSystemsManager::start);
    }
    Routine start() {
        // Spreads the step over two frames, so that a login which did not wait for it would run
        // too soon and be caught.
        co_yield nextFrame();
        service<Api>();  // throws unless it is there
        story += "core ";
    }
};

// Waits for its base class's step by the name of an interface.
class LoginManager : public ComponentSingleton<LoginManager> {
public:
    void onWake() override {
        ComponentSingleton::onWake();
        StartupInitializerManager::instance()->addInitializer<ComponentSingleton<CoreSystemsManager>>(
            *this, &LoginManager::start);
    }
    Routine start() {
        // Writes down whether the core was reported as loaded by now, so a wrong order shows in
        // the story.
        story += StartupManager::coreLoaded() ? "login " : "too early ";
        co_return;
    }
};

// Notes in the story which hooks the start-up calls and when its three events are raised, so one
// string holds the whole order.
struct TestStartup : StartupManager {
    void installUnhandledExceptionHandler() override { story += "handlers "; }
    void preInitialize() override { story += "first "; }
    void addManagers() override {
        // The login is added first although it depends on the other, so the right order can come
        // from the graph alone.
        addManagerComponent<LoginManager>();
        addManagerComponent<CoreSystemsManager>();
    }
    void registerServices() override {
        // Must be in place before the core's step runs, since that step throws without it.
        ServiceLocator::instance()->registerService<Api>(std::make_shared<Service>());
        onCoreLoaded.add(*this, [] { story += "coreLoaded "; });
        onLoadingComplete.add(*this, [] { story += "loadingComplete "; });
        onGameReady.add(*this, [] { story += "gameReady "; });
    }
    CrashManager::LoadData getCrashManagerLoadData() override { return {}; }
    int getTargetFrameRate() override { return 60; }
    void handleLoadingComplete() override {
        // Raises the event and then sets the state; both are left to this hook, so the game is not
        // ready merely because loading has finished.
        raiseOnGameReady();
        setGameReady();
    }

    struct Service : Api, ServiceLocator::IDestroy {
        void destroy() override { story += "service destroyed "; }
    };
};

class StartupTest : public CoreTest {
protected:
    // The story is global and would otherwise carry over from one test to the next.
    StartupTest() { story.clear(); }
};

TEST_F(StartupTest, RunsInOrderAndAReloadStartsClean) {
    const std::string whole = "handlers first core coreLoaded login loadingComplete gameReady ";
    // The second round repeats the same checks at its beginning, so it fails if the first left
    // behind a flag, a locator or a service.
    for (int round = 0; round < 2; ++round) {
        EXPECT_FALSE(StartupManager::coreLoaded() || StartupManager::loadingComplete() || StartupManager::gameReady());
        EXPECT_TRUE(ServiceLocator::instanceInvalid());
        EXPECT_EQ(ServiceLocator::safeGetService<Api>(), nullptr);

        StartupManager& startup = add<TestStartup>();
        frames(3);
        EXPECT_EQ(std::exchange(story, {}), whole);
        EXPECT_TRUE(StartupManager::coreLoaded() && StartupManager::loadingComplete() && StartupManager::gameReady());
        EXPECT_NE(ServiceLocator::safeGetService<Api>(), nullptr);
        // The target of 60 frames a second also sets the fixed step of the clock.
        EXPECT_EQ(gameClock().fixedTimeStep, 1.f / 60);
        // This manager has to come first, because the others register their steps with it as they
        // wake.
        EXPECT_EQ(startup.getAllManagers().front()->name, "StartupInitializerManager");

        ServiceLocator::instance()->destroyServices();
        EXPECT_EQ(std::exchange(story, {}), "service destroyed ");
        // The managers sit on objects of their own, so removing the start-up's object alone would
        // leave them behind. The frame afterwards completes the removal before the next round
        // looks.
        for (Object* const manager : startup.getAllManagers()) destroy(manager);
        destroy(&startup.object());
        frames();
    }
    EXPECT_FALSE(logged("fatal"));
}

// The player is told, once, whatever it is that stops the start.
TEST_F(StartupTest, AClientThatCannotBecomeCompleteSaysSo) {
    // Fails in one of two ways: by throwing while services are registered, or in a step that gets
    // through its first frame and throws in the second.
    struct Broken : TestStartup {
        void registerServices() override {
            if (throwsAtOnce) throw Exception("no content");
            TestStartup::registerServices();
            StartupInitializerManager::instance()->addInitializer(*this, &Broken::failLater);
        }
        Routine failLater() {
            co_yield nextFrame();
            throw Exception("no content");
        }
        void handleStartupFailure() override { story += "told "; }
        bool throwsAtOnce = false;
    };
    for (const bool throwsAtOnce : {false, true}) {
        Broken& startup = add<Broken>();
        // Set after the component was added, which works because the services are registered
        // later, when the frames run.
        startup.throwsAtOnce = throwsAtOnce;
        frames(4);
        EXPECT_THAT(std::exchange(story, {}), testing::EndsWith("told ")) << throwsAtOnce;
        // An exception thrown straight from the hook also counts as a failure of the frame; one
        // from a step is caught by the manager of steps and does not.
        EXPECT_EQ(headless.takeFailures().size(), throwsAtOnce ? 1u : 0u);
        for (Object* const manager : startup.getAllManagers()) destroy(manager);
        destroy(&startup.object());
        frames();
    }
}

TEST_F(StartupTest, AServiceIsFoundByExactlyItsInterface) {
    // The locator is itself a step that others wait for, so the manager of steps is made before
    // it.
    add<StartupInitializerManager>();
    ServiceLocator& locator = add<ServiceLocator>();
    struct Other {
        virtual ~Other() = default;
    };
    struct Both : Api, Other {};
    const auto both = std::make_shared<Both>();
    locator.registerService<Other>(both);
    // Compared as pointers to Other: the object is the one registered, though that base need not
    // lie at its beginning.
    EXPECT_EQ(locator.getService<Other>(), both.get());
    EXPECT_THROW(locator.registerService<Other>(both), Exception);
    // The object is an Api as well, but it was registered as Other. Neither its second interface
    // nor its own class finds it: one lookup throws, the safe one gives null.
    EXPECT_THROW(locator.getService<Api>(), Exception);
    EXPECT_EQ(ServiceLocator::safeGetService<Both>(), nullptr);
}

}  // namespace
