// Preferences that hold tokens. They are stored encrypted; one that was stored in the clear is still read.
#pragma once
#include <map>

#include "engine/types/JsonSettings.h"
#include "game/online/accounts/AuthState.h"

// Empty for a record that is missing or can't be decrypted.
std::string readSignInRecord(std::string_view key);
void writeSignInRecord(std::string_view key, std::string_view text);

// The JSON of these records: networks by number, absent members as null.
extern const JsonSettings signInRecordJson;

// The game credentials of everybody who signed in on this device with one network, by his id there.
class SavedCredentials {
public:
    explicit SavedCredentials(std::string key);

    std::optional<LoginResult> loginOf(const std::optional<std::string>& networkUserId) const;
    LoginResult keep(const AuthCredentials& credentials);
    void forget(const std::string& networkUserId);

private:
    void write() const;

    const std::string key;
    std::map<std::string, AuthCredentials> byUser;
};
