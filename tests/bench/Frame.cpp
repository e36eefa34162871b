// What a frame costs beside the work of its callbacks: 5,000 components, 500 of them called every frame.
#include <benchmark/benchmark.h>

#include "engine/app/Headless.h"
#include "engine/scene/Object.h"

namespace {

class Still : public Component {};
class Moving : public Component {
public:
    int frames = 0;

protected:
    void onFrame() override { ++frames; }
};

void frame(benchmark::State& state) {
    Headless headless;
    Object* group = nullptr;
    for (int i = 0; i < 5000; ++i) {
        if (i % 10 == 0) group = createObject("group");
        Object* const object = createObject("object", group);
        if (i % 10 == 0)
            object->addComponent<Moving>();
        else
            object->addComponent<Still>();
    }
    headless.frames(2);
    for (auto _ : state) headless.frames();
}
BENCHMARK(frame)->Unit(benchmark::kMicrosecond);

}  // namespace
