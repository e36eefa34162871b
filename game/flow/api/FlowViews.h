// Views of features, as the screen flow sees them.
#pragma once
#include "engine/async/Promise.h"

class UIView;

// The bars around the menus.
class IFrontEndHud {
public:
    virtual ~IFrontEndHud() = default;
    // Tells bars that were loaded together with a screen which one that is.
    virtual void handleViewLoaded(UIView& screen) = 0;
};

struct RateUsLoadData {
    enum class ChoiceType { NO_THANKS, MAYBE_LATER, RATE_NOW };
    Promise<ChoiceType> answer = {};
};
