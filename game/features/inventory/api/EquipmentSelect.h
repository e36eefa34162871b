// The choice of a cue ball before a match, as those who enter a match see it. They open its template in the layer of
// popups. After Enter it stays open with a dead button, until they dismiss it or give the button back.
#pragma once
#include <functional>

struct EquipmentSelectLoadData {
    std::function<void()> onEnter;        // once the chosen ball is equipped
    std::function<void()> onCancel = {};  // when it closes without Enter
};

class IEquipmentSelectModal {
public:
    virtual ~IEquipmentSelectModal() = default;
    // True after an entry has failed, so that the player can try again.
    virtual void setEnterButtonInteractable(bool interactable) = 0;
};
