// What only an online match has: the banner that says who breaks, also before it, and the news that a pocket is to be
// called.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class PlayingOnTableUIWidget;

// On the event bus.
struct PocketCallUIEvent {
    bool enter = false;
};

class H2HGameUIController : public Component {
public:
    static void describe(TypeDescription<H2HGameUIController>& type);

    // Who breaks in the current match; in fast break, where both do, whose table it is.
    void showTableHost() { fetchTableHost().forget(); }
    void onEnterPocketCallState();
    void onExitPocketCallState();

private:
    Task<> fetchTableHost();

    Ref<PlayingOnTableUIWidget> playingOnTableUiWidget;
};
