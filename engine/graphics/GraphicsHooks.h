// Gives cameras and particles their turn in the frame.
#pragma once

class Frame;

// Particles move with the animators; cameras draw in the drawing phase. What lies over everything is added after this.
void hookGraphics(Frame& frame);
