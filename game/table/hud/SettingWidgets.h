// Switches that show one setting each and change it at once, wherever they stand. Those of the player's record reach
// the server when the screen around them closes.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class Slider;
class Text;
class Toggle;

// On the event bus.
struct ShotMeterSideChangeEvent {
    bool UseOpponentStickLocation = false;  // at the right
};

// Tells the analytics of a change.
void reportSetting(const std::string& setting, const std::string& action);

class ToggleSettingUIWidget : public Component {
public:
    static void describe(TypeDescription<ToggleSettingUIWidget>& type);

protected:
    void onFirstFrame() override;

private:
    std::string setting;  // one of those that the source lists
    Ref<Toggle> toggle;
};

class AimSensitivitySettingUIWidget : public Component {
public:
    static void describe(TypeDescription<AimSensitivitySettingUIWidget>& type);
    void resetToDefault();

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void change(float value);
    void showNumber(float value);

    Ref<Slider> aimSensitivitySlider;
    Ref<Text> sliderNumber;
    int minimumSliderNumber = 1, maximumSliderNumber = 100;
    bool isUnreported = false;  // until he lets go
};
