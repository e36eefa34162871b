// Copies what templates can set from one component to another.
#pragma once
#include <algorithm>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/types/TypeDescription.h"

class AssetUtils {
public:
    // Null, and nothing is copied, unless both are of the very class T.
    template<class T>
    static T* GetCopyOf(Component& comp, const T& other, const std::vector<std::string_view>& ignoreList = {}) {
        if (typeid(comp) != typeid(T) || typeid(other) != typeid(T)) return nullptr;
        const struct : Copier {
        } keepingReferences{};
        T& copy = static_cast<T&>(comp);
        for (const Field& field : typeOf<T>().fields()) {
            if (!field.canBeSet() || std::ranges::count(ignoreList, field.name)) continue;
            field.look(&other, [&](const void* from) {
                field.change(&copy, [&](void* to) { field.type->copy(to, from, keepingReferences); });
            });
        }
        return &copy;
    }

    template<class T>
    static T* AddComponent(Object& object, const T& toAdd) {
        return GetCopyOf(object.addComponent<T>(), toAdd);
    }
};
