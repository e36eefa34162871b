/*
 * Plays the phone's share sheet, photo picker and web page with the game's own sheets and a
 * template. A test's scripted answer goes first; otherwise sharing and picking ask the player
 * through device().sheet. Picking takes two sheets: one waits for a dropped file, which a worker
 * reads and crops, and is then withdrawn; the next asks whether to use the picture. The web view
 * keeps its address and margins beside the view that shows them.
 */
#include "engine/device/Pickers.h"

#include <filesystem>

#include "engine/async/Task.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Text.h"
#include "engine/data/Files.h"
#include "engine/device/Device.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateNames.h"

Promise<ShareResult> ShareSheet::share(const std::string& text) {
    note("share " + text);
    // answerBy calls this function at once or not at all, so it may refer to the parameter; the
    // inner handler runs later and needs its own copy of the text.
    return result.answerBy([&] {
        return device()
            .sheet.show({.text = text, .buttons = {templateText("device.copy"), templateText("common.cancel")}})
            .then(owner(), [text](int button) {
                if (button != 0) return ShareResult{ShareResult::Outcome::NotShared};
                device().clipboard.setText(text);
                return ShareResult{ShareResult::Outcome::Shared, "clipboard"};
            });
    });
}

// ---- pictures ----

static PicturePicker::Picture middleSquareOf(const std::string& path) {
    constexpr std::uintmax_t mostBytes = 30'000'000;
    // The square is halved until it is small enough: 3000 becomes 1500, then 750. One that had to
    // shrink thus ends between 512 and 1024, and a smaller one keeps its size.
    constexpr int longestSide = 8192, enough = 1024;
    std::error_code noFile;
    Texture whole;
    // For a missing file file_size gives the largest number there is, so that case fails here too,
    // before anything is read.
    if (std::filesystem::file_size(path, noFile) > mostBytes || !whole.loadImage(bytesOf(readFile(path)), longestSide))
        throw Exception("This is no PNG or JPEG picture, or it is too large");
    const int side = std::min(whole.width(), whole.height());
    // A picture of 4000 by 3000 has a side of 3000, so left is 500 and bottom is 0.
    const int left = (whole.width() - side) / 2, bottom = (whole.height() - side) / 2;
    auto square = std::make_shared<Texture>(side, side);
    for (int row = 0; row < side; ++row)
        std::copy_n(&whole.pixels()[(bottom + row) * whole.width() + left], side, &square->pixels()[row * side]);
    while (square->width() > enough) square = square->scaledCopy(square->width() / 2, square->height() / 2);
    return square;
}

Promise<PicturePicker::Picture> PicturePicker::pick() {
    note("pick");
    return picture.answerBy([this] { return askForFile(); });
}

Promise<PicturePicker::Picture> PicturePicker::askForFile() {
    invitation =
        device().sheet.show({.text = templateText("device.drop-picture"), .buttons = {templateText("common.cancel")}});
    return invitation->then(owner(), [this](int button) {
        // From here on drop ignores files, so the picture being confirmed can't be replaced.
        invitation.reset();
        return button == Sheet::withdrawn ? confirm(*dropped) : Promise<Picture>::resolved(nullptr);
    });
}

void PicturePicker::drop(const std::string& path) {
    if (!invitation) return;
    dropped = runOnPool([path] { return middleSquareOf(path); });
    // Withdrawing the sheet is what leads askForFile on to confirm. The handler holds its own copy
    // of the invitation, since the member is reset if the player cancels during the reading. A
    // further file dropped meanwhile replaces `dropped`, and confirm takes the latest.
    dropped->continueWith(owner(), [asked = *invitation] { device().sheet.withdraw(asked); }).done();
}

Promise<PicturePicker::Picture> PicturePicker::confirm(const Promise<Picture>& read) {
    return read.then(owner(), [this](const Picture& square) {
        return device()
            .sheet
            .show({.text = templateText("device.ask-picture"),
                   .buttons = {templateText("device.use"), templateText("common.cancel")},
                   .picture = square})
            .then(owner(), [square](int button) { return button == 0 ? square : nullptr; });
    });
}

Promise<> PicturePicker::openSettings() {
    note("settings");
    return device().sheet.show({.text = templateText("device.no-permission")}).then(owner(), [] {});
}

// ---- web pages ----

void WebView::open(std::string url, Margins margins) {
    note("open " + url);
    destroy(view.get());
    shownUrl = std::move(url);
    view = instantiate(resources().load<Template>("device/WebView"));
    view->findChild("Page/Address")->getComponent<Text>()->setText(Text::escape(shownUrl));
    // Reads the address at the time of the click.
    view->getComponentInChildren<Button>()->onClick.add(owner(), [this] { device().browser.open(shownUrl); });
    setMargins(margins);
}

void WebView::setMargins(Margins margins) {
    shownMargins = margins;
    if (!view) return;
    // Margins come in pixels, offsets are in canvas units: at a scale of 2, a left margin of 100
    // gives 50, and a right one of 40 gives -20.
    const float pixels = view->getComponent<Canvas>()->scaleFactor();
    auto& page = *view->findChild("Page")->getComponent<RectTransform>();
    page.setOffsetMin({margins.left / pixels, margins.bottom / pixels});
    page.setOffsetMax({-margins.right / pixels, -margins.top / pixels});
}

void WebView::close() {
    note("close");
    shownUrl.clear();
    destroy(view.get());
}
