// The background of the menus. It has loaded when the scene with the table is in, and takes that scene away with it.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class TablesBackgroundController : public UIScreen {
public:
    static void describe(TypeDescription<TablesBackgroundController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    using UIScreen::hide;
    void hide(ViewPromise hidePromise) override;
    Promise<> cleanup();

protected:
    void onDestroy() override;

private:
    std::string poolTablesScene = "ui_pool_tables_3D";
    bool hasScene = false;
};
