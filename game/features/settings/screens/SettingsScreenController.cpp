/*
 * Runs the settings screen and the rows of its language list. Loading asks the server for the
 * player's name and deletion state, afterLoad fills the widgets and hooks up the listeners, and
 * beginUnload saves the client settings a last time. In between, new credentials, the closing of
 * the login screen and consent updates lead back to small refresh methods that read the state anew
 * instead of keeping a copy. The player's actions run as coroutines that can outlast the screen,
 * so several of them check isAlive() after a wait before touching it again.
 */
#include "game/features/settings/screens/SettingsScreenController.h"

#include "engine/async/Wait.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/accounts/api/TemplatePaths.h"
#include "game/features/accounts/widgets/AccountWidgets.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/home/widgets/CurrencyBarController.h"
#include "game/features/home/widgets/HudController.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/features/tutorial/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/accounts/AuthCredentialsUpdatedEvent.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/DeletionServiceApi.h"
#include "game/online/accounts/FtueServiceApi.h"
#include "game/online/accounts/UserEvents.h"
#include "game/online/consent/PersonalizedAdsConsentManager.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "game/online/text/GameLocManager.h"
#include "game/table/hud/SettingWidgets.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/widgets/LegalPages.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Screen = SettingsScreenController;

}  // namespace

// The fields are marked required because nothing in this class assigns them, yet afterLoad and the
// refresh methods use them without a null check. currentUserName isn't listed, since beginLoad
// fills it.
void SettingsScreenController::describe(TypeDescription<SettingsScreenController>& type) {
    type.name("SettingsScreenController")
        .base<UIScreen>()
        .field("userName", &Screen::userName, required)
        .field("profilePic", &Screen::profilePic, required)
        .field("targetedAdvertisementToggle", &Screen::targetedAdvertisementToggle, required)
        .field("languageTemplate", &Screen::languageTemplate, required)
        .field("languageSection", &Screen::languageSection, required)
        .field("deletionDate", &Screen::deletionDate, required)
        .operation("onManageAccount", &Screen::onManageAccount)
        .operation("onPlayTutorial", &Screen::onPlayTutorial)
        .operation("onViewHelp", &Screen::onViewHelp)
        .operation("onViewPrivacy", &Screen::onViewPrivacy)
        .operation("onViewTermsConditions", &Screen::onViewTermsConditions)
        .operation("onDeleteAccount", &Screen::onDeleteAccount)
        .operation("onUndeleteAccount", &Screen::onUndeleteAccount)
        .operation("onGADSConsentPressed", &Screen::onGADSConsentPressed)
        .operation("onDeveloperTools", &Screen::onDeveloperTools);
}

// ---- its life ----

// It opens also without an answer of the server.
void SettingsScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Set before the requests go out, as the fallback: fetchName replaces it only when a profile
    // comes back.
    currentUserName = currentUser()->username;
    // The failure handler sits on the same promise that becomes the load dependency. Both are
    // added before the base class begins its load.
    for (const Task<>& request : {fetchName(), fetchDeletionState()})
        addLoadDependency(request.toPromise().fail(*this, CrashManager::sendHandledCrashReport));
    postEnterMenu(AnalyticsWord::MENU_SETTINGS);
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

// Whole: the names that other screens show are cut short.
Task<> SettingsScreenController::fetchName() {
    const auto profile = co_await service<SocialUserServiceApi>().getSocialUserInfo(currentUser()->id);
    if (profile) currentUserName = profile->name;
}

// Also runs after a deletion request, to get the date, and after a change of language, because the
// date's text is worded here in code.
Task<> SettingsScreenController::fetchDeletionState() {
    const UserDeletionStatus status = co_await service<DeletionServiceApi>().getUserDeletionStatus();
    // The screen may have closed while the server was answering, and the lines below write to its
    // widgets.
    if (!isAlive()) co_return;
    showDeletion(status.state);
    // The state is shown before this check, so a status without a time still switches the look;
    // the date's text then stays as it was.
    if (!status.scheduledTime) co_return;
    // Turns the instant into the day of the device's own time zone. An instant of 23:30 UTC on the
    // 4th reads as the 5th for a player at UTC+2.
    const LocalDate date = TimeUtil::instantToSystemDateTime(*status.scheduledTime).date;
    deletionDate->setText(localized("settings.deletion-date", {{"date", Culture::current().shortDate(date)}}));
}

// Fills the widgets first and adds the listeners afterwards. The account state is asked for at the
// end, and the loop that sends changes starts last.
void SettingsScreenController::afterLoad() {
    UIScreen::afterLoad();
    userName->create(currentUserName, true);
    profilePic->setImageUrl(currentUser()->profilePicURL).done();
    getComponent<Looks>()->show("developer", device().settings.developer);
    // Makes one row per supported language beneath languageSection. onLanguageChanged later finds
    // the rows there again, so they must stay its children.
    for (const LocManager::Language& language : LocManager::supportedLanguages())
        instantiate(languageTemplate, languageSection.get())
            ->getComponent<LanguageSettingsController>()
            ->setData(std::string(language.code));

    // Brings the toggle to the recorded consent before the listener is added, so that filling it
    // isn't taken for a choice of the player.
    refreshTargetAdsToggle();
    targetedAdvertisementToggle->onValueChanged.add(whileLoaded(),
                                                    [this](bool on) { onTargetedAdvertisementToggle(on).forget(); });
    subscribe<TargetAdsConsentStateUpdatedEvent>([this](const auto&) { refreshTargetAdsToggle(); });
    subscribe<CurrentUserSocialInfoUpdatedEvent>([this](const CurrentUserSocialInfoUpdatedEvent& event) {
        // An event without user info leaves the name and picture as they are.
        if (!event.socialUserInfo) return;
        userName->create(event.socialUserInfo->name, true);
        profilePic->setImageUrl(event.socialUserInfo->imageUrl).done();
    });
    subscribe<AuthCredentialsUpdatedEvent>([this](const auto&) { handleAccountStateUpdate(); });
    // The player may have secured his account in the login modal that onManageAccount opens, so
    // its closing asks for the state again. Other views on this layer are ignored by their path.
    layer->onViewDidHide.add(whileLoaded(), [this](UIView& view) {
        if (view.path == TemplatePaths::LoginScreen) handleAccountStateUpdate();
    });
    handleAccountStateUpdate();
    sendChangesOnTheWay().forget();
}

// A desktop game is often ended without closing anything first.
Task<> SettingsScreenController::sendChangesOnTheWay() {
    // Compares the settings as JSON text twice a second and saves when they differ from the last
    // text sent. The first text counts as sent, so merely opening the screen saves nothing here.
    // Three switches flipped within one half second go out as one save. The loop has no exit of
    // its own and relies on the life token given to the wait; unscaled time keeps it running while
    // the game's time is slowed or stopped.
    for (std::string sent = toJson(currentClientSettings());;) {
        co_await seconds(0.5f, TimeKind::unscaled, lifeToken());
        if (std::string now = toJson(currentClientSettings()); now != sent) {
            saveClientSettings();
            sent = std::move(now);
        }
    }
}

void SettingsScreenController::beginUnload(ViewPromise unloadPromise) {
    // Saves without comparing, which covers a change made after the loop's last look, less than
    // half a second ago.
    saveClientSettings();
    UIScreen::beginUnload(unloadPromise);
}

// ---- the account ----

void SettingsScreenController::handleAccountStateUpdate() {
    // The answer comes later, so the callback is bound to whileLoaded().
    service<AuthServiceApi>().isAccountSecured().done(
        whileLoaded(),
        [this](bool isSecured) {
            // The incentive is for unsecured accounts that haven't reached this stage. A secured
            // account shows "secured" alone, an unsecured one without the stage shows "incentive"
            // alone, and an unsecured one with the stage shows neither.
            const bool isThanked = service<FtueServiceApi>().hasStage(FtueServiceApi::FB_INCENTIVE_GRANT);
            getComponent<Looks>()->show("secured", isSecured);
            getComponent<Looks>()->show("incentive", !isSecured && !isThanked);
        },
        CrashManager::sendHandledCrashReport);
}

void SettingsScreenController::onManageAccount() {
    postEnterMenu(AnalyticsWord::MENU_SETTINGS, "ACCOUNT_SECURITY");
    openModal(TemplatePaths::LoginScreen);
}

void SettingsScreenController::showDeletion(DeletionState state) {
    // Checks isAlive() itself because it also serves as the callback of the delete and undelete
    // requests. A state other than PENDING turns the look off.
    if (isAlive()) getComponent<Looks>()->show("deleting", state == DeletionState::PENDING);
}

void SettingsScreenController::onDeleteAccount() {
    doDeleteAccount().toPromise().done(*this, [this](DeletionState state) {
        showDeletion(state);
        // The result carries the state alone, so the date has to be fetched with a second request.
        if (state == DeletionState::PENDING) fetchDeletionState().forget();  // for the date
    });
}
void SettingsScreenController::onUndeleteAccount() {
    doUndeleteAccount().toPromise().done(*this, std::bind_front(&Screen::showDeletion, this));
}

// ---- ads ----

void SettingsScreenController::refreshTargetAdsToggle() {
    // The consent form and the plain switch exclude each other: where the form applies the switch
    // is hidden, whatever the record says. Without the form the switch still needs the record's
    // permission, so both can be hidden.
    const TargetedAdsConsentState& consent = *currentUser()->targetedAdsConsentState;
    const bool hasForm = PersonalizedAdsConsentManager::cmpGdprApplies();
    getComponent<Looks>()->show("consentForm", hasForm);
    getComponent<Looks>()->show("adsSwitch", !hasForm && consent.canShowTargetedAdsOption());
    // Setting it with notification would run onTargetedAdvertisementToggle, which would question
    // the player or send the value back as if he had chosen it.
    targetedAdvertisementToggle->setIsOnWithoutNotify(consent.consentedToTargetedAds());
}

// Switching on goes ahead at once; switching off is first confirmed by the player. The toggle has
// already moved by then, so the refresh at the end runs on both paths and sets it back to the
// recorded consent if he declines.
Task<> SettingsScreenController::onTargetedAdvertisementToggle(bool on) {
    const PlayerQuestion question{"settings.privacy.targeted-ads-off-title", "settings.privacy.targeted-ads-off-body",
                                  "settings.privacy.revoke", "settings.privacy.keep"};
    if (on || co_await askPlayer(question)) {
        reportSetting("targeted_ads", on ? "targeted_ads_on" : "targeted_ads_off");
        // The empty handler takes a failed update without a message; the refresh below then shows
        // what the record holds.
        co_await service<UserServiceApi>().updateTargetedAdsConsentState(on, false).fail(*this, [] {});
    }
    if (isAlive()) refreshTargetAdsToggle();
}

void SettingsScreenController::onGADSConsentPressed() {
    // There may be no manager yet, and then the press does nothing.
    if (auto* const consent = PersonalizedAdsConsentManager::instance()) consent->showConsentSettings().done();
}

// ---- the language ----

Task<> SettingsScreenController::onLanguageChanged(std::string language) {
    // A local of the coroutine, so the lock lasts through the waits below and ends on the early
    // returns too.
    const InputLock lock = lockInput("SWITCH_LANG_LOCK");
    // Has to finish before the rows are updated, since they read the current language and their
    // localized names from it.
    co_await GameLocManager::instance()->setLanguage(language);
    if (!isAlive()) co_return;
    for (auto* const row : languageSection->getComponentsInChildren<LanguageSettingsController>()) row->updateUI();
    // The deletion date was formatted for the old culture, so it is fetched and worded again.
    fetchDeletionState().forget();
    // What code has worded follows when it loads anew.
    for (const Ref<UIView>& other : layer->views())
        if (other && other != this) layer->unloadAndHideView(other.get()).done();
    // Reloads the view on the Screen layer beneath; this screen may be gone by the time it is
    // done, hence the second check.
    co_await layerOf(LayerType::Screen).reloadCurrentView();
    if (!isAlive()) co_return;
    // The currency bar is told directly to word its text again, if there is a HUD at the moment.
    if (HudController* const hud = HudController::current()) hud->currencyBarController->localizeText();
}

void LanguageSettingsController::describe(TypeDescription<LanguageSettingsController>& type) {
    using C = LanguageSettingsController;
    type.name("LanguageSettingsController")
        .base<Component>()
        .field("languageLabel", &C::languageLabel, required)
        .field("flagImage", &C::flagImage, required)
        .field("mark", &C::mark, required)
        .operation("onSelect", &C::onSelect);
}

// The code must be stored before updateUI reads it. It also picks the picture: a code of "de"
// would load "Images/flags/flag-de" and take its label from "settings.language.de".
void LanguageSettingsController::setData(std::string code) {
    language = std::move(code);
    flagImage->setSprite(resources().load<Sprite>("Images/flags/flag-" + language));
    updateUI();
}

// Called again on every row after a change of language, which moves the mark: it is active where
// the row's code equals the current language.
void LanguageSettingsController::updateUI() {
    languageLabel->setText(localized("settings.language." + language));
    mark->setActive(language == LocManager::instance()->currentLanguage());
}

// Finds the screen through its parents, so a row works only beneath it. The code is passed by
// value, and the coroutine keeps its own copy should the row go away.
void LanguageSettingsController::onSelect() { getComponentInParent<Screen>()->onLanguageChanged(language).forget(); }

// ---- the ways on ----

void SettingsScreenController::onPlayTutorial() {
    reportSetting("tutorial", "replayed_tutorial");
    FlowManager::instance()->loadGameMode(TemplatePaths::TutorialGameMode);
}

void SettingsScreenController::onViewHelp() {
    reportSetting("help", "viewed_help");
    openModal(TemplatePaths::HelpScreen);
}

void SettingsScreenController::onViewPrivacy() { goToPrivacy(); }
void SettingsScreenController::onViewTermsConditions() { goToTerms(); }

// Hands a promise to the password modal and goes on to the tools once it resolves. A rejection is
// thrown at the co_await and ends as a toast with its message. The method is static and touches
// nothing of the screen, so it needs no isAlive() check.
Task<> SettingsScreenController::openDeveloperTools() try {
    const Promise<> unlocked;
    openModal(TemplatePaths::DebugPasswordModal, unlocked);
    co_await unlocked;
    openModal("Prefabs/Screens/UIUnitTest/UIUnitTest");
} catch (const Exception& refusal) {
    showToast(refusal.message());
}
