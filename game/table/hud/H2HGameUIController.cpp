/*
 * Shows the banner about the host of the current match, and publishes the start and end of a
 * pocket call on the event bus. The banner needs the host's profile, so it appears only after an
 * asynchronous lookup, with words chosen by tour type and by whether the local user is the host.
 * The pocket calls keep no state here: each operation publishes one event, which the chat screen,
 * for one, listens to.
 */
#include "game/table/hud/H2HGameUIController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NameUtil.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"

namespace {

void announce(PocketCallUIEvent event) {
    if (auto* const bus = EventBusRef::instance()) bus->eventBus().publish(event);
}

std::string wordsOnHost(const H2HMatchSession& session, const std::string& hostName) {
    const bool isFastBreak = session.h2hConfig->tourType == TourType::fastbreak;
    if (session.matchInfo->hostPlayerId == session.localUserId)
        return localized(isFastBreak ? "fastbreak.your-table" : "leagues.your-turn-first");
    // The name is cut to 14 before it is escaped; the other way round, the cut could fall inside
    // an escape sequence.
    return localized(isFastBreak ? "fastbreak.opponents-table" : "leagues.opponent-turn-first",
                     {{"opponentName", Text::escape(NameUtil::trimToLength(hostName, 14))}});
}

}  // namespace

void H2HGameUIController::describe(TypeDescription<H2HGameUIController>& type) {
    type.name("H2HGameUIController")
        .base<Component>()
        .field("playingOnTableUiWidget", &H2HGameUIController::playingOnTableUiWidget, required)
        .operation("showTableHost", &H2HGameUIController::showTableHost)
        .operation("onEnterPocketCallState", &H2HGameUIController::onEnterPocketCallState)
        .operation("onExitPocketCallState", &H2HGameUIController::onExitPocketCallState);
}

Task<> H2HGameUIController::fetchTableHost() {
    const auto session = service<H2HServiceApi>().getCurrentMatchSession();
    const auto host = co_await UserInfoManager::instance()->getSocialUserInfoData(session->matchInfo->hostPlayerId);
    // The lookup may outlast this component or the match, so both are checked before the widget is
    // touched. Without a profile the banner stays as it was.
    if (!isAlive() || !host || session->matchOver()) co_return;
    playingOnTableUiWidget->object().setActive(true);
    playingOnTableUiWidget->setData(wordsOnHost(*session, host->name), *host);
}

void H2HGameUIController::onEnterPocketCallState() { announce({true}); }
void H2HGameUIController::onExitPocketCallState() { announce({false}); }
