// Asks the parts of the loaded table to play their animations. In a match it does so for each ball that the player
// pockets, and tells the room of every pocketed ball.
#pragma once
#include "engine/scene/Component.h"
#include "game/table/render/parts/TableAnimationSelection.h"

class BallListener;
class TableLoader;

class TableAnimationHandler : public Component {
public:
    static void describe(TypeDescription<TableAnimationHandler>& type);

    void runAnimation(const TableAnimationSelection& selection);  // nothing while the table loads
    void toggleAnimationDebugLooping() { animationDebugLooping = !animationDebugLooping; }

protected:
    void onFrame() override;

private:
    void subscribeToPockets();
    void onBallEnterPocket(BallListener& ball, int pocketId);

    Ref<TableLoader> loader;
    bool areEventsSubscribed = false, animationDebugLooping = false;
    float tilDebugAnim = 0;
};
