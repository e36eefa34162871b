// Tasks, promises and routines that hold, await and outlive each other, ended in every order. Under sanitizers this
// finds leaks, freed memory that is still read, and races.
#include <random>

#include "engine/async/Routine.h"
#include "tests/engine/async/AsyncTest.h"

// Runs many players whose tasks nest, change threads and wait for promises that may stay open,
// then takes away runners, owners and the engine in varying orders. The proof is that every weak
// pointer has expired and no failure was reported.
class DeathsTest : public AsyncTest {};

namespace {

class Player : public Owner {
public:
    explicit Player(unsigned seed) : random(seed) {}

    // Up to five random steps, fewer once its owner's life has ended. Nesting stops at depth 4,
    // which bounds the number of tasks a call can start.
    Task<int> play(int depth) {
        const Promise<int> held = closed;
        for (int step = 0; step < 5 && isAlive(); ++step) {
            const bool mayNest = depth < 4;
            switch (random() % 8) {
                case 0:
                    co_await nextFrame();
                    break;
                case 1:
                    co_await toWorker();
                    {
                        // Copies and drops a handle off the main thread while others use the same
                        // promise there.
                        const Promise<int> copiedThere = held;
                    }
                    co_await toMain();
                    break;
                case 2:
                    // Cancellation comes back as a value here, so the loop goes on to look at
                    // isAlive() itself.
                    co_await orCancelled(runOnPool([held, depth] { return depth; }, lifeToken()));
                    break;
                case 3:
                    if (mayNest) co_await play(depth + 1);
                    break;
                case 4:
                    if (mayNest) co_await whenAny(play(depth + 1), nextFrame(), closed);
                    break;
                case 5:
                    co_await toWorker();
                    co_await seconds(0.02f);
                    break;
                case 6:
                    closed.then(*this, [this] { ++heard; }).finally(*this, [this] { ++heard; }).done();
                    break;
                case 7:
                    // Rarely resolved but often awaited, so many tasks are still waiting when
                    // their player goes.
                    if (random() % 40 == 0) closed.resolve(depth);
                    if (random() % 3 == 0) co_await closed;
                    break;
            }
        }
        // The task ends on a worker, and its result is handed over from there.
        co_await toWorker();
        co_return depth;
    }
    Routine practise() {
        while (true) {
            co_yield play(1);
            co_yield nextFrame();
        }
    }
    void leave() { endLife(); }

private:
    std::mt19937 random;
    Promise<int> closed{*this};
    int heard = 0;
};

}  // namespace

TEST_F(DeathsTest, NothingIsLeftWhateverEndsFirst) {
    for (unsigned round = 0; round < 12; ++round) {
        std::vector<std::shared_ptr<Player>> players;
        std::vector<std::unique_ptr<RoutineRunner>> runners;
        for (unsigned i = 0; i < 40; ++i) {
            // With i below 100 no two players share a seed, and a failing round can be repeated.
            players.push_back(makeOwner<Player>(round * 100 + i));
            players.back()->play(0).forget();
            runners.push_back(std::make_unique<RoutineRunner>(*players.back()));
            runners.back()->start(players.back()->practise());
        }
        // Weak, so that watching the players keeps none alive.
        const std::vector<std::weak_ptr<Player>> all(players.begin(), players.end());
        for (int i = 0; i < 10; ++i) {
            frames(3);
            runners.pop_back();
            players.back()->leave();
            players.pop_back();
        }
        runners.clear();
        // Odd rounds drop the remaining 30 players before endAsync(), even ones after it; every
        // third round skips finishWorkers() and leaves jobs to endAsync(). All four combinations
        // occur at least twice.
        if (round % 2) players.clear();
        if (round % 3) finishWorkers();
        endAsync();
        players.clear();
        for (const auto& player : all) EXPECT_TRUE(player.expired());
    }
    EXPECT_EQ(reported.size(), 0u);
}
