// Pauses the connection while the game is in the background, and tells the others how long it was away.
#pragma once
#include <optional>

#include "engine/async/Routine.h"
#include "engine/data/Instant.h"
#include "game/core/startup/ComponentSingleton.h"

class ResumeManager : public ComponentSingleton<ResumeManager> {
public:
    static constexpr const char* lockKey = "RESUME_MANAGER_LOCK";

protected:
    void onPause(bool paused) override { paused ? pause() : resume(); }

private:
    void pause();
    void resume();
    void reportResume() const;

    std::optional<Instant> pauseInstant;
};
