// The layers of the interface, from the back to the front. Their objects in the UI scene have these names.
#pragma once
#include "engine/types/Described.h"

enum class LayerType {
    Background,
    Screen,
    Gameplay,
    HUD,
    Drawer,
    Ticker,
    Rewards,
    Lobby,
    Popups,
    FTUE,
    Notification,
    FatalMessage,
    Debug,
    InputLock,
    Splash
};
void describe(EnumDescription<LayerType>& type);
