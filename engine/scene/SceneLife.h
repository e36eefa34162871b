// Runs the life cycle of objects and components: waking, frame callbacks, destruction. Inside the engine only; games
// call the functions of Object.h and Scene.h.
#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/scene/Scene.h"

class Frame;

class SceneLife {
public:
    static SceneLife& current();
    ~SceneLife();
    void hook(Frame& frame);

    Object* create(std::string name, Object* parent, Scene* scene);
    // An object that belongs to no scene, with its transform.
    std::shared_ptr<Object> createLoose(std::string name, std::shared_ptr<Component> transform);
    // Puts a tree that belongs to no scene under a parent or into a scene and wakes it. It keeps its local pose, or
    // takes the world pose of another object.
    void adopt(std::shared_ptr<Object> tree, Object* parent, Scene* scene, const Transform* worldPose = nullptr);
    // All of them are there before the first one wakes.
    void adopt(std::vector<std::shared_ptr<Object>> trees, Scene& scene);
    void add(Object& object, std::shared_ptr<Component> component);

    // Brings callbacks in line after a change of flags or place in the tree.
    void refresh(Object& tree) { refresh({&tree}); }
    void refresh(const std::vector<Object*>& trees);
    void refresh(Component& component);

    void destroy(Object& object, bool now);
    void destroy(Component& component, bool now);

    Scene& addScene(std::string name);
    void removeScene(Scene& scene);  // destroys its objects
    const std::vector<std::unique_ptr<Scene>>& scenes() const { return loaded; }
    Scene& activeScene();
    void setActiveScene(Scene& scene) { active = &scene; }
    void keep(Object& root);
    Scene& keptObjects() { return kept; }

    // Tell everything that has woken.
    void pause(bool paused);
    void focus(bool focused);
    void quit();
    // Destroyed objects whose memory a suspended task still holds.
    std::vector<std::string> pinnedNames() const;
    // Destroys everything, with its callbacks.
    void end();

private:
    struct Grave {  // what was destroyed, until its callbacks have run
        std::shared_ptr<Object> object;
        std::shared_ptr<Component> component;   // the only destroyed one of its object
        std::weak_ptr<const void> pinned = {};  // the part of it that a task was last found to hold
    };
    using Components = std::vector<Component*>;

    void tellAll(const char* callback, const std::function<void(Component&)>& tell);
    void wakeAll(const Components& parts);
    void disable(Component& component);
    static void endLife(Component& component);
    static void endLives(Object& tree);
    static void layToRest(Object& tree);
    void bury(const Grave& grave);
    void remove();
    static bool isPinned(Grave& grave);
    void firstFrames();
    void runEach(Components& list, const char* name, void (Component::*callback)());
    void enlist(Component& component);
    void admitArrivals();

    Scene kept{"kept across scenes"};
    std::vector<std::unique_ptr<Scene>> loaded;
    Scene* active = nullptr;
    Components arrivals;              // woken, not yet in the lists below, which may be walked right now
    Components fixedStep, frame;      // in order of creation
    std::array<Components, 4> late;   // by stage, each in order of creation
    Components waitingForFirstFrame;  // in order of waking
    std::vector<Grave> graves;        // in order of the destroy calls
    std::vector<Grave> buried;        // had their callbacks; freed at the end of the frame, or when no task needs them
};
