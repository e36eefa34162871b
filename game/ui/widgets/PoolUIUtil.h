// Where the pictures and models of the game's items lie, and some chores around them. A namespace, so that the floors
// above can add what needs them.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/data/Bytes.h"
#include "engine/math/Vec.h"
#include "game/online/models/ModelEnums.h"

class Camera;
class Object;
class Texture;

namespace PoolUIUtil {

constexpr const char* MYSTERY_PRIZE_PATH = "Images/ui_icon_watchToEarn_mysteryPrize";

std::string getImagePathForCase(const std::string& bagType);
std::string getImagePathForCase(BagType bagType);
std::string getLidPathForCase(BagType bagType);
std::string getBoxPathForCase(BagType bagType);
std::string getResourcePathForTableBonus(std::optional<TableBonusType> bonusType);
std::string getResourcePathForCue(const std::string& cueId);

// The cue's model for menus comes to fill the parent.
void attachCueToTransform(Object& cue, Object& parent);
// Whether an element of the interface that takes touches lies over that point, as the camera sees it.
bool isUIBlockingPoint(Vec3 worldPosition, const Camera& camera);
// The picture of a PNG or JPEG file; 2 x 2 pixels where the bytes are no picture.
std::shared_ptr<Texture> bytesToTexture(ByteView imageData);

}  // namespace PoolUIUtil
