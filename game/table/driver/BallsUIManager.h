// Pictures and colours of the balls for the panels around the table.
#pragma once
#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

struct Sprite;

class BallsUIManager : public Component {
public:
    static void describe(TypeDescription<BallsUIManager>& type);

    std::shared_ptr<Sprite> defaultBall, solidsBall, stripesBall;
    Color defaultColor;
    std::vector<std::shared_ptr<Sprite>> balls;  // from ball 1 on, as are the colours
    std::vector<Color> ballsColors;
};
