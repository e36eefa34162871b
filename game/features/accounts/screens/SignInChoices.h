// The ways to sign in, the way out to them, and the account modal's section for recovery codes.
#pragma once
#include "engine/async/Task.h"
#include "game/ui/framework/views/UIScreen.h"

class InputField;
class TavButton;
class Text;

// On the list of choices. The guest's button names the profile that this device has.
class UILoginModalController : public Component {
public:
    static void describe(TypeDescription<UILoginModalController>& type);

protected:
    void onWake() override;

private:
    Ref<Text> guestDetailsText;
};

// Signs the player out, when he is sure, so that he can open another account.
class RecoverAccountController : public Component {
public:
    static void describe(TypeDescription<RecoverAccountController>& type);
    void onRecoverAccountPressed();
};

class RecoveryCodeModalController : public Component {
public:
    static void describe(TypeDescription<RecoveryCodeModalController>& type);

    Task<> generateRecoveryCode();  // and shows it, to be typed back
    void onCopyToClipBoardClicked();
    void onSecureWithCodeClicked() { secure().forget(); }
    void askForCode();
    void onSignInWithCodeClicked();

private:
    Task<> secure();

    Ref<Text> codeText;
    Ref<InputField> secureInputField, signInInputField;
    Ref<TavButton> secureButton, signInButton;
};
