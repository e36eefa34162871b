// Covers the change between the menus and a game mode, and shows tips meanwhile.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class RandomLoadingMessages;

class BattleStageLoadingUI : public UIScreen {
public:
    static void describe(TypeDescription<BattleStageLoadingUI>& type);

    struct LoadData {
        Promise<> showPromise = {};  // resolved when nothing else can be seen
    };
    static bool isLoading();  // one is loaded

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void show(ViewPromise showPromise) override;
    void hide(ViewPromise hidePromise) override;
    void beginUnload(ViewPromise unloadPromise) override;
    void afterUnload() override;
    using UIScreen::hide;
    using UIScreen::show;

protected:
    void onDestroy() override;

private:
    Ref<RandomLoadingMessages> randomLoadingMessages, rulesForNewPlayers;
};
