// The two things that an application does with this folder.
#pragma once

class Frame;

// Makes the components known to templates.
void registerCanvasTypes();
// Pointer events follow the input, layout and drawing have their phases. Called after the drawing code's own hooks:
// what lies over everything is drawn last.
void hookCanvases(Frame& frame);
