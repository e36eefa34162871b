/*
 * Feeds link texts to the parser and compares a flat rendering of the result, then checks what the
 * parser writes to the log.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "game/online/links/DeepLinkingServiceApi.h"

TEST(DeepLink, IsReadAsCommandReferrerAndQuery) {
    // In the gifts link both ; and & separate parameters, a value begins after the first =, a name
    // without = gets an empty value, and repeated names are joined by a comma. In the profile link
    // A%2542 is kept as A%42, while the referrer is decoded once more to AB.
    const struct {
        const char *text, *read;
    } links[] = {
        {"corvane://store/coins/", "store/coins"},
        {"corvane://Sto re\n//a", "store//a"},
        {"https://example.invalid/cues/7#top", "cues/7"},
        {"https://example.invalid/app?x=1&tav_deep_link=store%2Fcoins%3Frid%3DR", "store/coins from R rid=R"},
        {"corvane://profile?tav_rid=A%2542&rid=C", "profile from AB tav_rid=A%42 rid=C"},
        {"corvane://gifts?a=1=2;b&a=3", "gifts a=1=2,3 b="},
        {"null", "none"},
        {"", "none"},
        {"corvane://a+b", "none"},
        {"corvane://x?tav_deep_link", "none"},
    };
    for (const auto& [text, expected] : links) {
        const auto link = DeepLinkDescription::fromDeepLinkString(text);
        std::string read = link ? link->toString() : "none";
        if (link && link->referrerId) read += " from " + *link->referrerId;
        if (link)
            for (const auto& [name, value] : link->queryParameters) read += ' ' + name + '=' + value;
        EXPECT_EQ(read, expected) << text;
    }
}

TEST(DeepLink, KeepsItsValuesOutOfTheLog) {
    std::string log;
    const LogSink sink([&](LogLevel, const std::string& line) { log += line; });
    DeepLinkDescription::fromDeepLinkString("corvane://xsolla-authorization/secret?payload=secret");
    // Finding the parameter's name proves that the link was logged at all; otherwise the next
    // check would pass on an empty log.
    EXPECT_NE(log.find("payload"), log.npos);
    EXPECT_EQ(log.find("secret"), log.npos);
}
