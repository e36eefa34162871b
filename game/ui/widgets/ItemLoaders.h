// The pictures and models of tables, cues and cue balls, downloaded when they aren't on the device yet. What can't be
// loaded is rejected. game/table/render/loading/TableDownloads.h has those that need the table.
#pragma once
#include <string_view>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "game/ui/widgets/PoolUIUtil.h"

struct Sprite;
class WebImage;

namespace PoolUIUtil {

constexpr const char *CUE_BALL_SPRITE_NAME = "cueball_sprite", *CUE_BALL_SPRITE_EXTENSION = ".png";
constexpr const char *CUE_BALL_ASSET_SUFFIX = "ball_mesh", *UI_CUE_BALL_ASSET_SUFFIX = "ui_ball_mesh";
constexpr const char* CUE_BALL_TEMPLATE_EXTENSION = ".prefab";

// For the asset manager. Every beginner's ball looks like the standard one.
std::string getResourcePathForTable(const std::string& asset);
std::string getResourcePathForTablePart(const std::string& asset, TablePartType partType, int level);
std::string getResourcePathForCueBall(std::string cueBallId, const std::string& suffix, std::string_view extension);

Promise<std::shared_ptr<Sprite>> loadTableSprite(const std::string& tableId);
Promise<std::shared_ptr<Sprite>> loadCueBallSprite(const std::string& cueBallId);
Promise<std::shared_ptr<Sprite>> loadCueSprite(const std::string& cueId);

// Both resolve with whether there is such a picture.
Promise<bool> loadTableImageSetDefaultOnFail(const std::string& tableId, WebImage& webImage,
                                             bool disableImageWhileLoading = false);
Promise<bool> loadCueBallImageSetDefaultOnFail(const std::string& cueBallId, WebImage& webImage,
                                               bool disableImageWhileLoading = false);

// The cue's model for menus; it is the caller's. The second is cancelled when the parent goes meanwhile.
Task<Object*> loadCue(const std::string& cueId);
Task<Object*> loadCueIntoTransform(std::string cueId, Ref<Object> parent);

}  // namespace PoolUIUtil
