/*
 * Turns recovery codes into digits of a chosen radix and back, and spells the digits as letters or
 * words. Writing goes through recoveryCodeToDigits and then digitsToUserCode; reading goes through
 * userCodeToDigits and then digitsToRecoveryCode. Both directions work on one 66-bit number, with
 * the code in the upper 64 bits and the checksum in the lowest two.
 */
#include "game/online/accounts/RecoveryCodeFormat.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <sstream>

#include "engine/base/Exception.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Folders.h"

namespace {

using Value = __uint128_t;
constexpr std::size_t codeByteLength = 8;
constexpr int checksumBits = 2;
// The first number that is too large, 2^66. The shift has to be done in Value, since 64 bits can't
// hold it.
constexpr Value valueLimit = Value(1) << (8 * codeByteLength + checksumBits);

// Takes the top two bits of the first hash byte: 0xB4 is 10110100 in binary and gives 2.
Value computeChecksum(ByteView code) { return sha256(code)[0] >> (8 - checksumBits); }

}  // namespace

std::vector<int> recoveryCodeToDigits(ByteView code, int radix) {
    if (code.size() != codeByteLength) throw Exception("Invalid code length.");
    Value value = 0;
    for (const uint8_t byte : code) value = value << 8 | byte;
    value = value << checksumBits | computeChecksum(code);
    std::vector<int> digits;
    // Runs until the digits could hold every number below the limit, not until value is 0. Leading
    // zeros are therefore kept and the length depends on the radix alone: 12 digits for 58, 15 for
    // 26 and 6 for 2048. The lowest digit comes out first, so each one is put in front.
    for (Value covered = 1; covered < valueLimit; covered *= radix, value /= radix)
        digits.insert(digits.begin(), static_cast<int>(value % radix));
    return digits;
}

Bytes digitsToRecoveryCode(const std::vector<int>& digits, int radix) {
    Value value = 0;
    for (const int digit : digits) {
        value = value * radix + digit;
        // Checked after every digit, so that value is below 2^66 before each multiplication and a
        // long input can't overflow 128 bits.
        if (value >= valueLimit) throw Exception("Code resulted in too many bytes.");
    }
    Bytes code(codeByteLength);
    // Puts the highest byte first, as it was read: index 0 shifts by 58 and index 7 by 2, which
    // drops the checksum.
    for (std::size_t index = 0; index < codeByteLength; ++index)
        code[index] = static_cast<uint8_t>(value >> (checksumBits + 8 * (codeByteLength - 1 - index)));
    if (computeChecksum(code) != value % (1 << checksumBits)) throw Exception("Checksum mismatch");
    return code;
}

// ---- letters ----

using Letters = AlphabetRecoveryCodeFormat;
const Letters AlphabetRecoveryCodeFormat::BASE58_BTC("123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz", 58);
const Letters AlphabetRecoveryCodeFormat::ALPHA_ALL_CAPS("ABCDEFGHIJKLMNOPQRSTUVWXYZ", 26);
const Letters& Letters::BASE58_DEFAULT = BASE58_BTC;
const Letters& Letters::DEFAULT = ALPHA_ALL_CAPS;

// The radix only checks the length of the alphabet; radix() reports the size itself. Duplicates
// are refused because find stops at the first match: with "ABA", digit 2 would be written as A and
// read back as 0.
AlphabetRecoveryCodeFormat::AlphabetRecoveryCodeFormat(std::string symbols, int radix) : alphabet(std::move(symbols)) {
    if (std::ssize(alphabet) != radix)
        throw Exception("Alphabet must contain exactly " + std::to_string(radix) + " characters");
    if (std::set(alphabet.begin(), alphabet.end()).size() != alphabet.size())
        throw Exception("Alphabet must not contain any duplicate characters");
}

std::string AlphabetRecoveryCodeFormat::digitsToUserCode(const std::vector<int>& digits) const {
    std::string written;
    for (const int digit : digits) written += alphabet.at(digit);
    return written;
}

std::vector<int> AlphabetRecoveryCodeFormat::userCodeToDigits(const std::string& written) const {
    std::vector<int> digits;
    for (const char symbol : written) {
        const std::size_t digit = alphabet.find(symbol);
        if (digit == alphabet.npos)
            throw Exception(std::string("Illegal character '") + symbol + "' in AlphabetRecoveryCodeFormat");
        digits.push_back(static_cast<int>(digit));
    }
    return digits;
}

// ---- words ----

const BIP39RecoveryCodeFormat& BIP39RecoveryCodeFormat::EN() {
    // Built on the first call and then shared. If reading or checking the list throws, the next
    // call tries again.
    static const BIP39RecoveryCodeFormat english = [] {
        std::istringstream list(readFile(contentFolder() + "/Data/bip39-english.words"));
        return BIP39RecoveryCodeFormat(Words(std::istream_iterator<std::string>(list), {}));
    }();
    return english;
}

BIP39RecoveryCodeFormat::BIP39RecoveryCodeFormat(Words words) : wordList(std::move(words)) {
    if (std::ssize(wordList) != radix()) throw Exception("Word list must contain exactly 2048 words");
}

BIP39RecoveryCodeFormat::Words BIP39RecoveryCodeFormat::digitsToUserCode(const std::vector<int>& digits) const {
    Words written;
    for (const int digit : digits) written.push_back(wordList.at(digit));
    return written;
}

// A word's digit is its position in the list, so reordering the list would change what written
// codes mean.
std::vector<int> BIP39RecoveryCodeFormat::userCodeToDigits(const Words& written) const {
    std::vector<int> digits;
    for (const std::string& word : written) {
        const auto found = std::ranges::find(wordList, word);
        if (found == wordList.end()) throw Exception("Word not found in list");
        digits.push_back(static_cast<int>(found - wordList.begin()));
    }
    return digits;
}
