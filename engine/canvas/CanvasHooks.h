// Gives canvases their turn in the frame.
#pragma once

class Frame;

// Pointer events follow the input, layout and drawing have their phases. Called after the drawing code's own hooks:
// what lies over everything is drawn last.
void hookCanvases(Frame& frame);
