// How much the drawing may cost. Read wherever something is drawn; the game sets it for the device.
#pragma once

struct Quality {
    int level = 0;
    int lightCount = 4;
    bool isSoftware = true;  // drawn by the processor, until a window knows better
    int antiAliasing = 4;    // samples a pixel; 1 is off
};

Quality& quality();
