// Ten megabytes of records as the server sends them, read into described types and written again.
#include "engine/types/Json.h"

#include <benchmark/benchmark.h>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/types/JsonValue.h"
#include "engine/types/TemplateValues.h"

namespace {

// Makes a list of pseudo-random players once and times three conversions of it: text into
// described types, those types into text, and text into a JsonValue. The describe functions tie
// JSON keys to members and ranks to their names, and both directions rest on them. Apart from
// these, raiseWiredEvent times an event that reaches its receiver through an operation listed by
// name.
enum class Rank { bronze, silver, gold };
void describe(EnumDescription<Rank>& type) {
    type.value("Bronze", Rank::bronze).value("Silver", Rank::silver).value("Gold", Rank::gold);
}

struct Cue {
    std::string id;
    int level = 0;
    float aim = 0, force = 0, spin = 0;
    static void describe(TypeDescription<Cue>& type) {
        type.field("id", &Cue::id)
            .field("level", &Cue::level)
            .field("aim", &Cue::aim)
            .field("force", &Cue::force)
            .field("spin", &Cue::spin);
    }
};

struct Player {
    std::string userId, name;
    std::int64_t coins = 0;
    int wins = 0;
    bool isOnline = false;
    Rank rank = Rank::bronze;
    double rating = 0;
    std::optional<Cue> cue;
    std::vector<int> trophies;
    OrderedMap<std::string, int> items;
    static void describe(TypeDescription<Player>& type) {
        type.field("userId", &Player::userId)
            .field("name", &Player::name)
            .field("coins", &Player::coins)
            .field("wins", &Player::wins)
            .field("isOnline", &Player::isOnline)
            .field("rank", &Player::rank)
            .field("rating", &Player::rating)
            .field("cue", &Player::cue)
            .field("trophies", &Player::trophies)
            .field("items", &Player::items);
    }
};

std::vector<Player> tenMegabytes() {
    std::vector<Player> players;
    std::uint32_t seed = 1;
    // A linear congruential generator modulo 2^32 with a fixed seed, so that the numbers repeat
    // from run to run. The division keeps the upper 16 bits, which are less regular than the lower
    // ones: seed 1 becomes 1015568748, which gives 15496. A draw is therefore at most 65535,
    // however large the bound.
    const auto random = [&](std::uint32_t below) { return (seed = seed * 1664525 + 1013904223) / 65536 % below; };
    for (std::size_t size = 0; size < 10'000'000;) {
        Player& player = players.emplace_back();
        player.userId = "5f2c9d7e-" + std::to_string(random(60000)) + "-4b1a-" + std::to_string(random(60000));
        // About one name in five has characters of several bytes in UTF-8, so the text is not
        // plain ASCII throughout.
        player.name = random(5) ? "Chalk Dust " + std::to_string(random(1000)) : "Žofie 🎱";
        // Up to 59999 * 59999 = 3599880001, more than a 32-bit int holds.
        player.coins = std::int64_t{random(60000)} * random(60000);
        player.wins = static_cast<int>(random(5000));
        player.isOnline = random(2);
        player.rank = static_cast<Rank>(random(3));
        player.rating = random(60000) / 7.0;
        // About a third of the players have no cue, so the optional member occurs both filled and
        // empty.
        if (random(3)) {
            player.cue = Cue{"cue_" + std::to_string(random(300)), 3, random(60000) / 777.f, random(100) / 10.f, 1};
        }
        for (int i = 0; i < 5; ++i) player.trophies.push_back(static_cast<int>(random(1000)));
        player.items = {{"chests", 3}, {"keys_gold", static_cast<int>(random(50))}};
        // The extra one is for the comma between records. The list ends with the record that
        // reaches the limit, so it may run slightly over.
        size += toJson(player).size() + 1;
    }
    return players;
}

// Built at the first call and then kept, so that the benchmarks work on the same records.
const std::vector<Player>& players() {
    static const std::vector<Player> all = tenMegabytes();
    return all;
}

void readRecords(benchmark::State& state) {
    const std::string text = toJson(players());
    // The temporary dies within the iteration, so freeing the records is timed along with reading
    // them.
    for (auto _ : state) benchmark::DoNotOptimize(fromJson<std::vector<Player>>(text));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(readRecords)->Unit(benchmark::kMillisecond);

void writeRecords(benchmark::State& state) {
    std::size_t size = 0;
    for (auto _ : state) size += toJson(players()).size();
    state.SetBytesProcessed(static_cast<std::int64_t>(size));
}
BENCHMARK(writeRecords)->Unit(benchmark::kMillisecond);

void readAnyValue(benchmark::State& state) {
    const std::string text = toJson(players());
    for (auto _ : state) benchmark::DoNotOptimize(fromJson<JsonValue>(text));
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}
BENCHMARK(readAnyValue)->Unit(benchmark::kMillisecond);

class Counter : public Owner {
public:
    static void describe(TypeDescription<Counter>& type) { type.name("Counter").operation("add", &Counter::add); }
    void add(int count) { sum += count; }
    int sum = 0;
};

struct NoValues final : TemplateValues {
    Owner* reference(std::string_view, const ReferenceType&) const override { return nullptr; }
    std::shared_ptr<void> asset(std::string_view, const TypeInfo&) const override { return nullptr; }
    std::string text(std::string_view key) const override { return std::string(key); }
};

void raiseWiredEvent(benchmark::State& state) {
    registerTypes<Counter>();
    const auto counter = makeOwner<Counter>();
    Event<int> event;
    // The text must match the name under which describe lists the operation.
    event.wired.add(*counter, "add", &valueType<int>(), NoValues());
    for (auto _ : state) event.raise(1);
    benchmark::DoNotOptimize(counter->sum);
}
BENCHMARK(raiseWiredEvent);

}  // namespace
