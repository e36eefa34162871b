// What a view sees of a list of things, in the order and the calls in which it is drawn. Only the drawing code needs
// this.
#pragma once
#include <vector>

#include "engine/graphics/Drawing.h"

class Shader;

// One call, as it is seen on the target.
struct DrawnPart {
    std::size_t look = 0;         // changes with whatever its shaders are told
    unsigned content = 0;         // of the mesh
    Rect place;                   // in pixels
    std::vector<Rect> instances;  // within that, where there are several
    const Mesh* mesh = nullptr;
    Matrix4 toClip;  // from the mesh
};
// Where a box is seen, in pixels; the whole target when that can't be told.
Rect placeOf(const Bounds& box, const Matrix4& toClip, const RenderTarget& target);

class DrawList {
public:
    // The items must live as long as the list.
    DrawList(const DrawView& view, std::span<const DrawItem> items);

    bool isFlat() const;
    std::size_t calls() const { return batches.size(); }
    // Where the target has a limit, only what is seen there. `places` spares asking for them again.
    void drawInto(RenderTarget& target, const DrawView& view, std::span<const DrawnPart> places = {}) const;
    std::vector<DrawnPart> parts(const RenderTarget& target, const DrawView& view) const;

    struct Entry {
        const DrawItem* item;
        const Material* material;
        const Shader* shader;
        float depth = 0;  // along the view
        bool mirrored = false;
        int group = 0;
    };
    struct Batch {
        const Entry* first;
        int count = 0;
        std::size_t offset = 0, end = 0;  // of its data
    };

private:
    std::vector<Entry> entries;
    std::vector<float> instances;
    std::vector<Batch> batches;
};

bool coversTarget(const DrawView& view);
