// The base of all components that show something in the world. Disabled it hides only that.
#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/graphics/Drawing.h"
#include "engine/scene/Component.h"

class Renderer : public Component {
public:
    Renderer();
    ~Renderer() override;
    static void describe(TypeDescription<Renderer>& type);

    // One for each part of a mesh; a further one draws the last part once more.
    std::vector<std::shared_ptr<Material>> sharedMaterials;
    std::shared_ptr<Material> sharedMaterial() const { return sharedMaterials.empty() ? nullptr : sharedMaterials[0]; }
    void setSharedMaterial(std::shared_ptr<Material> material);
    // A copy for this renderer alone, made at the first call. Throws where there is no material.
    Material& material(int slot = 0);

    // Copies the values, for all parts or for one.
    void setBlock(const PropertySet& values) { ownBlock = values; }
    void setBlock(const PropertySet& values, int slot);
    const PropertySet& block() const { return ownBlock; }
    const PropertySet& block(int slot) const;

    Ref<Transform> probeAnchor;  // where reflections are taken from, instead of the middle
    Vec3 probePlace() const;
    Ref<Component> shownBy;  // what draws it instead of the cameras
    int sortingOrder = 0;    // among transparent things, before their distance

    virtual Bounds bounds() const = 0;  // in the world
    virtual void addDrawItems(std::vector<DrawItem>& items) = 0;

    static const std::vector<Renderer*>& all();  // also disabled ones, in order of creation

protected:
    // With the blocks and the place of this renderer.
    DrawItem itemFor(const Mesh& mesh, int part, int slot) const;

private:
    std::vector<std::shared_ptr<Material>> ownMaterials;
    PropertySet ownBlock;
    std::map<int, PropertySet> slotBlocks;
};

// A box around a turned box.
Bounds transformed(const Bounds& bounds, const Matrix4& matrix);
