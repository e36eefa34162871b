/*
 * Checks the conversions between bytes and text, the digests and the file functions, mostly
 * against fixed results. Damaged or malformed input has to end in an Exception and never in a
 * partial result.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <set>

#include "engine/base/Exception.h"
#include "engine/data/Base64.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Guid.h"
#include "engine/data/Gzip.h"

namespace {

TEST(Gzip, SpeaksTheServersForm) {
    const Bytes packed = gzip("hello hello hello");
    // The header is fixed, with a time of zero, so packing does not depend on when it happens.
    EXPECT_EQ(hexText(ByteView(packed).first(10)), "1f8b0800000000000003");
    EXPECT_EQ(gunzip(packed), "hello hello hello");
    // Empty text gives no bytes at all instead of an empty gzip stream, and reading accepts that
    // in return.
    EXPECT_TRUE(gzip("").empty());
    EXPECT_EQ(gunzip({}), "");

    // Streams set one after another are read as one text, so reading must not stop at the end of
    // the first.
    Bytes two = packed;
    two.insert(two.end(), packed.begin(), packed.end());
    EXPECT_EQ(gunzip(two), "hello hello hellohello hello hello");
}

TEST(Gzip, RefusesDamagedData) {
    std::string text;
    for (int i = 0; i < 50000; ++i) text += std::to_string(i * 7919);
    Bytes packed = gzip(text);
    EXPECT_EQ(gunzip(packed), text);
    // The cuts fall into the trailer and into the header. The views are taken before the flipped
    // bit below alters the data.
    EXPECT_THROW(gunzip(ByteView(packed).first(packed.size() - 1)), Exception);
    EXPECT_THROW(gunzip(ByteView(packed).first(5)), Exception);
    packed[packed.size() / 2] ^= 1;
    EXPECT_THROW(gunzip(packed), Exception);
    EXPECT_THROW(gunzip(bytesOf("no gzip")), Exception);
}

TEST(Base64, ThereAndBack) {
    struct Case {
        std::string_view data, text, address;
    };
    // The address form uses - and _ for + and / and has no padding. The last case consists of the
    // values 62 and 63 alone, where the alphabets differ.
    const Case cases[] = {{"", "", ""},
                          {"f", "Zg==", "Zg"},
                          {"fo", "Zm8=", "Zm8"},
                          {"foo", "Zm9v", "Zm9v"},
                          {"\xFB\xFF\xBF", "+/+/", "-_-_"}};
    for (const Case& c : cases) {
        EXPECT_EQ(base64(bytesOf(c.data)), c.text);
        EXPECT_EQ(base64Url(bytesOf(c.data)), c.address);
        EXPECT_EQ(textOf(fromBase64(c.text)), c.data);
        EXPECT_EQ(textOf(fromBase64Url(c.address)), c.data);
    }
    EXPECT_EQ(textOf(fromBase64("Zm\n9v")), "foo");
    // Plain Base64 insists on exact padding at the end, so "Zg" is refused here although the
    // address form accepts it.
    for (const char* wrong : {"Z", "Zg", "Zg=", "Zg===", "Zm9v=", "Z=g=", "Zm9*", "-_-_"})
        EXPECT_THROW(fromBase64(wrong), Exception) << wrong;
}

TEST(Digest, KnownValues) {
    EXPECT_EQ(hexText(md5(bytesOf("abc"))), "900150983cd24fb0d6963f7d28e17f72");
    // The first three groups are stored with their low byte first, so 90015098 is written as
    // 98500190. The last eight bytes keep their order.
    EXPECT_EQ(guidText(md5(bytesOf("abc"))), "98500190-d23c-b04f-d696-3f7d28e17f72");
    EXPECT_EQ(hexText(sha256(bytesOf("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    const std::string one = newGuid();
    EXPECT_NE(one, newGuid());
    EXPECT_EQ(one.size(), 36);
    // Marks a random GUID, and the digit at 19 carries the variant in its upper bits.
    EXPECT_EQ(one[14], '4');
    EXPECT_NE(std::string_view("89ab").find(one[19]), std::string_view::npos) << one;
}

TEST(Files, AreReplacedAsAWhole) {
    // A fresh name keeps runs from meeting each other's files.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / newGuid();
    const std::string path = (folder / "deep" / "file.txt").string();
    EXPECT_FALSE(readFileIfPresent(path));
    EXPECT_THROW(readFile(path), Exception);
    writeFile(path, "first");
    // Shorter than the first text and with a zero byte inside, so neither old remains nor a cut at
    // the zero can go unnoticed.
    writeFile(path, std::string_view("a\0b", 3));
    EXPECT_EQ(readFile(path), std::string("a\0b", 3));
    EXPECT_THROW(writeFile((folder / "deep").string(), "x"), Exception) << "a folder is in the way";
    // Counted after the failed write as well, which must clear away what it had begun.
    const auto left = std::distance(std::filesystem::recursive_directory_iterator(folder), {});
    EXPECT_EQ(left, 2) << "the folder and the file, nothing half written";
    std::filesystem::remove_all(folder);
}

}  // namespace
