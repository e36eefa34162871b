// Loads and unloads the scenes of content/scenes/, which are written like templates.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Scene.h"

class Template;

enum class SceneMode {
    single,   // all other scenes go first; kept objects stay
    additive  // beside them; a scene that is there already isn't loaded again
};

// `co_await` it for the scene; none when it could not be loaded.
class SceneOperation : public Task<Scene*> {
public:
    explicit SceneOperation(Task<Scene*> task) : Task(std::move(task)) {}
    bool isDone() const { return !isRunning(); }
};

class Scenes {
public:
    // Both happen at the start of a later frame. A load is done when all objects of the scene have woken; their
    // first-frame callbacks follow.
    SceneOperation load(std::string name, SceneMode mode = SceneMode::single);
    // Fails when there is no such scene.
    SceneOperation unload(std::string name);

    // Reads the file without loading the scene. None when there is no such file; throws when it is broken.
    static std::shared_ptr<Template> read(std::string_view name);
    static std::vector<std::string> list();  // all that can be loaded

    Scene* find(std::string_view name) const;
    // Where new objects go.
    Scene& active() const;
    void setActive(Scene& scene);

    Event<std::string> onLoaded, onUnloaded;

    void step();  // called by the frame

private:
    struct Step {
        std::string name;
        bool isLoad;
        SceneMode mode;
        int frame;  // in which it was asked for
        CompletionSource<Scene*> end;
    };
    SceneOperation add(Step step);
    void run(const Step& step);
    void load(const Step& step);
    void remove(Scene& scene);

    std::vector<Step> steps;
};

// The scenes of the running application.
Scenes& scenes();
