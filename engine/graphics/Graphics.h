// The two things that an application does with this folder.
#pragma once

class Frame;

// Makes the components known to templates.
void registerGraphicsTypes();
// Particles move with the animators; cameras draw in the drawing phase. What lies over everything is added after this.
void hookGraphics(Frame& frame);
