/*
 * Fills a popup from its load data and turns every way of closing it into one stored result.
 * Loading sets the texts, the picture and the buttons; after that a press, a dismissal or, failing
 * both, the start of unloading fills resultData. The data's promise is settled from it once the
 * popup has hidden or unloaded, or right away for a button that leaves the popup open.
 */
#include "game/ui/framework/popups/GenericModalController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/locks/InputLockManager.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/WebImage.h"

using enum GenericButtonData::ActionType;
using enum GenericButtonData::ButtonType;

void GenericModalController::describe(TypeDescription<GenericModalController>& type) {
    using C = GenericModalController;
    // The three required fields are dereferenced below without a test. The Facebook and Apple
    // buttons aren't marked so, yet a template needs them as soon as its data asks for a button of
    // that type.
    type.name("GenericModalController")
        .base<UIScreen>()
        .field("titleText", &C::titleText)
        .field("headingText", &C::headingText)
        .field("messageText", &C::messageText)
        .field("blackBoxText", &C::blackBoxText)
        .field("blackBoxContainer", &C::blackBoxContainer)
        .field("iconContainer", &C::iconContainer)
        .field("iconImage", &C::iconImage)
        .field("imageContainer", &C::imageContainer)
        .field("webImage", &C::webImage)
        .field("horizontalButtonGroup", &C::horizontalButtonGroup, required)
        .field("verticalButtonGroup", &C::verticalButtonGroup, required)
        .field("closeButton", &C::closeButton, required)
        .field("appleButton", &C::appleButton)
        .field("facebookButton", &C::facebookButton)
        .field("clickAudio", &C::clickAudio)
        .field("enterHappy", &C::enterHappy)
        .field("enterNeutral", &C::enterNeutral)
        .field("enterSad", &C::enterSad)
        .field("enterAngry", &C::enterAngry);
}

void GenericModalController::afterLoad() {
    UIScreen::afterLoad();
    const auto& data = loadData<GenericModalData>();
    showOrHide(titleText, data.title);
    // A headline over nothing is what the popup has to say, and is set as such.
    const bool isAll = data.message.empty();
    // With the headline "Sold out" and no message, the heading gets an empty text and "Sold out"
    // goes into messageText; with a message, each stands in its own place.
    showOrHide(headingText, isAll ? "" : data.headline);
    showOrHide(messageText, isAll ? data.headline : data.message);
    showOrHide(blackBoxText, data.blackBoxMessage);
    setActive(blackBoxContainer, !data.blackBoxMessage.empty());
    setActive(iconContainer, data.titleSprite != nullptr);
    if (iconImage) iconImage->setSprite(data.titleSprite);
    showPicture(data);
    addButtons(data);
    closeButton->setActive(data.showCloseButton);
    playEntrySound(data.entryMood);
}

void GenericModalController::showPicture(const GenericModalData& data) {
    // The container depends on whether a picture is given at all, so it opens before a picture
    // from a path or URL has arrived.
    setActive(imageContainer, data.imageSprite || !data.imageResourcePath.empty() || !data.imageURL.empty());
    if (!webImage) return;
    if (data.imageSprite)
        webImage->setSprite(data.imageSprite);
    else if (!data.imageResourcePath.empty())
        webImage->setResourceImageDefaultOnFail(data.imageResourcePath).done();
    else if (!data.imageURL.empty())
        webImage->setImageUrl(data.imageURL).done();
}

void GenericModalController::addButtons(const GenericModalData& data) {
    const bool hasButtons = !data.buttonData.empty();
    // Without buttons both groups are off, so neither takes up room; otherwise just the one for
    // the chosen layout is on.
    horizontalButtonGroup->setActive(hasButtons && !data.useVerticalLayout);
    verticalButtonGroup->setActive(hasButtons && data.useVerticalLayout);
    for (const GenericButtonData& button : data.buttonData) {
        Object& made = createButton(button, data.useVerticalLayout ? *verticalButtonGroup : *horizontalButtonGroup);
        // The Facebook and Apple originals are switched off, and their copies have to be switched
        // on to be seen.
        made.setActive(true);
        // The search for the text begins at the "Label" child where there is one, so that another
        // text in the button isn't overwritten.
        const Object* const label = made.findChild("Label");
        (label ? label : &made)->getComponentInChildren<Text>()->setText(button.text);
        // the accepting button at the end is the one thing to do next
        if (auto* const looks = made.getComponent<Looks>(); looks && looks->knows("main"))
            looks->show("main", &button == &data.buttonData.back() && button.actionType == ACCEPT);
        made.getComponentInChildren<Button>()->onClick.add(*this, getButtonAction(button));
    }
}

Object& GenericModalController::createButton(const GenericButtonData& button, Object& group) const {
    // The type goes before the template: a FACEBOOK or APPLE button ignores its buttonTemplate.
    if (button.buttonType == FACEBOOK) return *instantiate(*facebookButton, &group);
    if (button.buttonType == APPLE) return *instantiate(*appleButton, &group);
    const std::string path = button.buttonTemplate.empty() ? TemplatePaths::ModalButton : button.buttonTemplate;
    return *instantiate(resources().load<Template>(path), &group);
}

void GenericModalController::playEntrySound(GenericModalData::EntryMood mood) const {
    // The order is that of EntryMood, where Angry comes before Sad: Angry has the value 2 and
    // picks enterAngry, Sad has 3 and picks enterSad. A new mood needs its entry at the same
    // position here.
    const Ref<AnimationAudioPlayer> byMood[] = {enterHappy, enterNeutral, enterAngry, enterSad};
    if (const auto& sound = byMood[static_cast<int>(mood)]) sound->playClip();
}

std::function<void()> GenericModalController::getButtonAction(GenericButtonData buttonData) {
    // The handler owns a copy of the button, so it doesn't depend on the list in the load data.
    return [this, button = std::move(buttonData)] { press(button); };
}

// The button counts before its action runs, which may itself close the popup.
void GenericModalController::press(const GenericButtonData& button) {
    // A press in any other load state is dropped, so it neither runs the action nor replaces the
    // result.
    if (loadState() != LoadState::DONE_LOADING) return;
    resultData = button;
    if (button.action) button.action();
    // The action may have destroyed the popup, and then no member may be touched. The result was
    // stored beforehand, so the teardown can already settle with it.
    if (!isAlive()) return;
    if (clickAudio) clickAudio->playClip();
    // The base method is called by name because this class's own dismiss would overwrite the
    // pressed button with a rejection.
    button.dismissOnClick ? UIScreen::dismiss() : settleResult();
}

void GenericModalController::onFrame() {
    const auto* const data = optionalLoadData<GenericModalData>();
    // The text is asked for anew in each frame and replaces what afterLoad had put there.
    if (data && data->changingMessage) showOrHide(messageText, data->changingMessage());
    // Enter gives the only answer that there is.
    if (!data || data->buttonData.size() != 1 || !gameInput().keyDown(Key::Enter)) return;
    // Enter doesn't come through the button's onClick, so being the layer's current view and the
    // input locks are checked here.
    if (layer->getCurrentView() == this && !InputLockManager::isLocked()) press(data->buttonData.front());
}

void GenericModalController::dismiss() {
    if (loadState() != LoadState::DONE_LOADING) return;
    // The id doesn't reach the caller: as a REJECT, this result settles the promise with no value.
    resultData = GenericButtonData{.id = "closeButton", .text = "Close", .actionType = REJECT};
    UIScreen::dismiss();
}

void GenericModalController::beginUnload(ViewPromise unloadPromise) {
    // Reached without a result when something other than a button or dismiss closes the popup. An
    // answer already chosen is kept.
    if (!resultData) resultData = GenericButtonData{.id = "externalDismissal", .text = "Close", .actionType = REJECT};
    // Progress goes out as the popup starts to leave; the answer itself follows only after hiding
    // or unloading.
    if (const auto* const data = optionalLoadData<GenericModalData>()) data->alertPromise.reportProgress(100);
    UIScreen::beginUnload(unloadPromise);
}

void GenericModalController::didHide() {
    UIScreen::didHide();
    settleResult();
}

// For a popup that is destroyed without hiding.
void GenericModalController::afterUnload() {
    UIScreen::afterUnload();
    settleResult();
}

// May run several times for one popup, as didHide, afterUnload and a button that stays all lead
// here. An accepting button with the id "store" gives "store"; a rejecting one, or no result at
// all, gives nullopt.
void GenericModalController::settleResult() const {
    const auto* const data = optionalLoadData<GenericModalData>();
    const bool isAccepted = resultData && resultData->actionType == ACCEPT;
    if (data) data->alertPromise.resolve(isAccepted ? std::optional(resultData->id) : std::nullopt);
}
