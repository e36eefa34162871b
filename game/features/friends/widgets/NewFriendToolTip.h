// On the main menu: tells of new friends and requests, once for each state of them.
#pragma once
#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Text;

class NewFriendToolTip : public Component {
public:
    static void describe(TypeDescription<NewFriendToolTip>& type);
    static constexpr float DISPLAY_TIME = 8;

    void processAndDisplayTooltipIfRequired();

protected:
    void onWake() override;

private:
    void hide();

    Ref<Text> newFriendsTitle;
    Event<> onShow, onHide;
    Tween dismissToolTipTween;
};
