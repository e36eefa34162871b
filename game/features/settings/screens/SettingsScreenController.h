// The player's account and every switch of the game. The switches are widgets that run by themselves; what they change
// in his record is sent soon after, and when the screen closes.
#pragma once
#include "engine/async/Task.h"
#include "game/online/accounts/DeletionCommands.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class Template;
class Text;
class Toggle;
class UserNameController;
class WebImage;

class SettingsScreenController : public UIScreen {
public:
    static void describe(TypeDescription<SettingsScreenController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

    // Public because the language rows call it on their parent screen.
    Task<> onLanguageChanged(std::string language);
    void onManageAccount();
    void onPlayTutorial();
    void onViewHelp();
    void onViewPrivacy();
    void onViewTermsConditions();
    void onDeleteAccount();
    void onUndeleteAccount();
    void onGADSConsentPressed();
    // Starts the coroutine and lets its task go, as an operation has nobody to wait for it.
    void onDeveloperTools() { openDeveloperTools().forget(); }

private:
    Task<> sendChangesOnTheWay();
    Task<> fetchName();
    Task<> fetchDeletionState();
    void handleAccountStateUpdate();
    // May be called after the screen has closed; it then does nothing.
    void showDeletion(DeletionState state);
    void refreshTargetAdsToggle();
    Task<> onTargetedAdvertisementToggle(bool on);
    static Task<> openDeveloperTools();

    Ref<UserNameController> userName;
    Ref<WebImage> profilePic;
    Ref<Toggle> targetedAdvertisementToggle;
    // The pattern that afterLoad copies for each supported language.
    std::shared_ptr<Template> languageTemplate;
    Ref<Object> languageSection;
    // Keeps its old text when the server names no scheduled time.
    Ref<Text> deletionDate;
    // Starts as the account's username and becomes the profile's name if that arrives during
    // loading. afterLoad reads it once; later changes of name go straight to the widget.
    std::string currentUserName;
};

// One row of the language list. It holds no selection of its own but compares its code with the
// current language.
class LanguageSettingsController : public Component {
public:
    static void describe(TypeDescription<LanguageSettingsController>& type);
    void setData(std::string code);
    void updateUI();
    void onSelect();

private:
    Ref<Text> languageLabel;
    Ref<Image> flagImage;
    Ref<Object> mark;
    // Empty until setData; the flag's path, the label's key and the mark all derive from it.
    std::string language;
};
