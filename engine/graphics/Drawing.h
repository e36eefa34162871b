// Draws lists of things as a view sees them: sorted, with few changes of state, equal things in one call. Without a
// graphics context the same work is counted and nothing else happens.
#pragma once
#include <cstdint>
#include <optional>
#include <span>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/RenderTarget.h"

// All pointers must live until the list is drawn. A value is looked up in this order: part block, block, material,
// surroundings, globals, default of the shader.
struct DrawItem {
    const Mesh* mesh = nullptr;
    int part = 0;
    int pass = -1;  // of the shader; all of them unless set
    const Material* material = nullptr;
    const PropertySet* partBlock = nullptr;
    const PropertySet* block = nullptr;
    const PropertySet* surroundings = nullptr;  // lights and reflections at this place
    Matrix4 world = {};
    Bounds bounds = {};                   // in the world; empty extents are never culled
    std::span<const Bounds> pieces = {};  // of something long and thin: smaller boxes that hold it together
    int layer = 0;
    int order = 0;        // within a queue from 2500 on, lower ones first whatever their distance
    bool isFlat = false;  // part of an interface: it needs no depth and smooths its own edges
};

enum class ClearMode { nothing, depth, color, skybox };  // each with what stands before it

struct DrawView {
    Matrix4 view = {}, projection = {};
    RenderTarget* target = nullptr;  // none: the active one, else the screen
    int face = 0, mip = 0;
    std::optional<Rect> viewport = {};  // shares of the target
    ClearMode clear = ClearMode::color;
    Color background = Color::black();
    std::uint32_t cullingMask = ~0u;
    bool invertCulling = false;  // for mirrors
};

struct DrawStatistics {
    int drawCalls = 0;
    int items = 0;   // drawn ones
    int culled = 0;  // by layer or out of sight
    int programChanges = 0;
    int triangles = 0;
};

void draw(const DrawView& view, std::span<const DrawItem> items);

// Counts all drawing since the last reset, which is once a frame.
const DrawStatistics& drawStatistics();
void resetDrawStatistics();
