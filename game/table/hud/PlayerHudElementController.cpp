/*
 * Drives one player's plate at the table: name, picture, cue ball, chat bubble, shot timer and the
 * balls he has left. The user's id starts a lookup that fills in name and picture later, while
 * events bring the chat lines to the bubble. A timer, once set, is read again in each frame until
 * resetTimer drops it; its seconds choose the text and looks, its share of the duration the rings.
 * Ball ids are compared with the pips on show, and only the differences are applied.
 */
#include "game/table/hud/PlayerHudElementController.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/canvas/Figures.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/text/LocManager.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/table/hud/AIChatController.h"
#include "game/table/hud/BallPips.h"
#include "game/table/hud/H2HChatBubble.h"
#include "game/table/modes/GameTimer.h"
#include "game/table/rules/RuzuDuzuPlayer.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Plate = PlayerHudElementController;

constexpr int firstCountedSecond = 9;
constexpr int lateSecond = -2;  // the time is up, and his shot hasn't come

}  // namespace

void PlayerHudElementController::describe(TypeDescription<PlayerHudElementController>& type) {
    type.name("PlayerHudElementController")
        .base<Component>()
        .field("isOpponent", &Plate::isOpponent)
        .field("looks", &Plate::looks, required)
        .field("nameField", &Plate::nameField, required)
        .field("chatBubble", &Plate::chatBubble)
        .field("userProfilePic", &Plate::userProfilePic, required)
        .field("chalkImage", &Plate::chalkImage, required)
        .field("timerFills", &Plate::timerFills)
        .field("timerField", &Plate::timerField, required)
        .field("lateField", &Plate::lateField, required)
        .field("ballPips", &Plate::ballPips)
        .field("onRefreshCueBall", &Plate::onRefreshCueBall);
}

void PlayerHudElementController::onFirstFrame() {
    // Without a bubble there is nobody to show the messages, so nothing is subscribed.
    if (!chatBubble || !EventHub::instance() || !EventBusRef::instance()) return;
    EventHub::instance()->subscribe<H2HChatMessagesUpdatedEvent>(*this, [this](const auto& event) {
        if (chatBubbleEnabled) chatBubble->showNewMessageInList(event.chatMessages);
    });
    EventBusRef::instance()->eventBus().subscribe<H2HAIChatMessagesUpdatedEvent>(*this, [this](const auto& event) {
        if (chatBubbleEnabled) chatBubble->showNewMessageInList(event.chatMessage);
    });
    // What is said after the end belongs to the screen of results.
    EventHub::instance()->subscribe<H2HMatchSessionUpdatedEvent>(*this, [this](const auto& event) {
        if (event.matchSession->matchOver()) EventHub::instance()->unsubscribe(*this);
    });
}

// ---- who he is ----

Promise<> PlayerHudElementController::setUserInfo(const std::string& id) {
    userId = id;
    if (chatBubble) chatBubble->setUserId(id);
    // An empty id starts no lookup and leaves the name and picture as they are.
    return id.empty() ? Promise<>::resolved() : showUser().toPromise();
}

Task<> PlayerHudElementController::showUser() {
    // A failed lookup is logged and goes no further, so the promise of setUserInfo resolves and
    // the plate keeps the name it had.
    try {
        const auto info = co_await UserInfoManager::instance()->getSocialUserInfoData(userId);
        if (!isAlive() || !info) co_return;
        setPlayerName(info->name);
        userProfilePic->setUserAndImage(*info).done();
    } catch (const Exception& failure) {
        logInfo("No name for the player " + userId + ": " + failure.message());
    }
}

void PlayerHudElementController::setPlayerName(const std::string& text) {
    // The name is kept unescaped, because takeOver passes it to another plate's setPlayerName,
    // which escapes it again.
    name = text;
    nameField->setText(Text::escape(text));
}

void PlayerHudElementController::setCueBall(const std::string& id) {
    const std::string before = std::exchange(cueBallId, id);
    if (before == id) return;
    PoolUIUtil::loadCueBallImageSetDefaultOnFail(id, *chalkImage, false).done();
    // The first cue ball raises nothing, as there was none before; a change from one id to another
    // does, on the opponent's plate only.
    if (isOpponent && !before.empty()) onRefreshCueBall.raise();
}

void PlayerHudElementController::setTurn(bool isHisTurn) { looks->show("turn", isHisTurn); }
void PlayerHudElementController::lowerChatBubble(bool isLow) { looks->show("lowBubble", isLow); }

void PlayerHudElementController::takeOver(const Plate& other) {
    // The name is copied first, so it shows before the lookup that setUserInfo starts has
    // answered.
    setPlayerName(other.name);
    setUserInfo(other.userId).done();
    if (!other.cueBallId.empty()) setCueBall(other.cueBallId);
}

// ---- the shot clock ----

void PlayerHudElementController::setTimer(std::shared_ptr<const GameTimer> shotTimer) {
    // The timer must not be null, as updateTimer reads it at once; resetTimer is the way to stop.
    timer = std::move(shotTimer);
    updateTimer();
}

void PlayerHudElementController::resetTimer() {
    timer.reset();
    // With the last second forgotten, the next timer's first one counts as a change, even if the
    // number is the same.
    timerSeconds.reset();
    setTimerPercentage(1);
    timerField->setText("");
    looks->show("urgent", false);
    looks->show("late", false);
}

void PlayerHudElementController::onFrame() {
    if (timer) updateTimer();
}

void PlayerHudElementController::updateTimer() {
    // Time below zero is kept, since it tells how late the shot is; the lower bound keeps the cast
    // to int in range. With 7.5 of 30 seconds left, the seconds round to 8 and the elapsed share
    // is 0.75. A duration of zero counts as fully elapsed.
    const double length = std::max(timer->duration, 0.), left = std::clamp(timer->secondsLeft(), -1e6, length);
    setTimerSeconds(static_cast<int>(std::nearbyint(left)));
    setTimerPercentage(length > 0 ? static_cast<float>(1 - std::max(left, 0.) / length) : 1);
}

void PlayerHudElementController::setTimerSeconds(int seconds) {
    // Called in each frame, but texts and looks change only with the whole second. At 10 there is
    // no number, from 9 to 1 the number itself, at 0 and -1 a "0", and from -2 on the waiting
    // text.
    if (std::exchange(timerSeconds, seconds) == seconds) return;
    const bool isCounted = seconds <= firstCountedSecond, isLate = seconds <= lateSecond;
    timerField->setText(isCounted && !isLate ? std::to_string(std::max(seconds, 0)) : "");
    lateField->setText(isLate ? localized("playerhud.waiting-for-shot") : "");
    looks->show("urgent", isCounted && !isLate);
    looks->show("late", isLate);
}

// In steps that the eye can just tell apart, so that the canvas isn't built anew in every frame.
void PlayerHudElementController::setTimerPercentage(float elapsed) {
    constexpr float steps = 240;
    // Rounding up keeps a sliver until the very end: at 0.999 elapsed, 0.24 of a step becomes
    // 1/240, and only at 1 is the ring empty.
    for (const Ref<Ring>& ring : timerFills) ring->setFillAmount(std::ceil((1 - elapsed) * steps) / steps);
}

// ---- the balls that are left ----

void PlayerHudElementController::setActiveBallsIds(const std::shared_ptr<RuzuDuzuPlayer>& player) {
    setActiveBallsIds(player->GetActiveBallsIds().value_or(std::vector<int>()));
}

void PlayerHudElementController::setActiveBallsIds(const std::vector<int>& ids) {
    // A pending update holds an older list of ids and could bring back a ball that has gone since,
    // so it is dropped first.
    delayedBallPipUpdate.kill();
    // Balls that are gone vanish at once, while new ones wait. With 1, 2 and 3 on show and the ids
    // 2, 3 and 5, pip 1 hides now and 5 appears after the delay.
    std::erase_if(balls, [&](const auto& shown) {
        const bool isGone = std::ranges::find(ids, shown.first) == ids.end();
        if (isGone) shown.second->Hide();
        return isGone;
    });
    if (std::ranges::all_of(ids, [this](int id) { return balls.contains(id); })) return;
    // The first time that pips are missing they are added without the delay. The flag is cleared
    // only here, so a call with nothing to add doesn't use it up.
    if (std::exchange(firstBallPipRun, false)) return addMissingPips(ids);
    // The ids are captured by value, since the caller's list may be gone when the call runs.
    delayedBallPipUpdate = delayedCall(*this, 1, [this, ids] { addMissingPips(ids); });
}

void PlayerHudElementController::addMissingPips(const std::vector<int>& ids) {
    for (const int id : ids) {
        if (balls.contains(id)) continue;
        const auto idle = std::ranges::find_if(ballPips, [](const auto& pip) { return !pip->showsBall(); });
        // With no pip free, the rest of the ids is given up; those placed before stay.
        if (idle == ballPips.end()) return logAssertion("Did not find any free ballPip in the Ui");
        (*idle)->setBallSprite(BallPipController::spriteOfBall(id));
        (*idle)->Show();
        // Remembering the pip lets a later call find and hide it, and keeps the ball from getting
        // a second one.
        balls[id] = *idle;
    }
}
