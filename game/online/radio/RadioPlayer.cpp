/*
 * Plays one MP3 stream from a URL. The transfer writes into the shared buffer, update() moves the
 * state from Starting through Buffering to Playing, and the voice pulls samples through ReadData,
 * which feeds slabs to mpg123. Buffering has two halves: finding the format, then filling up. Any
 * error text is final: the player does nothing more, and its owner has to make another.
 */
#include "game/online/radio/RadioPlayer.h"

#include <array>
#include <mpg123.h>

#include "engine/async/Clock.h"
#include "engine/audio/Audio.h"
#include "engine/base/Exception.h"
#include "engine/net/Http.h"

using Buffer = DoubleEndedStreamBuff;

namespace {

constexpr std::int64_t firstReadSize = 16'384;  // what has no sound in so many bytes is no MP3
// Bounds the work of one request for samples, even if the data yields no sound.
constexpr int mostSlabsARead = 16;
constexpr double fadeInSeconds = 0.5;

double now() { return gameClock().unscaledTime(); }

// All formats are cleared first and 16-bit mono and stereo allowed at every rate (0), so the
// output fits the int16 samples of the voice. Null if mpg123 gives no handle; feedDecoder then
// refuses.
mpg123_handle* newDecoder() {
    mpg123_handle* const decoder = mpg123_new(nullptr, nullptr);
    if (!decoder) return nullptr;
    mpg123_param(decoder, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_IGNORE_INFOFRAME, 0);
    mpg123_format_none(decoder);
    mpg123_format2(decoder, 0, MPG123_MONO | MPG123_STEREO, MPG123_ENC_SIGNED_16);
    mpg123_open_feed(decoder);
    return decoder;
}

}  // namespace

// A rate of 0 means that the format isn't known yet. The sample callback holds this, so the player
// must stay where it was made. The buffer is shared because the transfer's callback keeps it too.
RadioPlayer::RadioPlayer(const RadioStationData& station, int streamId)
    : minBufferTime(std::max(station.minRadioBufferTime, 1)),
      mpegStream(std::make_shared<Buffer>(kbPerSec, station.minRadioBufferTime, station.maxRadioBufferTime)),
      decoder(newDecoder(), mpg123_delete),
      format{"radio " + std::to_string(streamId), 1, 0,
             [this](std::span<std::int16_t> samples) { ReadData(samples); }} {
    try {
        request(station.radioURL);
    } catch (const Exception&) {
        // There may be no transfer now; update() looks at the errors before it touches that.
        SendError("Failed to hook begin of stream.");
    }
}

RadioPlayer::~RadioPlayer() {
    if (transfer) transfer->abort();
    // Also wakes a writer that waits for room, so the transfer's thread isn't left blocked.
    mpegStream->SetError("The stream was closed.");
}

void RadioPlayer::request(const std::string& url) {
    // The callback holds the buffer and not the player, so a late piece meets a failed buffer and
    // is dropped. The body of an unsuccessful reply isn't written, which noticeEndOfTransfer later
    // sees as a write position of 0.
    transfer =
        sendHttp({.url = url, .bodySink = [buffer = mpegStream](const HttpResponse& head, std::string_view piece) {
                      if (head.isSuccess()) buffer->Write(piece);
                  }});
}

StreamingStatus RadioPlayer::GetStreamingStatus() const {
    if (playbackState == StreamingPlaybackState::Starting) return StreamingStatus::Black;
    return zeroFillStarted || !errors.empty() ? StreamingStatus::Red : mpegStream->GetStreamingStatus();
}

// ---- each frame ----

void RadioPlayer::update() {
    // Comes before the look at the buffer, so a broken transfer is reported in the same frame.
    if (errors.empty()) noticeEndOfTransfer();
    if (!errors.empty()) return;
    if (mpegStream->HasError())
        return SendError("Zero Buffer Fill Because Stream Error.\n" + mpegStream->ErrorReason());
    if (playbackState == StreamingPlaybackState::Starting) {
        if (!transfer->hasHead()) return;
        playbackState = StreamingPlaybackState::Buffering;
        // The time spent connecting doesn't count towards the limit for a stale read position.
        lastReadAt = now();
    }
    if (playbackState == StreamingPlaybackState::Buffering) format.rate == 0 ? findFormat() : startWhenFilled();
    if (playbackState == StreamingPlaybackState::Playing) {
        // A quarter of a second after the start the volume is 0.5, from half a second on it is 1.
        voice.settings.volume = static_cast<float>(std::min((now() - stateSince) / fadeInSeconds, 1.0));
        // Playback is only ever sped up, to shorten a deep buffer; a shallow one plays at normal
        // speed.
        voice.settings.pitch = std::max(mpegStream->PitchBend(), 1.f);
    }
    watchReadPosition();
}

// A stream that has simply ended is played until it runs dry.
void RadioPlayer::noticeEndOfTransfer() {
    if (transfer->response().isPending()) return;
    const HttpResponse& response = transfer->response().value();
    if (mpegStream->GetWritePos() > 0) {
        if (!response.error.empty()) mpegStream->SetError("sourceStream exception: " + response.error);
    } else if (!response.error.empty()) {
        SendError("Someone aborted the web response before we started the async op.");
    } else {
        SendError(response.isSuccess() ? "Stream content length is empty."
                                       : "Response Stream is Null.. not a streaming reply.");
    }
}

// Feeds slab by slab until mpg123 knows the format, and goes on in the next frame when the bytes
// run out. After 16 slabs, 16384 bytes, without a format it gives up.
void RadioPlayer::findFormat() {
    while (mpegStream->BufferDepth() >= Buffer::slabSize) {
        if (mpegStream->GetReadPos() >= firstReadSize || !feedDecoder()) return SendError("Failed to decode data.");
        long rate = 0;
        int encoding = 0;
        // Asking for the format also clears mpg123's mark of a new format, so the first read in
        // decode() doesn't stop at it.
        if (mpg123_getformat(decoder.get(), &rate, &format.channels, &encoding) != MPG123_OK) continue;
        format.rate = static_cast<int>(rate);
        // The time limit for filling starts here, not with the reply's head.
        stateSince = now();
        return mpegStream->StreamingEstablished();
    }
}

void RadioPlayer::startWhenFilled() {
    // Reaching the minimum may not be enough: the smoothed pitch starts at 1 and drops below it
    // while the depth is in the lower half of the range. With a minimum time of 3 the wait ends in
    // an error after 6 seconds.
    if (mpegStream->PitchBend() < 1) {
        if (now() > stateSince + 2 * minBufferTime) SendError("Failed to start buffering");
        return;
    }
    playbackState = StreamingPlaybackState::Playing;
    // Nothing was read while the buffer filled, so the stale limit starts afresh.
    stateSince = lastReadAt = now();
    voice.settings.volume = 0;
    voice.play(gameAudio(), format);
}

// While the buffer fills, for the first time or anew, nothing is read on purpose: those waits have limits of their own.
void RadioPlayer::watchReadPosition() {
    const bool isFilling = zeroFillStarted || (playbackState == StreamingPlaybackState::Buffering && format.rate != 0);
    const std::int64_t position = mpegStream->GetReadPos();
    // The exchange stands first so that the last position is updated during filling as well.
    if (std::exchange(lastReadPos, position) != position || isFilling)
        lastReadAt = now();
    else if (now() > lastReadAt + minBufferTime)
        SendError("Stale read position. Something is stuck somewhere.");
}

// ---- samples ----

bool RadioPlayer::feedDecoder() {
    std::array<char, Buffer::slabSize> slab;
    // The order matters: without a decoder no slab is used up, and only a whole slab is fed. A
    // failed read also leaves the buffer failed.
    return decoder && mpegStream->Read(slab) &&
           mpg123_feed(decoder.get(), reinterpret_cast<const unsigned char*>(slab.data()), slab.size()) == MPG123_OK;
}

void RadioPlayer::ReadData(std::span<std::int16_t> samples) {
    // Silence is written first, so each early return below leaves valid samples.
    std::ranges::fill(samples, 0);
    if (!errors.empty() || mpegStream->HasError()) return;
    // Once silence has begun, only waitToCatchUp ends it, even if the depth is back over the
    // threshold.
    if (zeroFillStarted || mpegStream->CrossedZeroFilledThreshold()) return waitToCatchUp();
    if (!decode(samples)) SendError("Failed to decode data.");
}

// A change of format counts as a failure, so that the stream starts over in the new one.
bool RadioPlayer::decode(std::span<std::int16_t> samples) {
    std::span<std::byte> open = std::as_writable_bytes(samples);
    for (int slabs = 0; slabs < mostSlabsARead; ++slabs) {
        std::size_t filled = 0;
        const int status = mpg123_read(decoder.get(), open.data(), open.size(), &filled);
        open = open.subspan(filled);
        // Full samples count as success whatever the status says. Otherwise the next read
        // continues behind what is already filled.
        if (open.empty()) return true;
        if (status != MPG123_NEED_MORE || !feedDecoder()) return false;
    }
    return false;
}

// Silence begins under the low threshold but ends only when the pitch is back at 1, well above it,
// so the sound doesn't flicker on and off. The call that ends it is still silent; decoding resumes
// with the next.
void RadioPlayer::waitToCatchUp() {
    if (!zeroFillStarted) zeroFillStarted = now();
    if (mpegStream->PitchBend() >= 1)
        zeroFillStarted.reset();
    else if (now() > *zeroFillStarted + 2 * minBufferTime)
        SendError("We've spent too much time waiting to catch up. Die off.");
}

// Later errors are added as new lines, whereas the buffer keeps only its first.
void RadioPlayer::SendError(const std::string& text) { errors += (errors.empty() ? "" : "\n") + text; }
