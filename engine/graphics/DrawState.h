// What the graphics driver and the shaders are told of the things in a `DrawList`.
#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/DrawList.h"

class PropertySet;
struct Program;
struct ShaderPass;

// Its place and whatever else may differ within one call.
void addInstance(std::vector<float>& values, const DrawList::Entry& entry);
std::uint64_t keywordsOf(const DrawList::Entry& entry);
// Changes with whatever the shaders are told.
std::size_t lookOf(const DrawList::Entry& entry, std::span<const float> instances, const PropertySet& viewValues);

// Remembers what the driver was told, so that equal settings cost no call.
class DrawState {
public:
    // For drawing that pass of the entry with its program.
    void use(Program& program, const ShaderPass& pass, const DrawList::Entry& entry, const PropertySet& viewValues,
             bool invertCulling);

    int programChanges = 0;

private:
    void useProgram(unsigned name);
    void usePass(const ShaderPass& pass, const DrawList::Entry& entry, bool invertCulling);

    std::optional<unsigned> program;
    std::optional<int> cull, test, write, blend;
    std::optional<bool> clockwise;
    std::optional<float> offset;
};
