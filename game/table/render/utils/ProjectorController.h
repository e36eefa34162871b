// Throws the shadow of one thing through the projector beside it, with a material of its own.
#pragma once
#include "engine/graphics/Projector.h"

class ProjectorController : public Component {
public:
    static void describe(TypeDescription<ProjectorController>& type);

    void setShadowTex(std::shared_ptr<Texture> texture);
    void setShadowSubjectTop(Vec3 position);
    void setShadowSubjectBase(Vec3 position);
    void setShadowBallPos(Vec3 position);
    void setOrthographicSize(float size);
    std::shared_ptr<Material> material();

protected:
    void onWake() override { material(); }

private:
    void setPlace(PropertyId id, Vec3 position);
    Ref<Projector> projector;
    std::shared_ptr<Material> ownMaterial;
};
