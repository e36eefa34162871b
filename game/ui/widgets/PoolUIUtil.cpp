/*
 * Builds the resource paths of chests, cues and table bonuses from ids and enum names. Beside that
 * it fits a cue into a parent, tests whether the interface covers a world point, and decodes image
 * bytes. The functions keep no state of their own.
 */
#include "game/ui/widgets/PoolUIUtil.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Texture.h"
#include "engine/types/EnumName.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/CustomImageController.h"

namespace PoolUIUtil {

std::string getImagePathForCase(const std::string& bagType) { return "Images/chests/chest_" + bagType; }
std::string getImagePathForCase(BagType bagType) { return getImagePathForCase(enumName(bagType)); }
std::string getLidPathForCase(BagType bagType) { return "Prefabs/PoolAssets/Chests/lid_" + enumName(bagType); }
std::string getBoxPathForCase(BagType bagType) { return "Prefabs/PoolAssets/Chests/box_" + enumName(bagType); }
std::string getResourcePathForCue(const std::string& cueId) { return "Prefabs/PoolAssets/Cues/UI/" + cueId; }

// Without a bonus type the path just ends after "tablebonus_".
std::string getResourcePathForTableBonus(std::optional<TableBonusType> bonusType) {
    return "Images/tableBonuses/tablebonus_" + (bonusType ? enumName(*bonusType) : "");
}

void attachCueToTransform(Object& cue, Object& parent) {
    cue.setParent(&parent, false);
    auto& place = getOrAddComponent<RectTransform>(cue);
    place.reset();
    // Fill anchors with both offsets at zero make the cue's rectangle equal to the parent's.
    place.setAnchor(Anchor::fill);
    place.setOffsetMin({});
    place.setOffsetMax({});
    // This comes last because the ornaments adjust to the size that the cue has just been given.
    if (auto* const ornaments = cue.getComponent<CustomImageController>()) ornaments->adjustToNewScale();
}

bool isUIBlockingPoint(Vec3 worldPosition, const Camera& camera) {
    const UIManager* const ui = UIManager::instance();
    // Without a UI manager nothing blocks the point.
    return ui && !eventSystem().raycastAll(xy(camera.worldToScreen(worldPosition)), ui->canvas.get()).empty();
}

std::shared_ptr<Texture> bytesToTexture(ByteView imageData) {
    const auto texture = std::make_shared<Texture>(2, 2);
    // Empty input skips the decoding, so the caller still gets a 2 x 2 texture and not null.
    if (!imageData.empty()) texture->loadImage(imageData);
    return texture;
}

}  // namespace PoolUIUtil
