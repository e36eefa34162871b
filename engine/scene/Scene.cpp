/*
 * Finds objects by name, path or tag among the active objects of the loaded scenes and the kept
 * ones. Each search walks a fresh list of roots from allRoots and returns the first match, so load
 * order decides between objects of the same name. The pointers given out keep no object alive.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/SceneLife.h"

std::vector<Object*> Scene::roots() const {
    std::vector<Object*> all;
    for (const auto& object : objects) all.push_back(object.get());
    return all;
}

void keepAcrossScenes(Object& object) { SceneLife::current().keep(object); }

std::vector<Object*> allRoots() {
    std::vector<Object*> all;
    const auto add = [&](const Scene& scene) {
        const auto roots = scene.roots();
        all.insert(all.end(), roots.begin(), roots.end());
    };
    for (const auto& scene : SceneLife::current().scenes()) add(*scene);
    add(SceneLife::current().keptObjects());
    return all;
}

namespace {

// Looks depth first, an object before its children. An inactive object ends the search of its
// branch, since nothing below it can be active.
template<class Matches>
Object* findInTree(Object& tree, const Matches& matches) {
    if (!tree.isActive()) return nullptr;
    if (matches(tree)) return &tree;
    for (int i = 0; i < tree.childCount(); ++i)
        if (Object* const found = findInTree(*tree.child(i), matches)) return found;
    return nullptr;
}

template<class Matches>
Object* findAnywhere(const Matches& matches) {
    for (Object* const root : allRoots())
        if (Object* const found = findInTree(*root, matches)) return found;
    return nullptr;
}

}  // namespace

Object* findObject(std::string_view nameOrPath) {
    if (!nameOrPath.starts_with('/'))
        return findAnywhere([&](const Object& object) { return object.name == nameOrPath; });
    const std::string_view path = nameOrPath.substr(1);
    const std::size_t slash = path.find('/');
    for (Object* const root : allRoots()) {
        // For "/UI/Panel" the root must be called "UI" and findChild gets "Panel". A root whose
        // child is absent or inactive does not end the search, as another root may have the same
        // name.
        if (root->name != path.substr(0, slash)) continue;
        Object* const found = slash == path.npos ? root : root->findChild(path.substr(slash + 1));
        if (found && found->isActive()) return found;
    }
    return nullptr;
}

Object* findObjectWithTag(std::string_view tag) {
    return findAnywhere([&](const Object& object) { return object.tag == tag; });
}
