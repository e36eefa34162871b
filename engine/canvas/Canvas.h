// The root of a tree of interface elements: its place on the screen or in the world, and the drawing of all below it.
#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas/CanvasBatches.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"

class Camera;
class CanvasGroup;
class Graphic;
class RectMask;
struct DrawItem;

enum class CanvasMode {
    Overlay,  // over everything, one unit of the world is one pixel of the screen
    Camera,   // fills the view of its camera and mixes with what that sees
    World     // stands where its transform says
};

// A canvas below another one belongs to it: its `order` moves its elements in front of the others, `enabled` hides
// them.
class Canvas : public Component {
public:
    Canvas();
    ~Canvas() override;
    static void describe(TypeDescription<Canvas>& type);

    CanvasMode mode = CanvasMode::Overlay;
    Ref<Camera> camera;        // none: the main one
    float planeDistance = 10;  // from the camera, in the mode of that name
    int order = 0;             // higher ones are in front
    Camera* seenBy() const;    // of a root canvas; none for an overlay

    // In units. So much always fits the screen; the axis that has room to spare gets more of them.
    Vec2 referenceResolution{1080, 1920};
    float scaleFactor() const;  // screen pixels a unit

    RectTransform& rectTransform() const { return static_cast<RectTransform&>(transform()); }
    Canvas& rootCanvas();
    bool isRoot() const;

    struct Group {  // what canvas groups above an element say together
        const CanvasGroup* group;
        int above = -1;  // index of the next one up
        Color tint = Color::white();
        Vec2 shift = {};
    };
    struct Clip {  // a mask and those above it
        const RectTransform* place;
        const RectMask* mask;
        int above = -1, group = -1;
        float radius = 0;  // as they were drawn
        Padding fade = {};
        Rect own = {}, kept = {};  // on the canvas: alone, and within those above
    };
    struct Element {
        Graphic* graphic;
        int group = -1, clip = -1;
        int order = 0;
        unsigned version = 0;  // of the transform, as it was drawn
        Vec2 size;
    };
    // All elements of a root canvas in the order of drawing: the last one is in front.
    std::span<const Element> elements();
    float alphaOf(const Element& element) const;  // that of all groups above it together
    // False below a group that lets touches through.
    bool takesTouches(const Element& element) const;
    // Whether a point of the canvas lies within all masks above the element.
    bool isUnclipped(const Element& element, Vec3 worldPoint) const;

    // Brings the triangles of a root canvas up to date; costs next to nothing while nothing has changed.
    void prepare();
    const std::vector<CanvasBatch>& batches() const { return drawn; }
    void addDrawItems(std::vector<DrawItem>& items) const;
    // Whether one of its elements covers all of it and lets nothing shine through, as it was drawn last.
    bool isOpaque() const { return opaque; }

private:
    friend void updateCanvasLayout();
    struct Arrangement {  // an object whose layout follows from its size and its children
        Object* object;
        std::size_t signature = 0;
    };
    void place();
    void checkLayout();
    void rememberLayout();
    void collect();
    void collect(const Object& tree, int group, int clip, int order);
    bool refreshGroups();
    bool refreshElements();
    bool refreshClips();
    void placeClips(const Matrix4& fromWorld);
    bool isCut(int clip, Rect place) const;
    void cut(UiMesh& mesh, int clip) const;
    void drawAll();

    std::vector<Element> collected;
    std::vector<Group> groups;
    std::vector<Clip> clips;
    std::vector<Arrangement> arranged;
    std::vector<CanvasBatch> drawn;
    unsigned knownTree = 0, knownGraphics = 0, knownTransforms = 0;
    int glyphGeneration = 0;
    Vec2 knownScreen;
    bool opaque = false;
};

// Acts on all elements below it. `alpha` and `brightness` multiply; the two flags hold for the whole subtree when they
// are off.
class CanvasGroup : public Component {
public:
    static void describe(TypeDescription<CanvasGroup>& type);
    float alpha = 1, brightness = 1;
    Vec2 shift;  // moves only what is seen: layouts and touches know nothing of it
    bool interactable = true, blocksRaycasts = true;
};

// Cuts off what the elements below it draw outside of its rectangle, which must not be turned; no touches get there
// either.
class RectMask : public Component {
public:
    static void describe(TypeDescription<RectMask>& type);
    float radius = 0;  // of its corners
    Vec2 margin;       // how far beyond its sides things are still seen, such as the shadows of cards
    Padding fade;      // over how many units things fade towards each edge
};

// Active, enabled root canvases, those behind first.
std::vector<Canvas*> rootCanvases();
// Gives canvases and their elements the sizes of this frame.
void updateCanvasLayout();
// Brings the triangles of all canvases, and of texts without one, up to date.
void prepareCanvases();
// Lays the overlay canvases over what the screen shows already.
void addOverlayCanvases();
// Adds the canvases that this camera sees.
void addCanvasDrawItems(const Camera& camera, std::vector<DrawItem>& items);
// Whether one of them leaves nothing to be seen of what is drawn before this camera.
bool hidesAllBehind(const Camera& camera);
