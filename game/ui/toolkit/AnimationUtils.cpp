/*
 * Builds a readable location for an object by walking up its parents.
 */
#include "game/ui/toolkit/AnimationUtils.h"

#include "engine/scene/Scene.h"

std::string AnimationUtils::getOwnerString(const Object* object) {
    if (!object) return {};
    constexpr int mostNames = 50;
    std::string path = object->name;
    const Object* above = object->parent();
    // The object is the first of the 50 names, so at most 49 parents go in front: "List::Row" for
    // a Row in a List.
    for (int names = 1; above && names < mostNames; ++names, above = above->parent()) path = above->name + "::" + path;
    const Scene* const scene = object->scene();
    return "<color=white>" + (scene ? scene->name : "") + "</color> --> " + path;
}
