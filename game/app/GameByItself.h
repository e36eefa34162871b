// A game that plays itself, without a window, as fast as it can: every shot is the easiest pot. It shows that a whole
// rack can be played, and takes pictures of what a player sees on the way.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/app/Headless.h"
#include "engine/graphics/Window.h"
#include "engine/math/Vec.h"
#include "game/app/GameOptions.h"
#include "game/app/SoundRecording.h"

class RuzuDuzuPlayer;
class TestPoolGameModeController;
struct ShotInfo;

class GameByItself {
public:
    explicit GameByItself(const GameOptions& options);
    // Gives the score in words. Throws when the game can't go on, or doesn't end.
    std::string play();

private:
    void start();
    void playShot();
    void callPocket(const ShotInfo& shot);
    void strike(const ShotInfo& shot);
    std::shared_ptr<ShotInfo> missEverything(const std::shared_ptr<RuzuDuzuPlayer>& player) const;
    void showControls();
    bool isOver() const;
    bool isFoul() const;

    void touch(const std::vector<Vec2>& way);  // and holds there
    void lift();
    void pullSlider(float power, const std::function<void()>& look = {});

    void waitUntil(const char* what, const std::function<bool()>& condition, float mostSeconds = 60);
    // Each name once.
    void takePicture(const std::string& name);
    void write(const std::string& file) const;

    const GameOptions options;
    Headless headless;
    std::optional<Window> window;
    std::optional<SoundRecording> sound;
    TestPoolGameModeController* match = nullptr;
    std::set<std::string> taken;
    bool hasTurn = false, hasPotted = false;
    int shots = 0;
};
