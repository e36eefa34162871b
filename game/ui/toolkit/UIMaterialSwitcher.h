// Gives graphics another look for a while, such as grey for what can't be pressed.
#pragma once
#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Graphic;
class Material;
class Renderer;

class UIMaterialSwitcher : public Component {
public:
    static void describe(TypeDescription<UIMaterialSwitcher>& type);
    void SwitchMaterial(bool state);
    bool isSwitched() const { return switched; }

protected:
    void onEnabled() override { SwitchMaterial(switched); }

private:
    bool switched = false;
    std::shared_ptr<Material> switchedMaterial;  // of pictures; texts change their colour
    Color32 normalTextColor, switchedTextColor{125, 125, 125, 191};
    std::vector<Ref<Graphic>> imagesAndText;
};

// The same for something in the world.
class MeshRendererMaterialSwitcher : public Component {
public:
    static void describe(TypeDescription<MeshRendererMaterialSwitcher>& type);
    void ToggleMaterial(bool swap);
    void ToggleMaterialOn() { ToggleMaterial(true); }
    void ToggleMaterialOff() { ToggleMaterial(false); }

private:
    Ref<Renderer> meshRenderer;
    std::shared_ptr<Material> defaultMaterial, alternateMaterial;
};
