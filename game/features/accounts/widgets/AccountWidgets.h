// What the settings show and do of the account: its name, its deletion, and the way to the support.
#pragma once
#include "engine/async/Task.h"
#include "engine/motion/Tween.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/ui/framework/views/UIScreen.h"

class InputField;

// Both lead the player through their popups and never fail. They give the state that holds at their end.
Task<DeletionState> doDeleteAccount();
Task<DeletionState> doUndeleteAccount();

// Asks twice; its answer is true when he is sure.
class ConfirmAccountDeleteModalController : public UIScreen {
public:
    static void describe(TypeDescription<ConfirmAccountDeleteModalController>& type);
    void onContinueBtn() { dismissWith(true); }
};

// A field with the player's name. It takes letters, digits, blanks and underscores, and saves at the end of an edit.
// When it has refused another sign, the rule shows for a while.
class UserNameController : public Component {
public:
    static void describe(TypeDescription<UserNameController>& type);
    using Component::create;  // which the one below would hide from the type registry
    void create(const std::string& defaultUserName, bool allowEdit);

    Event<> onShowRule, onHideRule;

protected:
    void onWake() override;

private:
    void showRule();
    Task<> save(std::string name);
    static Task<bool> confirmAndSaveName(std::string name);

    Ref<InputField> userNameInputField;
    std::string originalName;
    Tween ruleShows;
};

class CustomerSupportUIWidget : public Component {
public:
    static void describe(TypeDescription<CustomerSupportUIWidget>& type);
    void goToContactUs();  // a draft in his mail program
};
