#include "game/table/render/TableBalls.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/meshes/BallMeshes.h"

void TableBalls::describe(TypeDescription<TableBalls>& type) { type.name("TableBalls").base<Component>(); }

void TableBalls::onWake() {
    const auto ballShape = ballMesh(radius), shadowShape = ballShadowMesh(radius);
    looks = resources().load<BallSetData>("looks/balls");
    if (!looks || looks->ballInstanceData.size() != count) throw Exception("content/looks/balls.txt has no 16 balls");
    resin = resources().load<Material>("materials/table/balls")->copy();
    const auto shade = resources().load<Material>("materials/table/ball-shadow");
    for (int i = 0; i < count; ++i) {
        const auto show = [&](std::string name, const std::shared_ptr<Mesh>& mesh, std::shared_ptr<Material> material) {
            Object& shown = *createObject(std::move(name), &object());
            auto& renderer = shown.addComponent<MeshRenderer>();
            renderer.mesh = mesh;
            renderer.setSharedMaterial(std::move(material));
            return &renderer;
        };
        MeshRenderer& ball = *show("Ball " + std::to_string(i), ballShape, resin);
        PropertySet block;
        looks->tryGetBallInstanceData(i)->applyToPropertyBlock(block);
        if (i == 0) block.setColor(propertyId("_DotColor"), *parseColor("#C22020"));
        ball.setBlock(block);
        const auto place = static_cast<std::size_t>(i);
        balls[place] = &ball.object();
        shadows[place] = &show("Shadow " + std::to_string(i), shadowShape, shade)->object();
    }
}

void TableBalls::update() {
    if (!looks) return;
    static const PropertyId ballsId = propertyId("_Balls"), colorsId = propertyId("_BallColors");
    std::vector<Vec4> places, lights;
    for (std::size_t i = 0; i < count; ++i) {
        const bool isShown = balls[i] && balls[i]->isActive();
        const Vec3 place = isShown ? balls[i]->transform().position() : Vec3{0, -100, 0};
        if (shadows[i]) {
            shadows[i]->setActive(isShown && place.y > 0);
            shadows[i]->transform().setPosition(place);
        }
        const Color light = gammaToLinear(looks->ballInstanceData[i].instanceColor);
        places.push_back({place.x, place.y, place.z, radius});
        lights.push_back({light.r, light.g, light.b, 1});
    }
    resin->setVectorArray(ballsId, std::move(places));
    resin->setVectorArray(colorsId, std::move(lights));
}
