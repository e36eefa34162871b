// Rooms with a life of their own: wandering spotlights, and a sphere that glows in the colour of a potted ball.
#pragma once
#include "engine/base/Random.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "game/table/render/room/DefaultEnvironmentController.h"

class BlockPropertyController;
class CheapLineRenderer;
class Material;
class Template;
struct BallSetData;

class ArenaEnvironmentController : public DefaultEnvironmentController {
public:
    static void describe(TypeDescription<ArenaEnvironmentController>& type);

protected:
    void onFirstFrame() override;
    void onFrame() override;
    void applyCameraSettings(bool is3DCamera, bool force) override;

private:
    struct SpotlightHandle {
        Ref<CheapLineRenderer> renderer;
        Vec3 centerPos, curPos, targPos;
        Color curColor, colorTarg;
        float speed = 1, tilRandomChange = 0;
    };
    // At `frequency` of each `period` children of the root.
    std::vector<Object*> placeCopies(const std::shared_ptr<Template>& source, const Transform* root, int period,
                                     int frequency);
    void move(SpotlightHandle& light, float seconds);
    void chooseTarget(SpotlightHandle& light);

    Color color0 = Color::white(), color1 = Color::white();
    float positionRandomness = 5, spotMinSpeed = 0.15f, spotMaxSpeed = 1.9f;
    float spotWidth = 1.5f, floorLevel = 0;
    int spotCountPeriod = 1, spotCountFrequency = 1, flareCountPeriod = 1, flareCountFrequency = 1;
    std::shared_ptr<Template> spotlightTemplate, flareTemplate;
    Ref<Transform> spotlightLocatorRoot, flareLocatorRoot;

    std::vector<SpotlightHandle> spotlights;
    std::vector<Ref<Renderer>> flares;
    Random random;  // looks only: the shared source's order is a rule of the game
};

class SciFiEnvironmentController : public DefaultEnvironmentController {
public:
    static void describe(TypeDescription<SciFiEnvironmentController>& type);

    void syncWithTable(TableLoadMethod loadMethod,
                       const std::map<TablePartType, TableComponentHandle>& components) override;
    void ballEnteredPocket(BallListener* ball, BallEnterPocketEventType eventType) override;
    void startBallSunkAnimation(Color color);

protected:
    void onFrame() override;

private:
    float ballSunkAnimationTime = 3, ballSunkAnimationFadeRate = 5;
    std::vector<std::shared_ptr<Material>> sphereStages;  // by the level of the cloth
    std::shared_ptr<BallSetData> ballSetData;
    Ref<BlockPropertyController> sphereBlock;

    struct Glow {
        Color color, colorTarget;
        float timeLeft = 0, intensity = 0;
    };
    std::optional<Glow> glow;
};
