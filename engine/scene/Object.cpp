/*
 * Keeps the tree of objects and the order of siblings. A child is held by its parent's `below`, a
 * root by its scene's `objects`; `above` and `ownScene` point back, and an object in a scene has
 * just one of them set. setParent and setSiblingIndex change the lists here, while creating,
 * destroying, adding components and refreshing activity go to SceneLife.
 */
#include "engine/scene/Object.h"

#include <algorithm>

#include "engine/base/Exception.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneChanges.h"
#include "engine/scene/SceneLife.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

// Lets the layer property be written as a name and read back to its number; an unknown name throws
// with the known ones listed.
struct LayerByName {
    static std::string write(int layer) { return nameOfLayer(layer); }
    static int read(const std::string& name) {
        if (const auto layer = layerByName(name)) return *layer;
        throw Exception("there is no layer \"" + name + "\"; there are: " + namesOfLayers());
    }
};

}  // namespace

void Object::describe(TypeDescription<Object>& type) {
    type.name("Object")
        .property("active", &Object::isActiveSelf, &Object::setActive)
        .property("layer", &Object::ownLayer, &Object::setLayerOfTree, convertedBy<LayerByName>)
        .field("tag", &Object::tag)
        .operation("setActive", &Object::setActive);
}

Object::Object() = default;

Object::~Object() {
    // Children may outlive this object through other shared pointers, so their back pointer must
    // not dangle.
    for (const auto& child : below) child->above = nullptr;
}

Object& Object::root() {
    Object* top = this;
    while (top->above) top = top->above;
    return *top;
}

Scene* Object::scene() const { return const_cast<Object*>(this)->root().ownScene; }

Object* Object::findChild(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : below) {
        if (child->name != first) continue;
        if (slash == path.npos) return child.get();
        // When the rest isn't found here, the search goes on: of two children called Panel, the
        // second may hold the Title.
        if (Object* const found = child->findChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Object::setParent(Object* parent, bool keepWorldPose) {
    if (parent == above || !root().isAlive()) return;  // a dead tree keeps what is in it
    for (const Object* object = parent; object; object = object->above)
        if (object == this) throw Exception("\"" + name + "\" can't become a child of itself");
    if (parent && !parent->isAlive()) return destroy(this);  // it shares its parent's fate

    // The old world pose must be brought up to date and saved before the parent changes; moved
    // gets it below.
    transform().update();
    const Transform::Pose worldBefore = transform().world;
    // Read before the links change. An object that is in no scene, such as a template's, goes to
    // the active one if it becomes a root.
    Scene* const scene = this->scene() ? this->scene() : &SceneLife::current().activeScene();
    // Holds the object alive while it is in neither list.
    const auto self = std::static_pointer_cast<Object>(shared_from_this());
    if (above)
        std::erase(above->below, self);
    else if (ownScene)
        std::erase(ownScene->objects, self);

    above = parent;
    ownScene = parent ? nullptr : scene;
    (parent ? parent->below : scene->objects).push_back(self);
    transform().moved(keepWorldPose, worldBefore);
    SceneLife::current().refresh(*this);
}

int Object::siblingIndex() const {
    const auto* const siblings = above ? &above->below : ownScene ? &ownScene->objects : nullptr;
    if (!siblings) return 0;
    return static_cast<int>(std::ranges::find(*siblings, this, &std::shared_ptr<Object>::get) - siblings->begin());
}

void Object::setSiblingIndex(int index) {
    auto* const siblings = above ? &above->below : ownScene ? &ownScene->objects : nullptr;
    if (!siblings) return;
    ++sceneChanges.tree;
    const auto from = siblings->begin() + siblingIndex();
    const auto to = siblings->begin() + std::clamp<int>(index, 0, static_cast<int>(siblings->size()) - 1);
    // Only the range between both places shifts by one: in A B C D, moving A to 2 gives B C A D,
    // moving D to 1 gives A D B C.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

void Object::setLayerOfTree(int newLayer) {
    layer = newLayer;
    for (const auto& child : below) child->setLayerOfTree(newLayer);
}

void Object::setActive(bool active) {
    if (activeSelf == active) return;
    activeSelf = active;
    SceneLife::current().refresh(*this);
}

Component& Object::addComponent(const ComponentKind& kind) {
    const std::shared_ptr<Component> component = kind.make();
    SceneLife::current().add(*this, component);
    return *component;
}

Object* createObject(std::string name, Object* parent) {
    SceneLife& life = SceneLife::current();
    return life.create(std::move(name), parent, parent ? nullptr : &life.activeScene());
}

void destroy(Object* object) {
    if (object) SceneLife::current().destroy(*object, false);
}
void destroy(Component* component) {
    if (component) SceneLife::current().destroy(*component, false);
}
void destroyNow(Object* object) {
    if (object) SceneLife::current().destroy(*object, true);
}
void destroyNow(Component* component) {
    if (component) SceneLife::current().destroy(*component, true);
}
