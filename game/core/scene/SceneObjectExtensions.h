// Short ways to the parts of objects.
#pragma once
#include "engine/scene/Object.h"
#include "engine/scene/RectTransform.h"

template<class T>
T& getOrAddComponent(Object& object) {
    T* const found = object.getComponent<T>();
    return found ? *found : object.addComponent<T>();
}

// The first one of each child that has any; grandchildren don't count.
template<class T>
std::vector<T*> GetComponentsInDirectChildren(const Object& object) {
    std::vector<T*> found;
    for (int i = 0; i < object.childCount(); ++i)
        if (T* const component = object.child(i)->getComponent<T>()) found.push_back(component);
    return found;
}

// For rectangles that aren't turned.
inline Vec2 GetWorldScale(const RectTransform& rect) {
    const auto corners = rect.worldCorners();
    return {corners[3].x - corners[0].x, corners[1].y - corners[0].y};
}
inline Rect GetWorldRect(const RectTransform& rect) {
    const Vec3 corner = rect.worldCorners()[0];
    const Vec2 size = GetWorldScale(rect);
    return {corner.x, corner.y, size.x, size.y};
}

// "Scene::Table::Ball", for messages; at most the last 50 names.
std::string getOwnerString(const Object* object);
