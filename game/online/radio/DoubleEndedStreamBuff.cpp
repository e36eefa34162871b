/*
 * Keeps a byte ring with two positions that count all bytes ever read and written. They only grow:
 * their difference is the depth, and the remainder by the ring's size gives the place. One mutex
 * guards positions, flag and error, and the condition variable wakes a writer that waits for room.
 */
#include "game/online/radio/DoubleEndedStreamBuff.h"

#include <algorithm>

using Buffer = DoubleEndedStreamBuff;

namespace {
constexpr float pitchSamples = 120;
constexpr int longestBufferTime = 60;  // seconds, whatever the station asks for
}  // namespace

// The ring holds one and a half times the maximum, in whole slabs. With 16000 bytes a second and
// times of 2 and 4, the minimum is 32000, the maximum 64000 and the ring 94 slabs, 96256 bytes. A
// maximum below the minimum is raised to it. The threshold is two slabs here; with a minimum of
// 1000 it would be (1024 + 1000) / 2 = 1012.
DoubleEndedStreamBuff::DoubleEndedStreamBuff(int bytesPerSecond, int minBufferTime, int maxBufferTime)
    : minBufferSizeBytes(std::clamp(minBufferTime, 1, longestBufferTime) * bytesPerSecond),
      maxBufferSizeBytes(
          std::max<std::int64_t>(std::clamp(maxBufferTime, 1, longestBufferTime) * bytesPerSecond, minBufferSizeBytes)),
      zeroFillThreshold(minBufferSizeBytes < 2 * slabSize ? (slabSize + minBufferSizeBytes) / 2 : 2 * slabSize),
      ring(static_cast<std::size_t>((maxBufferSizeBytes * 3 / 2 / slabSize + 1) * slabSize)) {}

// Must not run on the reader's thread: before the streaming is established, a full ring blocks
// until somebody else reads, establishes or fails. Afterwards a full ring is an error, and the
// rest of the piece is dropped.
void DoubleEndedStreamBuff::Write(std::string_view bytes) {
    std::unique_lock lock(mutex);
    const auto hasRoom = [this] { return sourcePos - pos < std::ssize(ring); };
    for (const char byte : bytes) {
        changed.wait(lock, [&] { return hasRoom() || streamingEstablished || !errorReason.empty(); });
        if (!hasRoom()) fail("Buffer full.");
        if (!errorReason.empty()) return;
        ring[static_cast<std::size_t>(sourcePos++ % std::ssize(ring))] = byte;
    }
}

bool DoubleEndedStreamBuff::Read(std::span<char, slabSize> slab) {
    const std::lock_guard lock(mutex);
    if (sourcePos - pos < slabSize) fail("Hit Front Of Bufer");
    if (!errorReason.empty()) return false;
    // The copy never crosses the ring's end, because pos moves in whole slabs and the ring is made
    // of whole slabs.
    std::copy_n(ring.begin() + pos % std::ssize(ring), slabSize, slab.begin());
    pos += slabSize;
    changed.notify_one();
    return true;
}

void DoubleEndedStreamBuff::StreamingEstablished() {
    const std::lock_guard lock(mutex);
    streamingEstablished = true;
    changed.notify_one();
}

void DoubleEndedStreamBuff::SetError(std::string reason) {
    const std::lock_guard lock(mutex);
    fail(std::move(reason));
}

// The mutex isn't recursive, so code that already holds it calls this and not SetError.
void DoubleEndedStreamBuff::fail(std::string reason) {
    if (errorReason.empty()) errorReason = std::move(reason);
    changed.notify_one();
}

std::string DoubleEndedStreamBuff::ErrorReason() const {
    const std::lock_guard lock(mutex);
    return errorReason;
}

std::int64_t DoubleEndedStreamBuff::GetReadPos() const {
    const std::lock_guard lock(mutex);
    return pos;
}

std::int64_t DoubleEndedStreamBuff::GetWritePos() const {
    const std::lock_guard lock(mutex);
    return sourcePos;
}

// Both positions are read under one lock; two separate getters could straddle a write.
std::int64_t DoubleEndedStreamBuff::BufferDepth() const {
    const std::lock_guard lock(mutex);
    return sourcePos - pos;
}

// Outside the limits the extreme is returned at once and the smoothed value stays as it was.
// Between them one part of the target is mixed with 120 parts of the old pitch: at depth 56000
// between 32000 and 64000 the target is 1.005, and an old pitch of 1 becomes about 1.00004.
float DoubleEndedStreamBuff::PitchBend() {
    const std::int64_t depth = BufferDepth();
    if (depth < minBufferSizeBytes) return minPitchBend;
    if (depth > maxBufferSizeBytes) return maxPitchBend;
    if (minBufferSizeBytes == maxBufferSizeBytes) return 1;
    const float share =
        static_cast<float>(depth - minBufferSizeBytes) / static_cast<float>(maxBufferSizeBytes - minBufferSizeBytes);
    const float target = minPitchBend + share * (maxPitchBend - minPitchBend);
    return oldBentPitch = (target + oldBentPitch * pitchSamples) / (pitchSamples + 1);
}

// With a minimum of 32000: Red below 2048, Orange below 16000, Yellow below 32000, then Green.
// Black isn't given here; it is for owners that have no running stream.
StreamingStatus DoubleEndedStreamBuff::GetStreamingStatus() const {
    const std::lock_guard lock(mutex);
    const std::int64_t depth = sourcePos - pos;
    if (!streamingEstablished || depth < zeroFillThreshold) return StreamingStatus::Red;
    if (depth < minBufferSizeBytes / 2) return StreamingStatus::Orange;
    return depth < minBufferSizeBytes ? StreamingStatus::Yellow : StreamingStatus::Green;
}
