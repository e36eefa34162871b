// Encrypts small records under a key that stays on this device. It is no shield against the user's own programs.
#pragma once
#include <optional>
#include <string>
#include <string_view>

class KeyStore {
public:
    // Where the key is kept, from its first use on. Without a file it lasts for this run.
    void open(std::string keyFile);

    std::string seal(std::string_view text);
    static bool isSealed(std::string_view text);
    // None for a record that was damaged, or sealed under a key that is lost.
    std::optional<std::string> unseal(std::string_view sealed);

private:
    const std::string& secret();

    std::string file, key;
};
