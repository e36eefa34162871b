// The lucky shot's tile on the main menu: a shot to play, or the time until the next free one. A dot marks a run that
// the player hasn't looked at.
#pragma once
#include "game/ui/framework/views/UIView.h"

class Text;

class LuckyShotWidget : public UIView {
public:
    static void describe(TypeDescription<LuckyShotWidget>& type);
    static constexpr const char* luckyShotClientSettings = "lucky_shot";

    void afterLoad() override;
    static void markSeen();  // whichever door has led him to the table

private:
    void refresh();
    void handleOnButton();

    Ref<Text> timerText;
};
