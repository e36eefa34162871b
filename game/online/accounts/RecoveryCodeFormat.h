// A recovery code as a person writes it down: its 8 bytes and 2 check bits, as a fixed number of letters or words.
#pragma once
#include <string>
#include <vector>

#include "engine/data/Bytes.h"

// The arithmetic that all forms share. Both throw for what is no code.
std::vector<int> recoveryCodeToDigits(ByteView code, int radix);
Bytes digitsToRecoveryCode(const std::vector<int>& digits, int radix);

template<class T>
class RecoveryCodeFormat {
public:
    virtual ~RecoveryCodeFormat() = default;
    T recoveryCodeToUserFormat(ByteView code) const { return digitsToUserCode(recoveryCodeToDigits(code, radix())); }
    // Takes the symbols exactly as they are: blanks and small letters are the caller's to remove. Throws for a code
    // that was mistyped, in three cases of four.
    Bytes userFormatToRecoveryCode(const T& written) const {
        return digitsToRecoveryCode(userCodeToDigits(written), radix());
    }

protected:
    virtual T digitsToUserCode(const std::vector<int>& digits) const = 0;
    virtual std::vector<int> userCodeToDigits(const T& written) const = 0;
    virtual int radix() const = 0;
};

class AlphabetRecoveryCodeFormat : public RecoveryCodeFormat<std::string> {
public:
    static const AlphabetRecoveryCodeFormat BASE58_BTC, ALPHA_ALL_CAPS;
    static const AlphabetRecoveryCodeFormat &BASE58_DEFAULT, &DEFAULT;

    AlphabetRecoveryCodeFormat(std::string alphabet, int radix);

private:
    std::string digitsToUserCode(const std::vector<int>& digits) const override;
    std::vector<int> userCodeToDigits(const std::string& written) const override;
    int radix() const override { return static_cast<int>(alphabet.size()); }

    const std::string alphabet;
};

class BIP39RecoveryCodeFormat : public RecoveryCodeFormat<std::vector<std::string>> {
public:
    using Words = std::vector<std::string>;
    static const BIP39RecoveryCodeFormat& EN();  // reads its list at the first use
    static const BIP39RecoveryCodeFormat& DEFAULT() { return EN(); }

    explicit BIP39RecoveryCodeFormat(Words wordList);

private:
    Words digitsToUserCode(const std::vector<int>& digits) const override;
    std::vector<int> userCodeToDigits(const Words& written) const override;
    int radix() const override { return 2048; }

    const Words wordList;
};
