// Writes what the loudspeakers would play into a WAV file, while the game runs on its own clock. Beside it lies a list
// of the sounds with their beginnings, which a sound editor shows as a track of labels.
#pragma once
#include <string>
#include <vector>

class SoundRecording {
public:
    explicit SoundRecording(const std::string& file);
    void save() const;

private:
    void listen();

    const std::string file;
    std::vector<float> samples;
    std::string labels;
    std::size_t soundsHeard = 0;
};
