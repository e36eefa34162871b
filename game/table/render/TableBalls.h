// The sixteen balls outside a match, for tools and pictures. Move and turn the objects; deactivate one to take it away.
#pragma once
#include <array>

#include "engine/scene/Component.h"

class TableBalls : public Component {
public:
    static void describe(TypeDescription<TableBalls>& type);
    static constexpr int count = 16;
    static constexpr float radius = 0.035f;

    Object& ball(int number) { return *balls.at(static_cast<std::size_t>(number)); }

protected:
    void onWake() override;

private:
    std::array<Ref<Object>, count> balls;
};
