/*
 * Packs and unpacks gzip data piece by piece with zlib. write() hands its input to run(), which
 * passes each filled part of a fixed buffer to the sink, and finish() closes the work after the
 * last write. gzip() and gunzip() do the whole of it for data in memory.
 */
#include "engine/data/Gzip.h"

#include <algorithm>
#include <array>
#include <zlib.h>

#include "engine/base/Exception.h"

namespace {

constexpr int gzipWindow = 15 + 16;  // the largest window, in gzip's wrapper
// Larger input is handed over in several pieces of at most this size.
constexpr size_t most = 1 << 30;     // zlib counts in 32 bits

}  // namespace

// Lives on the heap because zlib's inner state points back to the z_stream, which therefore must
// not move.
struct GzipWriter::Stream {
    z_stream state{};
    ByteSink sink;
    // Stays false without input, and then finish() writes nothing: empty data gives an empty
    // result, not an empty gzip part.
    bool hasData = false;

    // A full buffer may mean that more output waits, so it goes on until some room is left. By
    // then all input is used up.
    void run(int flush) {
        std::array<uint8_t, 16384> out;
        do {
            state.next_out = out.data();
            state.avail_out = out.size();
            deflate(&state, flush);
            // The view points into the local buffer, so the sink has to use or copy it before it
            // returns. It may be empty.
            sink({out.data(), out.size() - state.avail_out});
        } while (state.avail_out == 0);
    }
};

GzipWriter::GzipWriter(ByteSink sink) : stream(std::make_unique<Stream>()) {
    stream->sink = std::move(sink);
    if (deflateInit2(&stream->state, 6, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Exception("No memory to compress with");
}

GzipWriter::~GzipWriter() { deflateEnd(&stream->state); }

void GzipWriter::write(ByteView data) {
    while (!data.empty()) {
        const size_t size = std::min(data.size(), most);
        stream->hasData = true;
        // zlib's field isn't const, but the input is only read.
        stream->state.next_in = const_cast<uint8_t*>(data.data());
        stream->state.avail_in = static_cast<uInt>(size);
        stream->run(Z_NO_FLUSH);
        data = data.subspan(size);
    }
}

void GzipWriter::finish() {
    // Writes what zlib still holds back and the closing checksum, so nothing can be written after
    // it.
    if (stream->hasData) stream->run(Z_FINISH);
}

struct GzipReader::Stream {
    z_stream state{};
    ByteSink sink;
    bool isInside = false;  // between the start and the end of a part; data may have several
    // How many unpacked bytes may still come, over all parts and writes together.
    size_t room = 0;

    void run() {
        std::array<uint8_t, 16384> out;
        do {
            state.next_out = out.data();
            state.avail_out = out.size();
            // Set before unpacking, since even one byte of a header starts a part that must be
            // completed.
            isInside = true;
            const int result = inflate(&state, Z_NO_FLUSH);
            // Z_BUF_ERROR only says that nothing could be done without more input; the next write
            // brings it.
            if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR)
                throw Exception(std::string("Damaged gzip data: ") + (state.msg ? state.msg : "unreadable"));
            const size_t size = out.size() - state.avail_out;
            // Checked before the sink gets the piece, so the sink never receives more than the
            // limit in total.
            if (size > room) throw Exception("The gzip data unpacks to too much");
            room -= size;
            sink({out.data(), size});
            if (result == Z_STREAM_END) {
                isInside = false;
                // Prepares for a further part right behind this one; the input not yet read stays
                // in place.
                inflateReset(&state);
            }
        } while (state.avail_in > 0 || (isInside && state.avail_out == 0));
    }
};

GzipReader::GzipReader(ByteSink sink, std::size_t mostBytes) : stream(std::make_unique<Stream>()) {
    stream->room = mostBytes;
    stream->sink = std::move(sink);
    if (inflateInit2(&stream->state, gzipWindow) != Z_OK) throw Exception("No memory to decompress with");
}

GzipReader::~GzipReader() { inflateEnd(&stream->state); }

void GzipReader::write(ByteView data) {
    while (!data.empty()) {
        const size_t size = std::min(data.size(), most);
        stream->state.next_in = const_cast<uint8_t*>(data.data());
        stream->state.avail_in = static_cast<uInt>(size);
        stream->run();
        data = data.subspan(size);
    }
}

void GzipReader::finish() {
    // No data at all passes, which fits the empty result of the writer.
    if (stream->isInside) throw Exception("The gzip data is cut short");
}

Bytes gzip(std::string_view text) {
    Bytes result;
    GzipWriter writer([&](ByteView part) { result.insert(result.end(), part.begin(), part.end()); });
    writer.write(bytesOf(text));
    writer.finish();
    return result;
}

// The limit guards memory: a small input can unpack to a huge text, and beyond mostBytes this
// throws.
std::string gunzip(ByteView data, std::size_t mostBytes) {
    std::string result;
    GzipReader reader([&](ByteView part) { result += textOf(part); }, mostBytes);
    reader.write(data);
    reader.finish();
    return result;
}
