/*
 * Binds on-screen controls to the player's settings. A toggle looks up its switch by name on its
 * first frame, shows the present state, and from then on reports and applies each real change. A
 * switch is a pair of functions, one that reads the setting and one that changes it, so the widget
 * needn't know where the setting is kept. The slider for the aim writes its value and publishes it
 * while it moves, but reports it only once the mouse button is up.
 */
#include "game/table/hud/SettingWidgets.h"

#include <algorithm>
#include <map>

#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/NumberText.h"
#include "engine/input/Input.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/radio/RadioManager.h"
#include "game/table/modes/GameModeManager.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/shot/AimSensitivityValueChangeEvent.h"
#include "game/ui/framework/Dialogs.h"

namespace {

struct Switch {
    std::function<bool()> isOn;
    std::function<void(bool)> set;
    // The words are built from reportedAs, which therefore has to be declared before them: "music"
    // gives "music_on" and "music_off".
    std::string reportedAs, onWord = reportedAs + "_on", offWord = reportedAs + "_off";  // no word: no report
};

Switch ofRecord(bool ClientSettings::* flag, const std::string& reportedAs) {
    // Both functions fetch the settings when they are called, so the switch holds only the flag's
    // place in the record and not a reference to one record.
    return {[flag] { return currentClientSettings().*flag; }, [flag](bool on) { editableClientSettings().*flag = on; },
            reportedAs};
}

// One of three, which only its coming on changes.
Switch ofCamera(CamMode mode) {
    const auto choose = [mode](bool on) {
        if (!on) return;
        GameModeManager::instance()->setDefaultCamera(mode);
        editableClientSettings().perspectiveState = mode;
    };
    // The empty word for off keeps a change of camera to one report: going from 2D to 3D tells of
    // 3D alone.
    return {[mode] { return currentClientSettings().perspectiveState == mode; }, choose, "default_camera",
            enumName(mode), ""};
}

bool isHd() {
    const RenderQualityManager* const quality = RenderQualityManager::instance();
    // Until the player has chosen for himself, the default of the quality manager counts, and
    // without a manager HD is off. The default is worked out even when a choice exists, so the
    // check for null is needed in either case.
    return currentClientSettings().useHd.value_or(quality && quality->isHdByDefault());
}

void changeHd(bool on) {
    ClientSettings& settings = editableClientSettings();
    settings.useHd = on;
    if (auto* const quality = RenderQualityManager::instance()) quality->applyScreenResolutionLimits(!on, false);
    // The flag is set as it is read, so the message comes only the first time that HD is turned
    // on. Turning it off leaves the flag alone.
    if (on && !std::exchange(settings.hasSeenHDMsg, true))
        tellPlayer("settings.hd-alert-message", "settings.hd").done();
}

void changeShotMeterSide(bool isRight) {
    // The record changes before the event goes out, so a listener that reads the settings finds
    // the new side.
    editableClientSettings().useOpponentStickLocation = isRight;
    EventBusRef::instance()->eventBus().publish(ShotMeterSideChangeEvent{isRight});
}

Switch switchCalled(const std::string& name) {
    // The switches copy these two pointers, so they use the managers that exist at the time of the
    // lookup. Without a manager its switch reads as off.
    SoundManager* const sounds = SoundManager::instance();
    RadioManager* const radio = RadioManager::instance();
    const std::map<std::string, Switch> all{
        {"music",
         {[=] { return sounds && sounds->isMusicOn(); }, [=](bool on) { sounds->setMusicState(on); }, "music"}},
        {"soundEffects",
         {[=] { return sounds && sounds->isSfxOn(); }, [=](bool on) { sounds->setSfxState(on); }, "sound_effects"}},
        {"announcer",
         {[=] { return radio && radio->isAnnouncerOn(); }, [=](bool on) { radio->setAnnouncerState(on); },
          "announcer"}},
        {"hd", {isHd, changeHd, "hd"}},
        {"shotMeterAtRight",
         {[] { return currentClientSettings().useOpponentStickLocation; }, changeShotMeterSide, "cue_placement",
          "right", "left"}},
        {"camera2D", ofCamera(CamMode::TwoD)},
        {"camera3D", ofCamera(CamMode::ThreeD)},
        {"cameraHybrid", ofCamera(CamMode::Hybrid)},
        {"onlineStatus", ofRecord(&ClientSettings::showOnlineStatus, "online_status")},
        {"friendsPush", ofRecord(&ClientSettings::showFriendsPushNotifications, "friend_push_notifications")},
        {"friendsOnlinePush",
         ofRecord(&ClientSettings::showFriendsOnlinePushNotifications, "friend_online_push_notifications")},
        {"friendsOnlineInGame",
         ofRecord(&ClientSettings::showFriendsOnlineInGameNotifications, "friend_online_in_game_notifications")},
        {"analytics",
         {[] { return service<AnalyticsServiceApi>().isGoogleAnalyticsEnabled(); },
          [](bool on) { service<AnalyticsServiceApi>().setGoogleAnalyticsEnabled(on); }, "google_analytics"}},
    };
    // A name that isn't listed fails on the toggle's first frame. A new setting needs an entry in
    // this table before a widget can use it.
    if (!all.contains(name)) throw Exception("there is no setting \"" + name + '"');
    return all.at(name);
}

}  // namespace

void reportSetting(const std::string& setting, const std::string& action) {
    postAnalytics(AnalyticsName::CHANGE_SETTINGS, {{AnalyticsKey::SETTING, setting}, {AnalyticsKey::ACTION, action}});
}

// ---- ToggleSettingUIWidget ----

void ToggleSettingUIWidget::describe(TypeDescription<ToggleSettingUIWidget>& type) {
    type.name("ToggleSettingUIWidget")
        .base<Component>()
        .field("setting", &ToggleSettingUIWidget::setting, required)
        .field("toggle", &ToggleSettingUIWidget::toggle, required);
}

// The report comes first, so that the switch of the analytics can tell of its own end.
void ToggleSettingUIWidget::onFirstFrame() {
    const Switch own = switchCalled(setting);
    // The state is set before the listener is added, so showing it doesn't count as a change by
    // the player.
    toggle->setIsOn(own.isOn());
    toggle->onValueChanged.add(*this, [own](bool on) {
        // The toggle can be told what already holds, such as the camera that is in use. That is
        // neither reported nor set again.
        if (on == own.isOn()) return;
        if (const std::string& word = on ? own.onWord : own.offWord; !word.empty()) reportSetting(own.reportedAs, word);
        own.set(on);
    });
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
    // The slider was set without notice, so change() hasn't run and the number has to be written
    // here.
    showNumber(currentClientSettings().aimSensitivity);
    aimSensitivitySlider->onValueChanged.add(*this, [this](float value) { change(value); });
}

void AimSensitivitySettingUIWidget::onFrame() {
    // The flag is read and cleared only with the button up, so a drag from 0.2 to 0.6 calls
    // change() many times but gives one report, with 0.6. The invariant culture keeps the decimal
    // sign the same in every language.
    if (!gameInput().mouseHeld(0) && std::exchange(isUnreported, false))
        reportSetting("aim_sensitivity",
                      formatText(Culture::invariant(), "{0}", currentClientSettings().aimSensitivity));
}

void AimSensitivitySettingUIWidget::resetToDefault() {
    // Fresh settings supply the default. Setting it runs change(), which saves and publishes it
    // but also marks it as unreported. The mark is cleared afterwards, so that "reset" is reported
    // and not the number as well.
    aimSensitivitySlider->setValue(ClientSettings().aimSensitivity);
    isUnreported = false;
    reportSetting("aim_sensitivity", "reset");
}

void AimSensitivitySettingUIWidget::change(float value) {
    // Saved before it is published, so that listeners and the later report read the new value.
    editableClientSettings().aimSensitivity = value;
    isUnreported = true;
    showNumber(value);
    EventBusRef::instance()->eventBus().publish(AimSensitivityValueChangeEvent{value});
}

void AimSensitivitySettingUIWidget::showNumber(float value) {
    const auto range = static_cast<float>(maximumSliderNumber - minimumSliderNumber);
    // With the numbers 1 to 100 the range is 99: 0 shows 1, 1 shows 100, and 0.5 gives 49.5, cut
    // to 49, and so shows 50. Values outside 0 to 1 are held at the ends.
    sliderNumber->setText(std::to_string(static_cast<int>(std::clamp(value, 0.f, 1.f) * range) + minimumSliderNumber));
}
