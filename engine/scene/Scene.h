// Scenes own their root objects. Several may be loaded side by side; objects that are kept across scenes live in a
// scene of their own.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Object.h"

class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    const std::string name;
    std::vector<Object*> roots() const;

private:
    friend class Object;
    friend class SceneLife;
    std::vector<std::shared_ptr<Object>> objects;
};

// Acts on root objects only; a child is left to its root.
void keepAcrossScenes(Object& object);

// Finding goes through the active objects of all loaded scenes in load order, then the kept ones. By name, or by a path
// from a root such as "/UI/Panel".
Object* findObject(std::string_view nameOrPath);
Object* findObjectWithTag(std::string_view tag);
std::vector<Object*> allRoots();

template<class T>
std::vector<T*> findAll(bool withInactive = false) {
    std::vector<T*> all;
    for (Object* const root : allRoots())
        if (withInactive || root->isActive())
            for (T* const found : root->getComponentsInChildren<T>(withInactive)) all.push_back(found);
    return all;
}
template<class T>
T* findFirst() {
    for (Object* const root : allRoots())
        if (T* const found = root->getComponentInChildren<T>()) return found;
    return nullptr;
}
