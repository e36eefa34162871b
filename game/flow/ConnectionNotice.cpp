/*
 * Shows a banner once the connection has been gone for a while. Events only start or cancel the
 * delay that sets isDue, and onFrame weighs that against the layers on the screen.
 */
#include "game/flow/ConnectionNotice.h"

#include "engine/app/Application.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/h2h/api/TimeToReturn.h"
#include "game/online/net/ConnectionEvents.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/widgets/Hints.h"

void ConnectionNotice::describe(TypeDescription<ConnectionNotice>& type) {
    type.name("ConnectionNotice").base<Component>().field("banner", &ConnectionNotice::banner, required);
}

void ConnectionNotice::onFirstFrame() {
    if (!EventHub::instance()) return;  // the table by itself has no server
    EventHub::instance()->subscribe<ConnectionStatusEvent>(
        *this, [this](const ConnectionStatusEvent& event) { follow(event.connected); });
}

void ConnectionNotice::follow(bool connected) {
    isDue = false;
    delay.kill();
    // Only a change from connected to lost starts the delay. As wasConnected begins as false, a
    // game that has never been connected shows nothing.
    if (std::exchange(wasConnected, connected) && !connected && !application().isPaused())
        delay = delayedCall(*this, secondsBeforeNotice, [this] { isDue = true; });
}

void ConnectionNotice::onFrame() {
    const auto shows = [](LayerType type) { return layerOf(type).getCurrentView() != nullptr; };
    const bool isNeeded =
        isDue && !shows(LayerType::FatalMessage) && (!shows(LayerType::Gameplay) || shows(LayerType::Popups));
    // Set anew in every frame while needed, because the text carries a time that runs.
    if (isNeeded) banner->setData(withTimeToReturn(localized("gameplay.waiting-for-server")));
    // The exchange gives the last state, so show and hide are called only on a change.
    if (std::exchange(isShown, isNeeded) != isNeeded) isNeeded ? banner->show() : banner->hide();
}
