// The cue in use, and beside it the one that the player has opened: to compare, upgrade and equip.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class CueItemController;
class TavButton;
class Text;

class CueInfoModalController : public UIScreen {
public:
    static void describe(TypeDescription<CueInfoModalController>& type);

    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;

    void onEquip() { equip().forget(); }
    void onCueUpgrade(bool start);

private:
    void showCue(CueItemController& card, const std::string& cueId);
    void followUnlock();
    Task<> equip();

    Ref<Text> title;
    Ref<Object> rightItem, topHud, informationButton;
    Ref<TavButton> rightEquipButton;
    Ref<CueItemController> leftCueItemController, rightCueItemController;
    Event<> onEquipped;

    std::string openedCueId;
    bool isEquipping = false;
};
