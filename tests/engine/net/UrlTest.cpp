/*
 * Holds the parsing and resolving of URLs and their percent coding to short tables and examples of
 * text.
 */
#include <gtest/gtest.h>

#include "engine/net/Url.h"

TEST(Url, IsTakenApartOrRefused) {
    // The second text joins host, port, origin and target; an empty one means refusal. Scheme and
    // host become lower case, https implies 443, and the fragment is dropped.
    const std::pair<const char*, const char*> cases[] = {
        {"HTTPS://Pool.Example", "pool.example 443 https://pool.example /"},
        {"ws://127.0.0.1:8080/ws-api/?a=1#top", "127.0.0.1 8080 ws://127.0.0.1:8080 /ws-api/?a=1"},
        {"http://[::1]:81?q=/x", "::1 81 http://[::1]:81 /?q=/x"},
        {"pool.example", ""},
        {"file:///etc/passwd", ""},
        {"http://", ""},
        {"http://a:0", ""},
        {"http://a:65536", ""},
        {"http://a:8x", ""},
        {"http://me@a/", ""},
        {"http://a/b c", ""},
        {"http://[::1", ""},
    };
    for (const auto& [text, parts] : cases) {
        const auto url = Url::parse(text);
        EXPECT_EQ(url ? url->host + ' ' + std::to_string(url->port) + ' ' + url->origin() + ' ' + url->target() : "",
                  parts)
            << text;
    }
}

TEST(Url, AReferenceIsResolvedAgainstItsBase) {
    // A relative path replaces the last segment, d, and climbing above the root stops there. An
    // empty reference keeps the base's query.
    const std::pair<const char*, const char*> cases[] = {
        {"/api/x", "http://a/api/x"}, {"g?y", "http://a/b/c/g?y"}, {"../../../g", "http://a/g"},
        {"?y", "http://a/b/c/d?y"},   {"", "http://a/b/c/d?q"},    {"//g/h", "http://g/h"},
        {"https://g/", "https://g/"},
    };
    for (const auto& [reference, resolved] : cases) EXPECT_EQ(resolveUrl("http://a/b/c/d?q", reference), resolved);
}

TEST(Url, PercentSignsComeAndGo) {
    EXPECT_EQ(percentEncode("a-b c&é"), "a-b%20c%26%C3%A9");
    // What isn't a percent sign with two hex digits stays as it is.
    EXPECT_EQ(percentDecode("%zz%c3%A9 100%4"), "%zzé 100%4");
    EXPECT_EQ(percentDecode("%41"), "A");
}
