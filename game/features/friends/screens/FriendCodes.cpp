/*
 * Lets players become friends by code, by sharing an invitation or by entering another's code.
 * FriendInviteController builds the invitation and ShareController passes it to the device, then
 * reports it. In EnterFriendCodeScreen, typing, the button and pasting all lead to
 * submitFriendCode, which checks limits locally before send asks the service.
 * previousFriendsCodeInput holds the last entry; it stops repeats and tells send whether its
 * answer still matters.
 */
#include "game/features/friends/screens/FriendCodes.h"

#include "engine/base/Log.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/friends/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"

namespace {

// Names the place that shares; sendAnalyticsInviteShare reports for this one alone.
constexpr const char* friendInvite = "friend-invite";
// Used both as the error code of a request that threw and as the key of the general error text.
constexpr const char* failedCode = "exception";

FriendServiceApi& friends() { return service<FriendServiceApi>(); }
// Needs a logged-in user. The code may be empty, and callers allow for that.
const std::string& ownCode() { return currentUser()->referralUserData->code; }
void alert(const std::string& key) { tellPlayer(key, "common.alert").done(); }

}  // namespace

// ---- sharing ----

void ShareController::describe(TypeDescription<ShareController>& type) {
    type.name("ShareController").base<Component>();
}

// Where the device can't share, he reads the text and passes it on himself.
Task<> ShareController::share(std::string analyticFrom, std::string subject, std::string msg) {
    // Reported as the platform when the share sheet throws and no target is known.
    std::string platform = "IDE";
    try {
        const ShareResult result = co_await device().shareSheet.share(subject + "\n" + msg);
        // If he closes the sheet without sharing, nothing is reported and no invite is counted.
        if (result.outcome != ShareResult::Outcome::Shared) co_return;
        platform = result.target;
    } catch (const CancelledException&) {
        // A cancellation is no failure of the device, so it must not bring up the dialog below.
        throw;
    } catch (const Exception&) {
        // Control goes on after this: showing him the text counts as an invite, like a real share.
        tellPlayer(msg, subject).done();
    }
    if (!isAlive()) co_return;
    sendAnalyticsInviteShare(analyticFrom, platform, true);
    friends().sendAppInvite().done();
}

void ShareController::sendAnalyticsInviteShare(const std::string& analyticFrom, const std::string& platform,
                                               bool isExternal) {
    if (analyticFrom != friendInvite || !currentUser()) return;
    AnalyticsParameters parameters{
        {AnalyticsKey::CONTEXT, isExternal ? GameAnalyticsConstants::InviteSendType::EXTERNAL
                                           : GameAnalyticsConstants::InviteSendType::INTERNAL},
        {AnalyticsKey::SENT_BY, currentUser()->id}};
    // An internal invite has no platform, so the parameter is left out.
    if (isExternal) parameters.set(AnalyticsKey::SEND_PLATFORM, platform);
    postAnalytics(AnalyticsName::INVITE_FLOW, parameters);
}

void FriendInviteController::describe(TypeDescription<FriendInviteController>& type) {
    using C = FriendInviteController;
    type.name("FriendInviteController")
        .base<Component>()
        .field("shareController", &C::shareController, required)
        .operation("onInvitePressed", &C::onInvitePressed)
        .operation("onOpenFriendsCodeModal", &C::onOpenFriendsCodeModal);
}

void FriendInviteController::onInvitePressed() {
    // A player without a referral code invites with his user id instead.
    const std::string& code = ownCode().empty() ? currentUser()->id : ownCode();
    shareController->launchShareModal(friendInvite, localized("social.invite.friends.subject"),
                                      localized("social.invite.friends.msg", {{"referral_code", code}}));
}

void FriendInviteController::onOpenFriendsCodeModal() { openModal(TemplatePaths::FriendCodeInputModal); }

// ---- the modal ----

void EnterFriendCodeScreen::describe(TypeDescription<EnterFriendCodeScreen>& type) {
    using C = EnterFriendCodeScreen;
    type.name("EnterFriendCodeScreen")
        .base<UIScreen>()
        .field("personalCodeTextField", &C::personalCodeTextField, required)
        .field("enterCodeInputField", &C::enterCodeInputField, required)
        .field("invalidCodeTextField", &C::invalidCodeTextField, required)
        .field("pasteButton", &C::pasteButton, required)
        .field("copyButton", &C::copyButton, required)
        .field("status", &C::status, required)
        .operation("onSubmit", &C::onSubmit)
        .operation("onPaste", &C::onPaste)
        .operation("onCopyPersonalCode", &C::onCopyPersonalCode);
}

void EnterFriendCodeScreen::afterLoad() {
    UIScreen::afterLoad();
    personalCodeTextField->setText(ownCode());
    // Tied to whileLoaded(), because afterLoad adds these listeners anew with each load.
    enterCodeInputField->onSubmit.add(whileLoaded(), [this](std::string code) { submitFriendCode(std::move(code)); });
    enterCodeInputField->onSelect.add(whileLoaded(), [this] { onInputBoxGainedFocus(); });
    enterCodeInputField->onDeselect.add(whileLoaded(), [this] { onInputBoxLostFocus(); });
}

void EnterFriendCodeScreen::onSubmit() { submitFriendCode(enterCodeInputField->text()); }

// Every way of entering a code ends here. A refusal by one of the checks leaves the remembered
// entry alone, so the same code can be sent once the obstacle is gone.
void EnterFriendCodeScreen::submitFriendCode(std::string code) {
    const GlobalGameData::FriendConfig limits = currentGameData()->friendConfig;
    // The limit itself already refuses: with a maximum of 50, the 50th friend can still be added
    // but not the 51st.
    if (std::ssize(friends().getFriends()) >= limits.maxFriends)
        return alert("social.invite.friends.MAX_FRIENDS_REACHED");
    if (std::ssize(friends().getSentFriendRequestMessages()) >= limits.maxFriendRequests)
        return alert("social.max-friend-requests");
    // Compared in upper case, so that "ab12" is recognised as the own code "AB12". An empty entry
    // is left out, since the own code may be empty too.
    if (!code.empty() && toUpper(code) == ownCode()) return alert("social.invite.friends.SELF_ID");
    // Stores the entry and compares it with the one before. "AB12" submitted twice is sent once;
    // an empty entry is stored but not sent, after which "AB12" may be sent again.
    if (std::exchange(previousFriendsCodeInput, code) != code && !code.empty()) send(std::move(code)).forget();
}

// The answer to an earlier entry says nothing about the one that is there now.
Task<> EnterFriendCodeScreen::send(std::string code) {
    status->setLook("checking");
    std::optional<std::string> errorCode;
    try {
        // A refusal is an answer with its own code, while an exception means that there was no
        // usable answer; the two are told apart in handleInvalidCode.
        if (const auto refusal = co_await friends().consumeFriendReferralCode(code)) errorCode = refusal->errorCode;
    } catch (const Exception&) {
        errorCode = failedCode;
    }
    if (!isAlive()) co_return;
    // If he has emptied the field in the meantime, "checking" must not stay on the screen.
    if (previousFriendsCodeInput.empty()) status->setLook("");
    // If A is sent and then B, A's answer ends here and the status waits for B's.
    if (code != previousFriendsCodeInput) co_return;
    if (errorCode) co_return handleInvalidCode(*errorCode);
    status->setLook("valid");
    enterCodeInputField->setText("");
    previousFriendsCodeInput.clear();  // by the next time he may be a friend no longer
}

void EnterFriendCodeScreen::handleInvalidCode(const std::string& errorCode) {
    const std::string section = "social.invite.friends";
    // A code with a text of its own is a verdict on the entry. It stays remembered, so sending the
    // same entry again is pointless and is skipped. With any other code the general text is shown.
    const bool isJudged = errorCode != failedCode && LocManager::instance()->hasTranslation(section, errorCode);
    if (!isJudged) previousFriendsCodeInput.clear();  // he may try the same again
    invalidCodeTextField->setText(localized(LocManager::getKey(section, isJudged ? errorCode : failedCode)));
    status->setLook("invalid");
}

void EnterFriendCodeScreen::onPaste() {
    try {
        enterCodeInputField->setText(device().clipboard.text());
    } catch (const Exception& failure) {
        return logError("EnterFriendCodeScreen: " + failure.message());
    }
    // Reads the code back from the field, so what is sent is what he sees. If the clipboard fails,
    // nothing is submitted.
    onSubmit();
}

void EnterFriendCodeScreen::onCopyPersonalCode() {
    device().clipboard.setText(ownCode());
    showToast("social.code.copied");
}

// The field's focus drives this: both buttons are off while he types and on again when he leaves
// the field.
void EnterFriendCodeScreen::enableClipboard(bool enable) {
    pasteButton->setInteractable(enable);
    copyButton->setInteractable(enable);
}
