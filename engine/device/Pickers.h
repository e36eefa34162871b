// Stand in for what a phone opens on behalf of the game: its share sheet, its photos and a web page within the screen.
#pragma once
#include "engine/base/Ref.h"
#include "engine/device/Script.h"

class Object;
class Texture;

struct ShareResult {
    enum class Outcome { Unknown, Shared, NotShared };
    Outcome outcome = Outcome::Unknown;
    std::string target = "";
};

// Offers to copy the text.
class ShareSheet : public StandIn {
public:
    Promise<ShareResult> share(const std::string& text);
    Script<ShareResult> result;  // a failure: sharing isn't available
};

// Takes a file that is dropped on the window.
class PicturePicker : public StandIn {
public:
    using Picture = std::shared_ptr<Texture>;

    // The square in the picture's middle, made smaller when it is large; null when the player cancels. Fails for a
    // damaged or huge file.
    Promise<Picture> pick();
    Promise<> openSettings();
    void drop(const std::string& path);  // told by the window or by a test

    Script<Picture> picture;

private:
    Promise<Picture> askForFile();
    Promise<Picture> confirm(const Promise<Picture>& read);

    std::optional<Promise<int>> invitation;   // while the sheet waits for a file, and a worker reads it
    std::optional<Promise<Picture>> dropped;  // the latest
};

// Shows the address, and offers the desktop's browser.
class WebView : public StandIn {
public:
    struct Margins {
        float left = 0, top = 0, right = 0, bottom = 0;  // in pixels
        bool operator==(const Margins&) const = default;
    };

    void open(std::string url, Margins margins);
    void setMargins(Margins margins);
    void close();
    const std::string& address() const { return shownUrl; }  // empty while it is closed
    Margins margins() const { return shownMargins; }

private:
    std::string shownUrl;
    Margins shownMargins;
    Ref<Object> view;
};
