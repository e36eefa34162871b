// Stands between a room and its table: it makes itself known to the table loader, and switches the room between the
// player's view and the one from above.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/lighting/IEnvironmentController.h"

class DefaultEnvironmentController : public Component, public IEnvironmentController {
public:
    static void describe(TypeDescription<DefaultEnvironmentController>& type);
    static Object* findEnvironmentArtRoot();

    void syncWithTable(TableLoadMethod, const std::map<TablePartType, TableComponentHandle>&) override {}
    void ballEnteredPocket(BallListener*, BallEnterPocketEventType) override {}

    // While reflections are baked the room shows itself whole.
    void setReflectionProbeBakeOverride(bool isBaking);

protected:
    void onWake() override;
    virtual void applyCameraSettings(bool is3DCamera, bool force);

private:
    void determineCameraSettings(bool force);
    Ref<Object> ceiling;  // hidden from above
    bool is3DCamera = true, reflectionProbeBakeOverride = false;
};
