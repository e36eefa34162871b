// The camera through which the player sees the table now: that of the match, else that of the menus, else the main one.
// Null when there is none.
#pragma once

class Camera;
class Transform;

namespace CameraUtils {

Camera* getCurrentCamera();
Transform* getCurrentCameraTransform();

enum class CameraSource { Unknown, CameraManager, TableManager };
CameraSource getCameraSource();
Transform* getCurrentCameraTransform(CameraSource source);

}  // namespace CameraUtils
