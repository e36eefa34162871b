/*
 * Runs the ticker of unseen alerts. Each published list is kept whole, and filter picks from it
 * the alerts whose ids aren't in the client settings; a changed choice restarts the ticker, and an
 * empty one hides the banner. Both closing and tapping end in onClose, which writes the alerts
 * into the settings and hides the banner.
 */
#include "game/features/news/widgets/AlertToasterController.h"

#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/news/api/MessagingServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/lists/Marquee.h"

void AlertToasterController::describe(TypeDescription<AlertToasterController>& type) {
    using C = AlertToasterController;
    type.name("AlertToasterController")
        .base<UIView>()
        .field("marquee", &C::marquee, required)
        .field("onSHOW_ALERT", &C::onSHOW_ALERT)
        .field("onHIDE_ALERT", &C::onHIDE_ALERT)
        .operation("onClose", &C::onClose)
        .operation("onClicked", &C::onClicked);
}

void AlertToasterController::afterLoad() {
    UIView::afterLoad();
    subscribe<MessagingUpdatedEvent>([this](const MessagingUpdatedEvent& event) {
        expandedMessages = event.messages;
        filter();
    });
}

void AlertToasterController::filter() {
    auto alerts = expandedMessages;
    std::erase_if(alerts, [](const std::shared_ptr<MessageItem>& message) {
        return !message->as<AlertMessageItem>() || currentClientSettings().alertsSeen.contains(message->id);
    });
    // Compares the old choice with the new, so a republished but equal list doesn't restart the
    // ticker. The pointers are compared, not the texts, so a message that was sent anew counts as
    // changed.
    if (std::exchange(filteredMessages, alerts) != alerts) runTicker();
    setAlertActive(!filteredMessages.empty());
}

void AlertToasterController::runTicker() {
    std::vector<MarqueTextData> lines;
    for (const auto& message : filteredMessages) lines.emplace_back(message->localizedDescription());
    marquee->setMessages(std::move(lines));
    marquee->play(true);
    // A single line that fits has no need to move.
    if (filteredMessages.size() == 1 && marquee->fits()) marquee->stop();
}

// Raises an event only when the state really changes, so repeated calls with the same value do
// nothing.
void AlertToasterController::setAlertActive(bool isActive) {
    if (std::exchange(isAlertActive, isActive) != isActive) (isActive ? onSHOW_ALERT : onHIDE_ALERT).raise();
}

// Each is remembered until its own end; one without an end comes again.
void AlertToasterController::onClose() {
    auto& seen = editableClientSettings().alertsSeen;
    // Goes through a copy, because entries are erased from the original on the way.
    for (const auto& [id, end] : OrderedMap(seen))
        if (end < TimeUtil::now()) seen.erase(id);
    for (const auto& message : filteredMessages)
        if (message->purgeTime) seen.set(message->id, *message->purgeTime);
    saveClientSettings();
    postAnalytics(AnalyticsName::ENTER_MENU, {{AnalyticsKey::WHAT, "alert-banner"}});
    filter();
    // An alert without an end wasn't remembered, so filter has just let it through again and kept
    // the banner active. This hides it all the same, until the next published list.
    setAlertActive(false);
}

void AlertToasterController::onClicked() {
    if (!isAlertActive) return;
    // Holds the alert itself, since onClose below may change the filtered list before the popup is
    // answered.
    const std::shared_ptr<MessageItem> alert = filteredMessages.at(marquee->getCurrentMessageIndex());
    GenericModalData popup{alert->localizedHeader(), alert->localizedBody(), true,
                           GenericModalData::EntryMood::Neutral};
    // The button needs both a link and words for it; otherwise the popup can only be closed, and
    // no link is loaded.
    if (!alert->link.empty() && !alert->localizedModalButtonText().empty())
        popup.addButton("yes", alert->localizedModalButtonText());
    UIManager::instance()->openGenericPopup(popup).done(*this, [alert](const std::optional<std::string>& answer) {
        if (answer) FlowManager::instance()->loadHyperlink(alert->link).done();
    });
    // Doesn't wait for the popup's answer. It takes in the whole ticker, so a tap on one alert of
    // three puts the other two away as well.
    onClose();
}
