// The camera through which the player sees the table now: that of the match, else the main one. Null when there is
// none.
#pragma once

class Camera;
class Transform;

namespace CameraUtils {

Camera* getCurrentCamera();
Transform* getCurrentCameraTransform();

}  // namespace CameraUtils
