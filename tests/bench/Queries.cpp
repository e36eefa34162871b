// Casts over a table's colliders: 16 balls, cushions, pockets and tap targets.
#include "engine/queries/Queries.h"

#include <benchmark/benchmark.h>

#include "engine/app/Application.h"
#include "engine/queries/BoxCollider.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Transform.h"

namespace {

// A frame's worth: 200 casts from the cue ball in all directions against 60 colliders.
void castsOfAFrame(benchmark::State& state) {
    const auto app = makeOwner<Application>();
    Object* const table = createObject("table");
    for (int i = 0; i < 60; ++i) {
        Object* const object = createObject("collider", table);
        const float x = static_cast<float>(i % 10) * 0.25f - 1.2f, z = static_cast<float>(i / 10) * 0.2f - 0.5f;
        object->transform().setPosition({x, 0, z});
        if (i % 5 == 0)
            object->addComponent<BoxCollider>().setSize({0.1f, 0.05f, 0.05f});
        else
            object->addComponent<SphereCollider>().setRadius(0.0286f);
    }
    const float radius = state.range(0) ? 0.0286f : 0;
    for (auto _ : state) {
        table->transform().setPosition({0, 0, 0});  // everything has moved since the last frame
        for (int i = 0; i < 200; ++i) {
            const float angle = static_cast<float>(i) * 0.0314f;
            const Vec3 direction{__builtin_cosf(angle), 0, __builtin_sinf(angle)};
            benchmark::DoNotOptimize(sphereCast({0.03f, 0, 0.01f}, radius, direction, 3));
        }
    }
}
BENCHMARK(castsOfAFrame)->ArgName("spheres")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
