// The points that stand at a pocket, or a picture in their place.
#pragma once
#include <memory>
#include <string>

#include "engine/scene/Component.h"

struct Sprite;
class SpriteRenderer;
class Text;

class PocketFloatingVisualController : public Component {
public:
    static void describe(TypeDescription<PocketFloatingVisualController>& type);

    // Starts at -1, which stands for no pocket yet; PocketTextController::setPocketData overwrites
    // it with the listener's id.
    int pocketId = -1;
    void setText(const std::string& text);
    void togglePoints(bool shown);
    void setPoints(int points);
    void setSprite(std::shared_ptr<Sprite> sprite);
    void setPocketId(int id) { pocketId = id; }
    // Runs on wake as well as on request, so the text begins as whatever defaultText holds by
    // then.
    void reset() { setText(defaultText); }

protected:
    void onWake() override { reset(); }

private:
    std::string defaultText = "0";
    Ref<Text> worldText;
    Ref<SpriteRenderer> spriteRenderer;
};
