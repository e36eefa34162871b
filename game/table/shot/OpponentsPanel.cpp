/*
 * Mirrors a panel between two players: opening or closing it here sends a flag, and a received
 * flag opens or closes it here. While showsOpponent is set, player() yields the second player and
 * each frame shows the cue again. Hiding ends that state, so player() falls back to the button's
 * own answer.
 */
#include "game/table/shot/OpponentsPanel.h"

#include "engine/types/TypeDescription.h"
#include "game/table/driver/ITavrixSyncH2HDriver.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/rules/RuzuDuzuPlayer.h"

template<class Button>
std::shared_ptr<RuzuDuzuPlayer> OpponentsPanel<Button>::player() const {
    const auto& players = RuzuDuzuPlayer::players();
    return showsOpponent && players.size() > 1 ? players[1] : Button::player();
}

template<class Button>
void OpponentsPanel<Button>::onShow() {
    Button::onShow();
    tellOpponent(true);
}

template<class Button>
void OpponentsPanel<Button>::onHide() {
    // Read before the base hides the panel, so hiding a closed one sends nothing.
    const bool wasOpen = Button::IsShowing();
    Button::onHide();
    if (wasOpen) tellOpponent(false);
    showsOpponent = false;  // also when his turn ended before he closed it
}

template<class Button>
void OpponentsPanel<Button>::tellOpponent(bool isOpen) const {
    auto* const driver = PoolEngineManager::tavGameModeDriver<ITavrixSyncH2HDriver>();
    if (!driver || Button::isControlledByOpponent()) return;
    SpinModalData news;
    news.*flag = isOpen;
    driver->sendSpinModalInfo(news);
}

template<class Button>
void OpponentsPanel<Button>::setSpinOrAngleData(const SpinModalData& data) {
    // An unset flag means the message concerns another panel; false is a real value and means
    // closed.
    if (!(data.*flag)) return;
    if (*(data.*flag)) {
        // Set before onShow(), so player() already gives the opponent while the panel opens.
        showsOpponent = true;
        if (!Button::IsShowing()) onShow();
        return;
    }
    // A panel opened by this player stays open.
    if (showsOpponent) onHide();
    if (const auto* const cue = Button::cue()) Button::showCue(*cue, true);
}

template<class Button>
void OpponentsPanel<Button>::onFrame() {
    const auto* const cue = showsOpponent ? Button::cue() : nullptr;
    if (cue) Button::showCue(*cue, true);
}

// The template bodies live in this file, so another Button type needs its own line here to link.
template class OpponentsPanel<SpinButtonController>;
template class OpponentsPanel<AngleButtonController>;

void H2HSpinButtonController::describe(TypeDescription<H2HSpinButtonController>& type) {
    type.name("H2HSpinButtonController").base<SpinButtonController>();
}
void H2HAngleButtonController::describe(TypeDescription<H2HAngleButtonController>& type) {
    type.name("H2HAngleButtonController").base<AngleButtonController>();
}
