/*
 * Drives components from waking through frame callbacks to destruction. Changes of flags or tree
 * go through refresh, which wakes or disables what is affected; wakeAll enlists the woken,
 * firstFrames gives them their first callback, and runEach walks the sorted lists for fixed steps,
 * frames and late stages. destroy ends a life at once, but without `now` it leaves the callbacks
 * to the removal phase, where bury runs them and remove frees the memory. The lists hold bare
 * pointers, so a dead component must leave them before it is freed.
 */
#include "engine/scene/SceneLife.h"

#include <algorithm>
#include <utility>

#include "engine/async/Frame.h"
#include "engine/async/Routine.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/SceneChanges.h"
#include "engine/scene/Transform.h"

namespace {

// The failure of one callback never keeps the others from running.
template<class Call>
void guarded(const Component& component, const char* callback, const Call& call) {
    try {
        call();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), component.object().name + ": " + callback);
    }
}

void collect(const Object& tree, std::vector<Component*>& parts) {
    for (const auto& part : tree.components()) parts.push_back(part.get());
    for (int i = 0; i < tree.childCount(); ++i) collect(*tree.child(i), parts);
}

void collect(Object& tree, std::vector<Object*>& objects) {
    objects.push_back(&tree);
    for (int i = 0; i < tree.childCount(); ++i) collect(*tree.child(i), objects);
}

std::vector<Component*> componentsOf(const Object& tree) {
    std::vector<Component*> parts;
    collect(tree, parts);
    return parts;
}

// Components usually arrive in order of creation; one that wakes late goes to its place.
void insertByAge(std::vector<Component*>& list, Component& component) {
    // With ids 3, 7 and 9 in the list, a component with id 5 goes before 7; the newest one lands
    // at the end.
    const auto place = std::upper_bound(list.begin(), list.end(), &component,
                                        [](const Component* a, const Component* b) { return a->id() < b->id(); });
    list.insert(place, &component);
}

}  // namespace

SceneLife& SceneLife::current() {
    static PerRun<SceneLife> life;
    return *life;
}

SceneLife::~SceneLife() = default;

void SceneLife::hook(Frame& gameFrame) {
    gameFrame.add(Phase::firstFrame, "first frames", [this] { firstFrames(); });
    gameFrame.add(Phase::fixedStep, "fixed steps",
                  [this] { runEach(fixedStep, "onFixedStep", &Component::onFixedStep); });
    gameFrame.add(Phase::perFrame, "frame callbacks", [this] { runEach(frame, "onFrame", &Component::onFrame); });
    gameFrame.add(Phase::late, "late callbacks", [this] {
        for (Components& stage : late) runEach(stage, "onLate", &Component::onLate);
    });
    gameFrame.add(Phase::removal, "removal", [this] { remove(); });
}

Object* SceneLife::create(std::string name, Object* parent, Scene* scene) {
    const std::shared_ptr<Object> object = createLoose(std::move(name), Component::create<Transform>());
    adopt(object, parent, scene);
    return object.get();
}

// The transform becomes the first part, and add relies on finding it there when it puts in another
// one. The cast is unchecked, so only a Transform may be passed.
std::shared_ptr<Object> SceneLife::createLoose(std::string name, std::shared_ptr<Component> transform) {
    const Owner::Birth birth;
    const std::shared_ptr<Object> object(new Object);
    object->name = std::move(name);
    object->place = static_cast<Transform*>(transform.get());
    transform->owner = object.get();
    object->parts.push_back(std::move(transform));
    return object;
}

// Without a parent a scene is required. The world pose is copied before the tree is linked, and
// refresh comes last because it runs callbacks, which then find parent, scene and pose in place.
void SceneLife::adopt(std::shared_ptr<Object> tree, Object* parent, Scene* scene, const Transform* worldPose) {
    Object& object = *tree;
    Transform::Pose pose;
    if (worldPose) {
        worldPose->update();
        pose = worldPose->world;
    }
    object.above = parent;
    object.ownScene = parent ? nullptr : scene;
    (parent ? parent->below : scene->objects).push_back(std::move(tree));
    object.transform().moved(worldPose, pose);
    refresh(object);
}

void SceneLife::adopt(std::vector<std::shared_ptr<Object>> trees, Scene& scene) {
    std::vector<Object*> arrived;
    for (std::shared_ptr<Object>& tree : trees) {
        tree->ownScene = &scene;
        arrived.push_back(tree.get());
        scene.objects.push_back(std::move(tree));
    }
    refresh(arrived);
}

void SceneLife::add(Object& object, std::shared_ptr<Component> component) {
    component->owner = &object;
    if (auto* const transform = dynamic_cast<Transform*>(component.get())) {
        // a better transform takes the place of the plain one, which others may still hold in this frame
        transform->replace(*object.place);
        // The old transform goes straight to buried, without onDisabled or onDestroy, and stays in
        // memory until the next remove. The new one takes its slot at the front of the parts.
        object.place->endLife();
        buried.push_back({std::static_pointer_cast<Object>(object.shared_from_this()),
                          std::exchange(object.parts.front(), std::move(component))});
        object.place = transform;
        for (const auto& child : object.below) child->transform().parentChanged();
        refresh(*transform);
        return;
    }
    object.parts.push_back(component);
    refresh(*component);
}

void SceneLife::refresh(const std::vector<Object*>& trees) {
    ++sceneChanges.tree;
    // All components are gathered before the first callback runs, because callbacks may change the
    // tree. Bare pointers will do: what a callback destroys stays in graves or buried until remove
    // frees it.
    Components rising, falling;
    const auto update = [&](auto& self, Object& object, bool above) -> void {
        const bool active = above && object.activeSelf;
        if (!active && !object.activeInTree) return;  // all below was and stays inactive
        // Parts of an object that stays active are listed as rising again; wakeAll passes over
        // those already awake and running. When a parent is switched off, its active children get
        // `above` as false and fall with it, whatever their own flag says.
        for (const auto& part : object.parts) (active ? rising : falling).push_back(part.get());
        object.activeInTree = active;
        for (const auto& child : object.below) self(self, *child, active);
    };
    // A root counts as active only when it lies in a scene, so a loose tree does not wake before
    // adopt.
    for (Object* const tree : trees)
        update(update, *tree, tree->above ? tree->above->activeInTree : tree->ownScene != nullptr);

    for (Component* const component : falling) {
        component->stopAllRoutines();
        disable(*component);
    }
    wakeAll(rising);
}

void SceneLife::refresh(Component& component) {
    ++sceneChanges.tree;
    if (component.isEnabled && component.owner->activeInTree)
        wakeAll({&component});
    else if (component.owner->activeInTree && !component.isAwake)
        wakeAll({&component});  // a disabled component wakes too
    else
        disable(component);
}

void SceneLife::wakeAll(const Components& parts) {
    // The conditions are tested at each component's turn, as an earlier callback may have
    // destroyed it or switched its object off. Flags are set before the callback, so a refresh
    // from inside it does not call it twice. A component skipped here keeps isAwake false and can
    // wake at a later refresh.
    for (Component* const component : parts) {
        if (component->isAwake || !component->isAlive() || !component->owner->activeInTree) continue;
        component->isAwake = true;
        enlist(*component);
        guarded(*component, "onWake", [&] { component->onWake(); });
    }
    for (Component* const component : parts) {
        if (component->isRunning || !component->isAwake || !component->isActiveAndEnabled()) continue;
        component->isRunning = true;
        guarded(*component, "onEnabled", [&] { component->onEnabled(); });
    }
}

void SceneLife::disable(Component& component) {
    // Clearing the flag first pairs each onDisabled with one onEnabled, even when the callback
    // leads back here.
    if (!std::exchange(component.isRunning, false)) return;
    guarded(component, "onDisabled", [&] { component.onDisabled(); });
}

void SceneLife::enlist(Component& component) {
    waitingForFirstFrame.push_back(&component);
    arrivals.push_back(&component);
}

// Called at the start of runEach, before the walk, so that the list does not grow under it. A
// component that wakes during late stage 0 is sorted in when stage 1 begins. lateStage must lie
// within 0 to 3.
void SceneLife::admitArrivals() {
    for (Component* const component : std::exchange(arrivals, {})) {
        if (component->kind().hasFixedStep) insertByAge(fixedStep, *component);
        if (component->kind().hasFrame) insertByAge(frame, *component);
        if (component->kind().hasLate) insertByAge(late[static_cast<int>(component->lateStage())], *component);
    }
}

void SceneLife::firstFrames() {
    Components waiting;
    // components that wake meanwhile are added at the end and get their turn in this same phase
    for (std::size_t i = 0; i < waitingForFirstFrame.size(); ++i) {
        // Counted by index because the vector may move its memory while it grows: with two
        // waiting, a third one woken by the first callback is reached at i = 2.
        Component& component = *waitingForFirstFrame[i];
        if (!component.isAlive()) continue;
        if (!component.isRunning) {
            waiting.push_back(&component);
            continue;
        }
        component.hadFirstFrame = true;
        guarded(component, "onFirstFrame", [&] { component.onFirstFrame(); });
    }
    waitingForFirstFrame = std::move(waiting);
}

void SceneLife::runEach(Components& list, const char* name, void (Component::*callback)()) {
    admitArrivals();
    // An earlier callback in this walk may have disabled or destroyed a component further on, so
    // the flags are read at its turn. A component that firstFrames has not handled yet is passed
    // over.
    for (Component* const component : list)
        if (component->isRunning && component->hadFirstFrame && component->isAlive())
            guarded(*component, name, [&] { (component->*callback)(); });
}

void SceneLife::destroy(Object& object, bool now) {
    if (!object.isAlive()) return;
    ++sceneChanges.tree;
    const auto self = std::static_pointer_cast<Object>(object.shared_from_this());
    if (object.above)
        std::erase(object.above->below, self);
    else if (object.ownScene)
        std::erase(object.ownScene->objects, self);
    object.above = nullptr;
    object.ownScene = nullptr;

    // Without `now` the callbacks wait for remove, though the lives end right away; with it they
    // run before this returns. The memory stays until remove either way.
    if (!now) graves.push_back({self, nullptr});
    endLives(object);
    if (now) bury({self, nullptr});
}

void SceneLife::destroy(Component& component, bool now) {
    if (!component.isAlive()) return;
    ++sceneChanges.tree;
    if (&component == component.owner->place)
        throw Exception("The transform of \"" + component.owner->name + "\" can't be removed");
    // The grave holds the object too, so that the owner is still there when the component's
    // callbacks run.
    const Grave grave{std::static_pointer_cast<Object>(component.owner->shared_from_this()),
                      std::static_pointer_cast<Component>(component.shared_from_this())};
    if (!now) graves.push_back(grave);
    endLife(component);
    if (now) bury(grave);
}

void SceneLife::endLife(Component& component) {
    component.stopAllRoutines();
    component.cancelInvokes();
    component.endLife();
}

void SceneLife::endLives(Object& tree) {
    std::vector<Object*> objects;
    collect(tree, objects);
    const Components parts = componentsOf(tree);
    for (Object* const object : objects) object->endLife();
    for (Component* const component : parts) endLife(*component);
}

// What is added to the tree from now on never wakes, so nobody knows of it when the tree is freed.
void SceneLife::layToRest(Object& tree) {
    std::vector<Object*> objects;
    collect(tree, objects);
    for (Object* const object : objects) object->activeInTree = false;
}

void SceneLife::bury(const Grave& grave) {
    const Components parts = grave.component ? Components{grave.component.get()} : componentsOf(*grave.object);
    if (!grave.component) layToRest(*grave.object);
    // All parts are disabled before the first onDestroy. The cleared flags let each callback run
    // once: a component destroyed alone and then with its object lies in two graves, but the
    // second finds nothing to call. One that never woke gets no onDestroy.
    for (Component* const component : parts) disable(*component);
    for (Component* const component : parts)
        if (std::exchange(component->isAwake, false)) guarded(*component, "onDestroy", [&] { component->onDestroy(); });
    if (!grave.component) endLives(*grave.object);  // of what was added after the destruction
    buried.push_back(grave);
}

void SceneLife::remove() {
    // Walked by index and with a copy of the grave, since the vector may move its memory when a
    // callback adds to it.
    for (std::size_t i = 0; i < graves.size(); ++i) bury(Grave(graves[i]));  // callbacks may destroy more
    graves.clear();
    if (buried.empty()) return;

    const auto isDead = [](const Component* component) { return !component->isAlive(); };
    std::erase_if(arrivals, isDead);
    std::erase_if(waitingForFirstFrame, isDead);
    std::erase_if(fixedStep, isDead);
    std::erase_if(frame, isDead);
    for (Components& stage : late) std::erase_if(stage, isDead);

    // What a suspended task still runs in keeps its memory, and its whole tree with it. Single components go first,
    // since they hold their objects.
    const auto isNeeded = [](Grave& grave) {
        if (!grave.component) return true;
        std::erase(grave.object->parts, grave.component);
        return grave.component.use_count() > 1;
    };
    std::vector<Grave> left = std::exchange(buried, {});
    left.erase(std::stable_partition(left.begin(), left.end(), isNeeded), left.end());
    std::erase_if(left, std::not_fn(isPinned));
    buried.insert(buried.begin(), std::make_move_iterator(left.begin()), std::make_move_iterator(left.end()));
}

// A task may hold a large tree for long, so the whole of it is searched only when the part that was found has gone.
bool SceneLife::isPinned(Grave& grave) {
    // Single components get here only if isNeeded kept them. For an object, a count above 1 on the
    // remembered part means that it still has a holder besides the tree; at 1 or 0 the tree is
    // searched again.
    if (grave.component || grave.pinned.use_count() > 1) return true;
    std::vector<Object*> tree;
    collect(*grave.object, tree);
    for (const Object* const object : tree) {
        if (object->weak_from_this().use_count() > 1) return grave.pinned = object->weak_from_this(), true;
        for (const auto& part : object->parts)
            if (part.use_count() > 1) return grave.pinned = part, true;
    }
    return false;
}

std::vector<std::string> SceneLife::pinnedNames() const {
    std::vector<std::string> names;
    for (const Grave& grave : buried)
        names.push_back(grave.object ? grave.object->name : grave.component->object().name);
    return names;
}

Scene& SceneLife::addScene(std::string name) { return *loaded.emplace_back(std::make_unique<Scene>(std::move(name))); }

// The front is read anew each round, as destroy takes the object off the list and callbacks may
// change it too. The last line frees the scene itself, so the reference is dead afterwards.
void SceneLife::removeScene(Scene& scene) {
    while (!scene.objects.empty()) destroy(*scene.objects.front(), true);
    if (active == &scene) active = nullptr;
    std::erase_if(loaded, [&](const auto& known) { return known.get() == &scene; });
}

Scene& SceneLife::activeScene() {
    if (loaded.empty()) addScene("");  // objects made before the first scene is loaded
    // Without a chosen scene, or after the chosen one was removed, the oldest loaded one counts.
    return active ? *active : *loaded.front();
}

void SceneLife::keep(Object& root) {
    // A child has no ownScene and is left alone. No refresh is needed below: the root moves from
    // list to list and its active state does not change.
    if (!root.ownScene || root.ownScene == &kept) return;
    const auto object = std::static_pointer_cast<Object>(root.shared_from_this());
    std::erase(root.ownScene->objects, object);
    root.ownScene = &kept;
    kept.objects.push_back(object);
}

void SceneLife::pause(bool paused) {
    tellAll("onPause", [=](Component& component) { component.onPause(paused); });
}
void SceneLife::focus(bool focused) {
    tellAll("onFocus", [=](Component& component) { component.onFocus(focused); });
}
void SceneLife::quit() {
    tellAll("onQuit", [](Component& component) { component.onQuit(); });
}

void SceneLife::tellAll(const char* callback, const std::function<void(Component&)>& tell) {
    // Disabled components are told as well, because isAwake is tested and not isRunning.
    for (Object* const root : allRoots())
        for (Component* const component : componentsOf(*root))
            if (component->isAwake && component->isAlive()) guarded(*component, callback, [&] { tell(*component); });
}

// Kept objects go last, so they are still there when the callbacks of the scenes run. The final
// remove also buries what was destroyed earlier without `now`.
void SceneLife::end() {
    while (!loaded.empty()) removeScene(*loaded.front());
    while (!kept.objects.empty()) destroy(*kept.objects.front(), true);
    remove();
}
