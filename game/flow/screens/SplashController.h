// Covers the boot with one bar over three stages: start-up, the base download and the rest. It goes by itself as soon
// as a real view shows.
#pragma once
#include "engine/motion/Tween.h"
#include "game/ui/framework/views/UIScreen.h"

class Slider;
class Text;

class SplashController : public UIScreen {
public:
    static void describe(TypeDescription<SplashController>& type);
    static constexpr float STARTUP_INITIALIZER_PERCENT = 20, POST_DLC_PERCENT = 75;

    enum class SplashState { PARTNER_LOGO, TAV_LOGO, PROGRESS };
    struct LoadData {
        SplashState defaultState = SplashState::PARTNER_LOGO;
    };

    static SplashController* current();  // null unless it is the view of its layer

    void afterLoad() override;
    void show(ViewPromise showPromise) override;
    using UIScreen::show;

    void setState(SplashState state);
    Promise<> displayBranding();  // the maker's logo, for two seconds
    void allowDismiss();
    Promise<> loadBackgroundIfNecessary();

protected:
    void onFrame() override;
    void onDestroy() override;

private:
    struct Stage {
        const char* textKey;
        float percent;
        std::string amount = "";
    };
    static Stage stageNow();
    void makeWay();

    Event<> onStateTAV_LOGO, onStatePROGRESS;
    Ref<Text> loadingTextField, percentField, amountField;
    Ref<Slider> loadingIcon;
    Tween barTween;
    float currentPercent = 0;
    bool mayDismiss = false;
};
