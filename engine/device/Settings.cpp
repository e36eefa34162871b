/*
 * Lays the user's choices over the built-in defaults in three layers: the game's file, the user's
 * file, then the NAME=VALUE assignments. Merging happens on a list of JSON members made from a
 * default Settings, so the names in describe decide which settings exist, and the kind of each
 * default decides what may replace it. Once the last layer is in, the list is turned back into a
 * Settings. A wrong name, a wrong kind or a secret in the wrong place throws, and nothing is
 * returned.
 */
#include "engine/device/Settings.h"

#include <cstdlib>

#include "engine/data/Files.h"
#include "engine/types/JsonValue.h"

void Settings::describe(TypeDescription<Settings>& type) {
    type.field("server", &Settings::server)
        .field("runtimeConfigUrl", &Settings::runtimeConfigUrl)
        .field("manifestsUrl", &Settings::manifestsUrl)
        .field("downloadsUrl", &Settings::downloadsUrl)
        .field("picturesUrl", &Settings::picturesUrl)
        .field("uploadedPicturesUrl", &Settings::uploadedPicturesUrl)
        .field("siteUrl", &Settings::siteUrl)
        .field("googleUrl", &Settings::googleUrl)
        .field("applicationId", &Settings::applicationId)
        .field("supportAddress", &Settings::supportAddress)
        .field("googleClientId", &Settings::googleClientId)
        .field("oneSignalAppId", &Settings::oneSignalAppId)
        .field("rewardedAdUnitId", &Settings::rewardedAdUnitId)
        .field("interstitialAdUnitId", &Settings::interstitialAdUnitId)
        .field("mixpanelToken", &Settings::mixpanelToken)
        .field("adjustAppToken", &Settings::adjustAppToken)
        .field("adjustAppTokenIOS", &Settings::adjustAppTokenIOS)
        .field("crashKey", &Settings::crashKey)
        .field("adjustEventTokens", &Settings::adjustEventTokens)
        .field("googleClientSecret", &Settings::googleClientSecret)
        .field("debugPassword", &Settings::debugPassword)
        .field("developer", &Settings::developer)
        .field("askConsent", &Settings::askConsent)
        .field("askTracking", &Settings::askTracking);
}

namespace {

enum class Secrets { refused, allowed };

// Wording for the error in set. What is neither a bool nor a text falls to the last case; among
// the described fields that is adjustEventTokens.
std::string kindOf(const JsonValue& value) {
    return value.as<bool>() ? "true or false" : value.as<std::string>() ? "a text" : "names and texts, in braces";
}

class SettingsReader {
public:
    // A missing file leaves the values as the earlier layers made them, while one that holds
    // something other than an object throws.
    void readFile(const std::string& path, Secrets secrets) {
        const std::optional<std::string> text = readFileIfPresent(path);
        if (!text) return;
        const auto file = fromJson<JsonValue>(*text, JsonSettings::standard, path);
        const auto* const given = file.as<JsonValue::Members>();
        if (!given) throw Exception(path + " must hold names and their values, in braces.");
        for (const auto& [name, value] : *given) set(name, value, secrets);
    }

    void assign(const std::string& assignment) {
        // The first equals sign splits, so a value may contain more of them: siteUrl=a?b=c gives
        // the name siteUrl and the text a?b=c.
        const std::size_t sign = assignment.find('=');
        if (sign == std::string::npos) throw Exception("--set takes NAME=VALUE.");
        const std::string name = assignment.substr(0, sign), text = assignment.substr(sign + 1);
        // The kind of the present value decides how the text is read. A text setting takes the
        // characters as they stand, without quotes; others are parsed as JSON, so developer=true
        // becomes a bool. What can't be parsed becomes a default JsonValue and goes through the
        // kind check in set.
        const bool isText = find(name).as<std::string>();
        set(name, isText ? JsonValue(text) : tryFromJson<JsonValue>(text).value_or(JsonValue()), Secrets::refused);
    }

    Settings result() const { return JsonValue(values).to<Settings>(); }

private:
    // Gives a reference into the list, so that set can replace the value in place. The names
    // gathered on the way serve the error message.
    JsonValue& find(const std::string& name) {
        std::string known;
        for (auto& [candidate, value] : values) {
            if (candidate == name) return value;
            known += (known.empty() ? "" : ", ") + candidate;
        }
        throw Exception("There is no setting " + name + "; there are: " + known + ".");
    }

    void set(const std::string& name, const JsonValue& value, Secrets secrets) {
        if (name == "googleClientSecret" && secrets == Secrets::refused)
            throw Exception(name + " belongs into " + Settings::userFile() + " and nowhere else.");
        JsonValue& setting = find(name);
        // Compares which alternative of the variant each holds. A file with "developer": "true"
        // gives a text where a bool stands, and throws.
        if (setting.content.index() != value.content.index())
            throw Exception("The setting " + name + " takes " + kindOf(setting) + ".");
        setting = value;
    }

    // Going through JSON yields the described names with values of the right kind, which find and
    // set check against.
    JsonValue::Members values = *fromJson<JsonValue>(toJson(Settings())).as<JsonValue::Members>();
};

}  // namespace

Settings Settings::read(const std::string& gameFile, const std::string& userFile,
                        const std::vector<std::string>& assignments) {
    SettingsReader reader;
    // The order of these calls is the precedence, since set overwrites what an earlier layer left.
    reader.readFile(gameFile, Secrets::refused);
    reader.readFile(userFile, Secrets::allowed);
    for (const std::string& assignment : assignments) reader.assign(assignment);
    return reader.result();
}

std::string Settings::userFile() {
    const char *const config = std::getenv("XDG_CONFIG_HOME"), *const home = std::getenv("HOME");
    // An empty XDG_CONFIG_HOME counts as unset. With HOME=/home/a the folder is /home/a/.config;
    // without HOME it is .config below the working directory.
    const std::string folder = config && *config ? config : std::string(home ? home : ".") + "/.config";
    return folder + "/corvane/settings.json";
}
