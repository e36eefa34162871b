// One line of advice at the start of the player's turn. Each tip knows when it is due, and when it is over for good.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/motion/Tween.h"
#include "game/features/tutorial/aids/TableAid.h"

class Animator;
class Text;

class TipsBarController : public TableAid {
public:
    static void describe(TypeDescription<TipsBarController>& type);
    class Tip;

private:
    void begin(RuzuDuzuGameManager& game) override;
    void onOwnTurn() override;
    void showTip(Tip& tip);

    Ref<Animator> animator;
    Ref<Text> body;
    int autoDismissTipInSeconds = 15;
    std::string aimingChallengeId = "sp-1-1-4";  // the challenge in which aiming by a tap is taught
    std::vector<std::shared_ptr<Tip>> tips;
    Tween dismissal;
};
