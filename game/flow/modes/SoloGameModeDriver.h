// What the drivers of all games for one share: the player's own table, the way to the HUD, and the cue ball in play.
#pragma once
#include "engine/motion/Tween.h"
#include "game/flow/modes/PoolGameModeBaseDriver.h"

class SoloGameUIController;
enum class LayerType;

class SoloGameModeDriver : public PoolGameModeBaseDriver {
public:
    static void describe(TypeDescription<SoloGameModeDriver>& type);
    static constexpr float CAMERA_SEQUENCE_DELAY = 0.8f;

    void afterLoad() override;  // raises ready-to-show
    void beginHide() override;

    void onBallSunk(PoolBall& ball, const Player& player) override;
    void setGameMessage(const MessageInfo& message) override;
    void setHint(bool enable, const std::string& text) override;

protected:
    virtual SoloGameUIController& hud() const = 0;
    GenericGameModeUIController* genericUIController() override;
    TableSceneLoaderInfo determineTableToLoad() override;

    // After the fly-by, behind the mode's first modal.
    Task<> lookFromAbove();
    // Through the loading screen. From there the back key leads on to the screens through which he once came to it.
    static void leaveTo(const std::string& screenPath, Box data = {});
    static void closePopups();
    // Null when it can't open. That is reported, and the mode goes on without the view.
    Task<Ref<UIView>> openView(std::string path, LayerType layer, Box data);

    // ---- the cue ball ----
    // Makes `cueBallSystem` for the main player.
    void initCueBallSystem(PoolEngineManager& engine);
    // From now on he plays the one that his bag names, beginning with the present one.
    void followSelectedCueBall();
    void equipCueBall(const CueBallSystem::CueBall& cueBall);
    // For the next table: nothing is used up yet, and the plain ball replaces one that has run out. A table to which he
    // comes back goes on with the ball that it has been charged.
    void renewCueBall(const std::string& chargedCueBallId = "");
    // The first aim or shot at a table uses one up. True only that first time.
    bool chargeCueBall();
    std::string equippedCueBallId() const;
    // One has been used up: the mode tells the server.
    virtual void onCueBallDeducted(const CueBallSystem::CueBall& /*cueBall*/) {}
    bool animatesCueBallChanges = false;
};
