/*
 * Ties the field names of a sound record to its members, so that described data can fill it.
 */
#include "game/table/render/parts/AudioClipContainer.h"

#include "engine/audio/AudioClip.h"
#include "engine/types/TypeDescription.h"

void AudioClipContainer::describe(TypeDescription<AudioClipContainer>& type) {
    type.field("clip", &AudioClipContainer::clip)
        .field("delay", &AudioClipContainer::delay)
        .field("volume", &AudioClipContainer::volume);
}
