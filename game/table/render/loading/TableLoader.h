// Builds the table of a scene from the parts that its descriptor names, and lights it. Callers initialize it, load the
// parts, all at once, or the entire table, and then apply the changes:
//
//     co_await loader->initializeTable(descriptor);
//     co_await all(loadsOfItsParts);
//     co_await loader->applyTableIfChanged();
#pragma once
#include "engine/async/Task.h"
#include "engine/base/Cancellation.h"
#include "engine/scene/Component.h"
#include "game/table/render/lighting/IEnvironmentController.h"
#include "game/table/render/loading/TableDescriptor.h"
#include "game/table/render/parts/TableMasterVolume.h"

class PlanarLightController;
class TableComponentGroup;
class TableReflectionHandler;

enum class TableLoadStage { Reset, Initialized, HasUnappliedChanges, Ready };

class TableLoader : public Component {
public:
    static void describe(TypeDescription<TableLoader>& type);
    static Object* findTableObject();
    static TableLoader* findTableLoader();

    static std::string getCustomizationFolder(const std::string& tableFolder) { return "PoolTables/" + tableFolder; }
    static std::string getComponentFileName(TablePartType type, int stage);
    static std::string getEntireTableAssetPath(const std::string& tableFolder);
    static std::vector<std::string> requiredResourcesFor(const TableDescriptor& descriptor, bool configurable);

    TableMasterVolume masterVolume;
    bool isFrontEnd = true;  // a table behind the menus

    TableLoadStage loadStage() const { return stage; }
    bool tableIsLoaded() const { return stage == TableLoadStage::Ready; }

    Task<> initializeTable(TableDescriptor descriptor);
    // What is asked for last counts: a table or part that comes after another was asked for in its place leaves nothing
    // behind, and resolves.

    // Resolves even when there is no such table: the failure is logged and reported.
    Promise<> setSinglePartTableIfDifferent(std::string tableFolder);
    // Fails when there is no such part; the present one then stays.
    Promise<> setTableComponentIfDifferent(TablePartType type, int stage);
    Promise<> applyTableIfChanged() { return applyTableIfChangedAsync(); }
    Task<> applyTableIfChangedAsync();

    // Null when there is no such part, or when it was destroyed.
    const TableComponentHandle* getComponentHandle(TablePartType type) const;
    std::vector<TableComponentHandle> getComponentHandles() const { return allComponents; }
    std::shared_ptr<TableSizeSettings> getTableSizeSettings() const { return tableSizeSettings; }
    void muteTableSounds(float seconds) { masterVolume.fadeOut(seconds); }
    void playTableSounds(float seconds) { masterVolume.fadeIn(seconds); }
    void setSlateBackfaceCulling(bool enable);

    void reset();
    void unloadAllTableComponents();
    void unloadSingleTableComponent();

    IEnvironmentController* environmentController();
    Object* environmentSetupObject();
    void setEnvironmentController(IEnvironmentController* controller);

protected:
    void onFrame() override { masterVolume.syncUpdate(); }

private:
    using RotationType = TableCustomizationConstants::ComponentRotationType;
    struct PartLoad {
        int stage = 0;
        CancellationSource cancellation;
        Promise<> promise = Promise<>::resolved();
        bool isRunning() const { return promise.isPending() && !cancellation.isCancelled(); }
    };

    Task<> updateLightRig(std::string tableFolder);
    Task<> setEntireTableInternalAsync(std::string tableFolder);
    Task<> placeEntireTable(std::string tableFolder);
    Promise<> loadPart(TablePartType type, int partStage);
    Task<> setTableComponentAsync(std::string tableFolder, TablePartType type, int partStage,
                                  CancellationToken overtaken);
    Task<> placeTableComponent(std::string tableFolder, TablePartType type, int partStage, CancellationToken overtaken);
    TableComponentHandle makeTableComponent(const std::shared_ptr<Template>& source, TablePartType type, int partStage);
    TableComponentGroup& createComponentGroup(std::string name, TablePartType type, int numChildren,
                                              const Template& templateRef);
    void placeCustomization(Object& instance, RotationType rotation, ITableComponent& component, Object& parent,
                            int pocketIdx);
    void setComponentHandle(TablePartType type, TableComponentHandle handle);
    void setTableSizeSettings(std::shared_ptr<TableSizeSettings> settings);
    void refreshComponentsList();
    void reportEntireTableFailure(const std::string& tableFolder, const std::exception_ptr& failure) const;
    void markChanged();

    Task<> maintainFeltType();
    void syncTableWithEnvironment();
    void compileShaderVariants() const;
    PlanarElements getPlanarElements() const;
    void assignPlanarTexturesToMeshes(const TableComponentHandle& handle, TablePartType type);

    // One value for all loaders: the cloth must make room for larger pockets.
    static bool& slateIsCutdown();

    Ref<PlanarLightController> lightController;
    Ref<TableReflectionHandler> tableReflectionHandler;
    TableLoadStage stage = TableLoadStage::Reset;
    bool hasUnappliedChanges = true;
    std::string currentTableFolder;
    TableLoadMethod loadMethod = TableLoadMethod::SetOfComponents;
    std::shared_ptr<TableSizeSettings> tableSizeSettings;
    Ref<Object> lightRig;
    std::vector<TableComponentHandle> allComponents;
    std::map<TablePartType, TableComponentHandle> components;
    TableComponentHandle singlePiece;
    std::string singlePieceFolder;
    Ref<IEnvironmentController> foundEnvironmentController;
    Ref<Object> foundEnvironmentSetup;

    CancellationSource building;  // of the present table, with all its loads
    std::map<TablePartType, PartLoad> newestLoads;
    std::string loadingTableFolder;
    std::optional<Promise<>> loadingTablePromise;
};
