// Small parts of the bars around the menus and of a match's HUD.
#pragma once
#include <array>

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/motion/Tween.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"

class Graphic;
class Text;

// On a view: what the bars show while it is the current screen. A view without it hides them.
class HudViewSettings : public Component {
public:
    static void describe(TypeDescription<HudViewSettings>& type);
    enum class HUDViewState { PROFILE, BACK_BUTTON, CURRENCY_ONLY };
    friend void describe(EnumDescription<HUDViewState>& type);

    bool displayHud = true, displayNavigation = true;
    HUDViewState hudViewState = HUDViewState::PROFILE;
    bool ignore = false;  // the bars stay as they are
};

// Gives a button's body one of six colours. The first one to wake lays them down for all.
class GameButtonController : public Component {
public:
    static void describe(TypeDescription<GameButtonController>& type);
    enum class ButtonColor { CONFIRMATION, NEGATIVE, DISABLED, REMATCH, FACEBOOK, WHITE };
    friend void describe(EnumDescription<ButtonColor>& type);

    ButtonColor buttonColor = ButtonColor::CONFIRMATION;
    bool displayOutline = false, disabled = false;
    std::vector<Tween> tweens;  // of others: they end with the next change
    std::vector<Ref<Text>> textFields;

    void updateUI();

protected:
    void onWake() override;
    void onFirstFrame() override { updateUI(); }
    void onFrame() override;
    void onDestroy() override { killTweens(); }

private:
    void killTweens();

    Ref<Graphic> bodyImage, outline;
    Color confirmationColor, negativeColor, disabledColor, rematchColor, facebookColor, whiteColor;
    ButtonColor currentColor = ButtonColor::CONFIRMATION;
    bool currentlyDisabled = false;
};

// Turns the state of the panel that shows whose turn it is into its animator's four flags.
class CommonPoolGameUIInterface : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<CommonPoolGameUIInterface>& type);
    enum class States {
        off,
        userIdleLeft,
        userIdleRight,
        opponentIdleLeft,
        opponentIdleRight,
        userShotLeft,
        usershotRight,
        opponentShotLeft,
        opponentShotRight
    };
    friend void describe(EnumDescription<States>& type);

    States selectAState = States::off;

    void SetAnimatorParameters();

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    std::string shotBool = "shot", opponentBool = "opponent", rightBool = "right";
    States lastState = States::off;
};

// The player's gems: a gain counts up, a loss shows at once.
class GemsCurrencyDisplayUIWidget : public Component {
public:
    static void describe(TypeDescription<GemsCurrencyDisplayUIWidget>& type);
    void updateAmount();

protected:
    void onFirstFrame() override;

private:
    Ref<Text> textField;
    bool doNotTweenValue = false;
    std::int64_t currentPremium = 0;
    Tween counting;
};

// Marks the place of something that can be equipped.
class EquipableItemUIWidget : public Component {
public:
    static void describe(TypeDescription<EquipableItemUIWidget>& type);
};

// Switches its object off once the player has seen something often enough.
class HideObjectBasedOnClientSettingViewCount : public Component {
public:
    static void describe(TypeDescription<HideObjectBasedOnClientSettingViewCount>& type);

protected:
    void onWake() override;

private:
    std::string clientSetting;  // a key of `viewedIds`
    int viewCountToHide = 0;
};
