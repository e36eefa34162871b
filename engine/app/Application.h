// The running program: it owns the frame loop and what the device says of itself. One at a time; each starts from
// nothing.
#pragma once
#include <optional>
#include <string>
#include <utility>

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/base/Event.h"

enum class PlatformKind { desktop, android, ios };
enum class SleepTimeout { systemSetting, never };
enum class Reachability { none, mobile, local };

// What the device says of itself; without a window only these defaults. Tests set what they need.
struct DeviceFacts {
    PlatformKind platform = PlatformKind::desktop;
    std::string deviceName, deviceModel, deviceType = "Desktop", system, language = "en";
    std::string version = "1.02.03";
    std::string deviceId;  // random, made once and kept. A guest's secret: it goes into no log or report
    Reachability reachability = Reachability::local;
    int memoryMegabytes = 0;
    std::string launchLink;
};

struct ApplicationSettings {
    bool headless = false;
    // Where preferences and downloads are kept. Empty: a folder of the user's; without a window one that is removed at
    // the end, and preferences in memory.
    std::string dataFolder = "";
    std::string contentFolder = "";  // empty: "content" beside the program or in a folder above it
};

class Application : public Owner {
public:
    explicit Application(ApplicationSettings settings = {});
    ~Application() override;

    // Frames in real time until `quit`. Gives the exit code.
    int run();
    // Ends the run after the current frame: quit callbacks, preferences saved, all scenes destroyed.
    void quit(int exitCode = 0);
    bool isQuitting() const { return exitCode.has_value(); }
    void end();  // what `quit` promises; the destructor calls it at the latest

    // Told by the window or by a test, delivered in the next frame.
    void pause(bool paused);
    void focus(bool focused);
    void lowMemory();
    void openLink(std::string link);

    const ApplicationSettings settings;  // with the folders that were chosen
    DeviceFacts facts;
    int targetFrameRate = 60;  // reads back what was set, -1 included
    int vSyncCount = 0;
    int haste = 1;  // while a player waits for what frames do, so many follow each other in the time of one
    bool isHidden = false;  // nobody sees it: it goes on with few frames
    SleepTimeout sleepTimeout = SleepTimeout::systemSetting;
    bool isPaused() const { return paused; }
    bool isFocused() const { return focused; }
    // After the end: the names of destroyed objects that are still held.
    std::vector<std::string> takeLeaks() { return std::exchange(stillHeld, {}); }

    Event<bool> onPause, onFocus;
    Event<> onQuit, onLowMemory;
    Event<std::string> onDeepLink;

private:
    void pace(double frameStart) const;

    std::vector<std::function<void()>> events;  // for the next frame
    std::optional<int> exitCode;
    bool paused = false, focused = true, ended = false;
    bool hasOwnFolder = false;  // to be removed at the end
    std::vector<std::string> stillHeld;
};

// The running application. Code that belongs to nobody names it as the owner of its subscriptions and waits.
Application& application();
