// Whatever a canvas shows: a coloured rectangle, and the base of pictures and texts.
#pragma once
#include <memory>

#include "engine/canvas/UiMesh.h"
#include "engine/scene/Component.h"

class Material;
class RectTransform;
class Texture;

class Graphic : public Component {
public:
    static void describe(TypeDescription<Graphic>& type);

    bool raycastTarget = true;  // takes touches, also where it is transparent
    float touchSize = 0;        // where it is narrower or lower than this, it takes touches beyond its rectangle
    virtual bool isHit(Vec2 point) const;  // in its own coordinates

    Color color() const { return ownColor; }
    void setColor(Color color);
    float alpha() const { return ownColor.a; }
    void setAlpha(float alpha) { setColor(ownColor.withAlpha(alpha)); }
    // Multiplied with the colour: for passing states such as a press.
    Color tint() const { return ownTint; }
    void setTint(Color tint);
    Color shownColor() const { return ownColor * ownTint; }
    // None: the usual one, which all elements share.
    const std::shared_ptr<Material>& material() const { return ownMaterial; }
    void setMaterial(std::shared_ptr<Material> material);

    RectTransform* rectTransform() const;  // none outside of canvases
    Rect rect() const;

    // It has nothing to show: no words, no picture.
    virtual bool isBlank() const { return false; }

    // The mesh is built anew before the next drawing.
    void markDirty();
    // Adds the triangles, without the effects of other components.
    virtual void buildMesh(UiMesh& mesh);
    // What the pictures in the mesh are taken from.
    virtual std::shared_ptr<Texture> texture() const { return nullptr; }

    // Built when it is out of date, with all mesh effects of the object.
    const UiMesh& mesh();
    // Builds it anew if its pictures are taken from one of these.
    void leave(std::span<const std::shared_ptr<Texture>> textures);

protected:
    template<class V>
    void change(V& value, V to) {
        if (value == to) return;
        value = std::move(to);
        markDirty();
    }
    float pixelsPerUnit() const;  // of the screen
    // True: the mesh isn't even built while the rectangle is far out of sight.
    virtual bool staysNearRect() const { return false; }
    // True when the mesh is out of date for a reason of its own, beside `markDirty` and a new size.
    virtual bool isOutdated() const { return false; }

private:
    friend class Canvas;
    Color ownColor = Color::white(), ownTint = Color::white();
    std::shared_ptr<Material> ownMaterial;
    UiMesh built;
    Rect builtFor, builtBounds;
    Vec2 builtForScreen;
    bool isDirty = true;
};

// Changes the meshes of the graphics on its own object, in the order of the components. Disabled it does nothing.
class MeshEffect : public Component {
public:
    static void describe(TypeDescription<MeshEffect>& type);
    virtual void modify(UiMesh& mesh) = 0;
    void markDirty();  // after a change of its values

protected:
    void onEnabled() override { markDirty(); }
    void onDisabled() override { markDirty(); }
};
