// The layout editor, a game mode for designers: a layout is placed on the real table, tried under the rules of the
// challenge that uses it, and saved.
#pragma once
#include "game/features/campaign/driver/ChallengeTableDriver.h"
#include "game/table/driver/IEditorModeDriver.h"

class BallsLayoutUIGroupController;
class ChallengeEditorAdapter;

class ChallengeEditorModeController : public ChallengeTableDriver, public IEditorModeDriver {
public:
    static void describe(TypeDescription<ChallengeEditorModeController>& type);
    struct LoadData {
        std::string layoutFolder;  // in place of the usual one
    };
    bool isInEditingMode() const { return !challengeGameManager; }

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    Promise<> onBackButton() override;
    void quit() override;

    void gameIsOver() override;
    void onRewind() override;
    void onItemClick(PoolBall* ball, Object* ring) override;
    void onBallStopDrag(PoolBall& ball) override;

protected:
    void setupCueBall(const Player& player, const Inventory& inventory) override;

private:
    Task<> createAndLoadMode();
    void equipPlayer();
    void gotoPlayMode();
    void gotoEditMode();
    void restartPlay();
    // Retry, edit or quit. False when he has closed it.
    Task<bool> offerWaysOn(std::string title, std::string message, bool canClose);

    Ref<BallsLayoutUIGroupController> editorUI;
    Ref<ChallengeEditorAdapter> poolEngineManager;
    std::string layoutFolder;
    Tween verdictDelay;
};
