/*
 * Makes a random GUID of version 4 from OpenSSL's random bytes.
 */
#include "engine/data/Guid.h"

#include <openssl/rand.h>

#include "engine/base/Exception.h"
#include "engine/data/Digest.h"

std::string newGuid() {
    std::array<uint8_t, 16> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw Exception("The system gives no random bytes");
    // guidText() writes byte 7 before byte 6, so this 4 leads the third group.
    bytes[7] = static_cast<uint8_t>((bytes[7] & 0x0F) | 0x40);  // the marks of a random one
    // The top two bits become 10, so the fourth group starts with 8, 9, a or b.
    bytes[8] = static_cast<uint8_t>((bytes[8] & 0x3F) | 0x80);
    return guidText(bytes);
}
