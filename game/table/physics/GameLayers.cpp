/*
 * Gives the layers their names; the list counts up from 8, so its order must match the header's
 * constants.
 */
#include "game/table/physics/GameLayers.h"

void GameLayers::nameLayers() {
    nameLayer(Ball_Touch_Layer_Num, "Water");
    int layer = Ball_Layer_Num;
    for (const char* const name : {"Ball", "HiddenBall", "Board", "Pocket", "Cloth", "TransparentFX", "PoolTable",
                                   "RenderAboveWorld", "PoolEnvironment", "PoolEnvironmentCanReflect", "World UI"})
        nameLayer(layer++, name);
}
