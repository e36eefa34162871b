/*
 * Registers the audio source and the loader for sound files, which logs a damaged file instead of
 * failing.
 */
#include "engine/audio/AudioSource.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"

void registerAudioTypes() {
    registerType<AudioSource>();
    const auto load = [](const ResourceFile& file) {
        const std::string content = file.read();
        try {
            return AudioClip::read(file.path, std::as_bytes(std::span(content)));
        } catch (const Exception& damage) {
            // One silent mono sample takes the sound's place, so whoever asked still gets a clip.
            logError(damage.what());
            return std::make_shared<AudioClip>(file.path, 1, 48000, std::vector<std::int16_t>(1));
        }
    };
    addResourceLoader<AudioClip>("sounds/", {".wav", ".ogg"}, load, true);
}
