/*
 * Fills a row of pips with the balls a player has to pot and marks whose turn it is.
 * setActiveBallsIds rebuilds the row from nothing at each call: ballsOf gives the full set in a
 * fixed order, and the player's list of active balls decides which of them appear as potted.
 */
#include "game/table/modes/HotSeatPlayerPanel.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Theme.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/table/driver/BallsUIManager.h"
#include "game/table/driver/PoolEngineManager.h"
#include "game/table/modes/BallPip.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"
#include "game/table/rules/RuzuDuzuGameManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

void HotSeatPlayerPanel::describe(TypeDescription<HotSeatPlayerPanel>& type) {
    type.name("HotSeatPlayerPanel")
        .base<Component>()
        .field("nameText", &HotSeatPlayerPanel::nameText)
        .field("group", &HotSeatPlayerPanel::group)
        .field("turnMark", &HotSeatPlayerPanel::turnMark)
        .field("balls", &HotSeatPlayerPanel::balls)
        .field("pips", &HotSeatPlayerPanel::pips);
}

void HotSeatPlayerPanel::setName(const std::string& name) { nameText->setLiteralText(name); }

void HotSeatPlayerPanel::setTurn(bool hasTurn) {
    // Tested before the mark is switched below, so the panel jumps when the turn arrives and not
    // when it is merely confirmed.
    if (hasTurn && !turnMark->isActiveSelf()) punchScale(transform(), Vec3::one() * 0.05f, theme().slow);
    group->alpha = hasTurn ? 1 : 0.62f;
    turnMark->setActive(hasTurn);
}

void HotSeatPlayerPanel::clear() {
    for (const Ref<BallPip>& pip : pips) pip->object().setActive(false);
    balls->setActive(false);
}

// All balls that the player had to begin with keep their places, so that a glance shows how many are down.
static std::vector<int> ballsOf(const RuzuDuzuPlayer& player) {
    const auto* const eightBallPlayer = dynamic_cast<const AightRuzuDuzuPlayer*>(&player);
    // Any player who isn't an eight-ball player gets the nine balls of 9-ball.
    if (!eightBallPlayer) return {1, 2, 3, 4, 5, 6, 7, 8, 9};
    // An empty list leaves the whole row hidden, as setActiveBallsIds shows it with the first pip.
    if (!eightBallPlayer->hasTypeAssigned()) return {};
    if (eightBallPlayer->isBlack) return {RuzuDuzuGameLogic::blackBallId};
    const std::set<int> group =
        eightBallPlayer->isStripes() ? RuzuDuzuGameLogic::getStripeBallIds() : RuzuDuzuGameLogic::getSolidBallIds();
    // A set iterates in ascending order, which gives a ball the same place every time.
    return {group.begin(), group.end()};
}

void HotSeatPlayerPanel::setActiveBallsIds(const std::shared_ptr<RuzuDuzuPlayer>& player) {
    clear();
    const std::vector<Color>& colors = RuzuDuzuGameManager::instance()->poolEngineManager->ballsUIManager->ballsColors;
    // Without a list of active balls, all pips show as potted.
    const std::vector<int> left = player->GetActiveBallsIds().value_or(std::vector<int>());
    std::size_t place = 0;
    for (const int id : ballsOf(*player)) {
        // Pips are filled from the front whatever the ids are. In 9-ball with 1 and 4 left, places
        // 0 and 3 show balls and the other seven show potted ones.
        BallPip& pip = *pips.at(place++);
        pip.object().setActive(true);
        balls->setActive(true);
        if (std::ranges::find(left, id) == left.end())
            pip.showPotted();
        else
            pip.show(id, colors.at(static_cast<std::size_t>(id - 1)));
    }
}
