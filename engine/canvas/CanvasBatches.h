// Joins the elements of a canvas into as few meshes as the order of drawing allows. Shapes, pictures and glyphs go into
// batches of their own: the software renderer runs every branch of a shader for every pixel.
#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/UiMesh.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

struct CanvasBatch {
    static constexpr int shapes = -2, pictures = -1;

    std::shared_ptr<Material> material;
    int content = shapes;              // from 0 on: glyphs of that texture
    std::shared_ptr<Texture> texture;  // of pictures
    PropertySet values;
    std::shared_ptr<Mesh> mesh;
    struct Piece {  // one of its elements
        Rect place;
        std::size_t look;  // changes with all that is seen of it
        bool operator==(const Piece&) const = default;
    };
    std::vector<Piece> pieces, piecesBefore;
    std::vector<Rect> regions;  // around each few of them
};

class BatchBuilder {
public:
    explicit BatchBuilder(std::vector<CanvasBatch>& batches);
    // `toCanvas` turns the mesh's coordinates into the canvas's, where it covers `place`. No material: the usual one.
    void add(const UiMesh& mesh, const Matrix4& toCanvas, Rect place, Color tint,
             const std::shared_ptr<Material>& material);
    void finish();

private:
    CanvasBatch& batchFor(const std::shared_ptr<Material>& material, int content,
                          const std::shared_ptr<Texture>& texture, Rect place);

    std::vector<CanvasBatch>& batches;
    std::size_t count = 0;  // of the batches in use
};

// The glyph atlas as textures with four of its pages each, one a channel.
std::shared_ptr<Texture> glyphTexture(int index);
void updateGlyphTextures();
