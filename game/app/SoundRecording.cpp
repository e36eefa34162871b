/*
 * Collects the sound of each frame in memory, together with a label for each sound that began, and
 * writes both files only when save is called.
 */
#include "game/app/SoundRecording.h"

#include <fstream>
#include <sndfile.h>

#include "engine/async/Frame.h"
#include "engine/audio/Audio.h"
#include "engine/base/Exception.h"
#include "engine/data/NumberText.h"

static constexpr int rate = 48000;
static constexpr float frame = 1 / 60.f;

SoundRecording::SoundRecording(const std::string& file) : file(file) {
    gameAudio().openRecorder();
    gameFrame().add(Phase::endOfFrame, "SoundRecording", [this] { listen(); });
}

void SoundRecording::listen() {
    const auto& played = gameAudio().played();
    // Two floats make one moment of stereo, so 96000 of them are one second.
    const float now = float(samples.size()) / (2 * rate);
    // Labels come before the frame's samples are added, so a sound is marked at the beginning of
    // its frame. Start and end are equal, which makes the label a point.
    for (; soundsHeard < played.size(); ++soundsHeard)
        labels += formatText("{0}\t{0}\t{1} {2}\n", now, played[soundsHeard].name, played[soundsHeard].volume);
    const std::vector<float> heard = gameAudio().record(frame);
    samples.insert(samples.end(), heard.begin(), heard.end());
}

void SoundRecording::save() const {
    SF_INFO format{};
    format.samplerate = rate;
    format.channels = 2;
    format.format = SF_FORMAT_WAV | SF_FORMAT_FLOAT;
    SNDFILE* const out = sf_open(file.c_str(), SFM_WRITE, &format);
    if (!out) throw Exception("can't write " + file + ": " + sf_strerror(nullptr));
    // The count is of single floats, not of stereo pairs.
    sf_write_float(out, samples.data(), sf_count_t(samples.size()));
    sf_close(out);
    std::ofstream(file + ".txt") << labels;
}
