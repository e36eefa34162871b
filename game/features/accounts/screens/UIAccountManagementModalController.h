// Where the player signs in, and where he links networks to his account and takes them away. It shows one section at a
// time, by a look of that name; the components beside it run those of the phone and the recovery code.
#pragma once
#include <set>

#include "game/online/accounts/AuthState.h"
#include "game/online/accounts/SmsCodeServiceApi.h"
#include "game/ui/framework/views/UIScreen.h"

class AccountAlreadyLinkedController;
class Text;

class UIAccountManagementModalController : public UIScreen {
public:
    static void describe(TypeDescription<UIAccountManagementModalController>& type);
    static constexpr const char* lockKey = "LOGIN_LOCK";

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    // Closes the modal only when somebody is signed in and needn't leave Facebook; else it shows the section for that.
    // The list of countries leads back to the phone number.
    void dismiss() override;
    Promise<> onBackButton() override;
    void showSection(const std::string& name);

    // ---- signing in ----
    void onLoginAsGuestPressed();
    void onLoginAsFacebookPressed();
    void onLoginAsGooglePressed();
    void onLoginAsApplePressed();
    void onLoginWithPhoneNumberPressed();
    void closeForSignIn() { UIScreen::dismiss(); }

    // ---- linking: AccountLinking.cpp ----
    void onConnectToFacebookPressed() { toggleLink(SNID::FACEBOOK); }
    void onConnectToGooglePressed() { toggleLink(SNID::GOOGLE); }
    void onConnectToRecoveryCodePressed();
    void onConnectToPhoneNumberPressed();
    void onSwapAccountLink() { takeOver().forget(); }
    void showLinks();
    // The first sends a code to the number; the second, with that code, asks him whether to take the number over.
    Task<> phoneNumberAlreadyLinked(std::string countryCode, std::string phoneNumber);
    Task<> lookUpOwnerOfNumber();
    // After a code was accepted: says so, closes, and rewards the first link.
    Task<> celebrateSecuredAccount();

private:
    Task<> prepare();
    Task<> updatedConnectedIdentities();
    Task<> gotoFacebookNoLongerSupported();
    bool isLinked(SNID network) const { return linked.contains(network); }

    void toggleLink(SNID network);
    Task<> connectToNetwork(SNID network);
    Task<> linkExitingAccount();
    Task<> takeOver();
    Task<> unconnectFromNetwork(SNID network);
    Task<bool> confirmUnlink(SNID network);
    void accountAlreadyLinked();
    void onNetworkUserInfoError();

    Ref<Text> accountAlreadyLinkedText, networkErrorText;
    Ref<Text> googleCaption, recoveryCodeCaption, phoneCaption;
    Ref<Object> unlinkFacebookButton, signInFacebookButton;
    Ref<AccountAlreadyLinkedController> accountAlreadyLinkedController;

    std::set<SNID> linked;
    SNID networkId{};  // of the link that is being made
    NetworkUserInfo networkUserInfo;
    bool mustLeaveFacebook = false;
};
