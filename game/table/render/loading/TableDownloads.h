// Gets tables and cue balls onto the device before they are needed.
#pragma once
#include <string>
#include <vector>

#include "engine/async/Task.h"

class BallMeshController;
struct TableItem;

// The asset paths of its lights, its room and its parts.
std::vector<std::string> requiredResourcesForTable(const TableItem& table);

namespace PoolUIUtil {

// A new model of that ball; it is the caller's.
Task<BallMeshController*> getBallMesh(std::string cueBallId);

// Behind the download bar, if anything is missing. Rejected after the player has been told of a failure.
Promise<> downloadTableAssetIfRequired(const TableItem& tableItem);
Promise<> downloadTableAssetsIfRequired(const std::vector<std::shared_ptr<TableItem>>& tableItems);

}  // namespace PoolUIUtil
