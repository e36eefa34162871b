#include "game/table/physics/GameLayers.h"

void GameLayers::nameLayers() {
    nameLayer(Ball_Layer_Num, "Ball");
    nameLayer(Hidden_Ball_Layer_Num, "HiddenBall");
    nameLayer(Board_Layer_Num, "Board");
    nameLayer(Pocket_Layer_Num, "Pocket");
    nameLayer(Cloth_Layer_Num, "Cloth");
    nameLayer(Ball_Shadows_Layer_Num, "TransparentFX");
    nameLayer(Pool_Table_Layer_Num, "PoolTable");
    nameLayer(Render_Above_World_Layer_Num, "RenderAboveWorld");
}
