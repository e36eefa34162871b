/*
 * Runs the help screen with its topic rows, the rating modal and small components that show
 * versions, open a page or hide a marker. The help screen fills its support block while it loads
 * and makes the rows afterwards; an opened row asks the screen to scroll to it. The versions come
 * from one service for both the support block and the id widget, and are awaited, so each checks
 * that it is still alive before it writes. Page addresses are looked up in the server's settings.
 */
#include "game/features/settings/screens/HelpScreens.h"

#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/settings/api/HelpLoadData.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/config/BuildVersions.h"
#include "game/online/config/BuildVersionsServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/widgets/LegalPages.h"

namespace {

using Help = HelpScreenController;
using Ids = UserIdsSettingsUIWidget;
using Marker = UpdateViewCountAndHideSceneObjectBasedOnClientSetting;

Promise<BuildVersions> versions() { return service<BuildVersionsServiceApi>().getBuildVersions(); }

// With no built-in address, a missing setting gives an empty string, by which
// UIWidgetOpenPredefinedURL hides itself.
std::string addressOf(const std::string& setting, const std::string& builtIn = "") {
    return getOrDefault(currentGameData()->settings, setting, builtIn);
}

std::string labelled(const char* key, const std::string& value) {
    return localized("common.labelled", {{"label", localized(key)}, {"value", value}});
}

}  // namespace

// ---- help ----

void HelpScreenController::describe(TypeDescription<HelpScreenController>& type) {
    type.name("HelpScreenController")
        .base<UIScreen>()
        .field("helpRowItemTemplate", &Help::helpRowItemTemplate, required)
        .field("helpContent", &Help::helpContent, required)
        .field("helpScrollRect", &Help::helpScrollRect, required)
        .field("supportInfoField", &Help::supportInfoField, required)
        .field("helpIds", &Help::helpIds)
        .field("modeHelpIds", &Help::modeHelpIds)
        .field("liveHelpIds", &Help::liveHelpIds)
        .operation("goToPrivacy", &Help::goToPrivacy)
        .operation("goToTerms", &Help::goToTerms)
        .operation("goToSite", &Help::goToSite);
}

void HelpScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // A failed fetch of the versions ends in this empty handler; the support field then keeps the
    // text it had.
    addLoadDependency(fillSupportBlock().toPromise().fail(*this, [] {}));
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

Task<> HelpScreenController::fillSupportBlock() {
    const BuildVersions built = co_await versions();
    // The screen may have been closed while the versions were fetched.
    if (!isAlive()) co_return;
    supportInfoField->setText(
        formatText("USER ID: {0}\n\nClient Version : {1}.{2}.{3}\nClient GitHash : {4}\n\nServer Version : "
                   "{5}.{6}\nServer GitHash : {7}",
                   currentUser()->id, built.clientMajorVersion, built.clientMinorVersion, built.clientBuildNumber,
                   built.clientGitHash, built.serverVersion(), built.serverBuildNumber, built.serverGitHash));
}

void HelpScreenController::afterLoad() {
    UIScreen::afterLoad();
    using enum HelpLoadData::HelpType;
    // Rows are made here, not in beginLoad, in the order of the chosen list. A kind other than
    // LIVE or MODE gets helpIds.
    const auto* const asked = optionalLoadData<HelpLoadData>();
    const auto kind = asked ? asked->helpType : GENERIC;
    for (const std::string& id : kind == LIVE ? liveHelpIds : kind == MODE ? modeHelpIds : helpIds)
        instantiate(helpRowItemTemplate, helpContent.get())->getComponent<HelpRowItem>()->setData(id);
}

// The rows above it are closed by then.
void HelpScreenController::scrollToRow(const Object& row) {
    // Takes the first row's height for all rows, which holds only while they are equally high. A
    // row at index 3 with a height of 80 lies at 240.
    const float rowHeight = helpContent->child(0)->getComponent<RectTransform>()->rect().size().y;
    const float place = static_cast<float>(row.siblingIndex()) * rowHeight;
    const float from = helpScrollRect->scrolled().y;
    // Each step is capped at the scrollable range: with a range of 200, a target of 240 stops at
    // 200, so the last rows needn't reach the top.
    tweenFrom(*helpScrollRect, from, place, 0.5f,
              [](ScrollView& list, float down) { list.setScrolled({0, std::min(down, list.range().y)}); });
}

void HelpScreenController::goToPrivacy() { ::goToPrivacy(); }
void HelpScreenController::goToTerms() { ::goToTerms(); }
void HelpScreenController::goToSite() {
    // The server's siteURL comes first, then the device's own setting, then the built-in address.
    const std::string& own = device().settings.siteUrl;
    device().browser.open(addressOf("siteURL", own.empty() ? "https://corvane.invalid/" : own));
}

void HelpRowItem::describe(TypeDescription<HelpRowItem>& type) {
    type.name("HelpRowItem")
        .base<Component>()
        .field("titleField", &HelpRowItem::titleField, required)
        .field("subtitleField", &HelpRowItem::subtitleField, required)
        .field("bodyField", &HelpRowItem::bodyField, required)
        .field("contactButton", &HelpRowItem::contactButton, required)
        .operation("ScrollToThis", &HelpRowItem::ScrollToThis);
}

void HelpRowItem::setData(const std::string& topicId) {
    // The topic's id is the stem of its text keys: Help2 gives help.Help2 for the title and
    // help.Help2-body for the body. Help5 alone takes its body from -body-v2.
    const std::string key = "help." + topicId;
    titleField->setText(localized(key));
    // Subtitles are optional, so the translation is looked for first and the field emptied without
    // one.
    subtitleField->setText(LocManager::instance()->hasTranslation(key + "-subtitle") ? localized(key + "-subtitle")
                                                                                     : "");
    bodyField->setText(localized(key + (topicId == "Help5" ? "-body-v2" : "-body")));
    contactButton->setActive(topicId == "Help11");
}

void HelpRowItem::ScrollToThis(bool isOpen) {
    // Closing a row scrolls nothing. The row must stand somewhere below the help screen's object,
    // because it finds the screen through its parents.
    if (isOpen) delayedCall(*this, 0.1f, [this] { getComponentInParent<Help>()->scrollToRow(object()); });
}

// ---- rating ----

void RateUsModalController::describe(TypeDescription<RateUsModalController>& type) {
    type.name("RateUsModalController")
        .base<UIScreen>()
        .operation("rateNow", &RateUsModalController::rateNow)
        .operation("maybeLater", &RateUsModalController::maybeLater)
        .operation("noThanks", &RateUsModalController::noThanks);
}

void RateUsModalController::rateNow() {
    goToStorePage();
    choose(RateUsLoadData::ChoiceType::RATE_NOW);
}

// All three buttons end here: the answer is resolved before the modal is dismissed. The modal has
// to be opened with RateUsLoadData, which holds the promise for it.
void RateUsModalController::choose(RateUsLoadData::ChoiceType choice) {
    loadData<RateUsLoadData>().answer.resolve(choice);
    dismiss();
}

// ---- small things ----

void UserIdsSettingsUIWidget::describe(TypeDescription<UserIdsSettingsUIWidget>& type) {
    type.name("UserIdsSettingsUIWidget")
        .base<Component>()
        .field("clientVersionTextField", &Ids::clientVersionTextField, required)
        .field("serverVersionTextField", &Ids::serverVersionTextField, required)
        .field("userIdTextField", &Ids::userIdTextField, required)
        .operation("onCopyToClipboard", &Ids::onCopyToClipboard);
}

void UserIdsSettingsUIWidget::onFirstFrame() {
    // The labels are put together from translated texts, so a change of language has to fill all
    // three fields again.
    LocManager::instance()->onLocalizationUpdated.add(*this, [this] { fill().forget(); });
    fill().forget();
}

// Shows the id and a placeholder for the versions at once, then replaces the placeholder when the
// fetch succeeds or fails.
Task<> UserIdsSettingsUIWidget::fill() {
    const auto show = [this](const std::string& client, const std::string& server) {
        // Guards both ways out of the wait, the result and the failure; the widget may be gone by
        // either.
        if (!isAlive()) return;
        clientVersionTextField->setText(labelled("settings.clientVersion", client));
        serverVersionTextField->setText(labelled("settings.serverVersion", server));
    };
    // There may be no user yet; a text saying so then stands in place of the id.
    userIdTextField->setText(
        labelled("settings.userID", currentUser() ? currentUser()->id : localized("settings.unavailable-userID")));
    show(localized("settings.retrieving"), localized("settings.retrieving"));
    try {
        const BuildVersions built = co_await versions();
        // If clientVersion() is 1.2, the build number 345 and the manifest 7, the client's line
        // reads "1.2.345 D:7".
        show(built.clientVersion() + '.' + built.clientBuildNumber +
                 " D:" + std::to_string(AssetManager::getManifestId()),
             built.serverVersion() + '.' + built.serverBuildNumber);
    } catch (const Exception&) {
        show(localized("settings.retrieving-failed"), localized("settings.retrieving-failed"));
    }
}

void UserIdsSettingsUIWidget::onCopyToClipboard() {
    // Copies the field as shown, label included, not the bare id.
    device().clipboard.setText(userIdTextField->text());
    showToast("settings.copied");
}

void UIWidgetOpenPredefinedURL::describe(TypeDescription<UIWidgetOpenPredefinedURL>& type) {
    type.name("UIWidgetOpenPredefinedURL")
        .base<Component>()
        .field("setting", &UIWidgetOpenPredefinedURL::setting, required)
        .operation("Open", &UIWidgetOpenPredefinedURL::Open);
}

// Checked once, on the first frame; an address that arrives later doesn't bring the button back.
// Open reads the setting anew at each tap.
void UIWidgetOpenPredefinedURL::onFirstFrame() { object().setActive(!addressOf(setting).empty()); }
void UIWidgetOpenPredefinedURL::Open() { device().browser.open(addressOf(setting)); }

void UpdateViewCountAndHideSceneObjectBasedOnClientSetting::describe(
    TypeDescription<UpdateViewCountAndHideSceneObjectBasedOnClientSetting>& type) {
    type.name("UpdateViewCountAndHideSceneObjectBasedOnClientSetting")
        .base<Component>()
        .field("clientSetting", &Marker::clientSetting, required)
        .field("viewCountToHide", &Marker::viewCountToHide);
}

void UpdateViewCountAndHideSceneObjectBasedOnClientSetting::onWake() {
    // A reference into the settings, so the increment below changes the stored count itself and
    // only needs saving.
    int& views = editableClientSettings().viewedIds[clientSetting];
    // With viewCountToHide at 1, a count of 0 shows the marker and becomes 1, and the next wake
    // hides it. A hidden marker no longer counts or saves.
    if (views >= viewCountToHide) return object().setActive(false);
    ++views;
    saveClientSettings();
}
