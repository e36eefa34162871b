// What the link costs: reading the local server's whole global game data, and the main thread's share of one answer.
#include <benchmark/benchmark.h>
#include <chrono>

#include "engine/app/Headless.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/config/DataSnapshot.h"
#include "game/online/models/Inventory.h"
#include "game/online/net/Envelopes.h"
#include "game/online/net/GameServerProxy.h"
#include "game/online/net/TransportMessages.h"
#include "tests/support/GameTest.h"
#include "tests/support/LinkServices.h"
#include "tests/support/ScriptedNetwork.h"
#include "tests/support/TestServer.h"

namespace {

// From the file to the records; all of it is a worker's.
void globalGameData(benchmark::State& state) {
    const Headless headless;
    const TestServer server;
    DataSnapshot snapshot;
    for (const auto& [key, part] : server.catalogue().globalParts()) snapshot.data[key] = part;
    const std::string file = application().settings.dataFolder + "/GlobalGameData";
    snapshot.save(file);
    for (auto _ : state) benchmark::DoNotOptimize(DataSnapshot::load(file).toGameData());
    state.counters["kB"] = static_cast<double>(toJson(snapshot).size()) / 1000;
}
BENCHMARK(globalGameData)->Unit(benchmark::kMillisecond);

// More than a match or a case changes.
SidebandData muchOf(const User& user) {
    SidebandData sideband;
    sideband.globalProgress = user.globalProgress;
    sideband.pinsEarned = 3;
    sideband.h2hUserData = user.h2hUserData;
    sideband.mysteryBoxUserData = user.mysteryBoxUserData;
    sideband.leagueUserData = user.leagueUserData;
    sideband.store = user.store;
    sideband.updatedInventoryCues.emplace();
    for (const auto& [id, cue] : user.inventory->cues) sideband.updatedInventoryCues->push_back(cue);
    return sideband;
}

// A client whose workers only run between its frames.
class Client {
public:
    explicit Client(const User& user) {
        link->signIn(AuthCredentials());
        settle();
        network->sockets.back()->accept();
        network->sockets.back()->receive(toJson(ServerInitMessage()));
        service<UserServiceApi>().loginUser({}).done();
        answerLastCommand(R"({"user":)" + toJson(user) + '}', "");
    }

    // Gives the seconds of the frames from the answer's arrival to its acknowledgement and its settled promise.
    double answerLastCommand(std::string result, std::string sideband) {
        settle();
        ScriptedSocket& socket = *network->sockets.back();
        const auto response = std::make_shared<ClientCommandResponse>();
        for (const std::string& text : std::exchange(socket.sent, {})) {
            if (const auto request = std::dynamic_pointer_cast<EncapsulatedMessage>(readFrame(text)))
                response->commandMessageId = request->applicationMessage->id;
        }
        response->result.text = std::move(result);
        response->sideband.text = std::move(sideband);
        EncapsulatedMessage carrier;
        carrier.applicationMessage = response;
        socket.receive(writeFrame(carrier));
        socket.receive(R"({"type":"AckMessage","ackSequenceNumber":2000000000})");
        return settle();
    }

    Headless headless{{.workers = WorkerMode::held}};
    const std::shared_ptr<ScriptedNetwork> network = ScriptedNetwork::install();
    const std::shared_ptr<LinkServices> link = makeOwner<LinkServices>();

private:
    // Frames without length, so that no ping falls due.
    double settle() {
        std::chrono::duration<double> inFrames{};
        for (int i = 0; i < 6; ++i) {
            const auto start = std::chrono::steady_clock::now();
            headless.longFrame(0);
            inFrames += std::chrono::steady_clock::now() - start;
            while (runHeldJob()) {
            }
        }
        return inFrames.count();
    }
};

void answerOnMainThread(benchmark::State& state) {
    TestServer server;
    const User user = server.user(server.makeUser({}, "veteran").id);
    const std::string sideband = toJson(muchOf(user));
    Client client(user);
    for (auto _ : state) {
        const auto result = client.link->runCommand(GetPrivacyConsentRequiredCommand());
        state.SetIterationTime(client.answerLastCommand("{}", sideband));
        if (result.isPending() || currentUser()->numberOfPinsEarned != 3) return state.SkipWithError("not handled");
    }
    state.counters["kB"] = static_cast<double>(sideband.size()) / 1000;
}
BENCHMARK(answerOnMainThread)->UseManualTime()->Unit(benchmark::kMicrosecond);

class WholeClient : public GameTest {
public:
    WholeClient() { boot("veteran"); }

    // The seconds of the frames in which all services and the first screen take it; of as many idle ones for none.
    double deliver(std::shared_ptr<SidebandData> sideband) {
        auto& proxy = dynamic_cast<GameServerProxy&>(service<ConnectionServiceApi>().serverProxy());
        const auto start = std::chrono::steady_clock::now();
        proxy.handleSidebandData(std::move(sideband)).forget();
        for (int i = 0; i < 3; ++i) headless.longFrame(0);
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }

private:
    void TestBody() override {}
};

// What the whole game adds to the link's share.
void sidebandInAllServices(benchmark::State& state) {
    WholeClient client;
    const std::string sideband = toJson(muchOf(*currentUser()));
    double idle = 0;
    for (auto _ : state) {
        currentUser()->numberOfPinsEarned = 0;
        state.SetIterationTime(client.deliver(fromJson<std::shared_ptr<SidebandData>>(sideband)));
        if (currentUser()->numberOfPinsEarned != 3) return state.SkipWithError("not handled");
        idle += client.deliver(nullptr);
    }
    state.counters["of which idle, us"] = {idle * 1e6, benchmark::Counter::kAvgIterations};
}
BENCHMARK(sidebandInAllServices)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
