// The main of every test program: `test-table tests/game/table/rules` runs the tests that lie in that folder, and
// `test-table tests/game/table/rules/MatchTest.cpp` those of one file. Without a path, GoogleTest's options choose.
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <iostream>

namespace {

// The tests at that place, as a filter of GoogleTest.
std::string testsAt(const std::filesystem::path& place) {
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    std::string filter;
    for (int suite = 0; suite < all.total_test_suite_count(); ++suite) {
        for (int index = 0; index < all.GetTestSuite(suite)->total_test_count(); ++index) {
            const testing::TestInfo& test = *all.GetTestSuite(suite)->GetTestInfo(index);
            const std::string file = test.file();
            const std::filesystem::path inProject = file.substr(file.rfind("tests/"));
            if (inProject == place || inProject.parent_path() == place)
                filter += std::string(test.test_suite_name()) + '.' + test.name() + ':';
        }
    }
    return filter;
}

}  // namespace

// Libraries such as PulseAudio's know nothing of the thread sanitizer, which takes what they do with locks for races.
extern "C" const char* __tsan_default_options() { return "ignore_noninstrumented_modules=1"; }

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    if (argc > 1) GTEST_FLAG_SET(filter, testsAt(argv[1]));
    if (GTEST_FLAG_GET(filter).empty()) {
        std::cerr << "There are no tests in " << argv[1] << '\n';
        return 1;
    }
    return RUN_ALL_TESTS();
}
