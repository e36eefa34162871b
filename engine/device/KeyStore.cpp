#include "engine/device/KeyStore.h"

#include <memory>
#include <openssl/evp.h>

#include "engine/base/Exception.h"
#include "engine/data/Base64.h"
#include "engine/data/Secrets.h"

namespace {

// A record is this mark and, in base 64: the nonce, the text under AES-256-GCM, the tag.
constexpr std::string_view mark = "sealed1:";
constexpr std::size_t nonceSize = 12, tagSize = 16;

enum class Way { decrypt, encrypt };

// Turns the record's text in place. Encrypting fills the tag, decrypting checks it.
bool runCipher(Way way, const std::string& secret, Bytes& record) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> owned(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* const cipher = owned.get();
    const bool encrypts = way == Way::encrypt;
    const Sha256 key = sha256(bytesOf(secret));
    const int length = static_cast<int>(record.size() - nonceSize - tagSize);
    uint8_t *const text = record.data() + nonceSize, *const tag = text + length;
    int written = 0;
    return cipher && EVP_CipherInit_ex(cipher, EVP_aes_256_gcm(), nullptr, key.data(), record.data(), encrypts) &&
           EVP_CipherUpdate(cipher, text, &written, text, length) &&
           (encrypts || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, tagSize, tag)) &&
           EVP_CipherFinal_ex(cipher, tag, &written) &&
           (!encrypts || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, tagSize, tag));
}

}  // namespace

void KeyStore::open(std::string keyFile) {
    file = std::move(keyFile);
    key.clear();
}

const std::string& KeyStore::secret() {
    if (key.empty()) key = keptSecret(file);
    return key;
}

std::string KeyStore::seal(std::string_view text) {
    Bytes record = secretBytes(nonceSize);
    record.insert(record.end(), text.begin(), text.end());
    record.resize(record.size() + tagSize);
    if (!runCipher(Way::encrypt, secret(), record)) throw Exception("Can't encrypt a record");
    return std::string(mark) + base64(record);
}

bool KeyStore::isSealed(std::string_view text) { return text.starts_with(mark); }

std::optional<std::string> KeyStore::unseal(std::string_view sealed) try {
    if (!isSealed(sealed)) return std::nullopt;
    Bytes record = fromBase64(sealed.substr(mark.size()));
    if (record.size() < nonceSize + tagSize || !runCipher(Way::decrypt, secret(), record)) return std::nullopt;
    return std::string(record.begin() + nonceSize, record.end() - tagSize);
} catch (const Exception&) {
    return std::nullopt;
}
