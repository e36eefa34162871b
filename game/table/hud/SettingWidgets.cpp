#include "game/table/hud/SettingWidgets.h"

#include <algorithm>

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/sound/SoundManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/shot/AimSensitivityValueChangeEvent.h"
#include "game/ui/framework/Dialogs.h"

namespace {

void changeHd(bool on) {
    ClientSettings& settings = editableClientSettings();
    settings.useHd = on;
    if (auto* const quality = RenderQualityManager::instance()) quality->applyScreenResolutionLimits(!on, false);
    if (on && !std::exchange(settings.hasSeenHDMsg, true)) tellPlayer("settings.hd-alert-message", "settings.hd").done();
}

}  // namespace

// ---- ToggleSettingUIWidget ----

void describe(EnumDescription<ToggleSettingUIWidget::Setting>& type) {
    using enum ToggleSettingUIWidget::Setting;
    type.value("music", music).value("soundEffects", soundEffects).value("hd", hd).value("shotMeterAtRight", shotMeterAtRight);
}

void ToggleSettingUIWidget::describe(TypeDescription<ToggleSettingUIWidget>& type) {
    type.name("ToggleSettingUIWidget")
        .base<Component>()
        .field("setting", &ToggleSettingUIWidget::setting)
        .field("toggle", &ToggleSettingUIWidget::toggle, required);
}

void ToggleSettingUIWidget::onFirstFrame() {
    toggle->setIsOn(isOn());
    toggle->onValueChanged.add(*this, [this](bool on) { change(on); });
}

bool ToggleSettingUIWidget::isOn() const {
    switch (setting) {
        case Setting::music: return SoundManager::instance() && SoundManager::instance()->isMusicOn();
        case Setting::soundEffects: return SoundManager::instance() && SoundManager::instance()->isSfxOn();
        case Setting::hd: return currentClientSettings().useHd.value_or(GlobalGameData::defaultToHd);
        case Setting::shotMeterAtRight: return currentClientSettings().useOpponentStickLocation;
    }
    return false;
}

void ToggleSettingUIWidget::change(bool on) {
    switch (setting) {
        case Setting::music: return SoundManager::instance()->setMusicState(on);
        case Setting::soundEffects: return SoundManager::instance()->setSfxState(on);
        case Setting::hd: return changeHd(on);
        case Setting::shotMeterAtRight:
            editableClientSettings().useOpponentStickLocation = on;
            return EventBusRef::instance()->eventBus().publish(ShotMeterSideChangeEvent{on});
    }
}

// ---- AimSensitivitySettingUIWidget ----

void AimSensitivitySettingUIWidget::describe(TypeDescription<AimSensitivitySettingUIWidget>& type) {
    using C = AimSensitivitySettingUIWidget;
    type.name("AimSensitivitySettingUIWidget")
        .base<Component>()
        .field("aimSensitivitySlider", &C::aimSensitivitySlider, required)
        .field("sliderNumber", &C::sliderNumber, required)
        .field("minimumSliderNumber", &C::minimumSliderNumber)
        .field("maximumSliderNumber", &C::maximumSliderNumber)
        .operation("resetToDefault", &C::resetToDefault);
}

void AimSensitivitySettingUIWidget::onFirstFrame() {
    aimSensitivitySlider->setValueWithoutNotify(currentClientSettings().aimSensitivity);
    showNumber(currentClientSettings().aimSensitivity);
    aimSensitivitySlider->onValueChanged.add(*this, [this](float value) { change(value); });
}

void AimSensitivitySettingUIWidget::resetToDefault() { aimSensitivitySlider->setValue(ClientSettings().aimSensitivity); }

void AimSensitivitySettingUIWidget::change(float value) {
    editableClientSettings().aimSensitivity = value;
    showNumber(value);
    EventBusRef::instance()->eventBus().publish(AimSensitivityValueChangeEvent{value});
}

void AimSensitivitySettingUIWidget::showNumber(float value) {
    const auto range = static_cast<float>(maximumSliderNumber - minimumSliderNumber);
    sliderNumber->setText(std::to_string(static_cast<int>(std::clamp(value, 0.f, 1.f) * range) + minimumSliderNumber));
}
