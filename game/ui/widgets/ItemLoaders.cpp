/*
 * Turns the ids of tables, cue balls and cues into resource paths and loads what lies there: as a
 * sprite, into a `WebImage`, or as an object in the scene. Public functions look up the item and
 * build the path, then pass it to the coroutines `loadSprite`, `loadPictureOfModel` or `show`.
 * Tables go through the game data for their asset name, while cue balls and cues use their id
 * directly. Failures mostly arrive as rejected promises, so callers must handle those besides a
 * false result.
 */
#include "game/ui/widgets/ItemLoaders.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/Rejected.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TableItem.h"
#include "game/ui/widgets/WebImage.h"

namespace PoolUIUtil {

namespace {

// Balls in this list get a path under "Images/" instead of one built by the asset manager. The
// first entry also stands in for beginners' balls, so it must keep its place.
constexpr std::string_view ballsInResources[] = {"cueball_1", "cueball_2",      "cueball_3",
                                                 "cueball_4", "cueball_5",      "cueball_6",
                                                 "cueball_7", "cueball_freeLS", "cueball_paidLS"};

// Looks in the regular configuration first and in the lucky shot one only if that has no entry.
// Without game data the answer is false, so the id is then used as it stands.
bool isBeginnersBall(const std::string& cueBallId) {
    const auto data = currentGameData();
    if (!data) return false;
    auto item = getOrDefault(data->cueBallProgressionConfig, cueBallId);
    if (!item) item = getOrDefault(data->luckyShotCueBallProgressionConfig, cueBallId);
    return item && item->cardType == CardType::beginner;
}

std::shared_ptr<TableItem> findTable(const std::string& tableId) {
    const auto data = currentGameData();
    // Null means either no game data yet or an unknown id; callers can't tell these apart.
    return data ? getOrDefault(data->tables, tableId) : nullptr;
}

std::string tablePicture(const std::string& asset, const std::string& name) {
    // The asset name appears twice, as folder and as prefix: asset "oak" with name "table" gives
    // "PoolTables/oak/UI/oak_table".
    const std::string path = "PoolTables/" + asset + "/UI/" + asset + '_' + name;
    return AssetManager::constructAssetPath(false, path, AssetManager::pictureExtension);
}

std::string cueBallPicture(const std::string& cueBallId) {
    return getResourcePathForCueBall(cueBallId, CUE_BALL_SPRITE_NAME, CUE_BALL_SPRITE_EXTENSION);
}

std::string cueModel(const std::string& cueId) {
    return AssetManager::constructAssetPath(false, getResourcePathForCue(cueId), AssetManager::templateExtension);
}

// Both strings are taken by value, since the coroutine still needs them after the wait, when the
// caller's temporaries are gone. `complaint` is the start of the message and the path is its end.
Task<std::shared_ptr<Sprite>> loadSprite(std::string path, std::string complaint) {
    const auto sprite = co_await AssetManager::instance()->loadAssetAsync<Sprite>(path);
    if (!sprite) throw NonFatalException(complaint + path);
    co_return sprite;
}

// A cue's picture is read from an `Image` inside its model, so the whole template is loaded to get
// it. A model without an image, or an image without a sprite, counts as a failure.
Task<std::shared_ptr<Sprite>> loadPictureOfModel(std::string path) {
    const auto model = co_await AssetManager::instance()->loadAssetAsyncOrThrow<Template>(path);
    const auto* const image = model ? model->root().getComponentInChildren<Image>(true) : nullptr;
    if (!image || !image->sprite()) throw NonFatalException("loadCueSprite: There is no picture in " + path);
    co_return image->sprite();
}

// The image must exist on entry, but may be destroyed during the wait; hence the `Ref`, tested
// before it is used again.
Task<bool> show(Ref<WebImage> webImage, std::string path, bool disableImageWhileLoading) {
    if (disableImageWhileLoading) webImage->image()->setEnabled(false);
    const bool exists = co_await webImage->setResourceImageDefaultOnFail(path);
    // If another load has begun on the same image meanwhile, enabling is left to that one, or the
    // picture would appear too early. A failed load also ends here and makes the default picture
    // visible.
    if (webImage && !webImage->isFetching()) webImage->image()->setEnabled(true);
    co_return exists;
}

}  // namespace

std::string getResourcePathForTable(const std::string& asset) { return tablePicture(asset, "table"); }

std::string getResourcePathForTablePart(const std::string& asset, TablePartType partType, int level) {
    // The level follows an underscore, so level 2 of a part ends in "_2".
    return tablePicture(asset, enumName(partType) + '_' + std::to_string(level));
}

std::string getResourcePathForCueBall(std::string cueBallId, const std::string& suffix, std::string_view extension) {
    // Comes before the path is built and the list is searched, so a beginners' ball ends up as
    // "cueball_1" and on the "Images/" branch.
    if (isBeginnersBall(cueBallId)) cueBallId = ballsInResources[0];
    const std::string relative = "cueBall/" + cueBallId + (suffix.empty() ? "" : '/' + suffix);
    // For "cueball_3" and an empty suffix this is "Images/cueBall/cueball_3". The extension is
    // left out on this branch.
    if (std::ranges::count(ballsInResources, cueBallId)) return "Images/" + relative;
    return AssetManager::constructAssetPath(false, relative, extension);
}

Promise<std::shared_ptr<Sprite>> loadTableSprite(const std::string& tableId) {
    const auto table = findTable(tableId);
    // Rejects the promise instead of throwing, so a caller handles a missing table and a missing
    // asset in the same way.
    if (!table)
        return rejectedWith<std::shared_ptr<Sprite>, NonFatalException>(
            "loadTableSprite: Could not find tableItem, tableId = $" + tableId);
    return loadSprite(getResourcePathForTable(table->asset), "loadTableSprite: Could not load asset, assetPath = $");
}

Promise<std::shared_ptr<Sprite>> loadCueBallSprite(const std::string& cueBallId) {
    return loadSprite(cueBallPicture(cueBallId), "loadCueBallSprite: Could not load asset, path = $");
}

Promise<std::shared_ptr<Sprite>> loadCueSprite(const std::string& cueId) { return loadPictureOfModel(cueModel(cueId)); }

Promise<bool> loadTableImageSetDefaultOnFail(const std::string& tableId, WebImage& webImage,
                                             bool disableImageWhileLoading) {
    if (const auto table = findTable(tableId))
        return show(&webImage, getResourcePathForTable(table->asset), disableImageWhileLoading);
    // Shows the default at once, so an unknown table doesn't leave the picture of an earlier one
    // standing.
    webImage.setToDefaultImage();
    return rejectedWith<bool, NonFatalException>(std::string("loadTableImageSetDefaultOnFail: ") +
                                                 (tableId.empty() ? "tableId" : "tableItem") + " cannot be null.");
}

Promise<bool> loadCueBallImageSetDefaultOnFail(const std::string& cueBallId, WebImage& webImage,
                                               bool disableImageWhileLoading) {
    // Returns before the image is touched, so unlike the table variant, an empty id leaves the
    // former picture in place.
    if (cueBallId.empty())
        return rejectedWith<bool, NonFatalException>("loadCueBallImageSetDefaultOnFail: cueBallId cannot be null.");
    // Replaces the former ball's picture for the time of the loading.
    webImage.setToDefaultImage();
    return show(&webImage, cueBallPicture(cueBallId), disableImageWhileLoading);
}

Task<Object*> loadCue(const std::string& cueId) {
    return AssetManager::instance()->instantiateTemplateAsync(cueModel(cueId));
}

// Takes the id by value and the parent as a `Ref`, as both are used across the wait.
Task<Object*> loadCueIntoTransform(std::string cueId, Ref<Object> parent) {
    Object* const cue = co_await loadCue(cueId);
    if (!parent) {
        // The parent went away during loading. The new cue has no place in the scene then, so it
        // is destroyed here, or it would be left over; the exception tells the caller that there
        // is no cue to use.
        destroy(cue);
        throw CancelledException();
    }
    attachCueToTransform(*cue, *parent);
    co_return cue;
}

}  // namespace PoolUIUtil
