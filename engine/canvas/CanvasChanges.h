// What has changed since the canvases last looked: while nothing has, they do nothing.
#pragma once

struct CanvasChanges {
    unsigned graphics = 1;  // counts changes to the look of graphics
    bool layout = true;     // the size that some element asks for
};

CanvasChanges& canvasChanges();

// Lays out what was marked since the last time.
void layOutChanges();
