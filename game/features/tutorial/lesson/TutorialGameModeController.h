// The game mode of a new player's first shot. For its length he holds the house cue and a cue ball with a long line.
#pragma once
#include "game/flow/modes/SoloGameModeDriver.h"

class TutorialPoolEngineManagerAdapter;
class TutorialPoolGameUIController;

class TutorialGameModeController : public SoloGameModeDriver {
public:
    static void describe(TypeDescription<TutorialGameModeController>& type);

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    Promise<> onBackButton() override { return Promise<>::resolved(); }

    void gameIsOver() override;
    void onStartShot(const Player& player) override;
    void onBallSunk(PoolBall& ball, const Player& player) override;
    void onShotSimResultsEvent(const std::shared_ptr<const ShotSimResults>& results) override;
    void onAimChange(Vec3 aimDirection) override;
    void setHint(bool, const std::string&) override {}  // the lesson's own words stand there

protected:
    SoloGameUIController& hud() const override;
    TableSceneLoaderInfo determineTableToLoad() override { return TableSceneLoaderInfo::createFromDefaultTable(); }
    void cleanup() override;

private:
    Task<> createAndLoadMode();
    void lendEquipment();

    Ref<TutorialPoolGameUIController> gameUI;
    bool useShortFTUE = true;
    Ref<TutorialPoolEngineManagerAdapter> poolEngineManager;
    std::shared_ptr<Inventory> origInventory;
    bool ballAimChanged = false, tutorialBallSunk = false;
};
