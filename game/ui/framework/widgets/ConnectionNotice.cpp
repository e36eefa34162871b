/*
 * Shows a banner some time after the connection is lost. onFirstFrame subscribes to the status
 * events, each of which goes through follow; that hides the banner and may start a delayed call to
 * show. A view that begins to load on the FatalMessage layer hides it too.
 */
#include "game/ui/framework/widgets/ConnectionNotice.h"

#include "engine/app/Application.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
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
    layerOf(LayerType::FatalMessage).onViewBeginLoad.add(*this, [this](UIView&) { hide(); });
}

void ConnectionNotice::follow(bool connected) {
    hide();
    // The exchange stands first, so the new state is stored even when the rest of the test fails.
    if (std::exchange(wasConnected, connected) && !connected && !application().isPaused())
        delay = delayedCall(*this, secondsBeforeNotice, [this] { show(); });
}

void ConnectionNotice::show() {
    // Asked when the delay ends, because a view may have opened since the connection dropped.
    if (layerOf(LayerType::Gameplay).getCurrentView() || layerOf(LayerType::FatalMessage).getCurrentView()) return;
    banner->setData(localized("gameplay.waiting-for-server"));
    banner->show();
}

void ConnectionNotice::hide() {
    // Without this a call still waiting would bring the banner back later.
    delay.kill();
    banner->hide();
}
