/*
 * Loads and unloads scenes in steps that are asked for in one frame and run in a later one. add
 * queues a step and hands out an operation tied to its end; step runs what is due in the order
 * asked, and run and load settle that end. An additive load of a scene already there ends at once,
 * without being queued.
 */
#include "engine/scene/Scenes.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneLife.h"
#include "engine/scene/Template.h"

namespace {
// Serves find and list only, so it has no load function; read parses the text itself.
const ResourceLoader files{"scenes/", {".txt"}, nullptr};
}

std::shared_ptr<Template> Scenes::read(std::string_view name) {
    const auto file = resources().find(files, name);
    return file ? Template::sceneFromText(file->read(), file->file) : nullptr;
}

std::vector<std::string> Scenes::list() { return resources().list(files); }

Scenes& scenes() {
    static PerRun<Scenes> all;
    return *all;
}

SceneOperation Scenes::load(std::string name, SceneMode mode) { return add({std::move(name), true, mode, 0, {}}); }
SceneOperation Scenes::unload(std::string name) { return add({std::move(name), false, {}, 0, {}}); }

SceneOperation Scenes::add(Step step) {
    const SceneOperation operation(step.end.task());
    Scene* const known = find(step.name);
    if (step.isLoad && step.mode == SceneMode::additive && known) {
        step.end.trySet(known);
        return operation;
    }
    step.frame = gameClock().frameCount();
    steps.push_back(std::move(step));
    return operation;
}

void Scenes::step() {
    const auto isLater = [](const Step& step) { return step.frame == gameClock().frameCount(); };
    // Steps asked for in this frame stay: one from frame 10 runs in frame 11 at the earliest. The
    // due ones are taken out before they run, as callbacks may queue more.
    const auto later = std::ranges::stable_partition(steps, std::not_fn(isLater)).begin();
    const std::vector<Step> due(steps.begin(), later);
    steps.erase(steps.begin(), later);
    for (const Step& step : due) try {
            run(step);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), "scene " + step.name);
        }
}

void Scenes::run(const Step& step) {
    if (step.isLoad) return load(step);
    Scene* const scene = find(step.name);
    if (!scene) {
        // Unloading an unknown scene fails the operation, while a load whose file is absent or
        // broken is logged and ends with null.
        step.end.tryFail(std::make_exception_ptr(Exception("The scene " + step.name + " is not loaded")));
        return;
    }
    remove(*scene);
    step.end.trySet(nullptr);
}

void Scenes::load(const Step& step) {
    // Looked up again, since an earlier step may have loaded the scene after add was called.
    Scene* const known = find(step.name);
    if (known && step.mode == SceneMode::additive) return void(step.end.trySet(known));

    std::shared_ptr<Template> content;
    try {
        content = read(step.name);
        if (!content) throw Exception("There is no scene " + step.name);
    } catch (...) {  // the other scenes stay as they are
        logException(std::current_exception());
        return void(step.end.trySet(nullptr));
    }

    SceneLife& life = SceneLife::current();
    // A scene of the same name is removed here too and built afresh.
    if (step.mode == SceneMode::single)
        while (!life.scenes().empty()) remove(*life.scenes().front());
    Scene& scene = life.addScene(step.name);
    // Made active before adopt, so that callbacks during waking get the new scene from
    // activeScene.
    if (step.mode == SceneMode::single) life.setActiveScene(scene);
    life.adopt(content->takeTrees(), scene);
    step.end.trySet(&scene);
    onLoaded.raise(step.name);
}

void Scenes::remove(Scene& scene) {
    // Copied because removeScene frees the scene together with its name.
    const std::string name = scene.name;
    SceneLife::current().removeScene(scene);
    onUnloaded.raise(name);
}

Scene* Scenes::find(std::string_view name) const {
    for (const auto& scene : SceneLife::current().scenes())
        if (scene->name == name) return scene.get();
    return nullptr;
}

Scene& Scenes::active() const { return SceneLife::current().activeScene(); }
void Scenes::setActive(Scene& scene) { SceneLife::current().setActiveScene(scene); }
