// Simulates the shot of a JSON file, or of standard input, and prints its outcome as one line of JSON.
// It needs no other part of the game: any compiler builds it from this file and the two folders that it includes.
//   --trace   prints every periodic report first
//   --time    prints the microseconds a step on standard error
#include <chrono>
#include <cstdio>
#include <fstream>
#include <iostream>

#include "tools/ShotFile.h"

int main(int argc, char** argv) {
    bool trace = false, time = false;
    std::string file = "-";
    for (int i = 1; i < argc; i++) {
        const std::string argument = argv[i];
        if (argument == "--trace")
            trace = true;
        else if (argument == "--time")
            time = true;
        else
            file = argument;
    }
    try {
        std::ifstream opened;
        if (file != "-") opened.open(file);
        if (!opened) throw std::runtime_error("the file can't be read");
        const auto shot = shotfile::Json::parse(file == "-" ? std::cin : opened);
        PoolPhysicsSimulator simulator(shotfile::toParameters(shot));
        const auto start = std::chrono::steady_clock::now();
        const auto reports = simulator.simulateShot();
        const std::chrono::duration<double, std::micro> duration = std::chrono::steady_clock::now() - start;
        const auto outcome = shotfile::describeOutcome(shot, reports.value(), simulator);
        if (trace)
            for (const auto& report : outcome.trace) std::cout << report.dump() << '\n';
        std::cout << outcome.summary.dump() << std::endl;
        if (time) std::fprintf(stderr, "%.3f\n", duration.count() / simulator.steps());
    } catch (const std::exception& failure) {
        std::cerr << "shot: " << file << ": " << failure.what() << std::endl;
        return 1;
    }
}
