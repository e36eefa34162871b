// Gives the renderer beside it one of the plain shapes on which markers and balls are drawn.
#pragma once
#include "engine/scene/Component.h"

class MarkerMesh : public Component {
public:
    enum class Shape {
        square,  // lies on the cloth, one unit wide
        strip,   // the same, but from the origin along z
        column,  // stands along z, open at both ends, with the radius 1
        ball,    // for the ball shader
        ballShadow
    };
    static void describe(TypeDescription<MarkerMesh>& type);
    Shape shape = Shape::square;

protected:
    void onTemplateLoaded() override;
};
void describe(EnumDescription<MarkerMesh::Shape>& type);
