// What stands at a pocket: the points that it is worth, or a red mark when it is closed.
#pragma once
#include "engine/scene/Component.h"

class PocketListener;
class Text;

class PocketTextController : public Component {
public:
    static void describe(TypeDescription<PocketTextController>& type);

    Ref<PocketListener> pocketListener;
    PocketTextController& init(PocketListener& pocket);
    void setPocketData(PocketListener& pocket);

    virtual void animateOn(bool allowSFX);
    virtual void animateOff(bool playSFX);
    void animate(bool on, bool playSFX) { on ? animateOn(playSFX) : animateOff(playSFX); }
    void highLight(bool turnRed, bool enable);
    void enableTextController(bool enable);  // hides the points alone; the red mark stays
    void updatePocketPoints(int points);

protected:
    Ref<Text> text;
    Ref<Object> closedMark;
};
