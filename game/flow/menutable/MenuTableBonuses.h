// The marks of the player's table bonuses on the table behind the menus: rings on the cloth, points at each pocket.
#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class PocketListener;
class PocketTextController;
class TableLoader;
class TargetRingController;
class Transform;

class MenuTableBonuses : public Component {
public:
    static void describe(TypeDescription<MenuTableBonuses>& type);
    void show();  // after a delay, in which the camera arrives
    void hide();

private:
    void createMarkers();
    void updateTableBonuses();

    Ref<TableLoader> tableLoader;
    Ref<Transform> eye;
    std::vector<Ref<PocketListener>> pocketListeners;  // in the order of their ids
    float displayBonusEffectsDelay = 1;

    Ref<TargetRingController> feltBonusController;
    std::vector<Ref<PocketTextController>> pocketTexts;
    Tween turnOnBonusDelayedCall;
};
