// Copies an object with all below it into a tree that belongs to no scene yet. For `instantiate` and templates.
#pragma once
#include <unordered_map>
#include <vector>

#include "engine/scene/Object.h"
#include "engine/types/ValueType.h"

class TreeCopy final : public Copier {
public:
    std::shared_ptr<Object> copy(const Object& source);
    // What stands for an object or component of the source; others stand for themselves.
    Owner* counterpart(Owner* original) const override;

private:
    std::shared_ptr<Object> copyObject(const Object& source);

    std::unordered_map<const Owner*, Owner*> copies;
    std::vector<std::pair<const Component*, Component*>> parts;  // all but the transforms
};
