// What the drivers of all pool modes share: the table's scenes, the engine, the players' equipment and a log of what
// the server answered. A mode prepares itself in `beginLoad` by `loadAfter`, and raises ready-to-show in `afterLoad`.
#pragma once
#include <set>

#include "engine/data/Instant.h"
#include "engine/motion/Tween.h"
#include "game/flow/modes/CueBallSystem.h"
#include "game/table/driver/ITavrixDriver.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameStateManager.h"
#include "game/table/modes/PoolGameSettings.h"

class AnimationAudioPlayer;
class GenericGameModeUIController;
class PoolEngineManager;
class RuzuDuzuGameManager;
class Template;
struct AdapterConfig;
struct ConnectionStatusEvent;

class PoolGameModeBaseDriver : public GameModeBaseDriver, public virtual ITavrixDriver {
public:
    static void describe(TypeDescription<PoolGameModeBaseDriver>& type);
    struct EventItem {
        Instant timeStamp;
        std::string eventData;
    };

    // The cue ball of the running mode; none without one, or before a cue ball is equipped.
    static std::optional<std::string> currentCueBallId();
    // What its table has used up last, and can be played there again; empty without one.
    static std::string chargedCueBallId();

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    // The mode's scenes go first.
    void beginUnload(ViewPromise unloadPromise) override;

    bool isSpinOrAnglePopOverOn() override;
    std::string getDebuggingInfo() override;  // the event log
    std::string getCueBallSystemDebuggingInfo() override;

    template<class T>
    bool isGameStateComplete() const {
        const auto* const state = dynamic_cast<const T*>(gameStateMgr->getCurrentState());
        return state && state->isComplete();
    }

protected:
    void onViewWake() override;
    void onDestroy() override;

    virtual GenericGameModeUIController* genericUIController() = 0;
    void handleConnectionStatusEvent(const ConnectionStatusEvent& event);
    virtual void showReconnecting(bool isCut);  // for a while already; play goes on

    // Goes on with `finishLoad` when the preparation has ended. If that fails, so does the load, and no scene is left.
    void loadAfter(Task<> preparation, ViewPromise loadPromise, std::function<void()> finishLoad);

    // ---- scenes ----
    virtual TableSceneLoaderInfo determineTableToLoad();
    virtual int tableSizeToUse() const;
    Task<> loadScenes();
    Task<> loadTableAndEnvironmentScenes(TableSceneLoaderInfo info);
    Promise<> unloadAllGameModeScenes();
    Scene& playScene() const;
    int getLoadedTableSize() const { return PoolGameSettings::validateTableSizeSetting(tableSizeToUse()); }
    // Ends at once in a room without one.
    Task<> playFlyBy();

    // ---- the engine ----
    virtual std::shared_ptr<Template> getPoolEngineTemplate() const { return poolEngineManagerTemplate; }
    // Fails when the template is no `Adapter`.
    template<class Adapter>
    Task<Adapter*> loadAndInitGameEngine(std::shared_ptr<const AdapterConfig> config) {
        const auto fits = [](PoolEngineManager* engine) { return dynamic_cast<Adapter*>(engine) != nullptr; };
        co_return static_cast<Adapter*>(co_await setUpEngine(std::move(config), fits));
    }

    // ---- equipment: these throw when the inventory lacks what its bag names ----
    void loadPlayerInventory(const Player& player, const Inventory& inventory, int matchPlayerIndex);
    virtual void setupCue(const Player& player, const Inventory& inventory);
    virtual void setupCueBall(const Player& player, const Inventory& inventory);

    // ---- the event log ----
    void addEventItem(std::string text);
    void saveServerPromiseFailureToEventLog(const std::string& text, bool isLocal);
    void saveServerPromiseCompleteToEventLog(const std::string& text, bool isLocal);

    // Waits that are cancelled when the mode begins to unload. The condition is looked at at once, then each frame.
    Task<> waitUntil(std::function<bool()> condition);
    Task<> waitFor(float realSeconds);
    // Ends those waits, the subscriptions of `whileRunning`, the cue-ball system and the game states.
    virtual void cleanup();
    Owner& whileRunning() const { return *running; }

    std::shared_ptr<CueBallSystem> cueBallSystem;  // in modes with cue balls that are used up

private:
    Task<PoolEngineManager*> setUpEngine(std::shared_ptr<const AdapterConfig> config, bool (*fits)(PoolEngineManager*));
    Task<> buildTable(TableSceneLoaderInfo info);
    void noteLoadedScenes();

    Ref<AnimationAudioPlayer> zoomInAudio, zoomOutAudio;
    std::shared_ptr<Template> poolEngineManagerTemplate;
    std::shared_ptr<Owner> running;
    bool isRunning = true;
    Tween connectionNotice;
    std::vector<EventItem> eventItems;
    std::set<std::string> loadedScenes;
};
