// How loud the sounds of a table's parts are together.
#pragma once

class TableMasterVolume {
public:
    void fadeOut(float seconds);
    void fadeIn(float seconds);
    void syncUpdate();  // once a frame
    float volume = 1;

private:
    enum class FadeState { Hold, FadeIn, FadeOut };
    void fade(FadeState towards, float seconds);
    FadeState state = FadeState::Hold;
    float fadeRate = 1;  // a second
};
