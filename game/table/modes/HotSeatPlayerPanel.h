// A player's panel in the hot seat: the name, the balls to play, and whether it is the player's turn.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

class RuzuDuzuPlayer;

class BallPip;
class CanvasGroup;
class Text;

class HotSeatPlayerPanel : public Component {
public:
    static void describe(TypeDescription<HotSeatPlayerPanel>& type);

    void setName(const std::string& name);
    void setTurn(bool hasTurn);
    void setActiveBallsIds(const std::shared_ptr<RuzuDuzuPlayer>& player);
    void clear();  // for a new rack

private:
    Ref<Text> nameText;
    Ref<CanvasGroup> group;
    Ref<Object> turnMark, balls;
    std::vector<Ref<BallPip>> pips;
};
