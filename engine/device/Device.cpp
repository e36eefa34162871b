#include "engine/device/Device.h"

#include <SDL.h>
#include <algorithm>
#include <utility>

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Utf.h"
#include "engine/scene/TemplateNames.h"

static bool hasDesktop() { return SDL_GetKeyboardFocus() || SDL_GetMouseFocus(); }

Device& device() {
    static PerRun<Device> services;
    return *services;
}

void Device::openFolder(std::string given) {
    folder = std::move(given);
    appStore.open(folder + "/purchases.json");
    keyStore.open(folder + "/key");
    exitReasons.open(folder + "/exits.json");
    crashReports.file.open(folder + "/reports/crashes.jsonl");
}

Analytics& Device::analytics(const std::string& provider) {
    const auto [entry, isNew] = analyticsByProvider.try_emplace(provider);
    if (isNew && !folder.empty()) entry->second.file.open(folder + "/reports/" + provider + ".jsonl");
    return entry->second;
}

std::string Clipboard::text() {
    if (std::exchange(failNextRead, false)) throw Exception("The clipboard can't be read");
    if (!hasDesktop()) return history.empty() ? std::string() : history.back();
    char* const copied = SDL_GetClipboardText();
    std::string text = cleanUtf8(copied ? copied : "");
    SDL_free(copied);
    return text;
}

void Clipboard::setText(std::string text) {
    if (hasDesktop())
        SDL_SetClipboardText(text.c_str());
    else
        history.push_back(std::move(text));
}

static void offerToCopy(const std::string& url) {
    device().sheet.show({.text = templateText("device.blocked-address") + '\n' + url,
                         .buttons = {templateText("device.copy"), templateText("common.close")}},
                        [url](int button) {
                            if (button == 0) device().clipboard.setText(url);
                        });
}

void Browser::open(std::string url) {
    const std::size_t schemeEnd = std::min(url.find(':'), url.size());
    url.replace(0, schemeEnd, toLower(url.substr(0, schemeEnd)));  // as desktops look it up
    const bool isSafe = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("mailto:");
    if (isSafe && !hasDesktop())
        history.push_back(url);
    else if (!isSafe || SDL_OpenURL(url.c_str()) != 0)
        offerToCopy(url);
}
