// The banner that calls a player back to a battle which he has entered, when he is elsewhere in the menus.
#pragma once
#include "game/features/battles/api/BattleUserData.h"
#include "game/ui/framework/views/UIScreen.h"

class Text;

// Opened with his `BattleUserData::BattleEntry`. It goes by itself when the battle begins.
class BattleStartingSoonController : public UIScreen {
public:
    static void describe(TypeDescription<BattleStartingSoonController>& type);
    void afterLoad() override;

private:
    void updateCountdown();
    void enter();
    void permanentDismiss();

    Ref<Text> timeField;
};
