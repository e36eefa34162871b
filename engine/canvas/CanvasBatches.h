// Joins the elements of a canvas into as few meshes as the order of drawing allows.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/UiMesh.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

struct CanvasBatch {
    std::shared_ptr<Material> material;
    std::shared_ptr<Texture> texture;  // of pictures; none needed for texts and boxes
    int glyphTexture = -1;             // -1: no glyphs in it
    PropertySet values;
    std::shared_ptr<Mesh> mesh;
    std::vector<Rect> places;  // of its elements
};

class BatchBuilder {
public:
    explicit BatchBuilder(std::vector<CanvasBatch>& batches);
    // `toCanvas` turns the mesh's coordinates into the canvas's.
    void add(const UiMesh& mesh, const Matrix4& toCanvas, float alpha, const std::shared_ptr<Material>& material,
             const std::shared_ptr<Texture>& texture);
    void finish();

private:
    struct Need {
        const std::shared_ptr<Material>& material;
        const std::shared_ptr<Texture>& texture;
        int glyphTexture;
        bool pictures;
    };
    struct Part {  // of a mesh that needs several glyph textures
        int glyphTexture;
        bool withOthers;
    };
    CanvasBatch& batchFor(const Need& need, Rect place);
    void append(CanvasBatch& batch, const UiMesh& mesh, const Matrix4& toCanvas, float alpha, std::optional<Part> part);

    std::vector<CanvasBatch>& batches;
    std::size_t count = 0;  // of the batches in use
};

// The glyph atlas as textures with four of its pages each, one a channel.
std::shared_ptr<Texture> glyphTexture(int index);
void updateGlyphTextures();
