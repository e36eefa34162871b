/*
 * Shows a title and, once the modal has settled, a web page that the device lays over webViewRect.
 * Each frame works out where that rectangle lies in native pixels and opens the page, moves it or
 * leaves it alone. placedAt carries the state between frames: it holds the margins last sent, and
 * being empty means that no page is open.
 */
#include "game/features/profiles/screens/WebViewModalController.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/device/Device.h"
#include "engine/graphics/Screen.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/UIManager.h"

namespace {

// The interface's canvas covers the whole screen.
Rect screenRectOf(const RectTransform& place) {
    const RectTransform& canvas = rectOf(*UIManager::instance()->canvas);
    const Rect whole = canvas.rect(), part = rectIn(place, canvas);
    // One factor serves both axes, so the canvas must have the proportions of the screen. A canvas
    // 500 wide on a screen 1000 wide doubles every number.
    const float pixels = Screen::size().x / whole.width;
    return {(part.x - whole.x) * pixels, (part.y - whole.y) * pixels, part.width * pixels, part.height * pixels};
}

}  // namespace

void WebViewModalController::describe(TypeDescription<WebViewModalController>& type) {
    type.name("WebViewModalController")
        .base<UIScreen>()
        .field("webViewRect", &WebViewModalController::webViewRect, required)
        .field("title", &WebViewModalController::title, required);
}

WebView::Margins WebViewModalController::marginsOf(Rect onScreen, Vec2 screenSize, Vec2 nativeSize) {
    const auto across = [&](float x) { return x * nativeSize.x / screenSize.x; };
    const auto up = [&](float y) { return y * nativeSize.y / screenSize.y; };
    // Margins count inwards from each edge while y grows upwards, so the top is what remains above
    // the rectangle. With a screen of 1000x2000 and 2000x4000 native pixels, a rectangle at (100,
    // 200) of 800x1500 gives left 200, top 4000 - 3400 = 600, right 200 and bottom 400.
    return {.left = std::floor(across(onScreen.x)),
            .top = std::floor(nativeSize.y - up(onScreen.y + onScreen.height)),
            .right = std::floor(nativeSize.x - across(onScreen.x + onScreen.width)),
            .bottom = std::floor(up(onScreen.y))};
}

void WebViewModalController::afterLoad() {
    UIScreen::afterLoad();
    title->setText(loadData<LoadData>().title);
}

// The page comes only when the modal stands still, and follows when the window changes.
void WebViewModalController::onFrame() {
    if (!doneShowing() || loadState() != LoadState::DONE_LOADING) return;
    const Vec2 nativeSize{static_cast<float>(Screen::nativeWidth()), static_cast<float>(Screen::nativeHeight())};
    const WebView::Margins margins = marginsOf(screenRectOf(*webViewRect), Screen::size(), nativeSize);
    if (!placedAt)
        device().webView.open(loadData<LoadData>().url, margins);
    else if (*placedAt != margins)
        device().webView.setMargins(margins);
    placedAt = margins;
}

void WebViewModalController::beginUnload(ViewPromise unloadPromise) {
    closePage();
    UIScreen::beginUnload(unloadPromise);
}

void WebViewModalController::closePage() {
    // Empties placedAt in the same step as testing it, so onDestroy after beginUnload doesn't
    // close the page twice.
    if (std::exchange(placedAt, {})) device().webView.close();
}
