/*
 * Shows how a feature service holds back a server record until the configuration it depends on has
 * arrived, and what ends with its destruction. A small service takes pins from sideband data and a
 * factor from a push, and publishes their product; the test pushes both in varying order and
 * collects the published points.
 */
#include "game/online/AwaitingConfig.h"
#include "game/online/config/VantelService.h"
#include "game/online/models/SidebandData.h"
#include "tests/support/ScriptedLinkTest.h"

namespace {

using testing::ElementsAre;

struct PointsEvent : EventHubEvent {
    int points = 0;
};

// Pins times a factor that the server pushes.
class PointsService : public FeatureService {
public:
    PointsService() {
        publishesLatest<PointsEvent>();
        onSideband(&SidebandData::pinsEarned, [this](User&, int given) { pins.offer(given); });
        onPush<VantelTopic, VantelConfigUpdatedMessage>([this](const auto& message) {
            factor = message.vantelConfigs.at("factor").intVal;
            pins.retry();
        });
        after(Duration::fromSeconds(5), [this] { ++calls; });
    }
    int calls = 0;

private:
    int factor = 0;
    // Returning false keeps the value waiting, and the push handler's retry() runs this again. A
    // factor of 0 means that none has arrived yet.
    AwaitingConfig<int> pins{[this](int count) {
        ++calls;
        if (factor) publish(PointsEvent{{}, count * factor});
        return factor != 0;
    }};
};

class Services : public ScriptedLinkTest {
protected:
    void sendPins(int pins) {
        push("user", "UserStateUpdatedMessage", R"("sideband":{"pinsEarned":)" + std::to_string(pins) + '}');
        settle();
    }
    void sendFactor() {
        push("vantel", "VantelConfigUpdatedMessage", R"("vantelConfigs":{"factor":{"intVal":10}})");
        settle();
    }
};

TEST_F(Services, ARecordWaitsForItsConfigurationAndDestroyEndsEverything) {
    const auto service = makeOwner<PointsService>();
    std::vector<int> points;
    link->subscribe<PointsEvent>([&](const auto& event) { points.push_back(event.points); });
    connect();
    logIn();
    sendPins(1);
    sendPins(2);
    sendFactor();
    sendFactor();
    // The second record replaced the waiting first one, so 2 times 10 is published. The repeated
    // factor adds nothing, since the value was already used.
    EXPECT_THAT(points, ElementsAre(20));

    service->destroy();
    service->calls = 0;
    const auto successor = makeOwner<PointsService>();
    sendPins(3);
    sendFactor();
    // Six seconds outlast the five-second timer of the constructor, so a timer surviving destroy()
    // would show in calls. The successor starts without a factor and publishes 3 times 10 once it
    // comes.
    headless.run(6);
    EXPECT_THAT(points, ElementsAre(20, 30));
    EXPECT_EQ(service->calls, 0);
}

}  // namespace
