#include "game/table/physics/GameLayers.h"

void GameLayers::nameLayers() {
    int layer = Ball_Layer_Num;
    for (const char* const name : {"Ball", "HiddenBall", "Board", "Pocket", "Cloth", "TransparentFX", "PoolTable",
                                   "RenderAboveWorld", "PoolEnvironment", "PoolEnvironmentCanReflect", "World UI"})
        nameLayer(layer++, name);
}
