// The asset manager against a storage in the test's hand, which can refuse, break off, damage and keep it waiting.
#include <filesystem>
#include <gmock/gmock.h>

#include "engine/data/Files.h"
#include "engine/graphics/Sprite.h"
#include "engine/net/Http.h"
#include "engine/scene/Bundle.h"
#include "engine/types/Json.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/StartupInitializerManager.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/BundleManifest.h"
#include "game/online/assets/DownloadPaths.h"
#include "game/online/assets/InterstitialPicture.h"
#include "game/online/models/InterstitialItem.h"
#include "tests/support/HeadlessTest.h"

namespace {

using std::filesystem::exists;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using Names = std::vector<std::string>;

const std::string base = "http://storage/android/";

// Answers from a map of file names to contents and writes down what it was asked for. A transfer
// is answered inside start(), or, while isHolding is set, waits in held until the test calls
// answerOldest().
class Storage : public HttpClient {
public:
    // cutAt20 sends 20 bytes and then an error, while tooShort sends 20 bytes and claims success,
    // so only the size or the content can give it away. flippedBit keeps the length and changes
    // one bit in the middle.
    enum class Fault { silence, badGateway, notFound, cutAt20, rangeIgnored, flippedBit, tooShort };

    void start(std::shared_ptr<HttpTransfer> transfer) override {
        const HttpRequest& request = transfer->request;
        const std::string name = request.url.substr(base.size()), range = request.headers.find("Range").value_or("");
        // A ranged GET is noted by its range instead of its name, so a resumed download shows up
        // as "bytes=20-" and one begun afresh as "a".
        requests.push_back(request.method == "HEAD" ? "HEAD" : range.empty() ? name : range);
        isHolding ? held.push_back(transfer) : answer(*transfer);
    }

    void answer(HttpTransfer& transfer) {
        const auto file = files.find(transfer.request.url.substr(base.size()));
        // Checked before the faults are touched, so an aborted transfer uses none up. Neither does
        // a HEAD, which is answered just below.
        if (transfer.isAborted()) return transfer.finish(HttpTransfer::abortedError);
        if (transfer.request.method == "HEAD") return reply(transfer, 200, "");
        std::optional<Fault> fault;
        // Each GET that gets this far takes one fault off the front. Once the list is empty, files
        // are served properly again, which the tests use to show that a later attempt succeeds.
        if (!faults.empty()) fault = faults.front(), faults.erase(faults.begin());
        if (fault == Fault::silence) return transfer.finish("No connection");
        if (fault == Fault::badGateway) return reply(transfer, 502, "Bad gateway");
        if (fault == Fault::notFound || file == files.end()) return reply(transfer, 404, "Not found");

        const auto range = fault == Fault::rangeIgnored ? std::nullopt : transfer.request.headers.find("Range");
        // substr(6) skips "bytes=", and stoul stops at the dash: "bytes=20-" gives 20, and the
        // body starts at the 21st byte. A start beyond the end of the file would throw.
        std::string body = file->second.substr(range ? std::stoul(range->substr(6)) : 0);
        if (fault == Fault::flippedBit) body[body.size() / 2] ^= 1;
        // Counts from the start of the range: cut twice, a file arrives as bytes 0 to 19 and then
        // 20 to 39, so the next request is "bytes=40-". resize() would pad a shorter body with
        // zeros, so the rest has to be longer than 20 bytes.
        if (fault == Fault::cutAt20 || fault == Fault::tooShort) body.resize(20);
        reply(transfer, range ? 206 : 200, body, fault == Fault::cutAt20 ? "Connection reset" : "");
    }

    void answerOldest() {
        // There must be a held transfer. It leaves the list before it is answered, because the
        // answer may set off a new request that is pushed onto the same list.
        const auto transfer = held.front();
        held.erase(held.begin());
        answer(*transfer);
    }

    std::map<std::string, std::string> files;
    std::vector<Fault> faults;  // of the next GETs
    std::string acceptRanges = "bytes";
    bool isHolding = false;
    std::vector<std::shared_ptr<HttpTransfer>> held;
    Names requests;

private:
    void reply(HttpTransfer& transfer, int status, const std::string& body, const std::string& error = "") const {
        transfer.receiveHead(status, {{"Accept-Ranges", acceptRanges}});
        transfer.receiveBody(body);
        transfer.finish(error);
    }
};
using enum Storage::Fault;

class DownloadsTest : public HeadlessTest {
protected:
    // The storage is a member with its own initialiser, so it exists by the time this body hands
    // it over. The bundle name has to match the file that release() writes the current manifest's
    // number to.
    DownloadsTest() : HeadlessTest({.workers = WorkerMode::immediate}) {
        setHttpClient(storage);
        auto& configuration = AssetManager::configuration();
        configuration.assetUrlBase = configuration.assetUrlManifestBase = "http://storage/";
        configuration.bundleName = "released";
        createObject("Hub")->addComponent<EventHub>();
        release(7, {"a", "b", "c", "d", "ui/e"});
    }

    // Each bundle holds one text, notes/<its name>.
    void release(int id, const Names& names) {
        // Files of earlier releases stay in the storage; just the manifest and the number in
        // "released" move on. A bundle dropped from the list could thus still be served, and a
        // test that sees it vanish from the device is seeing the manager's work.
        BundleManifest manifest{.manifestId = id, .deployedBundles = {}, .assetToBundleMap = {}};
        for (const std::string& name : names) {
            storage->files[name] = Bundle::pack({{"notes/" + name + ".txt", "What " + name + " says"}});
            // The true length goes into the manifest, so a body that ends early can be told from a
            // whole one. The fields after it stay empty.
            manifest.deployedBundles[name] = {name, std::ssize(storage->files[name]), {}, {}};
            // The key is in lower case although pathOf() asks for "Notes/", so the lookup has to
            // disregard case.
            manifest.assetToBundleMap["assets/postlaunchresources/ondemand/_resources/notes/" + name + ".txt"] = name;
        }
        // The blank and the line break around the number are deliberate: reading it has to put up
        // with both.
        storage->files["released"] = ' ' + std::to_string(id) + '\n';
        storage->files["manifest_" + std::to_string(id) + ".json"] = toJson(manifest);
    }

    // Also anew, on the same device. Gives what the start asked for.
    Names start() {
        // The old managers are destroyed and given a frame before new ones are made, so that what
        // the next start knows comes from the disk and not from memory.
        if (managers) destroy(managers.get());
        frames();
        managers = createObject("Managers");
        managers->addComponent<StartupInitializerManager>();
        managers->addComponent<AssetManager>();
        EXPECT_TRUE(headless.runUntil([] { return StartupInitializerManager::instance()->finished(); }));
        return takeRequests();
    }

    // Empties the list as well, so every expectation covers just the requests since the last call.
    // Whatever a test leaves untaken would turn up in the result of the next start().
    Names takeRequests() { return std::exchange(storage->requests, {}); }
    static AssetManager& assets() { return *AssetManager::instance(); }
    static std::string pathOf(const std::string& name) {
        return AssetManager::constructAssetPath(false, "Notes/" + name, ".txt");
    }
    static std::string fileOf(const std::string& name) { return Utils::getLocalFilePathForDownloadedBundle(name); }

    template<class T>
    T await(const Task<T>& task) {
        EXPECT_TRUE(headless.runUntil(task));
        return task.toPromise().value();
    }
    std::string read(const std::string& name) {
        const auto note = await(assets().loadAssetAsync<TextFile>(pathOf(name)));
        return note ? note->text : "nothing";
    }

    const std::shared_ptr<Storage> storage = std::make_shared<Storage>();
    Ref<Object> managers;
};

TEST_F(DownloadsTest, ABundleIsFetchedOnceAndServesTheNextStartToo) {
    EXPECT_THAT(start(), ElementsAre("released", "manifest_7.json"));
    EXPECT_TRUE(AssetManager::isManifestValid());
    // An asset that no bundle lists gets its plain path back, without the extension.
    EXPECT_EQ(pathOf("unlisted"), "Notes/unlisted");
    // The synchronous load does not fetch: it gives null until the bundle is on the device, and
    // asks the storage for nothing.
    EXPECT_EQ(assets().load<TextFile>(pathOf("ui/e")), nullptr);
    EXPECT_EQ(read("ui/e"), "What ui/e says");
    EXPECT_THAT(takeRequests(), ElementsAre("ui/e"));

    // The number is still 7, so the manifest kept on the device is used and just "released" is
    // asked for.
    EXPECT_THAT(start(), ElementsAre("released"));
    EXPECT_EQ(assets().load<TextFile>(pathOf("ui/e"))->text, "What ui/e says");
    EXPECT_THAT(takeRequests(), IsEmpty());
}

TEST_F(DownloadsTest, WhatGoesWrongOnTheWay) {
    // The waits before new attempts double: two take 1 + 2 = 3 seconds, three take 1 + 2 + 4 = 7,
    // after which the fourth request is the last. A damaged file is fetched again at once, and a
    // single time. Neither a missing file nor a short one reported as complete is tried again. An
    // ignored range leads to a fresh request for the whole file without a further wait.
    const struct {
        const char* name;
        std::vector<Storage::Fault> faults;
        Names requests;
        float secondsWaited = 0;
        bool arrives = true;
        const char* acceptRanges = "bytes";
    } cases[] = {
        {"cut twice", {cutAt20, cutAt20}, {"a", "HEAD", "bytes=20-", "bytes=40-"}, 3},
        {"a refusal's text is no part of the file", {cutAt20, badGateway}, {"a", "HEAD", "bytes=20-", "bytes=20-"}, 3},
        {"the range is ignored", {cutAt20, rangeIgnored}, {"a", "HEAD", "bytes=20-", "a"}, 1},
        {"no ranges", {cutAt20}, {"a", "HEAD", "a"}, 1, true, "none"},
        {"damaged", {flippedBit}, {"a", "a"}},
        {"damaged twice", {flippedBit, flippedBit}, {"a", "a"}, 0, false},
        {"whole by the server's word only", {tooShort}, {"a"}, 0, false},
        {"not there", {notFound}, {"a"}, 0, false},
        {"never an answer", {silence, silence, silence, silence}, {"a", "a", "a", "a"}, 7, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        // Without this the bundle from the case before would be found on the device and no request
        // would be made.
        std::filesystem::remove(fileOf("a"));
        start();
        storage->faults = each.faults;
        storage->acceptRanges = each.acceptRanges;
        const Instant before = TimeUtil::now();
        EXPECT_EQ(read("a"), each.arrives ? "What a says" : "nothing");
        // The time is the headless clock's, and half a second of slack is still less than the
        // shortest wait, so one wait too many or too few is noticed.
        EXPECT_NEAR((TimeUtil::now() - before).totalSeconds(), each.secondsWaited, 0.5);
        EXPECT_THAT(takeRequests(), ElementsAreArray(each.requests));
        EXPECT_EQ(assets().isRequiredToDownloadBundle("a"), !each.arrives);
        // The faults are used up by now. A bundle that failed has to be obtainable at the next
        // request, and one that arrived is simply read again.
        EXPECT_EQ(read("a"), "What a says");
    }
}

TEST_F(DownloadsTest, ThreeAtATimeAndOneFailureEndsTheBatchButFreesItsPlaces) {
    start();
    std::vector<bool> status;
    EventHub::instance()->subscribe<BundleDownloadStatusUpdatedEvent>(
        headless.application, [&](const auto& event) { status.push_back(event.downloading); });
    frames();
    storage->isHolding = true;
    float progress = -1;
    const auto batch =
        assets().downloadBundles({"a", "b", "c", "d", "ui/e"}, [&](auto& now) { progress = now.progress; });
    batch.fail(headless.application, [] {});
    // "a" is already on its way for the batch, so this call joins that download: the list below
    // holds "a" once, and the promise resolves as soon as "a" is there, well before the batch
    // ends.
    const auto joined = assets().downloadBundles({"a"});
    frames(2);
    EXPECT_THAT(takeRequests(), ElementsAre("a", "b", "c"));
    storage->answerOldest();
    frames(3);
    EXPECT_THAT(takeRequests(), ElementsAre("d"));
    // Progress counts finished bundles: one of five is 0.2.
    EXPECT_FLOAT_EQ(progress, 0.2f);
    EXPECT_EQ(joined.state(), PromiseState::resolved);

    // The oldest held transfer is now "b", since "a" was answered and "d" took its place. Its 404
    // fails the batch, and "ui/e" is never asked for.
    storage->faults = {notFound};
    storage->answerOldest();
    frames(3);
    const auto* const failure = failureAs<BundleDownloadException>(batch.failure());
    ASSERT_TRUE(failure);
    EXPECT_FALSE(failure->isNonFatal());
    while (!storage->held.empty()) storage->answerOldest();
    frames(3);
    EXPECT_THAT(takeRequests(), IsEmpty());
    // The two calls together give one change to downloading and one back, not a pair for each call
    // or bundle.
    EXPECT_THAT(status, ElementsAre(true, false));

    const auto rest = assets().downloadAllBundlesForNewManifest();
    rest.fail(headless.application, [] {});
    frames(2);
    // "a" is on the device and is not fetched again. "c" and "d" are, so the failed batch did not
    // keep them, and three new requests at once show that its places are free. "ui/e" waits for
    // the fourth.
    EXPECT_THAT(takeRequests(), ElementsAre("b", "c", "d"));
    assets().cancelBundleDownloads();
    while (!storage->held.empty()) storage->answerOldest();
    frames(3);
    // Cancelling fails the promise with the same exception type as a 404 does, but marked as
    // non-fatal, which is how a caller tells the two apart.
    EXPECT_TRUE(failureAs<BundleDownloadException>(rest.failure())->isNonFatal());
}

TEST_F(DownloadsTest, APausedDownloadGoesOnWhereItStoodThoughTheManifestChanged) {
    start();
    storage->isHolding = true;
    const auto download = assets().downloadBundles({"a"});
    frames();
    // The first 30 bytes are delivered by hand, so the transfer is half done when the pause comes.
    storage->held[0]->receiveHead(200, {});
    storage->held[0]->receiveBody(storage->files["a"].substr(0, 30));
    assets().pauseAllDownloads();
    // The pause has aborted the transfer, so this reports the abort instead of sending the file.
    // The 30 bytes that arrived have to survive it.
    storage->answerOldest();
    storage->isHolding = false;
    release(8, {"a"});
    assets().downloadManifest(true);
    headless.run(10);
    // Ten seconds pass with the storage answering freely, yet the bundle is not asked for: a pause
    // holds back bundles but not the manifest.
    EXPECT_THAT(takeRequests(), ElementsAre("a", "released", "manifest_8.json"));

    assets().resumeAllDownloads();
    ASSERT_TRUE(headless.runUntil(download));
    EXPECT_EQ(read("a"), "What a says");
    EXPECT_THAT(takeRequests(), ElementsAre("HEAD", "bytes=30-"));
}

TEST_F(DownloadsTest, ShortPausesUseUpNoRetries) {
    start();
    storage->isHolding = true;
    const auto download = assets().downloadBundles({"a"});
    // Five interruptions are more than the four requests an unanswered download gets in all, so
    // the download would fail here if an abort counted as an attempt.
    for (int pause = 0; pause < 5; ++pause) {
        assets().pauseAllDownloads();
        assets().resumeAllDownloads();
        // Resuming starts no second transfer while the aborted one has yet to report its end. The
        // new one appears in the frames after that.
        ASSERT_EQ(storage->held.size(), 1u);
        storage->answerOldest();
        frames(3);
    }
    storage->answerOldest();
    EXPECT_EQ(await(download.toTask()).numberOfBundlesDownloaded, 1);
}

TEST_F(DownloadsTest, AnAnnouncedManifestIsFetchedOnceAndWhatItDoesNotListGoes) {
    struct Announcer : Owner, EventHubPublisher<DLCManifestUpdatedEvent> {
        // Nothing is published on registering, so the manager hears of a new manifest just when
        // the test publishes the event.
        Events generateInitialStateEvents(const DLCManifestUpdatedEvent*) override { return {}; }
    };
    start();
    await(assets().downloadAllBundlesForNewManifest().toTask());
    // The file no longer has the length that the manifest gives, so "b" has to be dropped although
    // release 8 still lists it.
    writeFile(fileOf("b"), "cut");
    release(8, {"a", "b", "ui/e"});
    takeRequests();
    // Release 8 is out but has not been announced, so the answer is false and, as the request list
    // further down shows, the storage is not even asked.
    EXPECT_FALSE(await(assets().ensureCorrectManifest().toTask()));

    const auto announcer = makeOwner<Announcer>();
    const auto channel = EventHub::instance()->registerPublisher(*announcer);
    frames();
    channel->publishEvent(DLCManifestUpdatedEvent());
    frames(2);
    // Both calls are made before either is awaited, and they have to share one fetch of the number
    // and the manifest.
    const auto first = assets().ensureCorrectManifest(), second = assets().ensureCorrectManifest();
    EXPECT_TRUE(await(first.toTask()) && await(second.toTask()));
    EXPECT_THAT(takeRequests(), ElementsAre("released", "manifest_8.json"));
    EXPECT_THAT(assets().getDownloadedBundleNames(), ElementsAre("a", "ui/e"));
    EXPECT_FALSE(exists(fileOf("b")) || exists(fileOf("c")));
}

TEST_F(DownloadsTest, TheStartEndsWhateverTheManifestIs) {
    // One such name makes the whole manifest refused, "a" included, and the id stays at -1. A
    // slash inside a name, as in "ui/e", is fine.
    for (const std::string name : {"../x", "/etc/x", "a\\b", "manifest.json", ""}) {
        release(7, {"a", name});
        start();
        EXPECT_EQ(AssetManager::getManifestId(), -1) << name;
    }
    // A manifest that is null, one that breaks off, and a number that is not a whole one: start()
    // still has to finish in each case, just without a valid manifest.
    for (const auto& [file, text] :
         {std::pair{"manifest_7.json", "null"}, {"manifest_7.json", "{\"man"}, {"released", "7.0"}}) {
        release(7, {"a"});
        storage->files[file] = text;
        start();
        EXPECT_FALSE(AssetManager::isManifestValid()) << text;
    }

    release(7, {"a"});
    // An unreadable manifest on the device counts as none, and the one from the storage replaces
    // it.
    writeFile(Utils::getLocalManifestFilePath(), "rubbish");
    start();
    EXPECT_TRUE(AssetManager::isManifestValid());

    AssetManager::configuration().initCallback = [](AssetManager& manager) {
        manager.setManifestOverride(BundleManifest::parse(R"({"manifestId": 9})", "override"));
    };
    // With an override in place the storage is not asked at all, and the override is saved as the
    // local manifest.
    EXPECT_THAT(start(), IsEmpty());
    EXPECT_EQ(BundleManifest::loadFile(Utils::getLocalManifestFilePath())->manifestId, 9);
}

TEST_F(DownloadsTest, PicturesAreKeptUntilNobodyHasUsedThemForTwoWeeks) {
    const std::string url = base + "face.png", registry = AssetManager::assetDataPath() + "/streamedAssetsDB.dat";
    storage->files["face.png"] = textOf(Texture(3, 2).encodePng());
    headless.setWallTime(Instant::fromUnixSeconds(1735689600));
    start();
    // Two loads of one address at the same time share a request and give the same texture.
    const auto first = assets().loadTexture(url), second = assets().loadTexture(url);
    EXPECT_EQ(await(first)->width(), 3);
    EXPECT_EQ(await(first), await(second));
    EXPECT_THAT(takeRequests(), ElementsAre("face.png"));
    // The registry is not written at once, so time has to pass before it is read.
    headless.run(2.5f);
    const std::string saved = readFile(registry);
    EXPECT_EQ(saved.size(), 12u + 45);
    // The length 5 is spelt out because the text contains zero bytes. The file opens with a 1 in
    // four little-endian bytes, then 0x24, that is 36, the length of the hash, and then the hash:
    // 5 + 36 = 41 bytes.
    EXPECT_EQ(saved.substr(0, 41), std::string("\1\0\0\0\x24", 5) + Utils::computeGuidHashFor(url));

    start();
    EXPECT_EQ(await(assets().loadTexture(url))->width(), 3);
    EXPECT_THAT(takeRequests(), IsEmpty());

    // 30 bytes end in the middle of the hash. The start has to get over that, and the picture then
    // counts as not cached.
    writeFile(registry, saved.substr(0, 30));
    start();
    EXPECT_FALSE(assets().isTextureCachedOnDisk(url));

    writeFile(registry, saved);
    // The intact registry is put back, and its entry is now a little more than 14 days old. The
    // start has to remove both the entry and the picture file.
    headless.setWallTime(TimeUtil::now() + Duration::fromDays(14.1));
    start();
    EXPECT_FALSE(assets().isTextureCachedOnDisk(url) || exists(Utils::getLocalDiskFilePath(url)));
}

TEST_F(DownloadsTest, WhatIsNoPictureIsNotKept) {
    const std::string url = base + "face.png";
    start();
    // A missing picture gives null, while a body that is no picture gives the plain grey texture.
    // Neither result is remembered, so the real picture is fetched as soon as the storage has it.
    EXPECT_EQ(await(assets().loadTexture(url)), nullptr);
    storage->files["face.png"] = "<html>";
    EXPECT_EQ(await(assets().loadTexture(url)), Texture::plain("grey"));
    storage->files["face.png"] = textOf(Texture(3, 2).encodePng());
    EXPECT_EQ(await(assets().loadTexture(url))->width(), 3);

    headless.run(2.5f);
    // The registry still knows the picture, but the file can't be decoded. It has to be fetched
    // again rather than shown as grey.
    writeFile(Utils::getLocalDiskFilePath(url), "half a pict");
    start();
    EXPECT_EQ(await(assets().loadTexture(url))->width(), 3);
}

TEST_F(DownloadsTest, AnOfferWithoutAPictureInThePlayersLanguageTakesTheEnglishOne) {
    createObject("Texts")->addComponent<LocManager>();
    LocManager::instance()->setLanguage("fr");
    start();
    const auto offer = std::make_shared<BuyNowInterstitialItem>();
    offer->imageUrl = base + "offer-{lang}.png";
    storage->files["offer-en.png"] = textOf(Texture(3, 2).encodePng());
    EXPECT_EQ(await(loadLocalizedImage(offer))->width(), 3);
    // The 404 for French leads straight to the English address, without a second try for the
    // first.
    EXPECT_THAT(takeRequests(), ElementsAre("offer-fr.png", "offer-en.png"));
    EXPECT_TRUE(offer->hasLoadedImage());

    offer->imageUrl = base + "gone-{lang}.png";
    std::exception_ptr failure;
    loadLocalizedImage(offer).toPromise().done(
        headless.application, [] {}, [&](std::exception_ptr given) { failure = given; });
    EXPECT_TRUE(headless.runUntil([&] { return failureAs<NonFatalException>(failure) != nullptr; }));
    // The offer had an image a moment ago. Once its address has changed, that one no longer
    // counts.
    EXPECT_FALSE(offer->hasLoadedImage());
}

}  // namespace
