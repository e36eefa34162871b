// One value for shaders, of any type that they take. Only sources that look into sets of values include this.
#pragma once
#include <memory>
#include <variant>
#include <vector>

#include "engine/graphics/PropertySet.h"

struct PropertyValue : std::variant<float, int, Vec4, Color, Matrix4, std::shared_ptr<Texture>, std::vector<float>,
                                    std::vector<Vec4>, std::vector<Matrix4>> {
    using variant::variant;
};

struct PropertySet::Entry {
    PropertyId id;
    PropertyValue value;
    bool operator==(const Entry&) const = default;
};
