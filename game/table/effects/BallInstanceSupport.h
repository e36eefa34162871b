// A ball of a small table that previews show. Object balls wear the paint of their set, the cue ball that of the
// player.
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class BallMeshController;
class Renderer;
struct BallSetData;

class BallInstanceSupport : public Component {
public:
    static void describe(TypeDescription<BallInstanceSupport>& type);
    void setCueBallId(const std::string& cueBallId);  // does nothing on an object ball

protected:
    void onWake() override;

private:
    Task<> loadMesh(std::string meshId);
    void showEquipped();

    int ballId = 0;
    bool useLightBalance = true;
    std::shared_ptr<BallSetData> ballSetData;
    std::vector<Ref<Renderer>> meshRenderers;
    std::map<std::string, Ref<BallMeshController>> ballMeshControllers;  // by id; empty while it is loaded
    std::string currentlyEquippedCueBallId;
};
