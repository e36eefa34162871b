// monkey: plays the whole client at random against the real server, on the test's clock and without drawing.
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <execinfo.h>
#include <openssl/rand.h>
#include <unistd.h>

#include "engine/base/Seeds.h"
#include "tests/monkey/Monkey.h"

namespace {

constexpr const char* help =
    "monkey [--seed N] [--taps N]\n"
    "    --faults         the server also refuses, delays and cuts\n"
    "    --player PRESET  otherwise the seed decides\n"
    "    --screens        lists the screens that he reached, and those that he missed\n"
    "With MONKEY_TELLS=1 he tells each step; with PICTURES=FOLDER he leaves a picture of each screen.\n";

MonkeySettings asked;

bool readOptions(int argc, char** argv) {
    for (int i = 1; i < argc; ++i) {
        const std::string_view word = argv[i];
        const bool hasValue = i + 1 < argc;
        if (word == "--faults")
            asked.hasFaults = true;
        else if (word == "--screens")
            asked.listsScreens = true;
        else if (word == "--seed" && hasValue)
            asked.seed = std::atoi(argv[++i]);
        else if (word == "--taps" && hasValue)
            asked.taps = std::atoi(argv[++i]);
        else if (word == "--player" && hasValue)
            asked.player = argv[++i];
        else
            return false;
    }
    return true;
}

// All that is drawn by chance follows from the seed, also the ids that client and server make up: orders and choices
// depend on them.
void repeatChance() {
    repeatSeedsFrom(static_cast<uint64_t>(asked.seed) + 1);
    static Random random(asked.seed);
    static RAND_METHOD method{};
    method.bytes = [](unsigned char* bytes, int count) {
        std::generate_n(bytes, count, [] { return static_cast<unsigned char>(random.range(0, 256)); });
        return 1;
    };
    RAND_set_rand_method(&method);
}

void tellCrash(int signal) {
    if (Monkey::playing) std::fprintf(stderr, "%s\n", Monkey::playing->describe("the game has crashed").c_str());
    void* calls[100];
    backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), STDERR_FILENO);  // c++filt makes them readable
    std::raise(signal);
}

// On a stack of its own, since the game's may have run over.
void watchForCrashes() {
    if (__has_feature(address_sanitizer)) return;  // it tells more
    static char stack[1 << 18];
    const stack_t own{.ss_sp = stack, .ss_flags = 0, .ss_size = sizeof stack};
    sigaltstack(&own, nullptr);
    struct sigaction action{};
    action.sa_handler = tellCrash;
    action.sa_flags = static_cast<int>(SA_ONSTACK | SA_RESETHAND);
    for (const int signal : {SIGSEGV, SIGBUS, SIGABRT, SIGFPE, SIGILL}) sigaction(signal, &action, nullptr);
}

TEST_F(Monkey, FindsNothing) { play(asked); }

}  // namespace

int main(int argc, char** argv) {
    GTEST_FLAG_SET(brief, true);
    testing::InitGoogleMock(&argc, argv);
    if (!readOptions(argc, argv)) return std::fputs(help, stderr), 2;
    repeatChance();
    watchForCrashes();
    const int outcome = RUN_ALL_TESTS();
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->GetTestSuite(0)->GetTestInfo(0)->result();
    if (result.test_property_count() > 0) std::puts(result.GetTestProperty(0).value());
    return outcome;
}
