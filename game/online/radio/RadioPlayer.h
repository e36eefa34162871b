// Plays one live MP3 stream, from its request to its first error; its destruction stops it. Only the buffer is shared
// with the transfer's thread.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/audio/Voice.h"
#include "game/online/models/RadioStationData.h"
#include "game/online/radio/DoubleEndedStreamBuff.h"

class HttpTransfer;
struct mpg123_handle_struct;

class RadioPlayer {
public:
    enum class StreamingPlaybackState { Starting, Buffering, Playing };
    static constexpr int kbPerSec = 4096;  // bytes, in spite of its name

    RadioPlayer(const RadioStationData& station, int streamId);
    ~RadioPlayer();
    RadioPlayer(const RadioPlayer&) = delete;
    RadioPlayer& operator=(const RadioPlayer&) = delete;

    void update();  // once a frame
    StreamingPlaybackState PlaybackState() const { return playbackState; }
    StreamingStatus GetStreamingStatus() const;
    const std::string& errorReason() const { return errors; }  // empty without one

private:
    void request(const std::string& url);
    void noticeEndOfTransfer();
    void findFormat();
    void startWhenFilled();
    void watchReadPosition();
    bool feedDecoder();
    void ReadData(std::span<std::int16_t> samples);
    bool decode(std::span<std::int16_t> samples);
    void waitToCatchUp();
    void SendError(const std::string& text);

    const int minBufferTime;
    const std::shared_ptr<DoubleEndedStreamBuff> mpegStream;
    const std::unique_ptr<mpg123_handle_struct, void (*)(mpg123_handle_struct*)> decoder;
    std::shared_ptr<HttpTransfer> transfer;
    AudioStream format;  // without a rate until the decoder has found it
    Voice voice;

    StreamingPlaybackState playbackState = StreamingPlaybackState::Starting;
    std::string errors;
    std::int64_t lastReadPos = 0;
    double stateSince = 0, lastReadAt = 0;
    std::optional<double> zeroFillStarted;
};
