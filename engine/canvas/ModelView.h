// Shows the models below its object as a picture of its rectangle, so that they stand among the other elements of any
// canvas: in their order, faded by groups and cut by masks. They are seen straight from the front, in the canvas's
// units: a cue of 1.4 metres with a scale of 400 is 560 long. No camera draws them.
#pragma once
#include <vector>

#include "engine/canvas/Graphic.h"
#include "engine/graphics/PropertySet.h"
#include "engine/math/Matrix4.h"

class Mesh;
class Renderer;
class RenderTarget;
struct DrawItem;

class ModelView : public Graphic {
public:
    ModelView();
    ~ModelView() override;
    static void describe(TypeDescription<ModelView>& type);

    std::shared_ptr<Material> lighting;  // its values take the place of those that the scene gives all shaders
    bool live = false;                   // drawn in every frame, for shaders that move; else when something has changed

    void buildMesh(UiMesh& mesh) override;
    std::shared_ptr<Texture> texture() const override;

    // Before canvases are drawn.
    static void refreshAll();

private:
    struct Drawn {
        const Mesh* mesh;
        Matrix4 place;  // below the view
        std::vector<PropertySet::Entry> material, block;
        bool operator==(const Drawn&) const = default;
    };
    void refresh();
    void claimModels();
    bool fitTarget();
    void render(const std::vector<DrawItem>& items);

    std::vector<Ref<Renderer>> models;
    std::vector<Drawn> drawn;
    std::shared_ptr<RenderTarget> target;
    unsigned knownTree = 0;
};
