// Two helpers that a part of the table may have: one plays its animation and sound, one fades it out while it stands
// in the camera's way.
#pragma once
#include <map>
#include <optional>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/table/render/parts/AudioClipContainer.h"
#include "game/table/render/parts/TableAnimationSelection.h"

class Animator;
class BaseTableParticleSystem;
class ClipPlayer;
class Material;
class TableAnimatedPlanarLight;
class TableComponent;

class BaseTableSubComponent : public Component {
public:
    static void describe(TypeDescription<BaseTableSubComponent>& type);
    Ref<TableComponent> tableComponent;
};

class TableSubComponentAnimator : public BaseTableSubComponent {
public:
    static void describe(TypeDescription<TableSubComponentAnimator>& type);

    AudioClipContainer sfx;
    std::vector<Ref<BaseTableParticleSystem>> animatedParticles;
    std::vector<Ref<TableAnimatedPlanarLight>> animatedLights;
    std::vector<Ref<ClipPlayer>> legacyAnimations;
    std::vector<Ref<Component>> effectControllers;
    Ref<Animator> animator;  // has a trigger "refresh"

    void runAnimation(const TableAnimationSelection& selection);
    void preloadParticles();
    const AudioClipContainer& getSFX() const { return sfx; }
    // The root itself or the first below it that is called so, in any letter case.
    static Transform* findTransform(Transform* root, std::string_view name);
};

class TableSubComponentFader : public BaseTableSubComponent {
public:
    static void describe(TypeDescription<TableSubComponentFader>& type);

    // The first one takes the place of the solid shader while the part fades.
    std::vector<std::string> animatedShaders{"Lit Transparent"};

    void setOpacity(float value);
    void setCameraBlocked(bool isBlocked) { cameraIsBlocked = isBlocked; }
    void setAnimatedMaterialsActive();
    void setAnimatedMaterialsInactive();
    void setRendererVisibility(bool visible);
    void createRuntimeMaterials();
    void destroyAnimatedMaterials();

protected:
    void onWake() override;
    void onFrame() override;
    void onDestroy() override { destroyAnimatedMaterials(); }

private:
    using Materials = std::vector<std::shared_ptr<Material>>;
    std::shared_ptr<Material> animatedMaterial(const Material& source) const;
    void show(const std::map<ObjectId, Materials>& materials);

    std::vector<Ref<IFadeable>> fadeableControllers;
    std::map<ObjectId, Materials> staticMaterials, animatedMaterials;  // by renderer
    float opacity = 1;
    bool cameraIsBlocked = false, animatedMaterialsActive = false, renderersAreHidden = false;
};
