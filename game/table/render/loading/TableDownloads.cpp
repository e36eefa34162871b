/*
 * Works out which assets a table needs and fetches the missing ones behind the download bar. The
 * paths come from two helpers, one for lights and room and one for the table's pieces, and a
 * single list goes to the asset manager for checking. The promises given out settle with the
 * download itself, not with the opening of the popup. Cue balls take another way and are
 * instantiated directly by the asset manager.
 */
#include "game/table/render/loading/TableDownloads.h"

#include "engine/app/Application.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/TableItem.h"
#include "game/table/effects/BallMeshController.h"
#include "game/table/modes/PoolGameSettings.h"
#include "game/table/render/loading/CustomizationLoadingUtil.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/DownloadBarController.h"
#include "game/ui/widgets/ItemLoaders.h"

namespace {

Promise<> downloadBehindBar(std::vector<std::string> assets) {
    // With no manager there is nothing to download from, so the promise is resolved at once and no
    // popup opens. The check reads the list before it is moved into the popup's data.
    if (AssetManager::instanceInvalid() || !AssetManager::instance()->downloadRequiredForAssets(assets))
        return Promise<>::resolved();
    const DownloadBarController::LoadData data{std::move(assets), {}, true};
    // Returning the inner promise makes the caller wait for it after the view has been loaded.
    return UIManager::instance()
        ->loadViewIntoLayer(TemplatePaths::DownloadDLCModal, LayerType::Popups, data)
        .then(application(), [done = data.downloadDonePromise] { return done; });
}

}  // namespace

std::vector<std::string> requiredResourcesForTable(const TableItem& table) {
    std::vector<std::string> paths = CustomizationLoadingUtil::requiredResourcesFor(table.asset);
    paths.push_back(table.asset);
    // Pieces are listed for the default table size only. A table that isn't configurable ends up
    // with four paths: rig, room probe, the asset itself and the entire table.
    const TableDescriptor descriptor(table.id, table.asset, table.configurable,
                                     PoolGameSettings::getTableFolderSuffix(PoolGameSettings::DEFAULT_TABLE_SIZE));
    for (std::string& part : TableLoader::requiredResourcesFor(descriptor, table.configurable))
        paths.push_back(std::move(part));
    return paths;
}

namespace PoolUIUtil {

Task<BallMeshController*> getBallMesh(std::string cueBallId) {
    const std::string path = getResourcePathForCueBall(cueBallId, CUE_BALL_ASSET_SUFFIX, CUE_BALL_TEMPLATE_EXTENSION);
    // Needs a running asset manager: unlike the loaders of tables, this doesn't go through the
    // asset source.
    Object* const ball = co_await AssetManager::instance()->instantiateTemplateAsync(path);
    co_return ball->getComponent<BallMeshController>();
}

Promise<> downloadTableAssetIfRequired(const TableItem& tableItem) {
    return downloadBehindBar(requiredResourcesForTable(tableItem));
}

// All tables share one bar. Paths are joined as they come, so one needed by two tables stands in
// the list twice. The entries must not be null.
Promise<> downloadTableAssetsIfRequired(const std::vector<std::shared_ptr<TableItem>>& tableItems) {
    std::vector<std::string> assets;
    for (const auto& table : tableItems)
        for (std::string& path : requiredResourcesForTable(*table)) assets.push_back(std::move(path));
    return downloadBehindBar(std::move(assets));
}

}  // namespace PoolUIUtil
