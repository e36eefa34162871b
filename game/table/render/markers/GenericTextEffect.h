// A text that floats up at a pocket or somewhere on the table, and fades.
#pragma once
#include <string>

#include "engine/async/Promise.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "game/table/render/markers/GenericTextEffectAnim.h"

class PocketListener;
class Text;

class GenericTextEffect : public Component {
public:
    static void describe(TypeDescription<GenericTextEffect>& type);

    Ref<PocketListener> pocketListener;
    void setPocketData(PocketListener& pocket);

    // Each resolves when its text has gone; a new one takes the place of the one before.
    Promise<> startAnimation(const std::string& text, GenericTextEffectAnim animation);
    Promise<> startAnimation(const std::string& text, Vec3 position, GenericTextEffectAnim animation);

private:
    Ref<Text> text;
};
