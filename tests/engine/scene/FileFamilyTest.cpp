/*
 * Checks how one text with lists of choices and file patterns unfolds into many files, and that
 * mistakes are reported with the name and line of the text.
 */
#include <gmock/gmock.h>

#include "engine/base/Exception.h"
#include "engine/scene/FileFamily.h"

TEST(FileFamily, AFileIsMadeForEachChoiceThatItsPathNames) {
    std::vector<std::string> made;
    for (const FamilyMember& member :
         membersOfFamily("each level = 0 1\n"
                         "each size feet\n  - 7\n  8Foot 8\n"
                         "file Oak<size>/Frame_<level>.txt\n  a <feet>\n    b <level> <b>\n"
                         "# one only\n"
                         "file Lamp.txt\n  #FFF\n",
                         "tables"))
        made.push_back(member.path + ": " + member.text);
    // The list given first varies slowest, and "-" stands for an empty value, hence plain "Oak".
    // Names without a list, such as <b>, stay as written, and the first indent is removed.
    EXPECT_THAT(made,
                testing::ElementsAre("Oak/Frame_0.txt: a 7\n  b 0 <b>\n", "Oak8Foot/Frame_0.txt: a 8\n  b 0 <b>\n",
                                     "Oak/Frame_1.txt: a 7\n  b 1 <b>\n", "Oak8Foot/Frame_1.txt: a 8\n  b 1 <b>\n",
                                     "Lamp.txt: #FFF\n"));
}

TEST(FileFamily, AValueGoesToAllNamesOfItsList) {
    // One value fills both names, 7 and 7, while "free 1" gives each its own.
    const auto made = membersOfFamily("each cue paint = 7\n  free 1\nfile <cue>.txt\n  <paint>\n", "cues");
    ASSERT_EQ(made.size(), 2u);
    EXPECT_EQ(made[0].path + ' ' + made[0].text + made[1].path + ' ' + made[1].text, "7.txt 7\nfree.txt 1\n");
}

TEST(FileFamily, AMistakeNamesItsLine) {
    // Each text goes wrong on its second line; empty lines count too.
    for (const char* const text : {"each a b\n  1", "each a = 1\nobject X", "\n  stray", "\nfile"})
        EXPECT_THAT([&] { membersOfFamily(text, "f"); }, testing::ThrowsMessage<Exception>(testing::StartsWith("f:2:")))
            << text;
}
