/*
 * Builds a table beneath its own object, from one template or from parts, and fits it to light,
 * reflections and room. The usual order is initializeTable, then the setters that load pieces,
 * then applyTableIfChangedAsync, which does the work that needs all pieces together. Loads
 * suspend, so they hold a token of `building`; a reset cancels it, and overtaken loads discard
 * what they made. Parts live in `components` and a whole table in `singlePiece`, while
 * `allComponents` is a list rebuilt from both.
 */
#include "game/table/render/loading/TableLoader.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/errors/NonFatalException.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/lighting/PoolLightRig.h"
#include "game/table/render/loading/AssetSource.h"
#include "game/table/render/loading/TableReflectionHandler.h"
#include "game/table/render/parts/TableComponentGroup.h"
#include "game/table/render/quality/PoolRenderManager.h"
#include "game/table/render/shaders/ShaderVariants.h"

using namespace TableCustomizationConstants;

namespace {

// The enum value is the index, so the info table has to keep the order of TablePartType.
const TableComponentInfo& infoOf(TablePartType type) { return tableComponentInfo.at(static_cast<std::size_t>(type)); }

// Used for error texts. The names must stay in the order of the enum, as the index isn't checked.
std::string nameOf(TablePartType type) {
    constexpr const char* names[] = {"cornerPocket", "sidePocket", "felt", "bumper", "frame"};
    return names[static_cast<std::size_t>(type)];
}

struct Places {
    ComponentRotationType rotation;
    std::span<const int> pockets;  // one for each place of the part
    std::string groupName;
};
// The number of pockets decides how many copies of a part are made. The array for a single place
// is static because the returned span only points to it.
Places placesOf(TablePartType type) {
    static constexpr std::array wholeTable = {0};
    if (type == TablePartType::cornerPocket)
        return {ComponentRotationType::Corner, cPOCKET_IDX_FROM_CORNER, "CornerPockets_"};
    if (type == TablePartType::sidePocket) return {ComponentRotationType::Side, cPOCKET_IDX_FROM_SIDE, "SidePockets_"};
    return {ComponentRotationType::Normal, wholeTable, ""};
}

}  // namespace

void TableLoader::describe(TypeDescription<TableLoader>& type) {
    type.name("TableLoader")
        .base<Component>()
        .field("isFrontEnd", &TableLoader::isFrontEnd)
        .field("lightController", &TableLoader::lightController)
        .field("tableReflectionHandler", &TableLoader::tableReflectionHandler);
}

// The flag belongs to no single loader. It changes which felt file is named, so a path built
// before it changes may differ from one built after.
bool& TableLoader::slateIsCutdown() {
    struct Flag {
        bool isSet = false;
    };
    static PerRun<Flag> flag;
    return flag->isSet;
}

Object* TableLoader::findTableObject() { return findObjectWithTag("TableLoader"); }
TableLoader* TableLoader::findTableLoader() {
    Object* const table = findTableObject();
    return table ? table->getComponent<TableLoader>() : nullptr;
}

// ---- paths ----

std::string TableLoader::getComponentFileName(TablePartType type, int stage) {
    std::string name(infoOf(type).templateName);
    // Only the felt comes in two cuts: at stage 2 its name ends in "Full_2", or in "Modified_2"
    // while the slate is cut down.
    if (type == TablePartType::felt) name += slateIsCutdown() ? "Modified" : "Full";
    return name + "_" + std::to_string(stage);
}

std::string TableLoader::getEntireTableAssetPath(const std::string& tableFolder) {
    return CustomizationLoadingUtil::constructAssetPath(getCustomizationFolder(tableFolder) + "/EntireTable");
}

// Parts are listed at stage 0 only, and the felt in the cut that the flag asks for at this moment.
std::vector<std::string> TableLoader::requiredResourcesFor(const TableDescriptor& descriptor, bool configurable) {
    if (!configurable) return {getEntireTableAssetPath(descriptor.tableFolder)};
    std::vector<std::string> paths;
    for (int type = 0; type < cNUM_PIECE_TYPES; ++type)
        paths.push_back(
            CustomizationLoadingUtil::constructAssetPath(getCustomizationFolder(descriptor.tableFolder) + "/" +
                                                         getComponentFileName(static_cast<TablePartType>(type), 0)));
    return paths;
}

// ---- a new table ----

Task<> TableLoader::initializeTable(TableDescriptor descriptor) {
    // Must come before the token is taken: reset replaces `building`, and a token from the old
    // source would already be cancelled.
    reset();
    const CancellationToken overtaken = building.token();
    slateIsCutdown() = false;
    currentTableFolder = descriptor.tableFolder;
    loadMethod = descriptor.loadMethod;
    co_await updateLightRig(currentTableFolder);
    if (tableReflectionHandler && !overtaken.isCancelled())
        co_await tableReflectionHandler->loadReflectionProbes(currentTableFolder, overtaken);
    // A later reset or initializeTable has taken over, so the stage is left to that one.
    if (overtaken.isCancelled()) co_return;
    if (isFrontEnd) PoolRenderManager::setCameraState(true);
    stage = TableLoadStage::Initialized;
}

Task<> TableLoader::updateLightRig(std::string tableFolder) {
    const CancellationToken overtaken = building.token();
    // The old rig goes before the wait, so the two never stand side by side.
    if (lightRig) destroy(lightRig.get());
    Transform* const rig = co_await CustomizationLoadingUtil::loadLightRig(&transform(), tableFolder);
    // The loader itself may have been destroyed during the wait, so this check precedes any use of
    // its members.
    if (!isAlive()) throw NonFatalException("TableLoader got destroyed befor loading lightRig");
    // The rig already hangs beneath this object and would stay there beside that of the newer
    // call.
    if (overtaken.isCancelled()) co_return destroy(rig ? &rig->object() : nullptr);
    lightRig = rig ? &rig->object() : nullptr;
    if (!lightRig) co_return;
    // Which of the two components the rig carries depends on the generation its path was built
    // for, so both are tried.
    if (auto* const first = lightRig->getComponent<PoolLightRig>()) first->applyEnvironmentSettings();
    if (auto* const second = lightRig->getComponent<PoolLightRigV2>()) second->applyEnvironmentSettings();
}

// Cancelling comes first, so running loads see that they are overtaken; the fresh source then
// serves the loads that follow. The light rig stays until updateLightRig replaces it.
void TableLoader::reset() {
    building.cancel();
    building = {};
    newestLoads.clear();
    loadingTableFolder.clear();
    loadingTablePromise.reset();
    unloadAllTableComponents();
    if (lightController) lightController->reset();
    stage = TableLoadStage::Reset;
}

// The stage tells how far the table is, while the flag makes the next applyTableIfChangedAsync do
// its full work. The stage alone would not do, as other steps overwrite it.
void TableLoader::markChanged() {
    stage = TableLoadStage::HasUnappliedChanges;
    hasUnappliedChanges = true;
}

// ---- a table in one piece ----

Promise<> TableLoader::setSinglePartTableIfDifferent(std::string tableFolder) {
    // One whole table loads at a time. While "Oak" is loading, a request for "oak" gets the same
    // promise, and one for "Pine" waits for it and then starts again from the top.
    if (loadingTablePromise) {
        if (toLower(tableFolder) == toLower(loadingTableFolder)) return *loadingTablePromise;
        return loadingTablePromise->then(*this,
                                         [this, tableFolder] { return setSinglePartTableIfDifferent(tableFolder); });
    }
    // The folder name is set only after a complete load, so a table that failed halfway is not
    // taken for the wanted one.
    if (singlePiece.root && toLower(tableFolder) == toLower(singlePieceFolder)) return Promise<>::resolved();
    loadingTableFolder = tableFolder;
    const Promise<> load = setEntireTableInternalAsync(tableFolder)
                               .toPromise()
                               .fail(*this, [this, tableFolder](std::exception_ptr failure) {
                                   reportEntireTableFailure(tableFolder, failure);
                               });
    // Stored before the cleanup is attached, so that the cleanup can find this load by its id.
    loadingTablePromise = load;
    load.finally(*this, [this, id = load.id()] {
        // After a reset a newer load may have taken the place. Comparing ids keeps the older one
        // from clearing the newer one's entry.
        if (loadingTablePromise && loadingTablePromise->id() == id) {
            loadingTableFolder.clear();
            loadingTablePromise.reset();
        }
    });
    return load;
}

// The path is built anew from the folder, because the exception carries it only as text, if at
// all.
void TableLoader::reportEntireTableFailure(const std::string& tableFolder, const std::exception_ptr& failure) const {
    const std::string path = getEntireTableAssetPath(tableFolder);
    logError("ManifestId: " + std::to_string(assetSource().getManifestId()) + "; AssetPath: " + path +
             ";  hasBundleFor: " + (assetSource().hasBundleFor(path) ? "True" : "False"));
    CrashManager::sendHandledCrashReport(failure);
}

Task<> TableLoader::setEntireTableInternalAsync(std::string tableFolder) {
    const CancellationToken overtaken = building.token();
    // Everything old goes before the new table is loaded, so after a failure there is no previous
    // table to fall back on.
    unloadAllTableComponents();
    // The failure is held back until the token has been checked: an overtaken load ends quietly,
    // while one still wanted marks the change first and then throws.
    std::exception_ptr failure;
    try {
        co_await placeEntireTable(tableFolder);
    } catch (...) {
        failure = std::current_exception();
    }
    if (overtaken.isCancelled()) co_return;
    markChanged();
    if (failure) throw Exception("Unable to create table " + tableFolder + ". Error = " + describeFailure(failure));
}

Task<> TableLoader::placeEntireTable(std::string tableFolder) {
    const CancellationToken overtaken = building.token();
    Object* const instance = co_await instantiateTemplateAsync(getEntireTableAssetPath(tableFolder));
    // The new object has no owner yet, so it must be destroyed here or it would remain in the
    // scene.
    if (!isAlive() || overtaken.isCancelled()) {
        destroy(instance);
        co_return;
    }
    auto* const component = instance ? instance->getComponent<ITableComponent>() : nullptr;
    if (!component) {
        destroy(instance);
        throw Exception("Unable to create table " + tableFolder);
    }
    // Has to precede the child parts, since placeCustomization reads these settings to find the
    // pockets.
    setTableSizeSettings(component->getTableSizeSettings());
    singlePiece = {.root = instance, .component = component};
    refreshComponentsList();
    placeCustomization(*instance, RotationType::Normal, *component, object(), 0);
    component->preloadParticles();
    // Children load one after another under the same token. With MainTableWithOptionalComponents
    // they leave the main piece standing. A child that fails ends the whole load, and the folder
    // name below stays empty, so the next request tries again.
    for (const TableComponentID& child : component->getChildComponents())
        co_await setTableComponentAsync(child.tableFolderName, child.type, child.stage, overtaken);
    if (!overtaken.isCancelled()) singlePieceFolder = tableFolder;
}

// ---- a table in parts ----

Promise<> TableLoader::setTableComponentIfDifferent(TablePartType type, int partStage) {
    PartLoad& newest = newestLoads[type];
    // The same stage is already on its way, so the caller shares that load.
    if (newest.isRunning() && newest.stage == partStage) return newest.promise;
    newest.cancellation.cancel();
    const TableComponentHandle* const present = getComponentHandle(type);
    // Checked after cancelling, because going back counts too: with stage 1 in place and stage 2
    // loading, a request for stage 1 stops the load and keeps what is there.
    if (present && present->stage == partStage) return Promise<>::resolved();
    return loadPart(type, partStage);
}

Promise<> TableLoader::loadPart(TablePartType type, int partStage) {
    // The linked source ends this load in two cases: when the whole table is reset, and when
    // another stage of the same part is asked for.
    PartLoad& load = newestLoads[type] = {partStage, CancellationSource::linked({building.token()})};
    return load.promise = setTableComponentAsync(currentTableFolder, type, partStage, load.cancellation.token());
}

Task<> TableLoader::setTableComponentAsync(std::string tableFolder, TablePartType type, int partStage,
                                           CancellationToken overtaken) {
    // A table in parts cannot share the place with a whole one, so that one goes before the first
    // part arrives.
    if (loadMethod == TableLoadMethod::SetOfComponents) unloadSingleTableComponent();
    std::exception_ptr failure;
    try {
        co_await placeTableComponent(tableFolder, type, partStage, overtaken);
    } catch (...) {
        failure = std::current_exception();
    }
    // From here the outcome matters only to a load still wanted. A failed part leaves its
    // predecessor in place, as placeTableComponent swaps them at its very end.
    if (overtaken.isCancelled()) co_return;
    markChanged();
    if (failure)
        throw Exception("Unable to set table component " + nameOf(type) + " " + std::to_string(partStage) +
                        ". Error = " + describeFailure(failure));
}

Task<> TableLoader::placeTableComponent(std::string tableFolder, TablePartType type, int partStage,
                                        CancellationToken overtaken) {
    // Read before the wait, because another part may change the flag meanwhile. The handle thus
    // records the cut that was really loaded, which maintainFeltType compares later.
    const bool isCutdown = slateIsCutdown() && type == TablePartType::felt;
    const std::string file = getCustomizationFolder(tableFolder) + "/" + getComponentFileName(type, partStage);
    const std::shared_ptr<Template> source = co_await assetSource().load(assetSource().constructAssetPath(false, file));
    if (!isAlive() || overtaken.isCancelled()) co_return;
    // The component is looked for in the template before anything is instantiated;
    // makeTableComponent relies on this and doesn't check again.
    if (!source || !source->root().getComponent<ITableComponent>())
        throw Exception("Unable to set table component " + nameOf(type) + " " + std::to_string(partStage));
    TableComponentHandle made = makeTableComponent(source, type, partStage);
    made.isCutdown = isCutdown;

    const TableComponentHandle* const before = getComponentHandle(type);
    // `before` points into the map, whose entry is about to be overwritten, so the old object is
    // remembered separately. It is destroyed only once its successor is in place.
    const Ref<Object> previous = before ? before->root : nullptr;
    // Asked before the handle is moved away.
    const bool needsCutdown = made.component->requiresCutdownSlate();
    setComponentHandle(type, std::move(made));
    // The flag is only raised here; whether it can be lowered again takes a look at all parts,
    // which maintainFeltType does.
    if (needsCutdown) slateIsCutdown() = true;
    if (previous) destroy(previous.get());
}

// As often as a table has it: pockets share a group.
TableComponentHandle TableLoader::makeTableComponent(const std::shared_ptr<Template>& source, TablePartType type,
                                                     int partStage) {
    const Places places = placesOf(type);
    const int count = static_cast<int>(places.pockets.size());
    TableComponentHandle made{.stage = partStage};
    try {
        TableComponentGroup* group = nullptr;
        // Several copies hang beneath a group, which then stands for them as root and component. A
        // single copy goes straight beneath the table and stands for itself.
        if (count > 1) {
            group = &createComponentGroup(places.groupName + std::to_string(partStage), type, count, *source);
            made.root = &group->object();
            made.component = group;
        }
        for (int i = 0; i < count; ++i) {
            Object& parent = group ? group->object() : object();
            Object& instance = *instantiate(source, &parent);
            auto& component = *instance.getComponent<ITableComponent>();
            if (group) {
                group->assignChild(i, &component);
            } else {
                made.root = &instance;
                made.component = &component;
            }
            // Two numbers are in play: `i` counts the copies within the group, and pockets[i] is
            // the pocket's index on the table, which sets position and rotation.
            placeCustomization(instance, places.rotation, component, parent, places.pockets[i]);
            component.preloadParticles();
        }
        if (group && tableReflectionHandler) group->setRefProbe(tableReflectionHandler->tableRefProbe());
    } catch (...) {
        // The root is either the group with the copies made so far or the single instance, so a
        // failure halfway leaves no half-built part behind.
        if (made.root) destroy(made.root.get());
        throw;
    }
    return made;
}

TableComponentGroup& TableLoader::createComponentGroup(std::string name, TablePartType type, int numChildren,
                                                       const Template& templateRef) {
    Object& root = *createObject(std::move(name), &object());
    auto& group = root.addComponent<TableComponentGroup>();
    // The type, the number of children and the template have to be known before the group's
    // objects are created.
    group.init(type, numChildren, &templateRef);
    group.createGroupObjects();
    return group;
}

void TableLoader::placeCustomization(Object& instance, RotationType rotation, ITableComponent& component,
                                     Object& parent, int pocketIdx) {
    // The parent comes first, since the position and rotation set below are relative to it.
    instance.setParent(&parent, false);
    Transform& place = instance.transform();
    if (rotation == RotationType::Normal) {
        place.setLocalPosition({});
        place.setLocalRotation({});
    } else {
        // The sizes of the whole table win, then those of the part, then the defaults. A table
        // built purely from parts has no sizes of its own here, so each part brings them.
        const auto settings = tableSizeSettings ? tableSizeSettings : component.getTableSizeSettings();
        place.setLocalPosition((settings ? *settings : TableSizeSettings()).getPocketPosition(pocketIdx));
        // The same index picks position and angle, and the turn is about the vertical axis alone.
        // An index outside the angle table throws.
        place.setLocalEulerAngles({0, cPOCKET_ROTATION_BY_IDX.at(static_cast<std::size_t>(pocketIdx)), 0});
    }
    component.setTableLoader(this);
    component.setIndex(pocketIdx);
    component.setRefProbe(tableReflectionHandler ? tableReflectionHandler->tableRefProbe() : nullptr);
}

// ---- what is loaded ----

const TableComponentHandle* TableLoader::getComponentHandle(TablePartType type) const {
    const auto found = components.find(type);
    // An entry whose handle is no longer valid counts as absent. The pointer leads into the map,
    // so it must not be used after the entry is replaced or the map cleared.
    return found != components.end() && found->second.isValid() ? &found->second : nullptr;
}

void TableLoader::setComponentHandle(TablePartType type, TableComponentHandle handle) {
    components[type] = std::move(handle);
    refreshComponentsList();
}

// Has to run after each change of the parts or the single piece, because the list holds copies.
// Handles of parts are copied unchecked, so users of the list test them with isValid.
void TableLoader::refreshComponentsList() {
    allComponents.clear();
    if (singlePiece.component) allComponents.push_back(singlePiece);
    for (const auto& [type, handle] : components) allComponents.push_back(handle);
}

// The map is emptied before unloadSingleTableComponent rebuilds the list, or destroyed parts would
// be listed again. The sizes go last and put the default shader settings back.
void TableLoader::unloadAllTableComponents() {
    for (const auto& [type, handle] : components)
        if (handle.isValid()) destroy(handle.root.get());
    components.clear();
    unloadSingleTableComponent();
    setTableSizeSettings(nullptr);
}

void TableLoader::unloadSingleTableComponent() {
    if (singlePiece.root) destroy(singlePiece.root.get());
    singlePiece = {};
    // Without a name, a later request for the same folder loads the table anew.
    singlePieceFolder.clear();
    refreshComponentsList();
}

// Shader settings outlast the table that set them, so having no sizes means applying the defaults
// and not just skipping the step.
void TableLoader::setTableSizeSettings(std::shared_ptr<TableSizeSettings> settings) {
    tableSizeSettings = std::move(settings);
    if (tableSizeSettings)
        tableSizeSettings->applyShaderSettings();
    else
        TableSizeSettings::applyDefaultShaderSettings();
}

void TableLoader::setSlateBackfaceCulling(bool enable) {
    const TableComponentHandle* const felt = getComponentHandle(TablePartType::felt);
    // Does nothing for a table in one piece or while no felt is loaded.
    if (loadMethod == TableLoadMethod::SetOfComponents && felt) felt->component->setTemporaryBackfaceCulling(enable);
}

// ---- applying ----

Task<> TableLoader::applyTableIfChangedAsync() {
    if (loadMethod == TableLoadMethod::SetOfComponents && singlePiece.root) unloadSingleTableComponent();
    if (hasUnappliedChanges) {
        // The felt is settled first, since the steps after it work on the final parts.
        co_await maintainFeltType();
        if (!isAlive()) co_return;
        syncTableWithEnvironment();
        // Cleared only now, because reloading the felt marks the table as changed again. If that
        // reload throws, the flag stays set and the next call tries once more.
        hasUnappliedChanges = false;
    }
    refreshComponentsList();
    stage = TableLoadStage::Ready;
}

// Parts load in any order, so only now it is known whether the cloth fits the pockets.
Task<> TableLoader::maintainFeltType() {
    const TableComponentHandle* const felt = getComponentHandle(TablePartType::felt);
    if (loadMethod != TableLoadMethod::SetOfComponents || !felt) co_return;
    // Worked out afresh from the parts present, so the flag also falls again when pockets that
    // needed the cut have been replaced.
    slateIsCutdown() = std::ranges::any_of(components, [](const auto& entry) {
        return entry.second.isValid() && entry.second.component->requiresCutdownSlate();
    });
    const bool isReplaced = newestLoads[TablePartType::felt].isRunning();  // who loads the new one applies it too
    // If the felt was loaded in full and a pocket now needs the cut, the same stage is loaded
    // again under its other name. This calls loadPart directly, as setTableComponentIfDifferent
    // would see an equal stage and do nothing.
    if (felt->isCutdown != slateIsCutdown() && !isReplaced) co_await loadPart(TablePartType::felt, felt->stage);
}

void TableLoader::syncTableWithEnvironment() {
    const bool isInParts = loadMethod == TableLoadMethod::SetOfComponents;
    if (lightController) {
        // The order matters: the elements are handed over, the static lighting is compiled from
        // them, and then the textures are given to the meshes.
        lightController->setPlanarElements(getPlanarElements());
        lightController->compileStaticLighting();
        if (isInParts)
            for (const auto& [type, handle] : components) assignPlanarTexturesToMeshes(handle, type);
        // A whole table is treated like a frame and so gets textures for all three directions. For
        // a table in parts this piece is not valid and the call returns at once.
        assignPlanarTexturesToMeshes(singlePiece, TablePartType::frame);
    }
    // A table in one piece has its slate within that piece, so the piece takes the place of the
    // felt.
    const TableComponentHandle* const felt = isInParts ? getComponentHandle(TablePartType::felt) : &singlePiece;
    if (felt && felt->isValid()) felt->component->applySlateGraphicsOverrides();
    if (!isFrontEnd) compileShaderVariants();
    if (IEnvironmentController* const room = environmentController()) room->syncWithTable(loadMethod, components);
    // Comes last, after the textures, the slate and the room have been set.
    if (tableReflectionHandler) tableReflectionHandler->bakeMissingReflectionProbes();
}

void TableLoader::compileShaderVariants() const {
    // The variants of all pieces are gathered in one collection and warmed up together.
    ShaderVariantCollection variants;
    for (const TableComponentHandle& handle : allComponents)
        if (handle.isValid()) handle.component->addShaderVariantsToCollection(variants);
    variants.warmUp();
}

PlanarElements TableLoader::getPlanarElements() const {
    PlanarElements table;
    const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
    const auto add = [&](const TableComponentHandle& handle, bool shadowsOfAll) {
        if (!handle.isValid()) return;
        // The first element of a handle always gives its shadows; the others do so only with
        // shadowsOfAll. A part with four elements thus adds four sets of lights but one of
        // shadows, while a whole table adds the shadows of all.
        bool withShadows = true;
        for (const PlanarElements& part : handle.component->getPlanarElements(true)) {
            append(table.staticLights, part.staticLights);
            append(table.dynamicLights, part.dynamicLights);
            if (!withShadows) continue;
            append(table.staticShadows_Top, part.staticShadows_Top);
            append(table.staticShadows_Front, part.staticShadows_Front);
            append(table.staticShadows_Side, part.staticShadows_Side);
            withShadows = shadowsOfAll;
        }
    };
    if (loadMethod == TableLoadMethod::SetOfComponents)
        for (const auto& [type, handle] : components) add(handle, false);
    else
        add(singlePiece, true);
    return table;
}

void TableLoader::assignPlanarTexturesToMeshes(const TableComponentHandle& handle, TablePartType type) {
    if (!handle.isValid() || !lightController) return;
    // Parts other than the frame are lit from above only. The frame has separate renderers for
    // top, front and side, and each set gets the texture of its direction.
    if (type != TablePartType::frame)
        return lightController->assignPlanarTextures(type, handle.component->getRenderers(), PlanarDynamicDir::Top);
    for (const PlanarDynamicDir dir : {PlanarDynamicDir::Top, PlanarDynamicDir::Front, PlanarDynamicDir::Side})
        lightController->assignPlanarTextures(type, handle.component->getRenderers(dir), dir);
}

// ---- the room ----

Object* TableLoader::environmentSetupObject() {
    // The search is repeated at each call until something is found; after that the result is
    // reused.
    if (!foundEnvironmentSetup) foundEnvironmentSetup = findObjectWithTag("EnvironmentSetup");
    return foundEnvironmentSetup.get();
}

IEnvironmentController* TableLoader::environmentController() {
    if (!foundEnvironmentController && environmentSetupObject())
        foundEnvironmentController = environmentSetupObject()->getComponent<IEnvironmentController>();
    return foundEnvironmentController.get();
}

void TableLoader::setEnvironmentController(IEnvironmentController* controller) {
    foundEnvironmentController = controller;
    // The controller is known only by its interface, so the cast looks for the object behind it.
    // With a null controller both references become empty, and the next use searches by tag again.
    auto* const component = dynamic_cast<Component*>(controller);
    foundEnvironmentSetup = component ? &component->object() : nullptr;
    // The table may have been applied before this room came, so the room is told of the parts at
    // once.
    if (controller) controller->syncWithTable(loadMethod, components);
}
