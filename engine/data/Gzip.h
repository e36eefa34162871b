// Compression in the form that the server reads and writes. No text gives no bytes at all, and back.
#pragma once
#include <functional>
#include <memory>

#include "engine/data/Bytes.h"

Bytes gzip(std::string_view text);
constexpr std::size_t mostUnpackedBytes = 64 << 20;
// Throws when the data is damaged, cut short, or unpacks to more than `mostBytes`.
std::string gunzip(ByteView data, std::size_t mostBytes = mostUnpackedBytes);

// The same piece by piece, for what is too large to hold twice. What comes out goes to `sink`.
using ByteSink = std::function<void(ByteView)>;

class GzipWriter {
public:
    explicit GzipWriter(ByteSink sink);
    ~GzipWriter();
    void write(ByteView data);
    void finish();

private:
    struct Stream;
    std::unique_ptr<Stream> stream;
};

class GzipReader {
public:
    explicit GzipReader(ByteSink sink, std::size_t mostBytes = mostUnpackedBytes);
    ~GzipReader();
    void write(ByteView data);
    void finish();  // throws when the end is missing

private:
    struct Stream;
    std::unique_ptr<Stream> stream;
};
