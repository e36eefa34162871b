// Which parts of a table are to play their animation: all, or those of one pocket.
#pragma once

enum class TableAnimationSelectionType { All, Pocket };

struct TableAnimationSelection {
    TableAnimationSelectionType type = TableAnimationSelectionType::All;
    int id = 0;  // the pocket
};

// Implemented by the effects of a table. Without a pocket the index is -1.
class ITableEffectController {
public:
    virtual ~ITableEffectController() = default;
    virtual void startAnimation(int pocketIdx) = 0;
    virtual void stopAnimation() = 0;
};

class IFadeable {
public:
    virtual ~IFadeable() = default;
    virtual void setFadeValue(float value) = 0;
};
