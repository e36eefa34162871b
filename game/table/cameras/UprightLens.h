// All views of the table are composed for a screen of 9:16. A wider one shows more at the sides; a taller one opens the
// lens until it shows as much from side to side. So no view has to be framed again when the window changes.
#pragma once

namespace UprightLens {

constexpr float aspect = 9.f / 16;

// Vertical angles in degrees: from that of a view to that of the real camera, and back.
float onScreen(float composed, float screenAspect);
float composed(float onScreen, float screenAspect);

}  // namespace UprightLens
