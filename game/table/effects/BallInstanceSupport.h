// A ball of a small table that previews show. Object balls wear the paint of their set, the cue ball that of the
// player.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Renderer;
class UIBallMeshController;
struct BallSetData;

class BallInstanceSupport : public Component {
public:
    static void describe(TypeDescription<BallInstanceSupport>& type);
    void setCueBallId(const std::string& cueBallId);  // does nothing on an object ball

protected:
    void onWake() override;

private:
    int ballId = 0;
    bool useLightBalance = true;
    std::shared_ptr<BallSetData> ballSetData;
    std::vector<Ref<Renderer>> meshRenderers;
    Ref<UIBallMeshController> meshController;  // of the cue ball
    std::string currentlyEquippedCueBallId;
};
