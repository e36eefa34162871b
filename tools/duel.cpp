// Lets two strengths of the computer play each other, and tells how each did. Whoever changes content/server/bots.json
// or a search looks at these figures.
#include "game/app/Duel.h"

#include <algorithm>
#include <cstdio>
#include <string_view>

#include "engine/base/Exception.h"
#include "game/app/GameTypes.h"
#include "tools/Help.h"

namespace {

// Plays a number of racks between two strengths of the computer and prints a record for each side.
// The command line becomes the settings of one Duel and a count of racks; main plays them in turn
// on that same Duel and reads the records after the last one. A wrong option or a failure during
// play ends with a message on stderr and exit code 1.
constexpr const char* help =
    "duel A B         two strengths, 1 to 6\n"
    "    --racks N    10 unless given\n"
    "    --nineball\n"
    "    --strict     every pocket is called, and the last ball has to go in off a cushion\n"
    "    --seed N     other racks and other luck\n"
    "    --real-time  they think at 60 frames a second, as in the window; else thinking is the bare time of "
    "computing";

struct Options {
    DuelSettings duel;
    int racks = 10;
};

Options readOptions(int argc, char** argv) {
    Options options{{{std::atoi(argv[1]), std::atoi(argv[2])}}};
    for (int i = 3; i < argc; ++i) {
        const std::string_view word = argv[i];
        // An option that needs a value but stands last matches no branch below, and so ends in the
        // exception like an unknown word.
        const bool hasValue = i + 1 < argc;
        if (word == "--nineball")
            options.duel.isNineBall = true;
        else if (word == "--strict")
            options.duel.rules = {.callAllShots = true, .cushionShot8Ball = true, .cushionShot9Ball = true};
        else if (word == "--real-time")
            options.duel.thinksInRealTime = true;
        else if (word == "--racks" && hasValue)
            options.racks = std::max(std::atoi(argv[++i]), 1);
        else if (word == "--seed" && hasValue)
            options.duel.seed = std::strtoull(argv[++i], nullptr, 10);
        else
            throw Exception("What is " + std::string(word) + "?\n" + help);
    }
    return options;
}

// The record comes as a copy, because the times are sorted in place below.
void print(int strength, Duel::Record record) {
    // With no shots the divisor is 1, which shows 0 % instead of dividing by zero; 30 of 40 shots
    // give 75.0.
    const auto share = [&](int count) { return 100.0 * count / std::max(record.shots, 1); };
    std::printf("Strength %d won %d racks.\n", strength, record.racksWon);
    std::printf("  %d shots after the break: %.1f %% pot, %.1f %% foul; %d turns let pass\n", record.shots,
                share(record.pots), share(record.fouls), record.turnsLetPass);
    // Indexed by the enum's value, so the names have to keep the order of the enum.
    constexpr const char* kinds[] = {"other", "straight", "break", "combo", "carom", "bank", "kick"};
    for (const auto& [kind, count] : record.kindsOfShot) std::printf("  %s %d", kinds[static_cast<int>(kind)], count);
    std::vector<double>& times = record.thinkingTimes;
    if (times.empty()) return;
    std::ranges::sort(times);
    // For an even count this is the upper of the two middle times: of 10, the sixth shortest.
    std::printf("\n  thinking: median %.3f s, worst %.2f s; out of time in %d of %zu turns\n", times[times.size() / 2],
                times.back(), record.searchesTimedOut, times.size());
    std::vector<double>& turns = record.turnTimes;
    std::ranges::sort(turns);
    // With 20 turns these are the places 10, 2, 18 and 19, counted from 0: the marks for the
    // tenths are the third shortest and the second longest turn.
    std::printf("  a turn takes: median %.1f s, a tenth less than %.1f s, a tenth more than %.1f s, longest %.1f s\n",
                turns[turns.size() / 2], turns[turns.size() / 10], turns[turns.size() * 9 / 10], turns.back());
}

}  // namespace

int main(int argc, char** argv) {
    offerHelp(argc, argv, help, 2);
    try {
        const Options options = readOptions(argc, argv);
        registerGameTypes();
        Duel duel(options.duel);
        for (int rack = 0; rack < options.racks; ++rack) duel.playRack();
        // Records and strengths share their index, so each record is printed under the strength
        // that earned it.
        for (std::size_t i = 0; i < 2; ++i) print(options.duel.strengths[i], duel.records()[i]);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
