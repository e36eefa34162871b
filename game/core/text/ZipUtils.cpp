/*
 * Moves compression and Base64 work off the calling thread. Each promise form hands its input and
 * a plain conversion function to onWorker, which runs it on the pool and turns a failure into one
 * exception type. The conversions are the synchronous forms, so both kinds give the same result.
 */
#include "game/core/text/ZipUtils.h"

#include "engine/async/Task.h"
#include "engine/data/Utf.h"
#include "game/core/errors/NonFatalException.h"

namespace {

template<class Given, class Result>
Task<Result> onWorker(std::string_view problem, Given given, Result (*convert)(const Given&)) {
    try {
        // The lambda borrows given and convert by reference; both live in this coroutine's frame,
        // which stays until the awaited work has ended.
        co_return co_await runOnPool([&] { return convert(given); });
    } catch (const Exception& exception) {
        // The first failure goes along as the cause, so its type isn't lost behind the new
        // message.
        throw NonFatalException(std::string(problem) + exception.message(), std::current_exception());
    }
}

}  // namespace

std::string ZipUtils::unzipBytesToString(ByteView bytes) { return cleanUtf8(gunzip(bytes)); }

Promise<Bytes> ZipUtils::zipStringToBytesAsync(std::string text) {
    // The types are written out because a lambda isn't turned into a function pointer while
    // template arguments are deduced.
    return onWorker<std::string, Bytes>("Failed to zip inputString: ", std::move(text),
                                        [](const std::string& text) { return zipStringToBytes(text); });
}
Promise<std::string> ZipUtils::unzipBytesToStringAsync(Bytes bytes) {
    return onWorker<Bytes, std::string>("Failed to unzip inputBytes: ", std::move(bytes),
                                        [](const Bytes& bytes) { return unzipBytesToString(bytes); });
}
Promise<std::string> ZipUtils::encodeBytesToStringAsync(Bytes bytes) {
    return onWorker<Bytes, std::string>("Failed to encode inputBytes: ", std::move(bytes),
                                        [](const Bytes& bytes) { return encodeBytesToString(bytes); });
}
Promise<Bytes> ZipUtils::decodeStringToBytesAsync(std::string text) {
    return onWorker<std::string, Bytes>("Failed to decode inputString: ", std::move(text),
                                        [](const std::string& text) { return decodeStringToBytes(text); });
}
