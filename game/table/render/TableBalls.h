// The balls of a table as they look: it makes their objects and tells their shared shader each frame where all of them
// are, since each shows in the coats of its neighbours. Move and turn the objects; deactivate one to take it away.
#pragma once
#include <array>

#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"
#include "game/table/render/parts/BallSetData.h"

class TableBalls : public Component {
public:
    static void describe(TypeDescription<TableBalls>& type);
    static constexpr int count = 16;
    static constexpr float radius = 0.035f;

    Object& ball(int number) { return *balls.at(static_cast<std::size_t>(number)); }

protected:
    void onWake() override;
    void onLate() override { update(); }
    LateStage lateStage() const override { return LateStage::last; }

private:
    void update();
    std::shared_ptr<BallSetData> looks;
    std::array<Ref<Object>, count> balls, shadows;
    std::shared_ptr<Material> resin;
};
