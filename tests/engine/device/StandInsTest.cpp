/*
 * Tests device services on real files in the headless application's data folder: layered settings,
 * a profile held by one start at a time, records of how earlier runs ended, and a report file with
 * one predecessor. It also tests scripted answers, which arrive as the headless clock is run
 * forward. Much of this depends on state that one object leaves on disk for the next.
 */
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Profile.h"
#include "tests/support/HeadlessTest.h"

namespace {

class StandInsTest : public HeadlessTest {
protected:
    // The base class is complete before this initialiser runs, so headless can already be asked.
    const std::string folder = headless.application.settings.dataFolder;
};

TEST_F(StandInsTest, LaterSettingsWinAndMistakesAreNamed) {
    writeFile(folder + "/game.json", R"({"debugPassword": "a", "siteUrl": "a", "crashKey": "a"})");
    writeFile(folder + "/user.json", R"({"siteUrl": "b", "crashKey": "b", "googleClientSecret": "s"})");
    const auto read = [&](std::vector<std::string> assignments) {
        return Settings::read(folder + "/game.json", folder + "/user.json", assignments);
    };
    // Assignments outweigh user.json, which outweighs game.json. Of the four values joined below,
    // "a" comes from the game's file, "b" from the user's, "c=1" from the assignment, split at its
    // first equals sign, and "s" again from the user's.
    const Settings settings = read({"crashKey=c=1", "developer=true", "server=7"});
    EXPECT_EQ(settings.debugPassword + settings.siteUrl + settings.crashKey + settings.googleClientSecret, "abc=1s");
    EXPECT_TRUE(settings.developer);
    EXPECT_EQ(settings.server, "7");

    // The second text must occur in the message. The last case is a setting that the user's file
    // above may hold but an assignment may not.
    const std::pair<std::string, std::string> mistakes[] = {{"develper=true", "askConsent"},
                                                            {"developer=yes", "true or false"},
                                                            {"developer", "NAME=VALUE"},
                                                            {"googleClientSecret=s", "nowhere else"}};
    for (const auto& [assignment, hint] : mistakes) {
        try {
            read({assignment});
            // Reached when read accepted the mistake instead of throwing.
            ADD_FAILURE() << assignment;
        } catch (const Exception& failure) {
            EXPECT_NE(failure.message().find(hint), std::string::npos) << failure.message();
        }
    }
}

TEST_F(StandInsTest, ASecondStartLeavesItsLinksForTheFirst) {
    {
        // A profile is held by the first object with its name; another name in the same folder
        // doesn't compete.
        const Profile first(folder, "anna"), second(folder, "anna"), other(folder, "ben");
        EXPECT_TRUE(first.isHeld() && !second.isHeld() && other.isHeld());
        second.leaveLink("corvane://store");
        second.leaveLink("corvane://news");
        // The links come in the order they were left, and taking them empties the list.
        EXPECT_EQ(first.takeLinks(), (std::vector<std::string>{"corvane://store", "corvane://news"}));
        EXPECT_TRUE(first.takeLinks().empty());
        // Exactly the owner's rights: a group or others that could read the folder would fail this
        // too.
        EXPECT_EQ(std::filesystem::status(first.folder).permissions(), std::filesystem::perms::owner_all);
    }
    // The block has ended, and with it the first holder, so the name can be held again.
    EXPECT_TRUE(Profile(folder, "anna").isHeld());
    // A name mustn't lead out of the folder.
    EXPECT_THROW(Profile(folder, "../anna"), Exception);
}

TEST_F(StandInsTest, ScriptedAnswersComeLateFromElsewhereOrNever) {
    Script<int> script;
    // Instructions are used up in order, one per answer: the first call waits two seconds, the
    // second waits for ever, and the third finds none left and gives its own value, 3.
    script.answerNext(1, {.lateSeconds = 2, .fromAnotherThread = true});
    script.neverAnswerNext();
    const Promise<int> late = script.answer(0), never = script.answer(0), usual = script.answer(3);
    EXPECT_TRUE(usual.isPending());
    headless.run(1);
    EXPECT_EQ(usual.value(), 3);
    EXPECT_TRUE(late.isPending());
    // 2.2 seconds have now passed since the call, beyond the two that were asked for.
    headless.run(1.2f);
    EXPECT_EQ(late.value(), 1);
    EXPECT_TRUE(never.isPending());
}

TEST_F(StandInsTest, ARunThatNotesNoEndCountsAsUnknown) {
    const auto run = [&](bool endsWell) {
        // Each call opens the same file anew, as a fresh start of the program would, and finds
        // what the earlier calls left.
        ExitReasons exits;
        exits.open(folder + "/exits.json");
        if (endsWell) exits.noteEnd();
        std::string reasons;
        for (const ExitReasons::Record& record : exits.records) reasons += std::to_string(record.reason);
        return reasons;
    };
    for (const bool endsWell : {false, true, false, true}) run(endsWell);
    // Four runs came before this one, but three records are expected.
    EXPECT_EQ(run(true), "101");
}

TEST_F(StandInsTest, AFullReportKeepsOnePredecessor) {
    ReportFile report;
    report.open(folder + "/reports/a.jsonl");
    // A million letters make the file full, so the next append moves it to .old, in place of the
    // file there. After three rounds "c" is current, "b" is the predecessor and "a" is gone.
    for (const char letter : {'a', 'b', 'c'}) report.append(std::string(1'000'000, letter));
    EXPECT_EQ(readFile(folder + "/reports/a.jsonl").front(), 'c');
    EXPECT_EQ(readFile(folder + "/reports/a.jsonl.old").front(), 'b');
}

}  // namespace
