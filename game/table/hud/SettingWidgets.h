// Switches that show one setting each and change it at once, wherever they stand. Those of the player's record reach
// the server when the screen around them closes.
#pragma once
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class Slider;
class Text;
class Toggle;

// On the event bus.
struct ShotMeterSideChangeEvent {
    bool UseOpponentStickLocation = false;  // at the right
};

class ToggleSettingUIWidget : public Component {
public:
    static void describe(TypeDescription<ToggleSettingUIWidget>& type);
    enum class Setting { music, soundEffects, hd, shotMeterAtRight };
    friend void describe(EnumDescription<Setting>& type);

protected:
    void onFirstFrame() override;

private:
    bool isOn() const;
    void change(bool on);

    Setting setting = Setting::music;
    Ref<Toggle> toggle;
};

class AimSensitivitySettingUIWidget : public Component {
public:
    static void describe(TypeDescription<AimSensitivitySettingUIWidget>& type);
    void resetToDefault();

protected:
    void onFirstFrame() override;

private:
    void change(float value);
    void showNumber(float value);

    Ref<Slider> aimSensitivitySlider;
    Ref<Text> sliderNumber;
    int minimumSliderNumber = 1, maximumSliderNumber = 100;
};
