// How much the drawing may cost. Read wherever something is drawn; the game sets it for the device.
#pragma once

struct Quality {
    int level = 0;
    int lightCount = 4;
    float detailBias = 1;    // above 1: finer meshes from farther away
    bool isSoftware = true;  // drawn by the processor, until a window knows better
    int antiAliasing = 4;    // samples a pixel; 1 is off
};

Quality& quality();
