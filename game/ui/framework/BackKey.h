// Hands the phone's back key, or Escape, to the topmost screen that listens: a popup, the screen, or the game. Unless
// that one deals with it, the popup is closed or the layer goes back in its history. Nothing happens under a lock.
#pragma once
#include <functional>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/ui/framework/views/LayerType.h"

class UIScreen;

class BackKey : public ComponentSingleton<BackKey> {
public:
    static void describe(TypeDescription<BackKey>& type);

    // For the screen flow, which empties them at its end: whether the key counts just now, and where a screen without
    // history leads.
    std::function<bool()> isAllowed;
    std::function<Promise<>()> leaveLastScreen;

    void press();
    bool isHandling() const { return running.isRunning(); }

protected:
    void onFrame() override;

private:
    Task<> goBack(Ref<UIScreen> screen, LayerType layer);

    Task<> running;
};
