// The form in which a player founds a club, or its president changes it.
#pragma once
#include "game/features/guilds/screens/GuildPickers.h"

class Dropdown;
class InputField;

class GuildSettingsModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildSettingsModalController>& type);
    static constexpr const char* lockKey = "UPDATING_GUILD_SETTINGS_LOCK";
    // Without it the form founds a new club.
    struct LoadData {
        std::shared_ptr<GuildInfo> guildInfo;
    };

    Event<bool> onCanSend;
    Event<> onNameLoading, onNameDefault, onNameNotAvailable, onNameAvailable;
    Event<> onShowSaveButton, onShowCreateButton, onDisableAllInput;

    void afterLoad() override;
    // The settings go to createClub and updateClub by value, so what the player changes in the
    // form while a request is under way does not alter that request.
    void onCreateBtn() { createClub(newGuildSettings).forget(); }
    void onUpdateBtn() { updateClub(newGuildSettings).forget(); }
    void onEditLogoBtn();
    void onLocationBtn();

private:
    void fillFromGuild(const GuildInfo& guild);
    void fillForNewGuild();
    void fill(const GuildSettings& settings);
    void listenToControls();
    void onNameTyped(const std::string& text);
    // Takes the text by value: a coroutine that waits outlives the call, and a reference to the
    // caller's string could dangle by then.
    Task<> onUpdateName(std::string text);
    void onLogoSaved(const GuildLogoChoice& choice);
    void updateEntryButtonVisibility();
    Task<> createClub(GuildSettings settings);
    Task<> updateClub(GuildSettings settings);

    Ref<GuildPicController> logoPreview;
    Ref<InputField> nameField, descriptionField;
    Ref<GuildLocationLabel> location;
    Ref<Dropdown> clubTypeDropdown, levelRequirementDropdown;
    Ref<Text> createButtonText, statusText;
    GuildSettings originalGuildSettings, newGuildSettings;
    // Starts as false, so a name counts as not valid until something has vouched for it.
    bool isNameValid = false;
    // Numbers the name checks, so that a slow answer about an earlier text can be told from the
    // answer about the latest.
    NewestRequest nameChecks;
};
