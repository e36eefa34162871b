/*
 * Plays sound through OpenAL, with one source for each channel. Effects use a whole buffer shared
 * by all channels that play the clip, while music and streams queue short pieces that belong to
 * their channel. A channel is held from `startStream` until `release` lets it run out or `stop`
 * mutes it and `step` clears it some frames later; then `freeChannel` may give it away again. The
 * AL calls act on the current context, which the constructor sets, so one device must be gone
 * before the next is made.
 */
#include "engine/audio/AudioDevice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <cstdio>
#include <fcntl.h>
#include <unistd.h>

static constexpr int recorderRate = 48000;
static constexpr float mostMusicAhead = 5;   // seconds: the longest frame that isn't heard
static constexpr float musicInStock = 0.1f;  // seconds beyond that, so that most frames needn't decode
static constexpr int framesToFade = 3;       // longer than what is mixed at once

static ALCdevice* deviceOf(void* device) { return static_cast<ALCdevice*>(device); }

static ALuint newBuffer(const AudioClip& clip) {
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    // OpenAL copies the samples, so the clip may go right afterwards, as the pieces of a stream
    // do.
    alBufferData(buffer, clip.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, clip.samples().data(),
                 ALsizei(clip.samples().size() * sizeof(std::int16_t)), clip.rate());
    return buffer;
}

// While it lives nothing gets to the terminal: on a machine without a sound card the system's sound libraries complain
// there by themselves, and a game without sound is no failure.
class SilentTerminal {
public:
    SilentTerminal() {
        // What was written before still belongs on the terminal. The switch below holds for the
        // whole process, so output of other threads is lost too while it lasts.
        std::fflush(stderr);
        const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        if (nowhere < 0) return;
        terminal = fcntl(STDERR_FILENO, F_DUPFD_CLOEXEC, 0);
        // Only when the old target was saved; otherwise there would be no way back, and the
        // destructor does nothing.
        if (terminal >= 0) dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~SilentTerminal() {
        if (terminal < 0) return;
        dup2(terminal, STDERR_FILENO);
        close(terminal);
    }
    SilentTerminal(const SilentTerminal&) = delete;
    SilentTerminal& operator=(const SilentTerminal&) = delete;

private:
    int terminal = -1;
};

std::unique_ptr<AudioDevice> AudioDevice::openSpeakers() {
    // Lives until the device has its context as well, for that may also make the libraries
    // complain.
    const SilentTerminal silence;
    ALCdevice* device = alcOpenDevice(nullptr);
    if (!device) return nullptr;
    // Many loud sounds at once are turned down together instead of being cut off.
    const int attributes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    return std::unique_ptr<AudioDevice>(new AudioDevice(device, attributes));
}

std::unique_ptr<AudioDevice> AudioDevice::openRecorder() {
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!device) return nullptr;
    // A loopback device renders only when asked. `record` relies on this format, two floats a
    // frame, and without the limiter the levels are measured as they were mixed.
    const int attributes[] = {ALC_FREQUENCY,
                              recorderRate,
                              ALC_FORMAT_CHANNELS_SOFT,
                              ALC_STEREO_SOFT,
                              ALC_FORMAT_TYPE_SOFT,
                              ALC_FLOAT_SOFT,
                              ALC_OUTPUT_LIMITER_SOFT,
                              ALC_FALSE,
                              0};
    return std::unique_ptr<AudioDevice>(new AudioDevice(device, attributes));
}

AudioDevice::AudioDevice(void* opened, const int* attributes)
    : device(opened), context(alcCreateContext(deviceOf(opened), attributes)) {
    alcMakeContextCurrent(static_cast<ALCcontext*>(context));
    alDistanceModel(AL_NONE);  // whoever plays a sound works out its volume
    alGenFilters(1, &filter);
    alFilteri(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

AudioDevice::~AudioDevice() {
    // The order matters: a context should not be current when it is destroyed, and a device can't
    // be closed while it has one.
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(static_cast<ALCcontext*>(context));
    alcCloseDevice(deviceOf(device));  // frees channels, buffers and the filter
}

bool AudioDevice::isConnected() const {
    // If the question can't be answered, the device counts as connected, and `Audio` doesn't open
    // it again and again.
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(deviceOf(device), ALC_CONNECTED, 1, &connected);
    return connected == ALC_TRUE;
}

void AudioDevice::setPaused(bool paused) {
    if (paused)
        alcDevicePauseSOFT(deviceOf(device));
    else
        alcDeviceResumeSOFT(deviceOf(device));
}

void AudioDevice::step() {
    for (auto& [channel, playing] : channels)
        if (playing.framesToFade > 0) {
            // `clear` empties the entry but leaves it in the map, so the loop can go on.
            if (--playing.framesToFade == 0) clear(channel);
        } else if (playing.music) {
            // A tune begins with a second, and another one in each frame, so that none is felt. After a long frame
            // it gets all at once.
            const bool wasLong = secondsQueued(channel) < playing.musicAhead;
            // With 2 seconds as the aim, about 2.1 were queued. A frame of 16 ms leaves 2.084 and
            // the aim becomes 3; one of 200 ms leaves 1.9 and the aim becomes 5 at once.
            playing.musicAhead = wasLong ? mostMusicAhead : std::min(playing.musicAhead + 1, mostMusicAhead);
            feedMusic(channel, playing.musicAhead);
        }
}

void AudioDevice::feedMusic(Channel channel, float secondsAhead) {
    const Playing& playing = channels.at(channel);
    const float missing = playing.music ? secondsAhead - secondsQueued(channel) : 0;
    if (missing <= 0) return;
    if (const auto piece = playing.music->next(missing + musicInStock, playing.musicLoops)) append(channel, *piece);
}

std::vector<float> AudioDevice::record(float seconds) {
    // All that is about to be rendered must be queued first, since no `step` comes in between to
    // refill it.
    for (const auto& [channel, playing] : channels) feedMusic(channel, seconds);
    const int frames = int(seconds * recorderRate);
    // Two values a frame: half a second is 24,000 frames and 48,000 floats.
    std::vector<float> samples(std::size_t(frames) * 2);
    alcRenderSamplesSOFT(deviceOf(device), samples.data(), frames);
    return samples;
}

AudioDevice::Channel AudioDevice::freeChannel() {
    for (const auto& [channel, playing] : channels) {
        ALint state = AL_PLAYING;
        // A held channel counts as playing even when it is silent or has run dry, because its
        // voice still refers to it.
        if (!playing.isHeld) alGetSourcei(channel, AL_SOURCE_STATE, &state);
        if (state == AL_PLAYING) continue;
        clear(channel);
        return channel;
    }
    Channel made = none;
    alGenSources(1, &made);
    // When OpenAL has no more sources to give, the new sound stays unheard.
    return alGetError() == AL_NO_ERROR ? made : none;
}

unsigned AudioDevice::bufferOf(const std::shared_ptr<const AudioClip>& clip) {
    if (const auto found = buffers.find(clip); found != buffers.end()) return found->second;
    // Buffers of clips that are gone; one that still sounds can't be deleted yet.
    std::erase_if(buffers, [](const auto& entry) {
        if (!entry.first.expired()) return false;
        alDeleteBuffers(1, &entry.second);
        // An entry whose buffer is still in use stays, and is tried again the next time a clip
        // without a buffer comes along.
        return alGetError() == AL_NO_ERROR;
    });
    return buffers[clip] = newBuffer(*clip);
}

AudioDevice::Channel AudioDevice::start(const std::shared_ptr<const AudioClip>& clip, const VoiceSettings& settings,
                                        double position) {
    const Channel channel = startStream(settings);
    if (channel == none) return none;
    if (clip->isMusic()) {
        // Nothing is played yet: `append` starts the source with the first piece that `step` or
        // `record` feeds it.
        channels[channel].music = std::make_unique<MusicReader>(clip, position);
        set(channel, settings);  // again, for the reader does the looping
    } else {
        alSourcei(channel, AL_BUFFER, ALint(bufferOf(clip)));
        // Not 0 when a clip goes on after a change of device.
        alSourcef(channel, AL_SEC_OFFSET, float(position));
        alSourcePlay(channel);
    }
    return channel;
}

void AudioDevice::set(Channel channel, const VoiceSettings& settings) {
    if (channel == none) return;
    Playing& playing = channels.at(channel);
    playing.musicLoops = playing.music && settings.loop;
    alSourcef(channel, AL_GAIN, std::clamp(settings.volume, 0.f, 1.f));
    alSourcef(channel, AL_PITCH, std::max(settings.pitch, 0.f));
    // A looping source never reports a buffer as processed, so `secondsQueued` could not take
    // pieces out of a music queue.
    alSourcei(channel, AL_LOOPING, settings.loop && !playing.music);
    const Vec3 to = settings.direction;
    // OpenAL's listener looks along negative z, so a direction of (0, 0, 1) is heard from the
    // front.
    alSource3f(channel, AL_POSITION, to.x, to.y, -to.z);
    alFilterf(filter, AL_LOWPASS_GAINHF, std::clamp(settings.brightness, 0.f, 1.f));
    alSourcei(channel, AL_DIRECT_FILTER, ALint(filter));  // copies the filter as it is now
}

void AudioDevice::stop(Channel channel) {
    if (channel == none) return;
    alSourcef(channel, AL_GAIN, 0);  // cut off at once, it would click
    // The source plays on without a sound and is still held, so nobody takes it. With 3 here, the
    // third `step` from now clears it.
    channels.at(channel).framesToFade = framesToFade;
}

void AudioDevice::clear(Channel channel) {
    alSourceStop(channel);
    alSourcei(channel, AL_BUFFER, 0);
    // A buffer can be deleted only after the source has let go of it, hence the two calls before.
    // The shared buffers of effects are not among the pieces and stay.
    for (const Piece& piece : channels.at(channel).pieces) alDeleteBuffers(1, &piece.buffer);
    channels[channel] = {};
}

void AudioDevice::release(Channel channel) {
    if (channel == none) return;
    Playing& playing = channels.at(channel);
    // Music that went round until now has been read beyond its end.
    if (playing.music && !playing.music->isOver()) return stop(channel);
    alSourcei(channel, AL_LOOPING, AL_FALSE);
    // From now on `freeChannel` may take the channel, but not before the source has stopped by
    // itself.
    playing.isHeld = false;
}

AudioDevice::Channel AudioDevice::startStream(const VoiceSettings& settings) {
    const Channel channel = freeChannel();
    if (channel == none) return none;
    // This also makes the entry for a new source; `set` looks it up with `at`, which throws if
    // there is none.
    channels[channel].isHeld = true;
    alSourcei(channel, AL_SOURCE_RELATIVE, AL_TRUE);
    set(channel, settings);
    return channel;
}

void AudioDevice::append(Channel channel, const AudioClip& piece) {
    const ALuint buffer = newBuffer(piece);
    alSourceQueueBuffers(channel, 1, &buffer);
    channels.at(channel).pieces.push_back({buffer, piece.length()});
    ALint state = AL_PLAYING;
    alGetSourcei(channel, AL_SOURCE_STATE, &state);
    // A source that ran dry has stopped, and playing it again begins at the head of its queue. The
    // callers ask `secondsQueued` first, which removes the pieces already heard.
    if (state != AL_PLAYING) alSourcePlay(channel);
}

// Also tidies up: pieces that were heard leave the queue and their buffers are deleted.
float AudioDevice::secondsQueued(Channel channel) {
    std::vector<Piece>& queued = channels.at(channel).pieces;
    ALint over = 0;
    alGetSourcei(channel, AL_BUFFERS_PROCESSED, &over);
    for (; over > 0 && !queued.empty(); --over) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(channel, 1, &buffer);
        alDeleteBuffers(1, &buffer);
        queued.erase(queued.begin());
    }
    float heard = 0;
    // Read after the removal, as the offset counts from the first piece still queued. With four
    // pieces of 0.1 seconds, one of them over and 0.03 of the next heard, 0.27 remain.
    alGetSourcef(channel, AL_SEC_OFFSET, &heard);
    float seconds = -heard;
    for (const Piece& piece : queued) seconds += piece.seconds;
    return seconds;
}
