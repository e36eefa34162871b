// The described fields of the sound's types.
#include "engine/audio/AudioSource.h"
#include "engine/audio/AudioTypes.h"
#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/TypeDescription.h"
#include "engine/scene/Resources.h"

// A clip has a name and no described fields; its content comes from the loader below.
void AudioClip::describe(TypeDescription<AudioClip>& type) { type.name("AudioClip"); }

static void describe(EnumDescription<RollOff>& type) {
    type.value("Logarithmic", RollOff::Logarithmic).value("Linear", RollOff::Linear);
}

// Properties go through the setters because a new clip has to stop the old one, and because pitch
// and loop live in the voice's settings. Plain fields are written directly, as nothing depends on
// them.
void AudioSource::describe(TypeDescription<AudioSource>& type) {
    type.name("AudioSource")
        .base<Component>()
        .property("clip", &AudioSource::clip, &AudioSource::setClip)
        .property("volume", &AudioSource::volume, &AudioSource::setVolume)
        .property("pitch", &AudioSource::pitch, &AudioSource::setPitch)
        .property("loop", &AudioSource::loop, &AudioSource::setLoop)
        .property("spatialBlend", &AudioSource::spatialBlend, &AudioSource::setSpatialBlend)
        .property("minDistance", &AudioSource::minDistance, &AudioSource::setMinDistance)
        .property("maxDistance", &AudioSource::maxDistance, &AudioSource::setMaxDistance)
        .property("rollOff", &AudioSource::rollOff, &AudioSource::setRollOff)
        .field("priority", &AudioSource::priority)
        .field("stereoPan", &AudioSource::stereoPan)
        .field("reverbZoneMix", &AudioSource::reverbZoneMix)
        .field("dopplerLevel", &AudioSource::dopplerLevel)
        .field("spread", &AudioSource::spread)
        .field("bypassEffects", &AudioSource::bypassEffects)
        .field("bypassListenerEffects", &AudioSource::bypassListenerEffects)
        .field("bypassReverbZones", &AudioSource::bypassReverbZones)
        .operation("play", &AudioSource::play)
        .operation("stop", &AudioSource::stop);
}

void registerAudioTypes() {
    registerTypes<AudioSource>();
    // Both returns must have the same type, a shared pointer to a clip that may be changed, or the
    // lambda's return type can't be deduced.
    const auto load = [](const ResourceFile& file) {
        // The span below only views this string, which is gone when the lambda returns, so a clip
        // can't keep the span itself.
        const std::string content = file.read();
        try {
            // Only an `Exception` is caught here; another kind, such as a failed allocation,
            // leaves the loader.
            return AudioClip::read(file.path, std::as_bytes(std::span(content)));
        } catch (const Exception& damage) {
            logError(damage.what());
            return std::make_shared<AudioClip>(file.path, 1, 48000, std::vector<std::int16_t>(1));
        }
    };
    addResourceLoader<AudioClip>("sounds/", {".wav", ".ogg"}, load, true);
}
