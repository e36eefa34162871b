/*
 * Draws random secrets, keeps one in a file between runs, and signs and compares with the help of
 * OpenSSL.
 */
#include "engine/data/Secrets.h"

#include <openssl/crypto.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"

Bytes secretBytes(std::size_t count) {
    Bytes bytes(count);
    if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) throw Exception("The system gives no random bytes");
    return bytes;
}

std::string keptSecret(const std::string& path) {
    const std::string fresh = hexText(secretBytes(32));
    if (path.empty()) return fresh;
    try {
        const std::string kept = readFileIfPresent(path).value_or("");
        // Just 64 lower-case hex digits count as kept; anything else, an absent file too, is
        // replaced by the fresh secret.
        if (kept.size() == fresh.size() && kept.find_first_not_of("0123456789abcdef") == kept.npos) return kept;
        writeFile(path, fresh, FileAccess::ownerOnly);
    } catch (const Exception& failure) {
        // A failed read or write ends here, and the caller still gets the fresh secret.
        logWarning(failure.message());
    }
    return fresh;
}

Sha256 hmacSha256(ByteView key, ByteView message) {
    Sha256 digest;
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), message.data(), message.size(), digest.data(),
              nullptr))
        throw Exception("Can't compute a signature");
    return digest;
}

bool isSameSecret(std::string_view a, std::string_view b) {
    // CRYPTO_memcmp reads the same number of bytes from both, so the lengths have to be equal
    // first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
