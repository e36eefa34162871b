// For shaders that smooth the edge of a round thing themselves: its middle on the screen, and how many pixels 0.035
// units are at its distance.
#pragma once
#include "engine/graphics/PropertySet.h"

class Camera;
class Transform;

namespace FakeAAUtils {

inline const PropertyId FakeAADataProp = propertyId("_FakeAAData");
Vec4 getFakeAAData(const Transform& transform, const Camera& camera);

}  // namespace FakeAAUtils
