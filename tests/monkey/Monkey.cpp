/*
 * Drives the client with seeded random input and turns whatever goes wrong into test failures.
 * play() sets up server, player and client, then repeats one cycle: disturb the server if asked,
 * act, let frames pass, wait until input is possible, and run the checks. Acting and checking feed
 * each other: a tap leaves a pointer to the control's memory, checkWayOut() records there which
 * view it led to and counts the steps spent in each view, and these numbers steer later taps and
 * the wish to go back. Findings end in complain(), which tells each text once along with the
 * latest steps. The same seed drives the dice, the shared random source and the kind of player.
 */
#include "tests/monkey/Monkey.h"

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/base/Log.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Screen.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/app/SelfPlay.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/ServiceException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/friends/api/FriendCommands.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/guilds/api/GuildCommands.h"
#include "game/features/h2h/api/H2HCommands.h"
#include "game/flow/ReloadManager.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/online/net/ConnectionServiceApi.h"
#include "game/online/net/ServerProxy.h"
#include "game/table/shot/DraggableShotSlider.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/views/UIScreen.h"
#include "server/catalogue/Population.h"

using server::pickOne;

namespace {

constexpr int longestWaitSeconds = 60, mostStepsInOneView = 400, stepsRemembered = 14;

// Besides plain text there are unclosed markup tags, blanks alone, right-to-left text with a
// direction override, emoji and 300 letters without a break.
const std::vector<std::string> thingsToType = {
    "a",  "Breakers",           "ABC123", "+15550100",          "<color=gold><b>x",
    "  ", "مرحبا ‮txet", "🎱🎱🎱",    std::string(300, 'W')};

const std::vector<std::string> toursOfFriends = {"eightball-1", "fastbreak-1"};

const std::vector<std::string> linksToFollow = {
    "lucky_shot", "profile",  "settings", "leaderboard", "tables",  "royale",       "guilds", "checkpointchallenge",
    "cues",       "cueballs", "friends",  "gifts",       "onevone", "free_rewards", "store",  "challengemap",
    "messages",   "missions", "season",   "tournaments", "playpool"};

// The last few names on the way to it.
std::string nameOf(const Object& control) {
    std::string name = control.name;
    int depth = 0;
    // The depth limit admits two ancestors, so d in a/b/c/d becomes "b/c/d". Controls of one view
    // whose last three names agree share one Memory.
    for (const Object* above = control.parent(); above && ++depth < 3; above = above->parent())
        name = above->name + '/' + name;
    return name;
}

// Serves both as the text of a complaint and as the thing compared in checkBalances(), so a
// balance that is added here is also checked there. Tickets are not compared.
std::string balancesOf(const GlobalProgress& progress) {
    return std::to_string(progress.virtualCoins) + " coins, " + std::to_string(progress.premium) + " cash";
}

// What a server that refuses or is gone must be expected to cause.
bool comesOfServer(const std::exception_ptr& failure) {
    return failureAs<NonFatalException>(failure) || failureAs<RequestException>(failure) ||
           failureAs<ServiceApiException>(failure);
}

// The total against which report() measures the views reached. The paths must have the same form
// as UIView::path, since the two are matched as text.
std::set<std::string> allViews() {
    std::set<std::string> views;
    for (const std::string& path : resources().list<Template>())
        if (path.starts_with("Prefabs/") && resources().load<Template>(path)->root().getComponent<UIScreen>())
            views.insert(path);
    return views;
}

}  // namespace

void Monkey::play(const MonkeySettings& wanted) {
    settings = wanted;
    // The crash handler in main.cpp reads this pointer to tell the latest steps, so it is set
    // before anything is started.
    playing = this;
    gameFrame().skip(Phase::draw, true);
    dice.seed(settings.seed);
    sharedRandom().seed(settings.seed);
    // Added before the client starts, so that the first load is caught too. The handlers belong to
    // the ui() of the moment, and a reload brings a new one that needs them again.
    scenes().onLoaded.add(headless.application, [this](const std::string& name) {
        if (name == UIManager::sceneName) watchClient();
    });
    const LogSink errors([this](LogLevel, const std::string& line) {
        if (line.starts_with("Can't open") && !settings.hasFaults) complain(line);
    });
    startSomewhere();

    // Going back, dragging, typing and waiting make no tap, so the steps have a limit of their
    // own: 2000 wanted taps allow at most 20000 steps.
    for (int step = 0; tapsMade < settings.taps && step < 10 * settings.taps; ++step) {
        if (settings.hasFaults) disturbServer();
        if (rival && rival->response() == "match") rival->sitDown();  // and never shoots
        act();
        // Now and then hardly a frame passes, so the next step can fall into a transition that is
        // still running.
        frames(dice.range(0, 4) == 0 ? dice.range(0, 4) : dice.range(15, 50));
        waitForHisTurn();
        checkFailures();
        // Comes after checkFailures(), so that failures which arrived together with the quit are
        // still told.
        if (headless.application.isQuitting()) return complain("the game has quit"), report();
        checkWayOut();
        // Needs the stepsInView that checkWayOut() has just brought up to date.
        checkBalances();
        checkRemains();
    }
    report();
}

// On any day of the week, mostly as somebody with everything open.
void Monkey::startSomewhere() {
    server.settings.interruptsPlayers = true;
    server.restart();
    server.jump(Duration::fromMinutes(dice.range(0, 7 * 24 * 60)));
    // Kinds 1 to 3 change the club or the purse, 4 and 5 choose a less advanced preset, and 0
    // changes nothing. Seed 9 gives kind 3: a veteran with 40 coins, 40 cash and no tickets. If a
    // preset was asked for, the seed still decides about club and purse.
    const int kind = settings.seed % 6;
    // The choice is written back to the settings because the test for "new" further down reads it
    // there.
    if (settings.player.empty()) settings.player = kind == 5 ? "new" : kind == 4 ? "beginner" : "veteran";
    makePlayer(settings.player, [&](User& user) {
        GlobalProgress& purse = *user.globalProgress;
        if (kind == 3) purse.virtualCoins = purse.premium = 40, purse.tickets = purse.ticketsTournament = 0;
    });
    if (kind == 1 || kind == 2) leaveClub(kind == 1);
    startClient();
    waitForFirstScreen();
    if (settings.player != "new") return;
    // He would never get past his lesson without listening.
    goPastWelcome();
    lineUp();
    finishLesson();
}

// Only a leader can change his club, and only who has none can look for one.
void Monkey::leaveClub(bool foundsAnother) {
    Peer him = server.peer(player);
    if (const auto club = server.user(player.id).guildUserData->activeGuild) him.run<LeaveGuildCommand>({*club});
    if (!foundsAnother) return;
    const auto founded =
        him.run<CreateGuildCommand>({{"Monkeys", "", "GBR", GuildSettings::GuildJoinMode::PUBLIC, 1, {}, "crest.3"}});
    server.peer({}, "veteran").run<JoinGuildCommand>({founded.guildId});  // somebody to promote or to remove
}

// ---- what he does ----

void Monkey::act() {
    // Where there is little to press, as during the search for an opponent, he mostly waits first.
    if (reachableControls().size() <= 1 && dice.range(0, 4) > 0) headless.run(8), waitForHisTurn();
    // Patience is rolled again at each step on the main menu, so the last roll before a match
    // holds until he is back there. stepsAtTable likewise runs on through matches that follow one
    // another without the menu between them.
    if (topView() == TemplatePaths::MainMenuScreen) {
        stepsAtTable = 0;
        isPatient = dice.range(0, 3) == 0;
    } else if (isAtTable()) {
        ++stepsAtTable;
    }
    const int roll = dice.range(0, 100);
    if (isAtTable() && roll < 50) return stepsAtTable < (isPatient ? 200 : 25) ? shoot() : goBack();
    // The longer he has been in a view, in all and without a break, the likelier he leaves. With
    // 30 steps in all and 5 in a row the bound is min(15, 25) + 5, so a roll below 20 sends him
    // back. The cap of 60 keeps some taps possible however long he stays.
    const bool isBored = !isAtTable() && roll < std::min(stepsSpent[topView()] / 2, 25) + stepsInView && roll < 60;
    if (isBored && topView() != TemplatePaths::MainMenuScreen) return goBack();
    if (roll < 80) return tapControl();
    if (roll < 88) return drag();
    if (roll < 93) return goBack();
    if (roll < 96) return typeSomething();
    if (roll < 98) return note("taps anywhere"), swipe({anywhere()});
    live();
}

// He prefers what he has pressed least, and what led to where he has hardly been.
void Monkey::tapControl() {
    const std::vector<const Object*> controls = reachableControls();
    if (controls.empty()) return note("finds nothing to tap"), swipe({anywhere()});
    const auto memoryOf = [&](const Object* control) -> Memory& { return memories[topView() + nameOf(*control)]; };
    const auto dullness = [&](const Object* control) {
        // Lower is better, and a control never pressed scores 0. Three presses that changed no
        // view score 24; three that led to a view with 10 steps spent score 6 + 10 = 16 and win.
        const Memory& memory = memoryOf(control);
        return memory.ledTo.empty() ? 8 * memory.presses : 2 * memory.presses + stepsSpent[memory.ledTo];
    };
    const Object* chosen = pickOne(dice, controls);
    // The number of further draws is itself random. With none the first pick stands, so even a
    // dull control gets its turn; with many the least dull one usually wins.
    for (int again = dice.range(0, 12); again > 0; --again)
        if (const Object* const other = pickOne(dice, controls); dullness(other) < dullness(chosen)) chosen = other;
    // Stays valid while other controls are remembered, because a std::map does not move its
    // elements on insertion. checkWayOut() consumes it in the same step.
    lastPressed = &memoryOf(chosen);
    ++lastPressed->presses;
    ++tapsMade;
    // Noted before the press, while topView() is still the view of the control, and so that a
    // crash in the press has this step in its story.
    note("taps " + nameOf(*chosen));
    tryPress(*chosen);
}

void Monkey::drag() {
    note("drags");
    const Vec2 from = anywhere(), to = anywhere();
    std::vector<Vec2> way;
    // Both ends belong to the way: 3 steps give 4 points, at 0, 1/3, 2/3 and 1. The lower bound of
    // 3 also keeps the division away from zero.
    for (int step = 0, steps = dice.range(3, 20); step <= steps; ++step)
        way.push_back(from + (to - from) * step / steps);
    swipe(way);
}

void Monkey::shoot() {
    // A patient player leaves his own turn to SelfPlay. The shot is not awaited; the run that
    // follows gives it time to proceed.
    if (isPatient && SelfPlay::isOwnTurnOpen()) {
        note("pots a ball");
        SelfPlay::playEasiestShot().forget();
        return headless.run(5);
    }
    drag();
    if (!isClientUp()) return;  // a reload was due
    for (const DraggableShotSlider* const slider : ui().object().getComponentsInChildren<DraggableShotSlider>()) {
        if (!slider->enabled()) continue;
        note("shoots");
        const Vec2 grip = screenPosition(*slider->getComponent<RectTransform>());
        // Between a fifth of the full pull and all of it. A pull of 150 pixels takes the grip
        // through 50, 100 and 150; the last point is given twice, so there is no movement in the
        // final step.
        const Vec2 pull{0, slider->fullPullInPixels() * dice.range(0.2f, 1.f)};
        swipe({grip, grip - pull / 3, grip - pull * 2 / 3, grip - pull, grip - pull});
        break;
    }
    headless.run(3);
}

void Monkey::typeSomething() {
    note("types");
    type(pickOne(dice, thingsToType));
}

// On the main menu that would quit.
void Monkey::goBack() {
    if (!isClientUp() || topView() == TemplatePaths::MainMenuScreen) return;
    note("goes back");
    pressBack();
}

void Monkey::live() {
    const int roll = dice.range(0, 10);
    if (roll < 2) return letTimePass();
    if (roll < 4) return beChallenged();
    if (roll < 7) {
        const std::string link = "corvane://" + pickOne(dice, linksToFollow);
        note("follows " + link);
        return headless.openLink(link);
    }
    // While the client is not up, a 7 falls through to waiting instead.
    if (roll == 7 && isClientUp()) return startAnew();
    note("waits");
    headless.run(dice.range(5.f, 40.f));
}

// With the phone in his pocket.
void Monkey::letTimePass() {
    // Usually up to an hour, sometimes from one hour to five days.
    const int minutes = dice.range(0, 3) == 0 ? dice.range(60, 5 * 24 * 60) : dice.range(1, 60);
    note("is away for " + std::to_string(minutes) + " minutes");
    headless.pause();
    frames();
    // The clock jumps between pause and resume, so the client meets the whole absence at once when
    // it wakes instead of living through it.
    server.jump(Duration::fromMinutes(minutes));
    headless.resume();
    frames(30);
}

void Monkey::beChallenged() {
    if (!hasAccount()) return;
    note("a friend challenges him");
    // The rival is made at the first challenge and kept, so the referral code is used once. Later
    // challenges restart him and open another lobby.
    if (!rival) {
        rival.emplace(server.peer([](User& user) { user.globalProgress->virtualCoins = 1'000'000; }));
        rival->run<ConsumeFriendReferralCodeCommand>({server.user(player.id).referralUserData->code});
    }
    rival->restart();
    rival->joinLobby(
        rival->run<InitiateFriendMatchCommand>({pickOne(dice, toursOfFriends), player.id, {}}).userLobbyId);
}

// As after a fatal message.
void Monkey::startAnew() {
    note("the client starts anew");
    // Has to happen before the reload, while ui() is still the old interface. The pointer is weak,
    // so that keeping watch does not itself hold the interface in memory.
    if (isClientUp()) remains.push_back({ui().object().weak_from_this(), gameClock().unscaledTime()});
    ReloadManager::reloadNextFrame("the monkey asks for it");
}

void Monkey::disturbServer() {
    // This is where a cut ends, so the method must go on being called while endOfCut is set. Until
    // then no second cut can begin.
    if (endOfCut && server.now() >= *endOfCut) endOfCut.reset(), server.mend();
    const int roll = dice.range(0, 200);
    if (roll < 4) {
        note("the server is slow");
        // Rolls 0 and 1 set a delay of 0.2 to 2 seconds, and 2 and 3 set it back to none. A delay
        // lasts over the steps until such a roll comes again.
        server.delay(Duration::fromSeconds(roll < 2 ? dice.range(0.2f, 2.f) : 0));
    } else if (roll < 6) {
        note("the server refuses a command");
        server.refuseNextCommand("INTERNAL_ERROR");
    } else if (roll < 8 && !endOfCut) {
        note("the network is cut");
        server.cut(roll == 6 ? TestServer::Cut::closed : TestServer::Cut::silent);
        endOfCut = server.now() + Duration::fromSeconds(dice.range(1.f, 45.f));
    }
}

void Monkey::note(const std::string& step) {
    lastSteps.push_back(lastName(topView()) + ": " + step);
    if (lastSteps.size() > stepsRemembered) lastSteps.pop_front();
    if (std::getenv("MONKEY_TELLS")) std::fprintf(stderr, "%s\n", lastSteps.back().c_str());
}

Vec2 Monkey::anywhere() { return {dice.range(0.f, Screen::size().x), dice.range(0.f, Screen::size().y)}; }

// ---- what he looks at ----

void Monkey::watchClient() {
    // The paths gathered here are what report() looks up for each known screen.
    for (UILayer* const each : ui().object().getComponentsInChildren<UILayer>())
        each->onViewShow.add(ui(), [this](UIView& view) { reachedViews.insert(view.path); });
    EventHub::instance()->subscribe<ServiceExceptionEvent>(ui(), [this](const ServiceExceptionEvent& event) {
        if (!settings.hasFaults && hasAccount())
            complain("the server has refused: " + describeFailure(event.failure));
    });
}

// If he has asked for its deletion, that may fall due while he is away.
bool Monkey::hasAccount() {
    bool isThere = false;
    server.transact([&](server::Transaction& tx) { isThere = tx.findUser(player.id); });
    return isThere;
}

// A lock or a splash view alone does not mean waiting: if a fatal message is shown or some control
// can be reached, he can go on. A client that is not up always counts as waiting.
bool Monkey::isWaiting() const {
    if (!isClientUp()) return true;
    if (!InputLockManager::isLocked() && layer(LayerType::Splash).views().empty()) return false;
    return !layer(LayerType::FatalMessage).getCurrentView() && reachableControls().empty();
}

bool Monkey::isAtTable() const { return topView().starts_with("Prefabs/GameModes/"); }

void Monkey::waitForHisTurn() {
    // Six frames count as a tenth of a second, so 600 rounds make the longest wait of 60 seconds.
    // During a cut the count starts over, and disturbServer() is called because nothing else in
    // this loop would end the cut.
    for (int tenths = 0; isWaiting(); ++tenths) {
        if (endOfCut) disturbServer(), tenths = 0;
        frames(6);
        if (tenths < 10 * longestWaitSeconds) continue;
        std::string locks;
        for (const std::string& key : InputLockManager::locks()) locks += ' ' + key;
        complain("he is kept waiting on " + topView() + "; locks:" + locks);
        return startAnew();
    }
}

void Monkey::checkFailures() {
    for (const Headless::Failure& failure : headless.takeFailures())
        if (!settings.hasFaults || !comesOfServer(failure.exception))
            complain(failure.where + ": " + describeFailure(failure.exception));
}

void Monkey::checkWayOut() {
    const std::string view = topView();
    ++stepsSpent[view];
    // The exchange credits a press only with the view seen right after it, not with one that a
    // later step opens. It must come before lastView is replaced, or no change of view would be
    // noticed.
    if (Memory* const pressed = std::exchange(lastPressed, nullptr); pressed && view != lastView) pressed->ledTo = view;
    // The views A, A, B give 0, 1, 0: zero means that he has just arrived.
    stepsInView = std::exchange(lastView, view) == view ? stepsInView + 1 : 0;
    if (stepsInView < mostStepsInOneView) return;
    complain("there is no way out of " + view);
    startAnew();
}

void Monkey::checkBalances() {
    // Compares only on arrival at the main menu and never during a cut.
    if (stepsInView > 0 || topView() != TemplatePaths::MainMenuScreen || endOfCut || !currentUser()) return;
    const std::shared_ptr<User> user = currentUser();
    const auto stored = [&] { return balancesOf(*server.user(user->id).globalProgress); };
    // The two sides get 40 seconds to agree, and the server's balances are read afresh each time.
    // If the client has put another user object in place, the comparison no longer applies.
    // Holding the old one keeps its address from being used again.
    for (int second = 0; second < 40; ++second, headless.run(1))
        if (currentUser() != user || balancesOf(*user->globalProgress) == stored()) return;
    // After a long cut he is told that there is no connection, and hears of nothing until he tries again.
    if (!service<ConnectionServiceApi>().serverProxy().connected()) return;
    complain("he sees " + balancesOf(*user->globalProgress) + ", the server has " + stored());
}

// What a forgotten task waits for keeps the whole interface in memory.
void Monkey::checkRemains() {
    std::erase_if(remains, [](const Remains& old) { return old.interface.expired(); });
    // An old interface may outlive its reload by 120 seconds of unscaled time.
    for (const Remains& old : remains)
        if (gameClock().unscaledTime() > old.end + 2 * longestWaitSeconds) complain("an old interface is still held");
}

void Monkey::complain(const std::string& finding) {
    // The finding is remembered without seed, tap or steps, so the same trouble at a later tap is
    // not told again. ADD_FAILURE does not end the test, and he plays on.
    if (findings.insert(finding).second) ADD_FAILURE() << describe(finding);
}

std::string Monkey::describe(const std::string& finding) const {
    std::string text = "Seed " + std::to_string(settings.seed) + ", tap " + std::to_string(tapsMade) + ": " + finding;
    for (const std::string& step : lastSteps) text += "\n    " + step;
    return text;
}

void Monkey::report() const {
    const std::set<std::string> views = allViews();
    int reached = 0;
    for (const std::string& view : views) {
        reached += reachedViews.contains(view);
        if (settings.listsScreens)
            std::printf("%s %s\n", reachedViews.contains(view) ? "reached" : "missed ", view.c_str());
    }
    // main.cpp prints the first property of the test after the run, which is this one.
    RecordProperty("summary", "Seed " + std::to_string(settings.seed) + ": " + std::to_string(tapsMade) + " taps, " +
                                  std::to_string(reached) + " of " + std::to_string(views.size()) + " screens reached");
}
