// When a value comes from memory and when it is fetched again.
#include "game/core/caches/Cache.h"
#include "game/core/collections/Pair.h"
#include "tests/game/core/CoreTest.h"

namespace {

using testing::ElementsAre;
using Guild = std::shared_ptr<std::string>;

// The promises are kept in the order of the loads, so requests[0] belongs to the first key that
// reached the loader and requests[1] to the next. A test plays the server by resolving or
// rejecting them when it likes.
class CacheTest : public CoreTest {
protected:
    // Remembers what is asked for and answers when the test says so.
    template<class V>
    auto loader(std::vector<Promise<V>>& requests) {
        // Holds the vector by reference and the fixture by pointer, so both must outlive the last
        // load of the cache that gets this loader.
        return [&](const std::string& key, const Promise<V>& promise) {
            trace += key + " ";
            requests.push_back(promise);
        };
    }
    // Gives an empty string for a promise that is pending or fulfilled, so comparing with a
    // message also proves that the promise was rejected.
    static std::string failureOf(const auto& promise) {
        if (promise.state() != PromiseState::rejected) return "";
        promise.core()->setHandled();
        return describeFailure(promise.failure());
    }
    std::vector<Promise<int>> requests;
};

TEST_F(CacheTest, OneRequestServesAllUntilTheValueIsTooOld) {
    const Instant start = Instant::fromUnixSeconds(1'700'000'000);
    headless.setWallTime(start);
    const auto cache = CacheBuilder<std::string, int>()
                           .setMaxTimeToLive(Duration::fromMinutes(5))
                           .setValueLoader(loader(requests))
                           .build();
    // Both calls come before the answer, so the second joins the load already under way and gets
    // the very same promise.
    const auto first = cache->get("a"), second = cache->get("a");
    EXPECT_EQ(first.id(), second.id());
    requests[0].resolve(1);
    EXPECT_EQ(second.value(), 1);
    // The age limit itself is already too old: one nanosecond short of five minutes the 1 still
    // comes from memory, at exactly five minutes the loader is asked again.
    headless.setWallTime(start + Duration::fromMinutes(5) - Duration::fromNanoseconds(1));
    EXPECT_EQ(cache->get("a").value(), 1);
    EXPECT_EQ(takeTrace(), "a ");
    headless.setWallTime(start + Duration::fromMinutes(5));
    // An outdated value is not handed out while the new one loads; the caller has to wait.
    EXPECT_TRUE(cache->get("a").isPending());
    EXPECT_EQ(takeTrace(), "a ");
}

TEST_F(CacheTest, AFailedLoadIsTriedAgain) {
    const auto cache = CacheBuilder<std::string, int>().setValueLoader(loader(requests)).build();
    const auto failed = cache->get("a");
    requests[0].reject(std::make_exception_ptr(Exception("offline")));
    EXPECT_EQ(failureOf(failed), "offline");
    // A rejected promise must not stay in the cache, or this call would return the old failure and
    // requests[1] would not exist.
    const auto again = cache->get("a");
    requests[1].resolve(2);
    EXPECT_EQ(again.value(), 2);
    EXPECT_EQ(cache->get("a").value(), 2);
}

TEST_F(CacheTest, WhatIsPutInCountsUntilTheLoadedValueComes) {
    const auto cache = CacheBuilder<std::string, int>().setValueLoader(loader(requests)).build();
    const auto loading = cache->get("a");
    // Set while the load is still open. Readers get 5 at once, yet the load is not cancelled: its
    // 6 reaches the first caller and then replaces the 5.
    cache->set("a", 5);
    EXPECT_EQ(cache->get("a").value(), 5);
    requests[0].resolve(6);
    EXPECT_EQ(loading.value(), 6);
    EXPECT_EQ(cache->get("a").value(), 6);

    cache->get("b").done(*cache, [](int) {});
    cache->invalidate("b");
    // Starts a third load, requests[2]. The answer given next goes to requests[1], the load of the
    // dropped entry, and must not fill the new one.
    const auto fresh = cache->get("b");
    requests[1].resolve(1);
    EXPECT_TRUE(fresh.isPending()) << "the old request belongs to the entry that was dropped";
}

TEST_F(CacheTest, AFullCacheForgetsAQuarterTheLeastUsedFirst) {
    std::vector<std::string> loaded;
    const auto cache = CacheBuilder<std::string, int>()
                           .setMaxEntries(100)
                           .setValueLoader([&](const std::string& key, const Promise<int>& promise) {
                               loaded.push_back(key);
                               promise.resolve(1);
                           })
                           .build();
    for (int i = 0; i < 100; ++i) cache->get(std::to_string(i));
    // This second read makes "0" recently used, which saves it although it was loaded first.
    cache->get("0");
    // The 101st key makes the cache drop 25 entries, "1" to "25". What stays is "0" and "26" to
    // "100", which is 1 + 75 = 76.
    cache->get("100");
    // Forgets the 101 first loads, so whatever is listed from here on was fetched a second time.
    loaded.clear();
    // Reads just the survivors. Reading a dropped key here would load it and could push out
    // others, which would spoil the count.
    for (int i = 100; i >= 26; --i) cache->get(std::to_string(i));
    cache->get("0");
    EXPECT_TRUE(loaded.empty()) << "76 entries are left";
    cache->get("25");
    EXPECT_THAT(loaded, ElementsAre("25"));
}

TEST_F(CacheTest, NothingIsNoValue) {
    const auto empty = CacheBuilder<Pair<std::string, int>, int>().build();
    // A key made of two parts is written into the message with a comma between them.
    EXPECT_EQ(failureOf(empty->get({"a", 2})), "Value not found for key a, 2 and no loader was specified");
    std::vector<Promise<Guild>> guilds;
    const auto cache = CacheBuilder<std::string, Guild>().setValueLoader(loader(guilds)).build();
    const auto first = cache->get("g7");
    // A null answer still fulfils the promise that waited for it, but it is not kept as a value:
    // the next get is rejected as not found.
    guilds[0].resolve(nullptr);
    EXPECT_EQ(first.value(), nullptr);
    EXPECT_EQ(failureOf(cache->get("g7")), "Value not found for key g7");
}

class BatchTest : public CacheTest {
protected:
    using Answer = Promise<OrderedMap<std::string, int>>;
    // Adds the timer that lets a batch go after its wait, then builds a cache that collects keys
    // for 0.2 seconds or until there are eight. The trace gets the keys of a batch as one word,
    // before the test's own function may answer.
    std::shared_ptr<ICache<std::string, int>> build(std::function<void(const OrderedSet<std::string>&, Answer)> also) {
        add<AutoPromiseTimer>();
        return CacheBuilder<std::string, int>()
            .setBatchLoader(
                [this, also](const OrderedSet<std::string>& keys, const Answer& answer) {
                    for (const std::string& key : keys) trace += key;
                    trace += ' ';
                    also(keys, answer);
                },
                0.2f, 8)
            .build();
    }
    static OrderedMap<std::string, int> valuesFor(const OrderedSet<std::string>& keys) {
        OrderedMap<std::string, int> values;
        // The value is the character code of the key's first letter, so "b" gives 'b' and a
        // mixed-up answer would show.
        for (const std::string& key : keys) values.set(key, key[0]);
        return values;
    }
};

TEST_F(BatchTest, EightKeysGoAtOnceAndTheNinthAfterAWhile) {
    std::vector<Answer> answers;
    const auto cache = build([&](const auto&, const Answer& answer) { answers.push_back(answer); });
    std::vector<Promise<int>> asked;
    // The eighth get sends the batch without any time passing; "i" opens a second batch, which has
    // to wait.
    for (const char key : std::string("abcdefghi")) asked.push_back(cache->get(std::string(1, key)));
    EXPECT_EQ(takeTrace(), "abcdefgh ");
    headless.run(0.19f);
    EXPECT_EQ(takeTrace(), "");
    // Brings the wait to 0.24 seconds, just past the limit of 0.2.
    headless.run(0.05f);
    EXPECT_EQ(takeTrace(), "i ");
    // Leaves out "b", which was asked for, and adds "z", which was not. The missing key fails by
    // itself while its neighbours get their values; the extra one does no harm.
    answers[0].resolve(valuesFor({"a", "c", "d", "e", "f", "g", "h", "z"}));
    EXPECT_EQ(asked[0].value(), 'a');
    EXPECT_EQ(failureOf(asked[1]), "Key not returned in batch for key b");
    // A batch that fails as a whole passes its failure on to the keys in it, here "i" alone.
    answers[1].reject(std::make_exception_ptr(Exception("offline")));
    EXPECT_EQ(failureOf(asked[8]), "offline");
}

TEST_F(BatchTest, AnAnswerInsideTheCallMayAskForMore) {
    const auto cache =
        build([](const OrderedSet<std::string>& keys, const Answer& answer) { answer.resolve(valuesFor(keys)); });
    int next = 0;
    // "b" is asked for while the answer to "a" is still being handed out. It must go into a new
    // batch with its own wait, hence the second run of 0.3 seconds.
    cache->get("a").done(*cache, [&](int) { cache->get("b").done(*cache, [&](int value) { next = value; }); });
    headless.run(0.3f);
    EXPECT_EQ(takeTrace(), "a ");
    headless.run(0.3f);
    EXPECT_EQ(takeTrace(), "b ");
    EXPECT_EQ(next, 'b');
}

}  // namespace
