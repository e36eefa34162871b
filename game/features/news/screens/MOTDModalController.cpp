/*
 * Shows messages of the day as slides that turn by themselves. beginLoad makes a slide for each
 * message and the pagination helper adds it as a page; didShow starts the time and listens to the
 * PageSnapper, and onFrame turns the page when the time is up. The end of a turn leads to
 * handleOnItemSnapped, which restarts the time and reports the slide. Messages are marked as seen
 * on loading, or on unloading if they must be viewed.
 */
#include "game/features/news/screens/MOTDModalController.h"

#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/features/news/screens/MessageAnalytics.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/framework/views/ViewParts.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Modal = MOTDModalController;
using Slide = MOTDImageSlideController;
using Pagination = HorizontalScrollSnapPaginationHelper;

constexpr float secondsBeforeSpinner = 2;

bool hasButton(const MOTDMessageItem& motd) {
    const auto& season = currentUser()->rewardSeason->activeEntry;
    // The one special link loses its button only when there is an active season whose pass is
    // bought; without an active season the button stays.
    return !motd.link.empty() && !(motd.link == "store/krell_pass/no_button" && season && season->boughtSeasonPass);
}

// When it fails they come again.
void markSeen(const std::vector<std::string>& ids) {
    auto* const messaging = ServiceLocator::safeGetService<MessagingServiceApi>();
    if (messaging && !ids.empty()) messaging->updateMessagingState(ids).done();
}

}  // namespace

// ---- a slide ----

void MOTDImageSlideController::describe(TypeDescription<MOTDImageSlideController>& type) {
    type.name("MOTDImageSlideController")
        .base<Component>()
        .field("webImage", &Slide::webImage, required)
        .field("headerText", &Slide::headerText)
        .field("slideText", &Slide::slideText)
        .field("timerContainer", &Slide::timerContainer, required)
        .field("timerText", &Slide::timerText, required)
        .field("button", &Slide::button, required)
        .field("buttonText", &Slide::buttonText, required)
        .field("loadingSpinner", &Slide::loadingSpinner, required)
        .operation("handleButtonClick", &Slide::handleButtonClick);
}

void MOTDImageSlideController::setData(std::shared_ptr<MOTDMessageItem> motd) {
    // Kept first, since updateTimeRemaining reads it.
    motdData = motd;
    showOrHide(headerText, motd->localizedHeader());
    showOrHide(slideText, motd->localizedBody());
    button->setActive(hasButton(*motd));
    const std::string words = motd->localizedModalButtonText();
    buttonText->setText(words.empty() ? localized("common.button-continue") : words);

    // updateTimeRemaining dereferences purgeTime unchecked, so it may run only when this condition
    // holds.
    timerContainer->setActive(motd->purgeTime && motd->showPurgeTime);
    if (timerContainer->isActiveSelf()) {
        // Called directly too, so that the text is right before the first ping.
        updateTimeRemaining();
        EventHub::instance()->subscribe<PeriodicPingEvent>(*this, [this](const auto&) { updateTimeRemaining(); });
    }
    // The empty handler takes up a failed download, so the spinner isn't handed the error.
    loadingSpinner->setData(webImage->setImageUrl(motd->imageURL).fail(*this, [] {}), secondsBeforeSpinner);
}

void MOTDImageSlideController::updateTimeRemaining() {
    const std::string left = TimeUtilFormatter::timeRemainingFormat(*motdData->purgeTime - TimeUtil::now());
    timerText->setText(localized("common.timeRemaining-formatted", {{"timeRemaining", left}}));
}

// ---- pages ----

void HorizontalScrollSnapPaginationHelper::describe(TypeDescription<HorizontalScrollSnapPaginationHelper>& type) {
    type.name("HorizontalScrollSnapPaginationHelper")
        .base<Component>()
        .field("paginationTemplate", &Pagination::paginationTemplate)
        .operation("scrollToNextScreen", &Pagination::scrollToNextScreen)
        .operation("scrollToPreviousScreen", &Pagination::scrollToPreviousScreen);
}

PageSnapper& HorizontalScrollSnapPaginationHelper::snapper() const { return *getComponent<PageSnapper>(); }

void HorizontalScrollSnapPaginationHelper::addChild(Object& child) {
    snapper().addPage(child);
    // Counted after the page is added: the first child gives 1, so its toggle is on and scrolling
    // is off; the second gives 2, so its toggle is off and scrolling is on.
    const bool isFirst = snapper().pageCount() == 1;
    instantiate(paginationTemplate, &snapper().pagination->object())->getComponent<Toggle>()->setIsOn(isFirst);
    getComponent<ScrollView>()->setEnabled(!isFirst);
}

void HorizontalScrollSnapPaginationHelper::turn(int by) {
    const int count = snapper().pageCount();
    // Adding count keeps the remainder from being negative. Of 3 pages, 0 by -1 gives 2 % 3 = 2,
    // and 2 by 1 gives 6 % 3 = 0. There must be at least one page.
    snapper().goToPage((snapper().currentPage() + by + count) % count);
}

// ---- the modal ----

void MOTDModalController::describe(TypeDescription<MOTDModalController>& type) {
    type.name("MOTDModalController")
        .base<UIScreen>()
        .field("motdSlideItemTemplate", &Modal::motdSlideItemTemplate)
        .field("horizontalScrollSnapHelper", &Modal::horizontalScrollSnapHelper, required)
        .field("navButtonsContainer", &Modal::navButtonsContainer, required);
}

void MOTDModalController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    if (const LoadData* const given = data.as<LoadData>()) motds = given->motds;
    // afterLoad goes straight to slide 0, so an empty list must stop here.
    if (motds.empty()) throw NonFatalException("No valid motd slides to keep. so bailing");
    std::vector<std::string> seenAtOnce;
    for (int index = 0; index < std::ssize(motds); ++index) {
        // These count as seen even if the player never turns to them; the others wait until their
        // slide has been reached.
        if (!motds[index]->mustView) seenAtOnce.push_back(motds[index]->id);
        addItemToSlider(index);
    }
    markSeen(seenAtOnce);
    // Moves data away, so it must be read before this.
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void MOTDModalController::addItemToSlider(int index) {
    Slide& slide = *instantiate(motdSlideItemTemplate, &object())->getComponent<Slide>();
    horizontalScrollSnapHelper->addChild(slide.object());
    // Slides are added in the order of motds, so one index serves for both page and message.
    slide.onMotdAction.add(*this, [this, index] { handleMOTDAction(index); });
    slide.setData(motds[index]);
}

void MOTDModalController::afterLoad() {
    UIScreen::afterLoad();
    // Must come before handleOnItemSnapped, whose report measures from it.
    loadedAt = gameClock().unscaledTime();
    navButtonsContainer->setActive(motds.size() > 1);
    // No turn leads to the first slide, so it is handled by hand.
    handleOnItemSnapped(0);
}

void MOTDModalController::didShow() {
    UIScreen::didShow();
    // Set anew, so that the time spent on showing the popup isn't taken from the first slide.
    nextAutoTime = gameClock().unscaledTime() + secondsASlide;
    PageSnapper& snapper = horizontalScrollSnapHelper->snapper();
    // With no time set, onFrame can't start another turn during this one; the end of the turn sets
    // it again.
    snapper.onChangeStart.add(whileLoaded(), [this] { nextAutoTime.reset(); });
    snapper.onChangeEnd.add(whileLoaded(), [this](int index) { handleOnItemSnapped(index); });
}

void MOTDModalController::onFrame() {
    if (!doneShowing() || motds.size() < 2 || !nextAutoTime || gameClock().unscaledTime() <= *nextAutoTime) return;
    // Set before the turn, because handleOnItemSnapped reads it to tell "auto" from "swipe".
    wasAutomaticAction = true;
    horizontalScrollSnapHelper->scrollToNextScreen();
}

void MOTDModalController::handleOnItemSnapped(int index) {
    nextAutoTime = gameClock().unscaledTime() + secondsASlide;
    currentIndex = index;
    const MOTDMessageItem& motd = *motds.at(index);
    // Slides come round again, so an id is added only once.
    if (motd.mustView && !holds(viewedSlideIds, motd.id)) viewedSlideIds.push_back(motd.id);
    // The flag is cleared as it is read, so the next turn counts as a swipe unless onFrame sets it
    // again.
    sendMOTDAnalyticsData(index, std::exchange(wasAutomaticAction, false) ? "auto" : "swipe");
}

void MOTDModalController::handleMOTDAction(int index) {
    sendMOTDAnalyticsData(index, "select");
    // Set before the link loads, so that closing the popup afterwards doesn't report "dismiss" as
    // well.
    hasBeenSelected = true;
    // If the link fails, the popup stays open.
    FlowManager::instance()->loadHyperlink(motds[index]->link).done(*this, [this] { dismiss(); }, [] {});
}

void MOTDModalController::beginUnload(ViewPromise unloadPromise) {
    // The list may be empty here, and then there is no message to report.
    if (!hasBeenSelected && !motds.empty()) sendMOTDAnalyticsData(currentIndex, "dismiss");
    markSeen(viewedSlideIds);
    UIScreen::beginUnload(unloadPromise);
}

void MOTDModalController::sendMOTDAnalyticsData(int index, const char* action) const {
    // The time runs from the loading of the popup, not from the slide's turn: loaded at 10, a
    // report at 16 says 6 on whichever slide.
    reportMessage(*motds[index], "motd", action,
                  {{"slot", index}, {"DISPLAY_TIME", gameClock().unscaledTime() - loadedAt}});
}
