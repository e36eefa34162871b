/*
 * Holds a password modal and a test bench for UI layers. The modal settles the promise it was
 * opened with once it has hidden. The bench steps through numbered tests that load sample screens
 * into a top and a bottom layer, and writes each outcome to the log beside that layer. The sample
 * screen delays or fails its own loading as its load data says, and changes its background on the
 * way.
 */
#include "game/features/settings/developer/DeveloperScreens.h"

#include "engine/canvas/InputField.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/device/Device.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/features/settings/api/TemplatePaths.h"
#include "game/ui/framework/views/UILayer.h"

namespace {

using Lock = DebugPasswordModalController;
using Tests = UIUnitTestController;
using Sample = UIUnitTestScreenController;

// The exception leaves through the task, so the promise made from it in beginLoad is rejected
// after the given time.
Task<> failAfter(float time, CancellationToken life) {
    co_await seconds(time, TimeKind::unscaled, life);
    throw NonFatalException("Test Load Failure");
}

}  // namespace

void DebugPasswordModalController::describe(TypeDescription<DebugPasswordModalController>& type) {
    type.name("DebugPasswordModalController").base<UIScreen>().field("passwordField", &Lock::passwordField, required);
}

void DebugPasswordModalController::didHide() {
    UIScreen::didHide();
    // Opened without a promise, the modal has nobody to answer.
    const auto* const unlocked = optionalLoadData<Promise<>>();
    if (!unlocked) return;
    const Settings& settings = device().settings;
    // An empty debugPassword setting unlocks nothing, even when the field is empty too. Closing
    // the modal without typing ends in the rejection as well.
    if (settings.developer && !settings.debugPassword.empty() && passwordField->text() == settings.debugPassword)
        unlocked->resolve();
    else
        unlocked->reject(std::make_exception_ptr(Exception("INVALID PASSWORD")));
}

// ---- the tests of layers ----

void Tests::Side::describe(TypeDescription<Side>& type) { type.field("layer", &Side::layer).field("log", &Side::log); }

void UIUnitTestController::describe(TypeDescription<UIUnitTestController>& type) {
    type.name("UIUnitTestController")
        .base<UIScreen>()
        .field("top", &Tests::top)
        .field("bottom", &Tests::bottom)
        .operation("onNextTest", &Tests::onNextTest)
        .operation("showCurrentViews", &Tests::showCurrentViews);
}

void UIUnitTestController::afterLoad() {
    UIScreen::afterLoad();
    // The increment in onNextTest turns -1 into 0, the case that only clears the logs; the first
    // tap then runs test 1.
    currentTest = -1;
    onNextTest();
}

void UIUnitTestController::onNextTest() {
    using namespace TemplatePaths;
    // Returns the promise after report has attached its handlers, so that a test can add its own,
    // as test 2 does.
    const auto load = [this](const Side& side, const char* path, Sample::LoadData data) {
        const ViewPromise loaded = side.layer->addView(path, std::move(data));
        report(side, loaded);
        return loaded;
    };
    // The list holds copies of both sides, but their references still lead to the same layers and
    // texts.
    for (const Side& side : {top, bottom}) side.log->setText("");
    switch (++currentTest) {
        case 0:
            return;
        case 1:
            load(top, UIUnitTestScreen, {.loadTime = 2, .message = "Top Test Screen 2"});
            load(bottom, UIUnitTestScreen, {.message = "Bottom Test Screen 2"});
            return;
        case 2:
            // Fails after one second, and the handler then loads a replacement into the same
            // layer. That one goes straight to addView, so its outcome isn't logged.
            load(top, UIUnitTestScreenAlt, {.failTime = 1, .message = "Top Test Screen 3 Success"})
                .fail(*this,
                      [=, this] {
                          top.layer
                              ->addView(UIUnitTestScreenAlt, Sample::LoadData{.message = "Top Test Screen 3 Fallback"})
                              .done();
                      })
                .done();
            load(bottom, UIUnitTestScreenAlt, {.message = "Bottom Test Screen 3"});
            return;
        case 3:
            load(top, UIUnitTestScreen, {.message = "Top Test Screen 4"});
            load(bottom, UIUnitTestScreen, {.message = "Bottom Test Screen 4"});
            return;
        case 4:
        // Tests 4 and 5 go back on both layers, test 6 on the top one only. From 7 on, each tap
        // reports that no test is set up.
        case 5:
            goBack(bottom);
            [[fallthrough]];
        case 6:
            return goBack(top);
        default:
            for (const Side& side : {top, bottom}) side.log->setText(formatText("No Test Setup For {0}", currentTest));
    }
}

void UIUnitTestController::report(const Side& side, const ViewPromise& load) {
    const std::string name = side.layer->object().name;
    // The handlers run later and capture the side by value, so they don't depend on the caller's
    // reference, which may be to a loop's copy.
    load.done(
        *side.log, [=] { side.log->setText(name + " View Loaded Successfully"); },
        [=](std::exception_ptr failure) {
            side.log->setText("<color=#FF0000>" + name + " View Failed: " + describeFailure(failure) + "</color>");
        });
}

void UIUnitTestController::goBack(const Side& side) {
    side.layer->goBack().done(
        *side.log, [=](const Ref<UIView>& view) { side.log->setText(view->object().name + " Loaded!"); },
        [=](std::exception_ptr failure) { side.log->setText(describeFailure(failure)); });
}

void UIUnitTestController::showCurrentViews() {
    for (const Side& side : {top, bottom}) {
        const UIView* const view = side.layer->getCurrentView();
        side.log->setText(view ? view->object().name : "No View Loaded");
    }
}

void UIUnitTestScreenController::describe(TypeDescription<UIUnitTestScreenController>& type) {
    type.name("UIUnitTestScreenController")
        .base<UIScreen>()
        .field("background", &Sample::background, required)
        .field("messageField", &Sample::messageField, required)
        .field("loadingColor", &Sample::loadingColor)
        .field("readyColor", &Sample::readyColor)
        .field("unloadingColor", &Sample::unloadingColor);
}

void UIUnitTestScreenController::beginLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    // Without load data the screen shows its object's name and neither waits nor fails.
    given = data.as<LoadData>() ? *data.as<LoadData>() : LoadData{.message = object().name};
    background->setColor(loadingColor);
    messageField->setText(given.message);
    // The waits are added before the base class begins the load. With both times set, the two run
    // side by side rather than in turn.
    if (given.loadTime > 0)
        addLoadDependency(Task<>(seconds(given.loadTime, TimeKind::unscaled, lifeToken())).toPromise());
    if (given.failTime > 0) addLoadDependency(failAfter(given.failTime, lifeToken()).toPromise());
    UIScreen::beginLoad(loadPromise, std::move(data), std::move(restoreState));
}

void UIUnitTestScreenController::afterLoad() {
    UIScreen::afterLoad();
    background->setColor(readyColor);
}

void UIUnitTestScreenController::beginUnload(ViewPromise unloadPromise) {
    background->setColor(unloadingColor);
    // The base class starts to unload only after the wait, so the unloading colour shows until
    // then. This wait takes no life token, unlike those in beginLoad.
    Task<>(seconds(given.unLoadTime, TimeKind::unscaled)).toPromise().done(*this, [=, this] {
        UIScreen::beginUnload(unloadPromise);
    });
}
