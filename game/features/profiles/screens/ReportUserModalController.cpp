/*
 * Gathers what a player wants to report about another and sends it as one request. The toggles
 * feed selectedReportAreas through their listeners, and that list together with the
 * acknowledgement decides whether the button can be pressed. Submitting joins the list, the typed
 * text and, where it applies, the chat line; success closes the screen, while a refusal is shown
 * and leaves it open.
 */
#include "game/features/profiles/screens/ReportUserModalController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/InputField.h"
#include "engine/canvas/Toggle.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/friends/api/FlaggedContentServiceApi.h"
#include "game/online/models/RecordHelpers.h"
#include "game/ui/framework/Dialogs.h"

namespace {

using Report = ReportUserModalController;

// What toJson gets for a reported chat line. reportContext fills it by position, so the order of
// the members matters.
struct ReportUserContext {
    std::string message;
    std::optional<Instant> timestamp;
    std::int64_t id = 0;

    static void describe(TypeDescription<ReportUserContext>& type) {
        type.field("message", &ReportUserContext::message)
            .field("timestamp", &ReportUserContext::timestamp)
            .field("id", &ReportUserContext::id);
    }
};

}  // namespace

void ReportUserModalController::describe(TypeDescription<ReportUserModalController>& type) {
    type.name("ReportUserModalController")
        .base<UIScreen>()
        .field("areaToggles", &Report::areaToggles)
        .field("acknowledgementToggle", &Report::acknowledgementToggle, required)
        .field("inputField", &Report::inputField, required)
        .field("submitButton", &Report::submitButton, required)
        .operation("onSubmit", &Report::onSubmit);
}

void ReportUserModalController::afterLoad() {
    UIScreen::afterLoad();
    // The listeners must be there before the defaults are ticked below: selectedReportAreas is
    // filled only by the handler, not from the load data.
    for (const auto& [area, toggle] : areaToggles)
        toggle->onValueChanged.add(whileLoaded(), [this, area](bool isOn) { onHandleSelectedReportArea(area, isOn); });
    acknowledgementToggle->onValueChanged.add(whileLoaded(), [this](bool) { updateSubmitButtonInteractability(); });
    for (const ReportedArea area : loadData<LoadData>().defaultSelectedReportedAreas)
        areaToggles.at(area)->setIsOn(true);
    updateSubmitButtonInteractability();
}

void ReportUserModalController::onHandleSelectedReportArea(ReportedArea reportedArea, bool selected) {
    // Keeps an area in the list at most once, even if it is reported as on twice. Unticking and
    // ticking again moves it to the end: A, B becomes B, A.
    if (!selected)
        std::erase(selectedReportAreas, reportedArea);
    else if (!holds(selectedReportAreas, reportedArea))
        selectedReportAreas.push_back(reportedArea);
    updateSubmitButtonInteractability();
}

void ReportUserModalController::updateSubmitButtonInteractability() {
    submitButton->setInteractable(!selectedReportAreas.empty() && acknowledgementToggle->isOn());
}

std::optional<std::string> ReportUserModalController::reportContext() const {
    const auto& line = loadData<LoadData>().chatData;
    // The chat line goes along only while CHAT is ticked; a report on the name alone leaves it out
    // even if the modal was opened from a line.
    if (!line || !holds(selectedReportAreas, ReportedArea::CHAT)) return {};
    return toJson(ReportUserContext{line->message, line->timestamp, line->id});
}

Task<> ReportUserModalController::submit() {
    try {
        // Held for the try block only, so input is free again before the problem or the toast is
        // shown.
        const InputLock lock = lockInput("REPORT_USER_LOCK");
        const AddFlaggedContentResult answer = co_await service<FlaggedContentServiceApi>().reportUserContent(
            loadData<LoadData>().flaggedUserId, selectedReportAreas, inputField->text(), reportContext());
        // Turns a refusal in the answer into an exception, so that it ends in the same dialog as a
        // failed call.
        if (!answer.success) throw Exception(answer.exception ? answer.exception->errorCode : "The report was refused");
    } catch (const Exception& refusal) {
        co_return showProblem(refusal).done();
    }
    showToast("report.sent");
    // The screen may have gone during the wait; the toast still comes, but there is nothing left
    // to dismiss.
    if (isAlive()) dismiss();
}
