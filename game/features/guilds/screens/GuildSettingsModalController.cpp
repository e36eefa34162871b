/*
 * Edits the settings of an existing club, or collects those of a new one. afterLoad fills the
 * controls and two equal copies of the settings; from then on edits change only newGuildSettings,
 * and after each one updateEntryButtonVisibility compares it with the original to decide whether
 * it can be sent. A changed name must also pass a server check, whose answer counts only while no
 * newer text or check has replaced it. createClub takes the fee before it creates the club, while
 * updateClub sends the changes directly.
 */
#include "game/features/guilds/screens/GuildSettingsModalController.h"

#include "engine/canvas/Dropdown.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/guilds/api/TemplatePaths.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/StockClubLogo.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/GuildPicController.h"

using namespace GuildUtils;

namespace {

// A check that is answered sooner never shows the loading state, which spares the player a
// flicker.
constexpr float secondsUntilCheckShows = 0.4f;

// The level dropdown works with positions in this list: fill adds its options in this order, and
// the change handler looks the chosen index up here again.
std::vector<LeagueServiceApi::Division> allDivisions() { return service<LeagueServiceApi>().getLeagueDivisions(); }

// Empty for an uploaded picture.
std::string stockLogoIdOf(const std::string& url) {
    // Only the end of the address is compared, so whatever precedes the stock logo's path plays no
    // part.
    for (const auto& [id, logo] : currentGameData()->stockClubLogos)
        if (url.ends_with(StockClubLogo::urlPrefix + logo->baseUrl + StockClubLogo::urlFileType)) return id;
    return "";
}

// Strips spaces only, not tabs, and keeps those inside. For "  Red Lions " first is 2 and the last
// letter is at 10, so 10 + 1 - 2 = 9 characters are kept. A text of spaces alone gives an empty
// string.
std::string withoutOuterBlanks(const std::string& text) {
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

}  // namespace

void GuildSettingsModalController::describe(TypeDescription<GuildSettingsModalController>& type) {
    using C = GuildSettingsModalController;
    type.name("GuildSettingsModalController")
        .base<UIScreen>()
        .field("logoPreview", &C::logoPreview, required)
        .field("nameField", &C::nameField, required)
        .field("descriptionField", &C::descriptionField, required)
        .field("location", &C::location, required)
        .field("clubTypeDropdown", &C::clubTypeDropdown, required)
        .field("levelRequirementDropdown", &C::levelRequirementDropdown, required)
        .field("createButtonText", &C::createButtonText, required)
        .field("statusText", &C::statusText, required)
        .field("onCanSend", &C::onCanSend)
        .field("onNameLoading", &C::onNameLoading)
        .field("onNameDefault", &C::onNameDefault)
        .field("onNameNotAvailable", &C::onNameNotAvailable)
        .field("onNameAvailable", &C::onNameAvailable)
        .field("onShowSaveButton", &C::onShowSaveButton)
        .field("onShowCreateButton", &C::onShowCreateButton)
        .field("onDisableAllInput", &C::onDisableAllInput)
        .operation("onCreateBtn", &C::onCreateBtn)
        .operation("onUpdateBtn", &C::onUpdateBtn)
        .operation("onEditLogoBtn", &C::onEditLogoBtn)
        .operation("onLocationBtn", &C::onLocationBtn);
}

// ---- opening ----

void GuildSettingsModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto* const data = optionalLoadData<LoadData>();
    // No load data, or load data without a guild, means that a new club is being made.
    data && data->guildInfo ? fillFromGuild(*data->guildInfo) : fillForNewGuild();
    // Comes after the filling, so that the values set there can't reach the handlers and pass for
    // edits by the player.
    listenToControls();
    updateEntryButtonVisibility();
}

void GuildSettingsModalController::fillFromGuild(const GuildInfo& guild) {
    // The club's present name needs no check by the server.
    isNameValid = true;
    onShowSaveButton.raise();
    const GuildInfo::GuildMember* const own = guild.getGuildMember(currentUser()->id);
    // Someone who isn't a member at all is treated like a member without the right to edit.
    if (!own || !own->canEditGuildSettings()) onDisableAllInput.raise();
    // No logo bytes, because nothing new has been picked yet; they are set only when onLogoSaved
    // receives a texture.
    fill({guild.name, LocManager::getStringFromJson(guild.description), guild.location, guild.joinMode,
          guild.minimumJoinDivisionId, std::nullopt, stockLogoIdOf(guild.logo)});
    logoPreview->setImageUrl(guild.logo).done();
}

void GuildSettingsModalController::fillForNewGuild() {
    onShowCreateButton.raise();
    createButtonText->setText(localized("guilds.create-club-button") + "  <sprite name=\"gems\"> " +
                              localizedNumber(guildService().getGuildCreateCost()));
    // These defaults also become the original settings. The name is empty, so nothing can be sent
    // until one is entered.
    fill({"", "", GuildServiceApi::getClubLocations().front(), GuildSettings::GuildJoinMode::PUBLIC, 1, std::nullopt,
          ""});
    showGuildLogo(*logoPreview, {});
}

void GuildSettingsModalController::fill(const GuildSettings& settings) {
    // The original stays as the baseline for the comparison; the handlers write to the other copy.
    originalGuildSettings = newGuildSettings = settings;
    nameField->setText(settings.name);
    descriptionField->setText(settings.description);
    location->setLocation(settings.location);
    // The options must stand in the order of the GuildJoinMode values, because the index is cast
    // to the enum and back.
    clubTypeDropdown->setOptions({localized("guilds.club-join-type-public"), localized("guilds.club-join-type-private"),
                                  localized("guilds.club-join-type-closed")});
    clubTypeDropdown->setValue(static_cast<int>(settings.joinMode));
    levelRequirementDropdown->clearOptions();
    // Division ids aren't positions: with ids 5 and 7 in the list, a minimum of 7 selects index 1.
    for (int index = 0; const LeagueServiceApi::Division& division : allDivisions()) {
        levelRequirementDropdown->addOption(division->getDivisionName());
        if (division->id == settings.minimumJoinDivisionId) levelRequirementDropdown->setValue(index);
        ++index;
    }
}

// ---- editing ----

void GuildSettingsModalController::listenToControls() {
    // Each keystroke only resets the name's state locally; the server is asked when editing ends.
    nameField->onValueChanged.add(whileLoaded(), [this](const std::string& text) { onNameTyped(text); });
    nameField->onEndEdit.add(whileLoaded(),
                             [this](const std::string& text) { onUpdateName(withoutOuterBlanks(text)).forget(); });
    descriptionField->onValueChanged.add(whileLoaded(), [this](const std::string& text) {
        newGuildSettings.description = text;
        updateEntryButtonVisibility();
    });
    clubTypeDropdown->onValueChanged.add(whileLoaded(), [this](int index) {
        newGuildSettings.joinMode = static_cast<GuildSettings::GuildJoinMode>(index);
        updateEntryButtonVisibility();
    });
    levelRequirementDropdown->onValueChanged.add(whileLoaded(), [this](int index) {
        newGuildSettings.minimumJoinDivisionId = allDivisions().at(index)->id;
        updateEntryButtonVisibility();
    });
}

// What the server has said, or will say, of the name before counts no longer.
void GuildSettingsModalController::onNameTyped(const std::string& text) {
    nameChecks.begin();
    newGuildSettings.name = withoutOuterBlanks(text);
    // Typing the original name again makes it valid without a check. For a new club the original
    // is empty, so an empty text counts as valid here, and updateEntryButtonVisibility rules it
    // out separately.
    isNameValid = newGuildSettings.name == originalGuildSettings.name;
    statusText->setText(localized("guilds.name-hint"));
    onNameDefault.raise();
    updateEntryButtonVisibility();
}

Task<> GuildSettingsModalController::onUpdateName(std::string text) {
    // Nothing to ask for a name that is the original or has already been accepted.
    if (isNameValid || text.empty()) co_return;
    const int check = nameChecks.begin();
    // Fires only if this check is still the latest one and hasn't been answered by then.
    Tween waiting = delayedCall(whileLoaded(), secondsUntilCheckShows, [this, check] {
        if (nameChecks.is(check)) onNameLoading.raise();
    });
    bool isAccepted = true;
    try {
        co_await guildService().checkGuildName(text);
    } catch (const Exception&) {
        isAccepted = false;
    }
    // Stopped before the verdict is shown, or the loading state could still appear on top of it.
    waiting.kill();
    // Has to precede the changes below: if the player has typed on, this answer is about an
    // outdated name.
    nameChecks.require(*this, check);
    isNameValid = isAccepted;
    statusText->setText(localized(isAccepted ? "guilds.valid-name-status" : "guilds.invalid-name-status"));
    (isAccepted ? onNameAvailable : onNameNotAvailable).raise();
    updateEntryButtonVisibility();
}

void GuildSettingsModalController::onEditLogoBtn() {
    GuildLogoChoice present{newGuildSettings.stockLogoId};
    // Without a stock logo the dialog gets the picture now on display, so that it can start from
    // that.
    if (present.stockLogoId.empty()) present.texture = logoPreview->getClubPicTexture();
    runModal(TemplatePaths::GuildAvatarUpload, present).toPromise().done(whileLoaded(), [this](const Box& answer) {
        // An empty answer means that no logo was chosen, and everything stays as it was.
        if (answer) onLogoSaved(*answer.as<GuildLogoChoice>());
    });
}

void GuildSettingsModalController::onLogoSaved(const GuildLogoChoice& choice) {
    newGuildSettings.stockLogoId = choice.stockLogoId;
    // A choice without a texture also clears the bytes of a picture picked earlier, so that the
    // two kinds of logo don't get mixed.
    newGuildSettings.logoBytes = choice.texture ? std::optional(choice.texture->encodePng()) : std::nullopt;
    showGuildLogo(*logoPreview, choice);
    updateEntryButtonVisibility();
}

void GuildSettingsModalController::onLocationBtn() {
    pickGuildLocation(whileLoaded(), {newGuildSettings.location}, [this](const std::string& picked) {
        location->setLocation(newGuildSettings.location = picked);
        updateEntryButtonVisibility();
    });
}

void GuildSettingsModalController::updateEntryButtonVisibility() {
    // Changing a setting and then changing it back makes the two copies equal again, and sending
    // is disabled once more.
    onCanSend.raise(isNameValid && !newGuildSettings.name.empty() && newGuildSettings != originalGuildSettings);
}

// ---- sending ----

Task<> GuildSettingsModalController::createClub(GuildSettings settings) {
    const CurrencyPrice fee{static_cast<float>(guildService().getGuildCreateCost()), CurrencyType::Premium};
    // Both outcomes become a bool, so a payment that fails ends the method quietly, with the
    // screen still open for another try.
    const bool canPay = co_await FlowManager::instance()->attemptDeductCurrency({fee}).then(
        whileLoaded(), [] { return true; }, [] { return false; });
    if (!canPay) co_return;
    try {
        // Taken only once the payment is through, and inside the try block, so it is released
        // before the error notice appears.
        const InputLock lock = lockInput(lockKey);
        co_await guildService().createGuild(settings);
        if (isAlive()) dismiss();
    } catch (const Exception&) {
        if (isAlive()) showNotice("guilds.create-error.generic");
    }
}

Task<> GuildSettingsModalController::updateClub(GuildSettings settings) {
    try {
        const InputLock lock = lockInput(lockKey);
        co_await guildService().modifyGuildSettings(settings);
    } catch (const Exception&) {
        if (isAlive()) showNotice("guilds.update-error.generic");
        co_return;
    }
    // The screen may have been closed during the request; then there is nothing to dismiss and no
    // message is shown.
    if (!isAlive()) co_return;
    dismiss();
    // Bytes are present only if a picture was picked on this screen. That case gets a dialog of
    // its own instead of the brief toast.
    if (settings.logoBytes)
        tellPlayer("guilds.club-settings-saved-with-custom-image", "guilds.settings-title").done();
    else
        showToast("guilds.club-settings-saved");
}
