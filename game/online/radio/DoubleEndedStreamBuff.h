// The ring between a live stream and its decoder. The transfer's thread writes, the main thread reads, and the distance
// between the two steers the speed of the playback. Once it has failed it stays so.
#pragma once
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class StreamingStatus { Black, Red, Orange, Yellow, Green };

class DoubleEndedStreamBuff {
public:
    static constexpr int slabSize = 1024;
    static constexpr float minPitchBend = 0.99f, maxPitchBend = 1.01f;

    DoubleEndedStreamBuff(int bytesPerSecond, int minBufferTime, int maxBufferTime);

    // When the ring is full it waits for the reader, but only until the streaming is established.
    void Write(std::string_view bytes);
    // The next slab. False, and the buffer has failed, when that isn't whole yet.
    bool Read(std::span<char, slabSize> slab);

    void StreamingEstablished();
    void SetError(std::string reason);  // the first one counts; a writer that waits gives up
    bool HasError() const { return !ErrorReason().empty(); }
    std::string ErrorReason() const;

    std::int64_t GetReadPos() const;
    std::int64_t GetWritePos() const;
    std::int64_t BufferDepth() const;
    bool CrossedZeroFilledThreshold() const { return BufferDepth() < zeroFillThreshold; }
    float PitchBend();  // follows the depth a little with each call; for the reader
    StreamingStatus GetStreamingStatus() const;

private:
    void fail(std::string reason);  // under the lock

    const std::int64_t minBufferSizeBytes, maxBufferSizeBytes, zeroFillThreshold;
    float oldBentPitch = 1;

    mutable std::mutex mutex;
    std::condition_variable changed;
    std::vector<char> ring;
    std::int64_t pos = 0, sourcePos = 0;
    bool streamingEstablished = false;
    std::string errorReason;
};
