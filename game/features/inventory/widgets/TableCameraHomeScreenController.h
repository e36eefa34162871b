// Chooses how the camera stands to the table behind the home screen: the largest table needs more room, and so does the
// cue school's card. The template wires each event to `moveCamera`.
#pragma once
#include "engine/base/Event.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"

class TableCameraHomeScreenController : public Component {
public:
    static void describe(TypeDescription<TableCameraHomeScreenController>& type);
    static constexpr const char* zoomOutTableId = "table_6";

    Event<> onStandardCam, onZoomOutCam, onCueSchoolStandardCam, onCueSchoolZoomOutCam;

    void chooseCamera();
    void moveCamera(Vec3 offset);  // in metres from its usual place, for as long as the table is at home

protected:
    void onEnabled() override { isDue = true; }
    void onFrame() override;

private:
    bool isDue = true;  // until the table's scene is there
};
