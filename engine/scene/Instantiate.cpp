// Copies of objects, whether they come from a template or live in a scene.
#include <unordered_map>

#include "engine/base/Exception.h"
#include "engine/scene/SceneLife.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/scene/TreeCopy.h"
#include "engine/types/TypeDescription.h"

// Copies in two passes: copyObject first makes the whole tree and notes which copy belongs to
// which original, then the fields follow. In one pass, a reference to a part further down the tree
// would find no counterpart yet.
std::shared_ptr<Object> TreeCopy::copy(const Object& source) {
    const std::shared_ptr<Object> tree = copyObject(source);
    for (const auto& [from, to] : parts)
        typeOf(*from).copy(dynamic_cast<void*>(to), dynamic_cast<const void*>(from), *this);
    return tree;
}

// What lies outside the copied tree, and null, comes back unchanged, so such references still
// point at the original.
Owner* TreeCopy::counterpart(Owner* original) const {
    const auto found = copies.find(original);
    return found == copies.end() ? original : found->second;
}

std::shared_ptr<Object> TreeCopy::copyObject(const Object& source) {
    const Transform& place = source.transform();
    const std::shared_ptr<Object> object = SceneLife::current().createLoose(source.name, place.kind().make());
    object->tag = source.tag;
    object->layer = source.layer;
    object->activeSelf = source.activeSelf;
    object->transform().copyPlace(place);
    copies.emplace(&source, object.get());
    copies.emplace(&place, &object->transform());

    for (const auto& part : source.parts) {
        // The new object already has its transform, which copyPlace filled above; destroyed
        // components aren't carried over.
        if (part.get() == &place || !part->isAlive()) continue;
        std::shared_ptr<Component> made = part->kind().make();
        made->owner = object.get();
        copies.emplace(part.get(), made.get());
        parts.emplace_back(part.get(), made.get());
        object->parts.push_back(std::move(made));
    }
    for (const auto& child : source.below) {
        std::shared_ptr<Object> made = copyObject(*child);
        made->above = object.get();
        object->below.push_back(std::move(made));
    }
    return object;
}

namespace {

void place(std::shared_ptr<Object> tree, Object* parent, const Transform* worldPose) {
    SceneLife& life = SceneLife::current();
    // Without a parent the copy becomes a root of the active scene. It is handed over with its
    // fields already filled.
    life.adopt(std::move(tree), parent, parent ? nullptr : &life.activeScene(), worldPose);
}

}  // namespace

Object* instantiate(const Object& source, Object* parent, bool keepWorldPose) {
    if (!source.isAlive()) throw Exception("\"" + source.name + "\" can't be copied: it was destroyed");
    std::shared_ptr<Object> tree = TreeCopy().copy(source);
    // Taken before the tree is moved away.
    Object* const made = tree.get();
    place(std::move(tree), parent, keepWorldPose ? &source.transform() : nullptr);
    return made;
}

Object* instantiate(const std::shared_ptr<Template>& source, Object* parent, bool keepWorldPose) {
    if (!source) throw Exception("There is no template to copy");
    return instantiate(source->root(), parent, keepWorldPose);
}

Component* instantiateComponent(const Component& source, Object* parent, bool keepWorldPose) {
    if (!source.isAlive()) throw Exception("A component can't be copied after it was destroyed");
    TreeCopy copy;
    std::shared_ptr<Object> tree = copy.copy(source.object());
    // The cast away from const only serves the lookup by address. copyObject noted living
    // components and the transform alike, and each copy is made by its original's kind, so the
    // static_cast holds.
    auto* const made = static_cast<Component*>(copy.counterpart(const_cast<Component*>(&source)));
    place(std::move(tree), parent, keepWorldPose ? &source.transform() : nullptr);
    return made;
}
