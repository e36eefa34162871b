// Screens for those who work on the game. The settings lead to them only with `--set developer=true`.
#pragma once
#include "engine/math/Color.h"
#include "game/ui/framework/views/UIScreen.h"

class Graphic;
class InputField;
class Text;

// Opened with a promise, which it settles when it has hidden: by whether the setting `debugPassword` was typed.
class DebugPasswordModalController : public UIScreen {
public:
    static void describe(TypeDescription<DebugPasswordModalController>& type);
    void didHide() override;

private:
    Ref<InputField> passwordField;
};

// Leads two layers through loads that are slow, fail and go back, one test at a tap.
class UIUnitTestController : public UIScreen {
public:
    static void describe(TypeDescription<UIUnitTestController>& type);
    void afterLoad() override;
    void onNextTest();
    void showCurrentViews();

private:
    struct Side {
        static void describe(TypeDescription<Side>& type);
        Ref<UILayer> layer;
        Ref<Text> log;
    };
    void report(const Side& side, const ViewPromise& load);
    void goBack(const Side& side);

    Side top, bottom;
    int currentTest = -1;
};

// What those tests load. Its colour tells its state.
class UIUnitTestScreenController : public UIScreen {
public:
    static void describe(TypeDescription<UIUnitTestScreenController>& type);
    struct LoadData {
        float loadTime = 0, unLoadTime = 0, failTime = 0;
        std::string message = {};
    };
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;

private:
    Ref<Graphic> background;
    Ref<Text> messageField;
    Color loadingColor, readyColor, unloadingColor;
    LoadData given;
};
