// Small inputs that would cost a stack, seconds or gigabytes if they were taken at their word.
#include <gtest/gtest.h>

#include "engine/base/Exception.h"
#include "engine/data/Gzip.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Texture.h"
#include "game/core/text/Expression.h"

namespace {

using namespace std::string_literals;

std::string repeated(std::string_view text, int count) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

// The try covers the whole body. Only an Exception counts as a refusal, anything else fails the
// test.
bool parses(const std::string& formula) try {
    Expression::parse(formula);
    return true;
} catch (const Exception&) {
    return false;
}

// Zeros pack so well that a small input unpacks to many bytes. The sizes are compared so that an
// output cut off at the limit does not pass for a success.
bool unpacks(std::size_t bytes, std::size_t mostBytes) try {
    return gunzip(gzip(std::string(bytes, '\0')), mostBytes).size() == bytes;
} catch (const Exception&) {
    return false;
}

// The picture is one pixel high, so its width alone decides and the test itself needs little
// memory.
bool loadsPicture(int width) { return Texture().loadImage(Texture(width, 1).encodePng()); }

// A grey square that comes in so many passes.
bool loadsPhoto(int passes) {
    // The s after the literals keeps their zero bytes, at which a plain literal would end. Only
    // the repeated part grows with the passes.
    return Texture().loadImage(bytesOf("\xFF\xD8\xFF\xDB\0\x43\0"s + std::string(64, '\1') +
                                       "\xFF\xC2\0\x0B\x08\0\x08\0\x08\1\1\x11\0\xFF\xC4\0\x14\0\1"s +
                                       std::string(16, '\0') + repeated("\xFF\xDA\0\x08\1\1\0\0\0\0\0"s, passes) +
                                       "\xFF\xD9"));
}

TEST(HostileInput, IsRefusedJustBeyondItsLimit) {
    // Each row holds one input at the limit and one a single step beyond it, such as 64 and 65
    // brackets. The digits differ: there, beyond asks whether the text grew past 99 characters.
    const struct {
        const char* name;
        bool within, beyond;
    } cases[] = {
        {"brackets", parses(repeated("(", 64) + "1" + repeated(")", 64)),
         parses(repeated("(", 65) + "1" + repeated(")", 65))},
        {"negations", parses(repeated("!", 64) + "true"), parses(repeated("!", 65) + "true")},
        {"long sum", parses("1" + repeated("+1", 499)), parses("1" + repeated("+1", 500))},
        {"digits", formatText("{0:D99}", 1).size() == 99, formatText("{0:D999999999}", 1).size() > 99},
        {"picture", loadsPicture(4096), loadsPicture(4097)},
        {"passes of a photo", loadsPhoto(100), loadsPhoto(101)},
        {"packed zeros", unpacks(100'000, 100'000), unpacks(100'001, 100'000)},
    };
    for (const auto& row : cases) {
        EXPECT_TRUE(row.within) << row.name;
        EXPECT_FALSE(row.beyond) << row.name;
    }
}

}  // namespace
