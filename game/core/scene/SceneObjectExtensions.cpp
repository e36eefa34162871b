/*
 * Builds an object's path by putting each parent's name in front; null gives an empty path.
 */
#include "game/core/scene/SceneObjectExtensions.h"

std::string getOwnerString(const Object* object) {
    std::string path;
    for (int i = 0; object && i < 50; ++i, object = object->parent())
        path = path.empty() ? object->name : object->name + "::" + path;
    return path;
}
