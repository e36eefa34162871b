// Shows a mesh where its object is.
#pragma once
#include "engine/graphics/Renderer.h"

class MeshRenderer : public Renderer {
public:
    static void describe(TypeDescription<MeshRenderer>& type);

    std::shared_ptr<Mesh> mesh;

    Bounds bounds() const override;
    void addDrawItems(std::vector<DrawItem>& items) override;
};
