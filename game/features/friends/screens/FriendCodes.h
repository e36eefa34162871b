// Players become friends by a code: the modal that shows his own and takes another's, and the invitation that shares
// it.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class Button;
class InputField;
class Looks;
class Text;

class ShareController : public Component {
public:
    static void describe(TypeDescription<ShareController>& type);

    // `analyticFrom` names the place that shares.
    void launchShareModal(std::string analyticFrom, std::string subject, std::string msg) {
        share(std::move(analyticFrom), std::move(subject), std::move(msg)).forget();
    }
    static void sendAnalyticsInviteShare(const std::string& analyticFrom, const std::string& platform, bool isExternal);

private:
    Task<> share(std::string analyticFrom, std::string subject, std::string msg);
};

// The two buttons that lead to new friends.
class FriendInviteController : public Component {
public:
    static void describe(TypeDescription<FriendInviteController>& type);
    void onInvitePressed();
    void onOpenFriendsCodeModal();

private:
    Ref<ShareController> shareController;
};

class EnterFriendCodeScreen : public UIScreen {
public:
    static void describe(TypeDescription<EnterFriendCodeScreen>& type);

    void afterLoad() override;
    void submitFriendCode(std::string code);
    void onSubmit();
    void onPaste();
    void onCopyPersonalCode();
    void onInputBoxGainedFocus() { enableClipboard(false); }
    void onInputBoxLostFocus() { enableClipboard(true); }

private:
    Task<> send(std::string code);
    void handleInvalidCode(const std::string& errorCode);
    void enableClipboard(bool enable);

    Ref<Text> personalCodeTextField, invalidCodeTextField;
    Ref<InputField> enterCodeInputField;
    Ref<Button> pasteButton, copyButton;
    Ref<Looks> status;  // checking, invalid, valid
    std::string previousFriendsCodeInput;
};
