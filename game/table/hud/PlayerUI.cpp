/*
 * Fills a row of slots with the balls that a player has left, and blanks the slots beyond them.
 * The ids come from the player that is passed in, but solids or stripes is asked of the one that
 * isMainPlayer selects, so both have to be the same player.
 */
#include "game/table/hud/PlayerUI.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/table/driver/BallsUIManager.h"
#include "game/table/rules/eightball/AightRuzuDuzuPlayer.h"

namespace {
constexpr int blackBall = 8;
}

void PlayerUI::describe(TypeDescription<PlayerUI>& type) {
    type.name("PlayerUI")
        .base<Component>()
        .field("isMainPlayer", &PlayerUI::isMainPlayer)
        .field("ballsUIManager", &PlayerUI::ballsUIManager, required)
        .field("ballsImage", &PlayerUI::ballsImage);
}

bool PlayerUI::playsSolids() const {
    const auto player = isMainPlayer ? AightRuzuDuzuPlayer::mainPlayer() : AightRuzuDuzuPlayer::otherPlayer();
    return player && player->isSolids();
}

void PlayerUI::SetActiveBallsIds(const RuzuDuzuPlayer& player) {
    const std::optional<std::vector<int>> ids = player.GetActiveBallsIds();
    // Without a list the slots keep what they show, whereas an empty list blanks them all.
    if (!ids) return;
    const BallsUIManager& looks = *ballsUIManager;
    for (std::size_t slot = 0; slot < ballsImage.size(); ++slot) {
        Image& image = *ballsImage[slot];
        // With the ids {3, 8}, slot 0 shows 3, slot 1 shows 8 and the later slots get 0, which
        // means no ball. Ball 3 takes the colour at index 2.
        const int ball = slot < ids->size() ? (*ids)[slot] : 0;
        Color color = ball ? looks.ballsColors.at(ball - 1) : looks.defaultColor;
        color.a = 1;
        image.setSprite(!ball                                ? looks.defaultBall
                        : playsSolids() || ball == blackBall ? looks.solidsBall
                                                             : looks.stripesBall);
        image.getComponentInChildren<Text>()->setText(ball ? std::to_string(ball) : "");
        image.object().findChild("Color")->getComponent<Image>()->setColor(color);
    }
}
