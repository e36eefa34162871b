/*
 * Checks how the game data is refreshed part by part: the client sends the hashes of the parts it
 * holds, and the server returns changed parts and the keys of those to drop. Every test goes
 * through refresh(), or starts a request without signing in, and then compares the request body,
 * the data in memory and the packed file on disk. reload() gives up the data in memory, so what is
 * known after it comes from that file.
 */
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/data/Gzip.h"
#include "game/online/config/GlobalDataServiceApi.h"
#include "game/online/models/GlobalGameData.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

constexpr const char* wholeData = R"({"invalidKeys":[],"dataParts":{
    "featureFlags":{"shaHash":"1","jsonData":["old"]},
    "serverSettings":{"shaHash":"2","jsonData":{"webStoreUrl":"shop"}}}})";

class GlobalData : public ScriptedLinkTest {
protected:
    GlobalDataServiceApi& globalData() { return service<GlobalDataServiceApi>(); }
    // The reply has to be set before the sign-in, since the request leaves only once the player is
    // signed in. The empty handler takes the rejection that some callers expect.
    Promise<GlobalDataServiceApi::Data> refresh(const std::string& result, bool force = false) {
        answerRequestsWith(result);
        const auto data = globalData().getData(force);
        data.fail(*link, [] {});
        signIn();
        settle();
        return data;
    }
    const std::string file = application().settings.dataFolder + "/GlobalGameData";
};

TEST_F(GlobalData, OnlyWhatHasChangedTravels) {
    // Subscribing brings an event at once, still without data, hence the leading false. The
    // refresh adds a single true, and asking again without force adds none.
    std::vector<bool> published;
    link->subscribe<GlobalDataServiceApi::DataUpdatedEvent>(
        [&](const auto& event) { published.push_back(!!event.data); });
    settle();
    EXPECT_EQ(refresh(wholeData).value()->serverSettings.webStoreUrl, "shop");
    EXPECT_EQ(network->requests.at(0).body, R"({"shaHashes":{}})");
    EXPECT_EQ(network->requests.at(0).headers.find("network-id"), "ANONYMOUS_DEVICE");
    EXPECT_EQ(globalData().getData().value(), currentGameData());
    EXPECT_THAT(published, testing::ElementsAre(false, true));

    reload();
    // The saved data is asked for before the refresh and still has "old" in it afterwards: the
    // refresh does not alter data that was already handed out.
    const auto saved = globalData().getSavedData();
    const auto data = refresh(
        R"({"dataParts":{"featureFlags":{"shaHash":"3","jsonData":["new"]}},"invalidKeys":["serverSettings"]})");
    EXPECT_TRUE(saved.value()->featureFlags->contains("old"));
    // Both hashes come from the file, as the reload has emptied the memory.
    EXPECT_EQ(network->requests.at(1).body, R"({"shaHashes":{"featureFlags":"1","serverSettings":"2"}})");
    EXPECT_EQ(data.value()->serverSettings.webStoreUrl, "");
    // The dropped part leaves the file together with its hash. Were the hash kept, the server
    // would take the part for known and not send it again.
    EXPECT_EQ(gunzip(bytesOf(readFile(file))), R"({"data":{"featureFlags":["new"]},"shaHashes":{"featureFlags":"3"}})");
}

TEST_F(GlobalData, AFailedRefreshDeletesTheFileAndKeepsWhatIsInMemory) {
    // In turn: the list of dropped keys is missing, the reply neither brings nor drops anything, a
    // part comes without its hash, and the JSON breaks off.
    for (const char* wrong : {R"({"dataParts":{}})", R"({"dataParts":{},"invalidKeys":[]})",
                              R"({"dataParts":{"featureFlags":{"jsonData":7}},"invalidKeys":[]})", "{"}) {
        // Forced, so that each round begins with a new file on disk for the wrong reply to delete.
        const auto good = refresh(wholeData, true).value();
        ASSERT_TRUE(std::filesystem::exists(file));
        EXPECT_EQ(refresh(wrong, true).state(), PromiseState::rejected) << wrong;
        EXPECT_EQ(currentGameData(), good);
        EXPECT_FALSE(std::filesystem::exists(file));
    }
}

TEST_F(GlobalData, ARefreshThatWaitsForTheSignInEndsWithAReload) {
    const auto data = globalData().getData();
    // A weak pointer, so the test itself does not keep the service alive. The refresh still
    // waiting for the sign-in must not do so either.
    const std::weak_ptr<Owner> waiting = dynamic_cast<Owner&>(globalData()).weak_from_this();
    settle();
    EXPECT_TRUE(data.isPending() && network->requests.empty());
    reload();
    settle();
    EXPECT_TRUE(waiting.expired());
}

TEST_F(GlobalData, ADamagedFileCountsAsNone) {
    const auto packed = [](const std::string& text) { return std::string(textOf(gzip(text))); };
    const std::string whole = R"({"data":{"featureFlags":[]},"shaHashes":{"featureFlags":"1"}})";
    // Besides empty, unpacked, cut and wrongly shaped files there are two extremes: 100,000 open
    // brackets, which would exhaust the stack of a parser that recurses without a limit, and 100
    // MiB of blanks, which take little room until they are unpacked.
    const std::string files[] = {"",
                                 whole,
                                 packed(whole).substr(0, 40),
                                 packed("null"),
                                 packed("[]"),
                                 packed(R"({"shaHashes":{"featureFlags":"1"}})"),
                                 packed(R"({"data":{"a":)" + std::string(100'000, '[')),
                                 packed(whole + std::string(100 << 20, ' '))};
    for (const std::string& content : files) {
        reload();
        writeFile(file, content);
        EXPECT_EQ(refresh(wholeData).state(), PromiseState::resolved);
        // Empty hashes show that nothing was taken from the file, so the server sends everything.
        // The number printed on failure is the index into files.
        EXPECT_EQ(network->requests.back().body, R"({"shaHashes":{}})") << &content - files;
    }
}

}  // namespace
