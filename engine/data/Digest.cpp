/*
 * Computes digests with OpenSSL in one call and writes bytes as hex or in the grouped form of a
 * GUID.
 */
#include "engine/data/Digest.h"

#include <openssl/evp.h>

#include "engine/base/Exception.h"

namespace {

// OpenSSL isn't told how much room there is, so the array must be as long as the method's result:
// 16 bytes for MD5, 32 for SHA-256.
template<class Digest>
Digest digestOf(ByteView data, const EVP_MD* method) {
    Digest digest;
    if (EVP_Digest(data.data(), data.size(), digest.data(), nullptr, method, nullptr) != 1)
        throw Exception("The digest can't be computed");
    return digest;
}

}  // namespace

Md5 md5(ByteView data) { return digestOf<Md5>(data, EVP_md5()); }
Sha256 sha256(ByteView data) { return digestOf<Sha256>(data, EVP_sha256()); }

std::string hexText(ByteView data) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : data) {
        // The upper half comes first: 0x4B gives "4b".
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string guidText(const Md5& digest) {
    std::string text;
    // Bytes 0 to 15 come out as 03020100-0504-0706-0809-0a0b0c0d0e0f.
    for (const int i : {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15}) {
        // These lengths include the dashes already written: 8, then 8 + 1 + 4 = 13, and so on.
        if (text.size() == 8 || text.size() == 13 || text.size() == 18 || text.size() == 23) text += '-';
        text += hexText({&digest[static_cast<size_t>(i)], 1});
    }
    return text;
}
