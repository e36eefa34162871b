// Whether the opponent sees the panels for spin and angle open or close; empty: no change.
#pragma once
#include <optional>

struct SpinModalData {
    std::optional<bool> openSpinUI, openAngleUI;
};
