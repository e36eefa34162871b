// Text as it travels compressed. The forms that return a promise work on another thread; they fail with a
// `NonFatalException`.
#pragma once
#include "engine/async/Promise.h"
#include "engine/data/Base64.h"
#include "engine/data/Gzip.h"

class ZipUtils {
public:
    static Bytes zipStringToBytes(std::string_view text) { return gzip(text); }
    static std::string unzipBytesToString(ByteView bytes);
    static std::string encodeBytesToString(ByteView bytes) { return base64(bytes); }
    static Bytes decodeStringToBytes(std::string_view text) { return fromBase64(text); }

    static Promise<Bytes> zipStringToBytesAsync(std::string text);
    static Promise<std::string> unzipBytesToStringAsync(Bytes bytes);
    static Promise<std::string> encodeBytesToStringAsync(Bytes bytes);
    static Promise<Bytes> decodeStringToBytesAsync(std::string text);
};
