// The layers of the table's scenes, as masks and as numbers.
#pragma once
#include "engine/scene/Layers.h"

namespace Pool3DArtLayers {

// A name without a layer gives 0, so the result can't tell a missing layer from the one numbered
// 0.
inline int indexOf(std::string_view name) { return layerByName(name).value_or(0); }

// The `_IDX` functions give a layer's number, those below a mask of it; the two are not
// interchangeable. Names are looked up again at each call.
inline int cTABLE_IDX() { return indexOf("PoolTable"); }
inline int cENVIRONMENT_IDX() { return indexOf("PoolEnvironment"); }
inline int cENVIRONMENT_CAN_REFLECT_IDX() { return indexOf("PoolEnvironmentCanReflect"); }
inline int cTRANSPARENT_FX_IDX() { return indexOf("TransparentFX"); }
inline LayerMask cTABLE() { return maskOf({"PoolTable"}); }
inline LayerMask cENVIRONMENT() { return maskOf({"PoolEnvironment"}); }
inline LayerMask cENVIRONMENT_CAN_REFLECT() { return maskOf({"PoolEnvironmentCanReflect"}); }
inline LayerMask cTRANSPARENT_FX() { return maskOf({"TransparentFX"}); }

}  // namespace Pool3DArtLayers
