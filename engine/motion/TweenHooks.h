// Gives tweens their turn in the frame.
#pragma once

// Moves all tweens and delayed calls by the time of this frame. Called by the application alone.
void updateTweens();
