// Knows the driver of the game mode in play, and the camera that the player likes to begin with.
#pragma once
#include <string>

#include "game/core/startup/ComponentSingleton.h"
#include "game/table/cameras/CamMode.h"

class GameModeBaseDriver;

class GameModeManager : public ComponentSingleton<GameModeManager> {
public:
    // On the event bus.
    struct GameModeChangeEvent {
        enum class GameModeChangeType { GameModeStarted, GameModeStopped };
        GameModeBaseDriver* gameModeBaseDriver;
        GameModeChangeType changeType;
    };
    static constexpr const char* DEFAULT_CAMERA_KEY = "defaultCamera";

    // Null between matches.
    static GameModeBaseDriver* getCurrentGameMode();

    Ref<GameModeBaseDriver> currentGameModeDriver;  // the one that woke last
    void onEnterGameMode(GameModeBaseDriver& driver);
    void onExitGameMode(GameModeBaseDriver& driver);
    void endCurrentGameMode();

    std::string getPlayerPrefUserKey(const std::string& key) const;
    CamMode getDefaultCamera() const;
    void setDefaultCamera(CamMode mode);

protected:
    void onFirstFrame() override;

private:
    std::string userId;  // of the last login
};
