// A panel with a slot for each ball that a player of 8-ball has left.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

class BallsUIManager;
class Image;
class RuzuDuzuPlayer;

class PlayerUI : public Component {
public:
    static void describe(TypeDescription<PlayerUI>& type);
    void SetActiveBallsIds(const RuzuDuzuPlayer& player);

private:
    bool playsSolids() const;

    bool isMainPlayer = true;
    Ref<BallsUIManager> ballsUIManager;
    std::vector<Ref<Image>> ballsImage;  // each with a text, and a picture named "Color", below it
};
