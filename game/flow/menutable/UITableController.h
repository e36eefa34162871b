// The balls on a table that is only looked at. Its cue ball is the one that the player has equipped.
#pragma once
#include <string>

#include "engine/scene/Component.h"

class BallSetVisualization;

class UITableController : public Component {
public:
    static void describe(TypeDescription<UITableController>& type);

    void setBallVisibility(bool isVisible);
    void setTableCueBall(const std::string& cueBallId);

protected:
    void onWake() override;
    void onFirstFrame() override;

private:
    Ref<BallSetVisualization> ballSet;
    bool visibility = true;
    std::string currentlyEquippedCueBallId;
};
