// The running challenge on the way into a match: the points of its stage, and the time that is left. It follows the
// player's entry by itself, and is switched off without one.
#pragma once
#include "game/features/h2hchallenge/api/H2HChallengeUserData.h"
#include "game/ui/framework/views/UIView.h"

class BasicTimerController;
class Text;

class H2HChallengeTabController : public UIView {
public:
    static void describe(TypeDescription<H2HChallengeTabController>& type);
    void afterLoad() override;
    void setData(const std::optional<H2HChallengeUserData::Entry>& entry);

private:
    void announce(const std::string& challengeId);

    Ref<BasicTimerController> timer;
    Ref<Text> quantity;
    Ref<Object> tooltip;  // if it has one, that shows once for each challenge
};
