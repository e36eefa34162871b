// A look that a ball puts on, with the colours of the ball that it shows.
#pragma once
#include <memory>
#include <string>

#include "engine/async/Task.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

struct BallInstanceData;
struct BallSetData;
class Template;

class BallMeshController : public Component {
public:
    static void describe(TypeDescription<BallMeshController>& type);

    // The model of a cue ball: "ball_mesh" for the table, "ui_ball_mesh" for screens. None when it can't be loaded.
    static std::string pathOf(const std::string& cueBallId, const std::string& model);
    static Task<std::shared_ptr<Template>> load(std::string path);

    const std::string& id() const { return meshId; }
    int instanceId() const { return ballId; }  // 0 is the cue ball
    void setInstanceId(int id) { ballId = id; }

    void activate(bool active) { object().setActive(active); }
    void activate(Object& parent);
    void attachTo(Object& parent);  // in its middle, at its size, on its layer

    // White for a ball that the set doesn't have.
    Color getInstanceColor() const;
    Color getVFXColor() const;
    Color getPreviewLineColor() const;

private:
    Color colorOf(Color BallInstanceData::* color) const;
    std::string meshId;
    std::shared_ptr<BallSetData> ballSetData;
    int ballId = 0;
};
