// The radio's player against streams that a thread of the test writes.
#include <gmock/gmock.h>
#include <latch>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/net/Http.h"
#include "game/online/radio/RadioPlayer.h"
#include "server/core/ServerSettings.h"
#include "tests/support/HeadlessTest.h"

namespace {

using testing::HasSubstr;

// What a station sends. An end that is an empty string finishes the stream without an error, which
// is not the same as having no end.
struct Script {
    int status = 200;
    std::string body;
    std::optional<std::string> end = {};  // its error; without an end the stream stalls
};

// Stands in for the network: start hands the script to the transfer from a thread of its own, as
// real data would come. The latch counts down once, so a station serves a single transfer.
class Station : public HttpClient {
public:
    explicit Station(Script script) : script(std::move(script)) {}
    void start(std::shared_ptr<HttpTransfer> given) override {
        // Stored before the thread starts, because the thread reads it.
        transfer = std::move(given);
        thread = std::jthread([this] {
            transfer->receiveHead(script.status, {});
            if (!script.body.empty()) transfer->receiveBody(script.body);
            if (script.end) transfer->finish(*script.end);
            // Comes after finish, so whoever has waited for the latch finds the end of the stream
            // delivered as well.
            hasSentAll.count_down();
            // A stalled stream keeps its thread until the player gives up and aborts the transfer;
            // only then is it finished.
            if (script.end) return;
            while (!transfer->isAborted()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            transfer->finish();
        });
    }

    const Script script;
    std::shared_ptr<HttpTransfer> transfer;
    std::latch hasSentAll{1};
    // The last member, so it is joined before the transfer and the latch it uses are gone.
    std::jthread thread;
};

class RadioTest : public HeadlessTest {
protected:
    static std::string programme(std::size_t bytes) {
        return readFile(server::standardSettings().contentFolder + "/radio.mp3").substr(777, bytes);
    }
    // Until its error.
    std::string play(Script script, const std::function<void(const RadioPlayer&)>& eachFrame = {}) {
        const auto station = std::make_shared<Station>(std::move(script));
        setHttpClient(station);
        std::string error;
        // The player lives only as long as the loop and is gone before the join below. That
        // matters for a stalled stream, whose thread ends only when its transfer has been aborted.
        for (RadioPlayer player({"http://radio.test", 3, 4}, 1); error.empty(); error = player.errorReason()) {
            player.update();
            // Or the frames would outrun the thread. Only a full buffer holds it up, until some of it is played.
            const bool hasRoom = station->script.body.size() < 10'000 || player.GetStreamingStatus() > StreamingStatus::Red;
            if (station->transfer && hasRoom) station->hasSentAll.wait();
            headless.frames();
            if (eachFrame) eachFrame(player);
        }
        station->thread.join();
        headless.frames();
        return error;
    }
};

TEST_F(RadioTest, AStreamIsHeardUntilItRunsDry) {
    gameAudio().openRecorder();
    double secondsOfSound = 0;
    bool wasGreen = false;
    const std::string error = play({.body = programme(20'000)}, [&](const RadioPlayer& player) {
        // Takes one frame's worth of sound at a time. A frame louder than 0.001 counts as a
        // sixtieth of a second, so 270 such frames make the 4.5 seconds expected below.
        const std::vector<float> heard = gameAudio().record(1 / 60.f);
        if (std::ranges::max(heard) > 0.001f) secondsOfSound += 1 / 60.0;
        wasGreen |= player.GetStreamingStatus() == StreamingStatus::Green;
    });
    EXPECT_TRUE(wasGreen);
    EXPECT_NEAR(secondsOfSound, 4.5, 0.5) << "five seconds, less what stays in the buffer";
    EXPECT_THAT(error, HasSubstr("too much time waiting to catch up"));
}

TEST_F(RadioTest, WhatIsNoStreamEndsInAnError) {
    std::string noise(40'000, '\0');
    Random dice(1);
    for (char& byte : noise) byte = static_cast<char>(dice.range(0, 255));
    // The same 20,000 good bytes end differently by what follows: a stall runs dry in the test
    // above, and an error of the stream is passed on here. Too few bytes never start to play,
    // 90,000 at once overflow the buffer, and noise fails to decode both from the start and after
    // 3000 good bytes.
    const std::pair<Script, const char*> cases[] = {
        {{.body = "", .end = ""}, "content length is empty"},
        {{.body = "", .end = "refused"}, "Someone aborted"},
        {{.status = 404, .body = "not here", .end = ""}, "not a streaming reply"},
        {{.body = ""}, "Stale read position"},
        {{.body = programme(500)}, "Stale read position"},
        {{.body = programme(6000), .end = ""}, "Failed to start buffering"},
        {{.body = programme(20'000), .end = "reset"}, "sourceStream exception: reset"},
        {{.body = programme(90'000)}, "Buffer full."},
        {{.body = noise}, "Failed to decode data."},
        {{.body = programme(3000) + noise.substr(0, 17'000)}, "Failed to decode data."},
    };
    for (const auto& [script, error] : cases) EXPECT_THAT(play(script), HasSubstr(error));
}

// The limits are the times multiplied by the rate: 3 * 4096 = 12,288 and 4 * 4096 = 16,384. Below
// them the pitch is 0.99, above them 1.01, and halfway, at 14,336, it is 1. At the lower limit
// itself it is already close to 1, about 0.9999. With equal times there is no range to divide by,
// and the limit gives 1.
TEST(RadioBuffer, ThePitchFollowsTheDepth) {
    const struct {
        int minTime, maxTime;
        std::size_t depth;
        float pitch;
    } cases[] = {{3, 4, 12'287, 0.99f},
                 {3, 4, 12'288, 120.99f / 121},
                 {3, 4, 14'336, 1},
                 {3, 4, 16'385, 1.01f},
                 {3, 3, 12'288, 1}};
    for (const auto& [minTime, maxTime, depth, pitch] : cases) {
        DoubleEndedStreamBuff buffer(4096, minTime, maxTime);
        buffer.Write(std::string(depth, 'x'));
        EXPECT_FLOAT_EQ(buffer.PitchBend(), pitch) << depth;
    }
}

}  // namespace
