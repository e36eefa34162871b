#pragma once

// What the zoom of the fine aim stands behind.
enum class Pivot { TargetBall, ComboBall, Rail };
