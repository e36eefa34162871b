/*
 * Hands a code from sender to window through one file per phone number, where a later code
 * replaces an unread one.
 */
#include "engine/device/TextMessages.h"

#include <filesystem>

#include "engine/data/Files.h"
#include "engine/data/Folders.h"
#include "engine/device/Device.h"
#include "engine/scene/TemplateNames.h"

static std::string fileOf(const std::string& phoneNumber) { return userDataFolder() + "/messages/" + phoneNumber; }

void TextMessages::send(const std::string& phoneNumber, const std::string& code) {
    writeFile(fileOf(phoneNumber), code, FileAccess::ownerOnly);
}

void TextMessages::showLatest(const std::string& phoneNumber) {
    const auto code = readFileIfPresent(fileOf(phoneNumber));
    if (!code) return;
    // Removed before it is shown, so that a second call doesn't show the same code again.
    std::filesystem::remove(fileOf(phoneNumber));
    device().sheet.show({.text = templateText("device.code") + '\n' + *code}).done();
}
