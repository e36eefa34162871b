// A new player's first weeks, on the test's clock and undrawn: each day he starts the game, takes what lies ready,
// plays some matches and another mode, upgrades a cue and closes it. Whoever changes prizes, prices or what opens when
// looks at the line that is printed for each day.
//
//     build/release/bin/bench-Month FOLDER [--days N] [--away N] [--strength N]
//
// FOLDER keeps his device and the server's database, so that his life goes on where it ended, after so many days away.
// Its diary.txt tells each screen that he saw, each tap and each failure. He plays like a computer of that strength, 1
// to 6.
#include <cstdarg>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/data/DateText.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Scenes.h"
#include "game/app/SelfPlay.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/features/h2h/driver/GenericH2HController.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/online/models/BotLadder.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/table/ai/RuzuDuzuAIManager.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/online/SyncH2HPoolPlayer.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "tests/support/Wanderer.h"

namespace {

namespace fs = std::filesystem;

// main fills this before a Day is built, and the days read it from then on. Being away changes
// nothing within a run: it only goes into the number that sumUp saves for the next one.
struct {
    std::string folder;
    int days = 1, away = 0, strength = 2;
} asked;

constexpr int mostShots = 80;  // of an event

using Ways = std::vector<std::string_view>;
// Labels and names of buttons, or how they begin; the first that can be reached is taken.
const Ways waysOn = {"Collect rewards", "Claim all", "Claim",      "Collect",       "Redeem",   "Open all",
                     "Open case",       "Got it",    "Let’s play", "Take the shot", "Continue", "OK",
                     "Tap to continue", "Tap",       "Later",      "No thanks",     "Close"};
// playOther tries these while no game mode is running, to get from a mode's screen to its table.
const Ways waysIn = {"Play", "Enter", "Enter now", "Start climbing", "Confirm", "Rookie", "Resume", "Quick Cue", "13"};

// One simulated day, run as one test. Nothing in memory passes from a day to the next: the device
// folder, server.db and the file "day" carry his life on, so the days have to run in order.
class Day : public Wanderer {
public:
    // The base class gets the device folder here, so asked.folder must be set before a Day is
    // constructed.
    explicit Day(int number) : Wanderer(HeadlessSettings{.dataFolder = asked.folder + "/device"}), number(number) {}

private:
    // The server's settings and the clock are set before the restart, and the views are watched
    // before live() starts the client, so that the first screens get into the diary as well.
    void TestBody() override {
        diary.open(asked.folder + "/diary.txt", std::ios::app);
        server.settings.databaseFile = asked.folder + "/server.db";
        server.settings.interruptsPlayers = true;
        server.settings.seed = std::random_device()();  // ids must not come again
        // The hour goes round in three: 7, 12 and 17 o'clock, then 7 again, as 5 * number % 15
        // gives 0, 5, 10, 0. So two starts lie 29 hours apart, or 14 when the hour falls back to
        // 7.
        const int hour = 7 + 5 * number % 15;
        // Counted from a fixed Monday, so that a day's number alone gives its date. Day 4 is 96 +
        // 12 hours later: January 8th, 12 o'clock.
        headless.setWallTime(*parseInstant("2027-01-04T00:00:00Z") + Duration::fromHours(24 * number + hour));
        server.restart();
        scenes().onLoaded.add(headless.application, [this](const std::string& name) {
            if (name == UIManager::sceneName) watchViews();
        });
        gameFrame().skip(Phase::draw, true);
        note("======== day %d", number);
        // An exception, such as the one from goHome, ends the day's play but not the day: the
        // failures and the summary line are still written, and the saved day number still moves
        // on.
        try {
            live();
        } catch (const std::exception& failure) {
            note("!!!! %s", failure.what());
        }
        tellFailures();
        sumUp();
    }

    // Collecting comes before the matches and spending after them, so the tables are chosen with
    // the day's gifts in hand and the upgrade with what the matches have left.
    void live() {
        start();
        if (currentUser()->clientSettings->isTutorialFinished) {
            goHome();
            note("home after %d taps", taps);
            // Taken before lookAround, so it counts just the taps between the start and the menu.
            // It stays 0 on a day that begins with the tutorial unfinished.
            tapsToHome = taps;
            tellHome("start");
        }
        lookAround();
        playH2H(TourType::eightball);
        // On odd days all three matches are 8-ball; on even days the middle one is fast break.
        playH2H(number % 2 ? TourType::eightball : TourType::fastbreak);
        playH2H(TourType::eightball);
        playOther();
        spend();
        openCases();
        goHome();
        tellHome("end");
        headless.run(3);
    }

    // ---- the start ----

    void start() {
        // Processor time of the whole process, not the game's clock: time that the test merely
        // skips or sleeps through doesn't count, only the work that is done for it.
        const std::clock_t begin = std::clock();
        startClient();
        if (number > 0) {
            // What his last days have brought comes before the menu.
            const auto isAsked = [&] { return !UIManager::instanceInvalid() && controlFor(waysOn); };
            const auto isAtTable = [] { return GameModeManager::getCurrentGameMode() != nullptr; };
            // Whichever comes first ends the wait: the menu, a button that wants an answer, or a
            // match from before. UIManager is checked first, as the wait begins before there need
            // be one.
            waitUntil("there is something to see", [&] { return isHome() || isAsked() || isAtTable(); });
            // The comma keeps both calls under the if: the note is written and the match is played
            // to its end before the time is taken.
            if (isAtTable()) note("!!!! a match goes on"), playMatch();
            startSeconds = double(std::clock() - begin) / CLOCKS_PER_SEC;
            return note("first screen after %.1f s of processor time", startSeconds);
        }
        waitForFirstScreen();
        startSeconds = double(std::clock() - begin) / CLOCKS_PER_SEC;
        goPastWelcome();
        lineUp();
        finishLesson();
        // The buttons come in this order on the way from the lesson to the first table. The last
        // one enters the match, for which playMatch then waits.
        for (const char* button : {"Continue", "Play Pool", "HeadToHead", "Play"}) {
            headless.run(2);
            waitAndPress(button, 1800);
        }
        playMatch();
    }

    // ---- what lies ready ----

    void lookAround() {
        // openCases ends at home, and so does each round of the loop, so that every link is
        // followed from the same place.
        openCases();
        for (const char* const link : {"free_rewards", "missions", "season", "messages", "gifts", "guilds"}) {
            follow(link);
            // At most eight, so that a popup that keeps coming back can't hold him. goOn may also
            // press back and so leave the screen, which is why isHome is asked again before
            // takeAll.
            for (int popups = 0; popups < 8 && layer(LayerType::Popups).getCurrentView(); ++popups) goOn();
            if (!isHome()) takeAll(link);
            goHome();
        }
    }

    // Joins the visible texts into one diary line; each is followed by a bar, the last one too.
    std::string words() const {
        std::string texts;
        for (const std::string& text : visibleTexts()) texts += text + " | ";
        return texts;
    }

    void tellHome(const char* when) { note("[home, %s] %s", when, words().c_str()); }

    // Presses what pays, as long as there is something.
    void takeAll(const std::string& where) {
        // The order counts: "Claim" also fits a button "Claim all", so the longer label stands
        // first and one tap takes everything.
        static const Ways gains = {"Claim all",  "Claim",  "Collect",      "Accept & send",
                                   "Accept all", "Accept", "On the House", "Join"};
        // Taps by label and control. At the 13th try of the same button he stops altogether, so
        // that one that stays pressable without paying can't use up the round. Buttons with
        // another label or name have a count of their own.
        std::map<std::string, int> taken;
        for (int tries = 0; tries < 25; ++tries) {
            // What lies on top is dealt with first, and this uses up one of the 25 tries, so the
            // loop ends even if popups never do.
            if (layer(LayerType::Popups).getCurrentView() || layer(LayerType::Rewards).getCurrentView()) {
                goOn();
                continue;
            }
            std::string label;
            const Object* const gain = controlFor(gains, &label);
            if (!gain || ++taken[label + gain->name] > 12) break;
            tap(*gain, label);
            headless.run(2);
        }
        note("[%s] %s", where.c_str(), words().c_str());
    }

    // Works through the free case and the four slots. A tile that can't be reached is passed over.
    // He goes home after each one, so the next tile is looked up afresh and no pointer outlives a
    // change of screen.
    void openCases() {
        goHome();
        for (const char* slot : {"FreeCaseTile", "Slot0", "Slot1", "Slot2", "Slot3"}) {
            const Object* const tile = controlFor({slot});
            if (!tile) continue;
            tap(*tile, slot);
            headless.run(1);
            std::string label;
            if (const Object* const way = controlFor({"Open", "Start unlock", "Open now"}, &label)) {
                tap(*way, label);
                headless.run(1.5f);
            }
            goHome();
        }
    }

    // Upgrades at most one cue a day, the first in the inventory's order that passes both tests,
    // and then selects it. It asks the service directly, so no taps are counted.
    void spend() {
        const auto user = currentUser();
        for (const auto& [id, cue] : user->inventory->cues) {
            if (!InventoryServiceApi::isInventoryCueUpgradeableAndAffordable(cue)) continue;
            const auto& next = *cue->config->nextLevelCueProgressionItem;
            // An upgrade may take a third of his coins at most, so that he can still pay for
            // tables: with 3,000 coins one for 1,000 is bought, one for 1,001 is not.
            if (next.cost > coins() / 3) continue;
            note("upgrades %s to level %d for %d", id.c_str(), cue->level + 1, next.cost);
            await(service<InventoryServiceApi>().upgradeCue(user, id, cue->level + 1));
            await(service<InventoryServiceApi>().selectCue(user, id));
            break;
        }
    }

    // ---- matches ----

    std::shared_ptr<H2HConfigItem> affordableTour(TourType type) {
        // The first unlocked tour is kept whatever it costs; a later one replaces it only if it
        // costs no more than a quarter of his coins. With 1,000 coins and prices of 100, 250 and
        // 500 in this order, the one for 250 is taken. With 200 coins it stays at 100. The result
        // is null if all are locked.
        std::shared_ptr<H2HConfigItem> best;
        for (const auto& [tour, config] : currentGameData()->h2hConfigs.at(type))
            if (!service<H2HServiceApi>().isTourEntryLocked(*currentUser(), *config) &&
                (!best || config->coinCost <= coins() / 4))
                best = config;
        return best;
    }

    void playH2H(TourType type) {
        goHome();
        const auto tour = affordableTour(type);
        // affordableTour may return its first choice although that costs more than he has, so the
        // price is checked again here. No letter is added to matches then.
        if (!tour || tour->coinCost > coins()) return note("can't pay any table with %d coins", coins());
        // Read before the entry is paid, so that winning means ending above this. With 500 coins,
        // a stake of 100 and a prize of 200, he ends at 600 if he wins and at 400 if he loses.
        const int before = coins();
        await(SelfPlay::enterMatch(tour).toPromise(), 36'000);
        playMatch();
        goHome();
        const bool won = coins() > before;
        matches += won ? 'W' : 'L';
        note("%s tour %d: %s, %d -> %d coins", type == TourType::eightball ? "8-ball" : "fast break", tour->tour,
             won ? "won" : "lost", before, coins());
    }

    // Plays whatever match is starting or already going on, until it is over. It serves the
    // tutorial, head-to-head matches and the modes of playOther that lead to such a match, and
    // leaves the results on the screen for goHome.
    void playMatch() {
        waitUntil(
            "the table", [] { return GameModeManager::getCurrentGameMode() != nullptr; }, 36'000);
        // A checkpoint challenge shows its results on its own screen.
        const auto isOver = [this] {
            return findView(TemplatePaths::MatchResultsScreen) || !GameModeManager::getCurrentGameMode();
        };
        // The comma runs the wait before each test. The wait also ends when the match does, for
        // instance on the opponent's shot, and then no further shot is tried.
        while (waitUntil(
                   "his turn", [&] { return SelfPlay::isOwnTurnOpen() || isOver(); }, 36'000),
               !isOver()) {
            await(shoot().toPromise(), 7200);
            // Without this wait the loop could find the same turn still open and shoot a second
            // time.
            waitUntil(
                "his shot", [&] { return !SelfPlay::isOwnTurnOpen() || isOver(); }, 7200);
        }
        headless.run(2);
    }

    // As a computer of his strength would.
    static Task<> shoot() {
        const Ref<PoolEngineManager> table = RuzuDuzuGameManager::instance()->poolEngineManager;
        const auto player = RuzuDuzuPlayer::mainPlayer();
        // The computer's calculation is used only for a synchronous head-to-head match with a
        // player of the matching type. Elsewhere, as at other kinds of table, the easiest shot is
        // played.
        if (dynamic_cast<ITavrixSyncH2HDriver*>(GameModeManager::getCurrentGameMode()) == nullptr ||
            !dynamic_cast<SyncH2HPoolPlayer*>(player.get()))
            co_return co_await SelfPlay::playEasiestShot(1);
        // The player borrows a computer's settings just for the calculation, which gets him
        // through the query. They are taken away again before the shot is played.
        player->botConfig = std::make_shared<MatchBotConfig>(BotLadder::load().botConfig(asked.strength));
        const ShotPtr shot =
            (co_await table->aiManager->calculateShot(std::make_shared<CalcQuery>(player), false)).shot;
        player->botConfig.reset();
        co_await SelfPlay::play(shot);
    }

    void playOther() {
        static const char* const modes[] = {"lucky_shot", "tournaments", "royale", "challengemap",
                                            "checkpointchallenge"};
        // One mode a day, in turn: day 7 gives 7 % 5 = 2, which is royale.
        const char* const mode = modes[number % std::size(modes)];
        const int before = coins();
        follow(mode);
        // Still being at home after the link means that it led nowhere.
        if (isHome()) return note("%s isn't open yet", mode), goHome();
        int shots = 0;
        // Where the easiest pot leaves all as it was, it is chosen for ever: then he gives up.
        for (int steps = 0; steps < 600 && shots < mostShots; ++steps) {
            // Once he has shot, a missing game mode means that the event is over. Before the first
            // shot it only means that he is still on the way in.
            if (shots > 0 && !GameModeManager::getCurrentGameMode()) break;
            // Some modes lead to a match against an opponent. playMatch handles its turns and its
            // end, so nothing is left for this loop, and the shots noted below don't include that
            // match.
            if (dynamic_cast<GenericH2HController*>(GameModeManager::getCurrentGameMode())) {
                playMatch();
                break;
            }
            if (mayShoot()) {
                ++shots;
                playEasiestPot();
                continue;
            }
            std::string label;
            const Object* way =
                controlFor({"Let’s play", "Got it", "Take the shot", "Continue", "Claim", "OK"}, &label);
            const bool isAtTable = GameModeManager::getCurrentGameMode();
            // The entry buttons come after the dialogs' buttons, so that a dialog on top is
            // answered first. At a table only Play is looked for.
            if (!way && (shots == 0 || isAtTable)) way = controlFor(isAtTable ? Ways{"Play"} : waysIn, &label);
            if (way) tap(*way, label);
            headless.run(1.5f);
            // Gives up if no table has come after 252 rounds, long before the limit of 600, which
            // is meant for an event that is being played.
            if (shots == 0 && steps > 250) break;
        }
        note("%s: %d shots, %d -> %d coins", mode, shots, before, coins());
        goHome();
    }

    // ---- finding his way ----

    void goHome() {
        // Goes on from wherever he is, screen by screen, until the menu is reached. Most other
        // steps start or end with this, so they may leave any screen open.
        headless.run(0.5f);
        std::string last;
        int same = 0;
        for (int step = 0; !isHome(); ++step) {
            // After 150 steps the day's play is given up: TestBody catches this and writes it to
            // the diary with the screen on which he was stuck.
            if (step == 150) throw Exception("there is no way home from " + topView() + "; " + sees("?").message());
            // Counts how often in a row the top view has stayed the same. From the seventh repeat
            // on, backOut takes over from goOn until the view changes, as pressing the same button
            // again evidently leads nowhere.
            same = topView() == last ? same + 1 : 0;
            last = topView();
            same > 6 ? backOut() : goOn();
        }
        settle(3600);
        headless.run(1);
        // Something may have opened while the menu settled; then the way home begins again, with a
        // fresh count of steps.
        if (!isHome()) goHome();
    }

    // The harder way out, which goHome takes when goOn makes no progress: it looks just for
    // buttons that leave or give up, with saving before the rest, and otherwise presses back.
    void backOut() {
        std::string label;
        const Object* const way = controlFor({"Save & quit", "Leave", "Quit", "Forfeit", "Yes"}, &label);
        if (way)
            tap(*way, label);
        else
            pressBack();
        headless.run(1);
    }

    void goOn() {
        std::string label;
        // At a table the buttons that leave are wanted and not those that play on, such as "Take
        // the shot", or goHome would stay in the game.
        static const Ways waysOut = {"Collect rewards", "Open all", "Continue", "Save & quit", "Leave", "Quit",
                                     "Forfeit",         "Yes",      "OK",       "Close"};
        const Object* const way = controlFor(GameModeManager::getCurrentGameMode() ? waysOut : waysOn, &label);
        if (way)
            tap(*way, label);
        else if (!InputLockManager::isLocked())
            pressBack();
        headless.run(1);
    }

    // The tap is noted before the press, while the view on top is still the one that he taps.
    void tap(const Object& control, const std::string& label) {
        ++taps;
        note("    taps \"%s\" on %s", label.c_str(), lastName(topView()).c_str());
        tryPress(control);
    }

    // ---- the diary ----

    void watchViews() {
        for (UILayer* const each : ui().object().getComponentsInChildren<UILayer>())
            each->onViewDidShow.add(ui(), [this](UIView& view) {
                const std::string name = lastName(view.path);
                // These two views serve for many messages, so their names alone say little and
                // their words are noted too.
                const bool isPlain = name == "ui_pool_modal_generic" || name == "ui_pool_modal_MOTD";
                note("  sees %s %s", name.c_str(), isPlain ? words().c_str() : "");
            });
    }

    void tellFailures() {
        for (const Headless::Failure& failure : headless.takeFailures())
            note("!!!! %s: %s", failure.where.c_str(), describeFailure(failure.exception).c_str());
        for (const Headless::Line& line : headless.log())
            if (line.level != LogLevel::info) note("log: %s", line.text.c_str());
    }

    int coins() const { return static_cast<int>(currentUser()->globalProgress->virtualCoins); }

    // Prints the day's line and saves where the next run begins. Without a user it does neither,
    // so the saved number stays as it was.
    void sumUp() {
        const auto user = currentUser();
        if (!user) return;
        // In whole kilobytes, rounded down: 5,000 bytes give 4.
        const auto size = [](const std::string& path) { return static_cast<int>(fs::file_size(path) >> 10); };
        int cues = 0, cases = 0;
        // Cues at level 0 are in the inventory too, but aren't counted.
        for (const auto& [id, cue] : user->inventory->cues) cues += cue->level > 0;
        cases = static_cast<int>(user->mysteryBoxUserData->entries.size());
        std::printf(
            "%3d %6d coins %5d cash  tour %2d/%2d  trophies %4d  %2d cues  %d cases  %-5s %2d/%3d taps  start %.2f s  "
            "db %d KB\n",
            number, coins(), static_cast<int>(user->globalProgress->premium),
            service<H2HServiceApi>().getHighestUserTourUnlock(TourType::eightball),
            service<H2HServiceApi>().getHighestUserTourUnlock(TourType::fastbreak),
            user->h2hUserData->getAllTourMaxTrophies(), cues, cases, matches.c_str(), tapsToHome, taps, startSeconds,
            size(asked.folder + "/server.db"));
        // Written anew after each day, so the last day of a run decides. After day 9 with --away 3
        // it holds 13: days 10 to 12 are those on which he didn't play.
        std::ofstream(asked.folder + "/day") << number + 1 + asked.away;
    }

    void note(const char* format, ...) {
        // Longer lines are cut to 3,999 characters, which can happen to the words of a full
        // screen.
        char text[4000];
        va_list values;
        va_start(values, format);
        std::vsnprintf(text, sizeof text, format, values);
        va_end(values);
        // Stamped with the game's seconds, not the real ones. endl flushes each line, so the diary
        // is complete up to the last note even if the process crashes.
        diary << std::lround(gameClock().unscaledTime()) << "s " << text << std::endl;
    }

    const int number;
    int taps = 0, tapsToHome = 0;
    double startSeconds = 0;
    std::string matches;
    std::ofstream diary;
};

}  // namespace

int main(int argc, char** argv) {
    // Buffered by line, so that each day's line shows as soon as the day is over, even through a
    // pipe.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // GoogleTest then reports failures only, and the days' lines stay together as a table.
    GTEST_FLAG_SET(brief, true);
    // Takes the test library's own flags out of argv, so the loop below doesn't mistake them for
    // the folder.
    testing::InitGoogleMock(&argc, argv);
    for (int i = 1; i < argc; ++i) {
        const std::string_view word = argv[i];
        if (word == "--days" && i + 1 < argc)
            parseNumber(argv[++i], asked.days);
        else if (word == "--away" && i + 1 < argc)
            parseNumber(argv[++i], asked.away);
        else if (word == "--strength" && i + 1 < argc)
            parseNumber(argv[++i], asked.strength);
        else
            asked.folder = word;
    }
    if (asked.folder.empty()) return std::puts("bench-Month FOLDER [--days N] [--away N] [--strength N]"), 2;
    fs::create_directories(asked.folder + "/device");
    int first = 0;
    // In a new folder there is no such file, the read fails, and first stays 0: the day with the
    // tutorial.
    std::ifstream(asked.folder + "/day") >> first;
    // Registers a test for each day, by its number in his life. The Day itself is made when its
    // turn comes, after the one before is gone, so that two never use the folder at once.
    for (int day = first; day < first + asked.days; ++day)
        testing::RegisterTest("Month", ("Day" + std::to_string(day)).c_str(), nullptr, nullptr, __FILE__, __LINE__,
                              [day]() -> testing::Test* { return new Day(day); });
    return RUN_ALL_TESTS();
}
