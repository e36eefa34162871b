/*
 * Stores sign-in records sealed by the device's key store, and keeps a map of credentials in one
 * such record. SavedCredentials reads the record once when it is constructed; afterwards lookups
 * use the map, and each change writes the whole map back.
 */
#include "game/online/accounts/SignInRecords.h"

#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"

const JsonSettings signInRecordJson{.enumsAsNames = false, .writeNulls = true};

std::string readSignInRecord(std::string_view key) {
    const std::string stored = preferences().getString(key);
    if (KeyStore::isSealed(stored)) return device().keyStore.unseal(stored).value_or("");
    // A record found in the clear is sealed at once, while the caller still gets its plain text.
    if (!stored.empty()) writeSignInRecord(key, stored);
    return stored;
}

void writeSignInRecord(std::string_view key, std::string_view text) {
    preferences().setString(key, device().keyStore.seal(text));
}

SavedCredentials::SavedCredentials(std::string key) : key(std::move(key)) {
    // The parameter has been moved from by now, hence this->key. A record that doesn't parse
    // leaves the map empty.
    if (auto stored = tryFromJson<decltype(byUser)>(readSignInRecord(this->key))) byUser = std::move(*stored);
}

std::optional<LoginResult> SavedCredentials::loginOf(const std::optional<std::string>& networkUserId) const {
    const auto found = networkUserId ? byUser.find(*networkUserId) : byUser.end();
    if (found == byUser.end()) return std::nullopt;
    return LoginResult{found->second, found->first};
}

// Replaces what was kept for the same user. Without a user id it throws before anything changes.
LoginResult SavedCredentials::keep(const AuthCredentials& credentials) {
    if (!credentials.networkUserId) throw Exception("The credentials name no user");
    byUser[*credentials.networkUserId] = credentials;
    write();
    return LoginResult::of(credentials);
}

void SavedCredentials::forget(const std::string& networkUserId) {
    byUser.erase(networkUserId);
    write();
}

void SavedCredentials::write() const {
    writeSignInRecord(key, toJson(byUser, signInRecordJson));
    preferences().save();
}
