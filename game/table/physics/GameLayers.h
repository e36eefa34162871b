// The layers of the table's scenes: where ball objects lie, and what casts look for.
#pragma once
#include "engine/scene/Layers.h"

struct GameLayers {
    static constexpr int Default_Layer_Num = 0, Ball_Layer_Num = 8;
    static constexpr int Ball_Touch_Layer_Num = 4;   // what a finger meets: balls with some room around them
    static constexpr int Hidden_Ball_Layer_Num = 9;  // the opponent's balls, shown as ghosts
    static constexpr int Board_Layer_Num = 10, Pocket_Layer_Num = 11, Cloth_Layer_Num = 12;
    static constexpr int Ball_Shadows_Layer_Num = 13, Pool_Table_Layer_Num = 14, Render_Above_World_Layer_Num = 15;

    static constexpr LayerMask Default_Layer_Mask = maskOf(Default_Layer_Num);
    static constexpr LayerMask Board_Layer_Mask = maskOf(Board_Layer_Num);
    static constexpr LayerMask Balls_Layer_Mask = maskOf(Ball_Layer_Num);
    static constexpr LayerMask Hidden_Balls_Layer_Mask = maskOf(Hidden_Ball_Layer_Num);
    static constexpr LayerMask Pockets_Layer_Mask = maskOf(Pocket_Layer_Num);
    static constexpr LayerMask Cloth_Layer_Mask = maskOf(Cloth_Layer_Num);
    static constexpr LayerMask Ball_And_Board_Layer_Mask = Balls_Layer_Mask | Board_Layer_Mask;
    static constexpr LayerMask HIDDEN_BALL_AND_BOARD_LAYER_MASK = Hidden_Balls_Layer_Mask | Board_Layer_Mask;
    static constexpr LayerMask Board_And_Pocket_Layer_Mask = Board_Layer_Mask | Pockets_Layer_Mask;

    // Templates and scenes call them "Ball", "HiddenBall", "Board" and so on.
    static void nameLayers();
};
