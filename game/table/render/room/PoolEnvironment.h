// The room around the table: applies what its record asks for when it starts.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/lighting/RoomRecords.h"

class PoolEnvironment : public Component {
public:
    static void describe(TypeDescription<PoolEnvironment>& type);

    enum class SceneContext { FrontEnd, InGame };

    SceneContext context = SceneContext::InGame;
    std::shared_ptr<PoolRoomSetup> roomSetup;
    Ref<Transform> editorLightRigRoot;  // lights the room while it is being made

protected:
    void onFirstFrame() override;

private:
    static void setupRoom(const PoolRoomSetup& setup);
};
