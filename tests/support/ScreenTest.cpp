#include "tests/support/ScreenTest.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Text.h"
#include "engine/input/Input.h"

void ScreenTest::press(const Object& element) {
    updateCanvasLayout();  // what was made in this frame has its place
    swipe({screenPosition(dynamic_cast<const RectTransform&>(element.transform()))});
}

void ScreenTest::swipe(const std::vector<Vec2>& points) {
    constexpr int finger = 1;
    for (std::size_t i = 0; i < points.size(); ++i) {
        i == 0 ? gameInput().touch(finger, points[i]) : gameInput().moveTouch(finger, points[i]);
        frames();
    }
    gameInput().releaseTouch(finger);
    frames();
}

bool ScreenTest::sees(std::string_view text) const {
    for (Canvas* const canvas : rootCanvases())
        for (const Canvas::Element& element : canvas->elements()) {
            const auto* const shown = dynamic_cast<const Text*>(element.graphic);
            if (shown && canvas->alphaOf(element) * shown->alpha() > 0 &&
                shown->shownText().find(text) != std::string::npos)
                return true;
        }
    return false;
}
