/*
 * Implements several independent widgets for the menus and the match display. Two of them, the
 * button and the turn panel, compare their public fields with the last applied state in each frame
 * and redraw only on a difference, so other code just sets a field. The gem display waits for an
 * event or a direct call instead, and the hiding widget decides once, on waking.
 */
#include "game/ui/widgets/HudWidgets.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/online/Current.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/User.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/widgets/UIUtil.h"

void describe(EnumDescription<HudViewSettings::HUDViewState>& type) {
    using enum HudViewSettings::HUDViewState;
    type.value("PROFILE", PROFILE).value("BACK_BUTTON", BACK_BUTTON).value("CURRENCY_ONLY", CURRENCY_ONLY);
}

void HudViewSettings::describe(TypeDescription<HudViewSettings>& type) {
    type.name("HudViewSettings")
        .base<Component>()
        .field("displayHud", &HudViewSettings::displayHud)
        .field("displayNavigation", &HudViewSettings::displayNavigation)
        .field("hudViewState", &HudViewSettings::hudViewState)
        .field("ignore", &HudViewSettings::ignore);
}

// ---- GameButtonController ----

static PerRun<std::optional<std::array<Color, 6>>> colorByStyle;

void describe(EnumDescription<GameButtonController::ButtonColor>& type) {
    using enum GameButtonController::ButtonColor;
    type.value("CONFIRMATION", CONFIRMATION)
        .value("NEGATIVE", NEGATIVE)
        .value("DISABLED", DISABLED)
        .value("REMATCH", REMATCH)
        .value("FACEBOOK", FACEBOOK)
        .value("WHITE", WHITE);
}

void GameButtonController::describe(TypeDescription<GameButtonController>& type) {
    using C = GameButtonController;
    type.name("GameButtonController")
        .base<Component>()
        .field("buttonColor", &C::buttonColor)
        .field("displayOutline", &C::displayOutline)
        .field("disabled", &C::disabled)
        .field("bodyImage", &C::bodyImage, required)
        .field("outline", &C::outline)
        .field("confirmationColor", &C::confirmationColor)
        .field("negativeColor", &C::negativeColor)
        .field("disabledColor", &C::disabledColor)
        .field("rematchColor", &C::rematchColor)
        .field("facebookColor", &C::facebookColor)
        .field("whiteColor", &C::whiteColor);
}

void GameButtonController::onWake() {
    // The order must match the enumerators of `ButtonColor`, since `updateUI` uses their numbers
    // as indices: `DISABLED` is 2 and finds the third colour. Later buttons leave the array alone,
    // so their own colours, except the disabled one, have no effect while it is filled.
    if (!*colorByStyle)
        *colorByStyle = {confirmationColor, negativeColor, disabledColor, rematchColor, facebookColor, whiteColor};
    for (Text* const text : object().getComponentsInChildren<Text>()) textFields.emplace_back(text);
}

void GameButtonController::onFrame() {
    // `displayOutline` isn't compared, so whoever changes only that must call `updateUI`.
    if (disabled != currentlyDisabled || buttonColor != currentColor) updateUI();
}

void GameButtonController::updateUI() {
    // Comes first, as a tween still running could overwrite the colour set below.
    killTweens();
    const auto& shared = *colorByStyle;
    // A disabled button takes its own `disabledColor`, whatever its style. Otherwise the shared
    // array decides, and the button's own confirmation colour is the fallback while that is empty.
    bodyImage->setColor(disabled ? disabledColor
                        : shared ? shared->at(static_cast<int>(buttonColor))
                                 : confirmationColor);
    setActive(outline, displayOutline);
    // Remembers what was applied, or `onFrame` would update again in each frame.
    currentlyDisabled = disabled;
    currentColor = buttonColor;
}

void GameButtonController::killTweens() {
    // The list is emptied before the first kill, so a tween added meanwhile stays in the new list
    // and isn't touched by this loop.
    for (const Tween& tween : std::exchange(tweens, {})) tween.kill();
}

// ---- CommonPoolGameUIInterface ----

void describe(EnumDescription<CommonPoolGameUIInterface::States>& type) {
    using enum CommonPoolGameUIInterface::States;
    type.value("off", off)
        .value("userIdleLeft", userIdleLeft)
        .value("userIdleRight", userIdleRight)
        .value("opponentIdleLeft", opponentIdleLeft)
        .value("opponentIdleRight", opponentIdleRight)
        .value("userShotLeft", userShotLeft)
        .value("usershotRight", usershotRight)
        .value("opponentShotLeft", opponentShotLeft)
        .value("opponentShotRight", opponentShotRight);
}

void CommonPoolGameUIInterface::describe(TypeDescription<CommonPoolGameUIInterface>& type) {
    using C = CommonPoolGameUIInterface;
    type.name("CommonPoolGameUIInterface")
        .base<AnimatorParameterBase>()
        .field("selectAState", &C::selectAState)
        .field("shotBool", &C::shotBool)
        .field("opponentBool", &C::opponentBool)
        .field("rightBool", &C::rightBool);
}

void CommonPoolGameUIInterface::onFrame() {
    // Both start as `off`, so a panel that wakes in that state leaves its animator as it is.
    if (lastState != selectAState) SetAnimatorParameters();
}

// After `off` the states count through the three flags, as the bits of a number.
void CommonPoolGameUIInterface::SetAnimatorParameters() {
    // Recorded before the range check, so an invalid value is turned away once and not again in
    // each frame. The check relies on `off` being the first enumerator and `opponentShotRight` the
    // last.
    lastState = selectAState;
    if (selectAState < States::off || selectAState > States::opponentShotRight) return;
    // `opponentIdleRight` is 4 and gives 3, binary 011: opponent and right, no shot.
    // `opponentShotRight` is 8 and gives 7, which sets all three. `off` would give -1, where every
    // bit is set, so it is raised to 0. Inserting or reordering states breaks this arithmetic.
    const int flags = std::max(0, static_cast<int>(selectAState) - 1);
    // `off` and `userIdleLeft` both have 0 as flags; only "on" tells them apart.
    setBool("on", selectAState != States::off);
    setBool(shotBool, flags & 4);
    setBool(opponentBool, flags & 2);
    setBool(rightBool, flags & 1);
}

// ---- the others ----

void GemsCurrencyDisplayUIWidget::describe(TypeDescription<GemsCurrencyDisplayUIWidget>& type) {
    type.name("GemsCurrencyDisplayUIWidget")
        .base<Component>()
        .field("textField", &GemsCurrencyDisplayUIWidget::textField, required)
        .field("doNotTweenValue", &GemsCurrencyDisplayUIWidget::doNotTweenValue);
}

void GemsCurrencyDisplayUIWidget::onFirstFrame() {
    // Only subscribes; the amount isn't shown from here until an event comes or someone calls
    // `updateAmount`.
    EventHub::instance()->subscribe<GlobalProgressUpdatedEvent>(*this, [this](const auto&) { updateAmount(); });
}

void GemsCurrencyDisplayUIWidget::updateAmount() {
    const std::int64_t amount = currentUser()->globalProgress->premium;
    // Must be worked out before the exchange below replaces `currentPremium`. Going from 50 to 80
    // counts up, from 80 to 50 it doesn't, nor while the widget is inactive. As the stored value
    // starts at 0, a first positive amount counts up from there.
    const bool counts = !doNotTweenValue && currentPremium >= 0 && currentPremium < amount && isActiveAndEnabled();
    // Two counts running together would write to the same text in turn.
    counting.kill();
    counting = UIUtil::tweenBetweenValuesWithRounding(std::exchange(currentPremium, amount), amount, counts ? 1 : 0,
                                                      *textField);
}

void EquipableItemUIWidget::describe(TypeDescription<EquipableItemUIWidget>& type) {
    type.name("EquipableItemUIWidget").base<Component>();
}

void HideObjectBasedOnClientSettingViewCount::describe(TypeDescription<HideObjectBasedOnClientSettingViewCount>& type) {
    type.name("HideObjectBasedOnClientSettingViewCount")
        .base<Component>()
        .field("clientSetting", &HideObjectBasedOnClientSettingViewCount::clientSetting)
        .field("viewCountToHide", &HideObjectBasedOnClientSettingViewCount::viewCountToHide);
}

void HideObjectBasedOnClientSettingViewCount::onWake() {
    // Null when nothing is recorded under the key; the object then stays visible, even with a
    // limit of 0.
    const int* const views = currentClientSettings().viewedIds.find(clientSetting);
    // With a limit of 3, two views leave the object on and the third hides it. The test runs only
    // on waking, so a view counted later has no effect on an object already awake.
    if (views && *views >= viewCountToHide) object().setActive(false);
}
