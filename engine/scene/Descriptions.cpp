// The described fields of the scene's own components.
#include "engine/base/Exception.h"
#include "engine/base/TypeDescription.h"
#include "engine/scene/Layers.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Resources.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/Template.h"

namespace {

// Lets data name a layer in words where the code keeps a number.
struct LayerByName {
    static std::string write(int layer) { return nameOfLayer(layer); }
    static int read(const std::string& name) {
        if (const auto layer = layerByName(name)) return *layer;
        // Lists the names that do exist, so a misspelt one can be put right from the message
        // alone.
        throw Exception("there is no layer \"" + name + "\"; there are: " + namesOfLayers());
    }
};

}  // namespace

// The two directions of `layer` differ: reading gives the object's own layer, writing goes through
// `setLayerOfTree`. `active` is likewise the object's own switch, from `isActiveSelf`.
void Object::describe(TypeDescription<Object>& type) {
    type.name("Object")
        .property("active", &Object::isActiveSelf, &Object::setActive)
        .property("layer", &Object::ownLayer, &Object::setLayerOfTree, convertedBy<LayerByName>)
        .field("tag", &Object::tag)
        .operation("setActive", &Object::setActive);
}

void Component::describe(TypeDescription<Component>& type) {
    type.name("Component")
        .property("enabled", &Component::enabled, &Component::setEnabled)
        .operation("setEnabled", &Component::setEnabled);
}

// All three are local values, relative to the parent, though their names don't say so. The
// rotation is given as Euler angles, not as a quaternion.
void Transform::describe(TypeDescription<Transform>& type) {
    type.name("Transform")
        .base<Component>()
        .property("position", &Transform::localPosition, &Transform::setLocalPosition)
        .property("rotation", &Transform::localEulerAngles, &Transform::setLocalEulerAngles)
        .property("scale", &Transform::localScale, &Transform::setLocalScale);
}

// Data name an anchor by these strings, so changing one breaks the files that use it, while the
// names in the code may change freely.
void describe(EnumDescription<Anchor>& type) {
    type.value("center", Anchor::center)
        .value("left", Anchor::left)
        .value("right", Anchor::right)
        .value("top", Anchor::top)
        .value("bottom", Anchor::bottom)
        .value("topLeft", Anchor::topLeft)
        .value("topRight", Anchor::topRight)
        .value("bottomLeft", Anchor::bottomLeft)
        .value("bottomRight", Anchor::bottomRight)
        .value("leftStrip", Anchor::leftStrip)
        .value("rightStrip", Anchor::rightStrip)
        .value("topStrip", Anchor::topStrip)
        .value("bottomStrip", Anchor::bottomStrip)
        .value("fill", Anchor::fill)
        .value("other", Anchor::other);
}

// `at` and `anchoredPosition` are two names for one value, with the same getter and setter, and
// `size` stands for `sizeDelta`. The base brings in the properties of `Transform`.
void RectTransform::describe(TypeDescription<RectTransform>& type) {
    type.name("RectTransform")
        .base<Transform>()
        .property("anchor", &RectTransform::anchor, &RectTransform::setAnchor)
        .property("at", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition)
        .property("anchorMin", &RectTransform::anchorMin, &RectTransform::setAnchorMin)
        .property("anchorMax", &RectTransform::anchorMax, &RectTransform::setAnchorMax)
        .property("pivot", &RectTransform::pivot, &RectTransform::setPivot)
        .property("anchoredPosition", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition)
        .property("size", &RectTransform::sizeDelta, &RectTransform::setSizeDelta)
        .property("offsetMin", &RectTransform::offsetMin, &RectTransform::setOffsetMin)
        .property("offsetMax", &RectTransform::offsetMax, &RectTransform::setOffsetMax);
}

void registerSceneTypes() {
    registerTypes<Object, Transform, RectTransform, Template, TextFile>();
    // The text is parsed together with the path of its file.
    addResourceLoader<Template>("templates/", {".txt"},
                                [](const ResourceFile& file) { return Template::fromText(file.read(), file.file); });
    // With no folder to cut off, the name of a text file keeps its whole path:
    // "templates/Shop.txt" is "Shop" as a template but "templates/Shop" as a text. A bundle tries
    // the endings in this order, so a .txt file wins over a .json file of the same name.
    addResourceLoader<TextFile>(
        "", {".txt", ".json", ".csv"},
        [](const ResourceFile& file) { return std::make_shared<TextFile>(TextFile{file.read()}); }, true);
}
