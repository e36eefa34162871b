// The table behind the menus: the player's own, or one that he looks at. Screens name the state of the scene, and the
// camera glides there. A plain room stands around it, until a table's own room is asked for.
#pragma once
#include "engine/async/Task.h"
#include "engine/math/Vec.h"
#include "engine/motion/Tween.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/render/loading/TableDescriptor.h"
#include "game/table/render/room/MenuTable.h"

class AnimatorParameterSetter;
class InputDrag;
class LoopTweenOnEnable;
class MenuTableBonuses;
class TableLoader;
class Transform;

class CustomTablesSceneManager : public ComponentSingleton<CustomTablesSceneManager>, public MenuTable {
public:
    static void describe(TypeDescription<CustomTablesSceneManager>& type);
    static constexpr const char* CHANGE_TABLE_SCENE_LOCK = "CHANGE_TABLE_SCENE_LOCK";

    static std::vector<std::string> requiredResourcesFor(const TableItem& table);
    static TableDescriptor getDefaultTableDescriptor(const TableItem& table);
    static std::string getTableFolder(const TableItem& table) { return getDefaultTableDescriptor(table).tableFolder; }

    // ---- states: all but the first two also show the equipped table ----
    void setState(const std::string& state);  // a trigger of the scene's animator
    void onlyBackground();
    void gotoHomeState();
    void setHomeCameraOffset(Vec3 offset);  // holds in the state "home" only
    void tourBackground() { showEquippedTable("tourSelect"); }
    void modeBackground() { showEquippedTable("modeSelect"); }
    void matchBackground() { showEquippedTable("match"); }

    // When the equipped table stands there for the first time, or can't be built.
    Promise<> firstTableShown() const { return firstTable; }

    // ---- another table: set it, then its parts, then apply ----
    // Gives the table's id. A later call, or the way home, rejects one that still waits for the room to fade.
    Promise<std::string> setTable(std::shared_ptr<const TableItem> table, bool doNotLoadScene);
    Promise<> setPart(const TableItem& table, TablePartType type, int level);  // nothing, if another table is shown
    Promise<> setSinglePartTable(const TableItem& table);
    Promise<> applyTable();
    Promise<> showPart(const TableItem& table, TablePartType type, int level);  // sets and applies it
    Task<> buildTable(TableSceneLoaderInfo info);                               // all of them
    bool isShowing(const std::string& tableId) const { return shownTableId == tableId; }
    Task<> setDefaultTableParts(std::shared_ptr<const TableItem> table) { return buildTable({std::move(table)}); }

    Event<TablePartType> onPartCategoryChange;
    void onFramesBtn() { onPartCategoryChange.raise(TablePartType::frame); }
    void onBumpersBtn() { onPartCategoryChange.raise(TablePartType::bumper); }
    void onCornersBtn() { onPartCategoryChange.raise(TablePartType::cornerPocket); }
    void onSidesBtn() { onPartCategoryChange.raise(TablePartType::sidePocket); }
    void onFeltBtn() { onPartCategoryChange.raise(TablePartType::felt); }

    Camera* tableCamera() const override { return camera.get(); }
    Camera* environmentCamera() const override { return camera.get(); }

protected:
    void onWake() override;
    void onFirstFrame() override;
    void onDestroy() override;

private:
    void showEquippedTable(const std::string& state);
    Task<> initAndApplyEquippedTable();
    void followInventory();
    Promise<> initializeTable(const TableItem& table);
    void placeCamera();
    void circleTable();
    void runAnimationsLater();

    Task<> enterRoomOf(std::shared_ptr<const TableItem> table, Promise<std::string> done);
    Task<> performSceneChange(std::string asset);
    Promise<> unloadTableScene();
    void mirrorRoom();
    void killLoad();

    void handleDragStart();
    void handleDrag();
    void handleDragEnd();
    std::vector<LoopTweenOnEnable*> cameraOrbitTweens() const;

    Ref<Camera> camera;
    Ref<TableLoader> tableLoader;
    Ref<MenuTableBonuses> bonuses;
    Ref<AnimatorParameterSetter> animator;
    Ref<InputDrag> inputDrag;
    Ref<Transform> orbitTransform;
    float dragMultiplier = 0.2f;  // degrees a pixel
    float backgroundFadeTime = 1;
    Event<> onShowBkd, onHideBkd;

    const Promise<> firstTable;
    std::string currentState, currentScene;
    std::optional<std::string> shownTableId;
    Promise<> tableIsReadyForParts = Promise<>::resolved();
    Vec3 homeCameraOffset;
    Tween sceneLoadDelay, cameraMove;
    std::optional<Promise<std::string>> currentSceneLoadPromise;
    std::optional<Vec2> lastPosition;
    float distanceMultiplier = 0;  // -1 below the table, 1 above it
};
