// Both players of a match simulate a shot on their own, so recorded shots must end the same on every machine, in every
// build and after every change. `build/release/bin/shot --trace` shows the report where two builds part.
#include <fstream>
#include <gtest/gtest.h>

#include "tools/ShotFile.h"

using shotfile::Json;

TEST(Shots, EndAsRecorded) {
    const std::string folder = "tests/data/shots/";
    std::ifstream recorded(folder + "expected.jsonl");
    int shots = 0;
    for (std::string line; std::getline(recorded, line); shots++) {
        const Json expected = Json::parse(line);
        const std::string name = expected["name"];
        SCOPED_TRACE(name);
        std::ifstream file(folder + name + ".json");
        const Json shot = Json::parse(file);
        PoolPhysicsSimulator simulator(shotfile::toParameters(shot));
        const auto reports = simulator.simulateShot();
        const Json outcome = shotfile::describeOutcome(shot, reports.value(), simulator).summary;
        for (const auto& [member, value] : expected.items()) EXPECT_EQ(outcome[member], value) << member;
    }
    EXPECT_GE(shots, 6);
}
