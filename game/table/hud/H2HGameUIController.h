// What only the HUD of an online match has: the banner that says who breaks, and the news that a pocket is to be
// called.
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class PlayingOnTableUIWidget;
struct H2HMatchSession;

// On the event bus.
struct PocketCallUIEvent {
    bool enter = false;
};

class H2HGameUIController : public Component {
public:
    static void describe(TypeDescription<H2HGameUIController>& type);

    // Who breaks; in fast break, where both do, whose table it is.
    static std::string wordsOnHost(const H2HMatchSession& session, const std::string& hostName);
    // Shows the banner for the host of the current match.
    void showTableHost() { fetchTableHost().forget(); }
    void onEnterPocketCallState();
    void onExitPocketCallState();

private:
    Task<> fetchTableHost();

    Ref<PlayingOnTableUIWidget> playingOnTableUiWidget;
};
