// A web page under a title. The device draws the page itself, over a rectangle of the modal.
#pragma once
#include "engine/device/Pickers.h"
#include "engine/math/Rect.h"
#include "game/features/profiles/api/ProfileLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class RectTransform;
class Text;

class WebViewModalController : public UIScreen {
public:
    static void describe(TypeDescription<WebViewModalController>& type);
    using LoadData = WebViewLoadData;

    // From a rectangle of the drawn screen to the device's own pixels, of which there may be more.
    static WebView::Margins marginsOf(Rect onScreen, Vec2 screenSize, Vec2 nativeSize);

    void afterLoad() override;
    void beginUnload(ViewPromise unloadPromise) override;
    bool isVisible() const { return placedAt.has_value(); }

protected:
    void onFrame() override;
    void onDestroy() override { closePage(); }

private:
    void closePage();

    Ref<RectTransform> webViewRect;
    Ref<Text> title;
    std::optional<WebView::Margins> placedAt;
};
