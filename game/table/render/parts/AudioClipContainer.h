// A sound that a part of the table makes, some time after its cause.
#pragma once
#include <memory>

#include "engine/types/Described.h"

class AudioClip;

struct AudioClipContainer {
    static void describe(TypeDescription<AudioClipContainer>& type);
    std::shared_ptr<AudioClip> clip;
    float delay = 0;  // in seconds
    float volume = 1;
    bool isValid() const { return clip != nullptr; }
};
