// An object of a scene: a name, a place in the tree, and components.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Owner.h"
#include "engine/types/Described.h"

class Component;
class ComponentKind;
class Scene;
class Transform;

class Object : public Owner {
public:
    static void describe(TypeDescription<Object>& type);
    ~Object() override;

    std::string name;
    std::string tag;
    int layer = 0;

    Transform& transform() const { return *place; }
    Object* parent() const { return above; }
    Object& root();
    // None for templates and what was destroyed.
    Scene* scene() const;

    int childCount() const { return static_cast<int>(below.size()); }
    Object* child(int index) const { return below.at(index).get(); }
    // "Panel/Title"; inactive children are found too.
    Object* findChild(std::string_view path) const;
    // No parent: the object becomes a root of its scene.
    void setParent(Object* parent, bool keepWorldPose = true);
    int siblingIndex() const;
    void setSiblingIndex(int index);
    void setLayerOfTree(int layer);
    int ownLayer() const { return layer; }

    void setActive(bool active);
    bool isActiveSelf() const { return activeSelf; }
    bool isActive() const { return activeInTree; }  // with all its parents

    // Adding a `RectTransform` replaces the transform and keeps children and local pose.
    template<class T>
    T& addComponent();
    Component& addComponent(const ComponentKind& kind);

    // T may be a class, a base class or an interface. The order is a contract: this object first, then children depth
    // first; the components of one object in order of creation.
    template<class T>
    T* getComponent() const;
    template<class T>
    std::vector<T*> getComponents() const;
    template<class T>
    T* getComponentInChildren(bool withInactive = false) const;
    template<class T>
    std::vector<T*> getComponentsInChildren(bool withInactive = false) const;
    template<class T>
    T* getComponentInParent() const;
    const std::vector<std::shared_ptr<Component>>& components() const { return parts; }

private:
    friend class SceneLife;
    friend class Scene;
    friend class TreeCopy;

    Object();
    template<class T, class Found>
    bool searchTree(bool withInactive, const Found& found) const;

    Object* above = nullptr;
    Scene* ownScene = nullptr;  // set in roots only
    std::vector<std::shared_ptr<Object>> below;
    std::vector<std::shared_ptr<Component>> parts;
    Transform* place = nullptr;
    bool activeSelf = true;
    bool activeInTree = false;
};

// In the active scene when there is no parent.
Object* createObject(std::string name, Object* parent = nullptr);

// At once references turn false, and searches, layout, drawing and casts no longer see it. Its callbacks run at the end
// of the frame; until then plain pointers to it work. Twice, or nothing, is harmless.
void destroy(Object* object);
void destroy(Component* component);
// The callbacks run inside the call.
void destroyNow(Object* object);
void destroyNow(Component* component);

#include "engine/scene/Component.h"
#include "engine/scene/ComponentKind.h"

template<class T>
T& Object::addComponent() {
    if constexpr (std::is_base_of_v<Transform, T>)
        if (T* const known = getComponent<T>()) return *known;  // an object has one transform
    return static_cast<T&>(addComponent(ComponentKind::of<T>()));
}

template<class T>
T* Object::getComponent() const {
    for (const auto& part : parts)
        if (part->isAlive() || !isAlive())
            if (T* const found = dynamic_cast<T*>(part.get())) return found;
    return nullptr;
}

template<class T>
std::vector<T*> Object::getComponents() const {
    std::vector<T*> all;
    for (const auto& part : parts)
        if (part->isAlive() || !isAlive())
            if (T* const found = dynamic_cast<T*>(part.get())) all.push_back(found);
    return all;
}

template<class T, class Found>
bool Object::searchTree(bool withInactive, const Found& found) const {
    if (!withInactive && !activeSelf) return false;
    for (const auto& part : parts)
        if (part->isAlive() || !isAlive())
            if (T* const match = dynamic_cast<T*>(part.get()); match && found(match)) return true;
    for (const auto& child : below)
        if (child->template searchTree<T>(withInactive, found)) return true;
    return false;
}

template<class T>
T* Object::getComponentInChildren(bool withInactive) const {
    T* first = nullptr;
    searchTree<T>(withInactive, [&](T* match) { return first = match, true; });
    return first;
}

template<class T>
std::vector<T*> Object::getComponentsInChildren(bool withInactive) const {
    std::vector<T*> all;
    searchTree<T>(withInactive, [&](T* match) { return all.push_back(match), false; });
    return all;
}

template<class T>
T* Object::getComponentInParent() const {
    for (const Object* object = this; object; object = object->parent())
        if (T* const found = object->getComponent<T>()) return found;
    return nullptr;
}
