#pragma once
#include "engine/math/Vec.h"

class RectTransform;

// Moves it, within its parent, to where that point of the table is seen.
void placeOverTable(RectTransform& marker, Vec3 worldPosition);
