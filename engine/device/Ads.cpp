#include "engine/device/Ads.h"

#include "engine/device/Device.h"
#include "engine/scene/TemplateNames.h"

using enum AdNews::What;

static std::string nameOf(AdKind kind) { return kind == AdKind::rewarded ? "rewarded" : "interstitial"; }

void Ads::setUserConsent(bool allowed) { note(allowed ? "consent given" : "consent refused"); }
void Ads::setUserId(const std::string& userId) { note("user " + userId); }

Promise<bool> Ads::initialize() {
    note("initialize");
    return start.answer(true).then(owner(), [this](bool hasWorked) { return isInitialized = hasWorked; });
}

void Ads::load(AdKind kind, const std::string& adUnitId) {
    note("load " + nameOf(kind));
    if (!isInitialized) return;
    fill.answer(true).done(
        owner(),
        [=, this](bool hasAd) {
            if (!hasAd) return tell(loadFailed, kind, adUnitId, "No fill");
            loaded.insert(kind);
            tell(AdNews::What::loaded, kind, adUnitId);
        },
        [=, this](std::exception_ptr failure) { tell(loadFailed, kind, adUnitId, describeFailure(failure)); });
}

void Ads::show(AdKind kind, const std::string& adUnitId) {
    note("show " + nameOf(kind));
    if (!loaded.erase(kind)) return;
    watched.answerBy([&] { return play(kind); })
        .done(
            owner(),
            [=, this](bool isWhole) {
                tell(displayed, kind, adUnitId);
                tell(revenuePaid, kind, adUnitId);
                if (isWhole && kind == AdKind::rewarded) tell(rewarded, kind, adUnitId);
                tell(hidden, kind, adUnitId);
            },
            [=, this](std::exception_ptr failure) { tell(displayFailed, kind, adUnitId, describeFailure(failure)); });
}

Promise<bool> Ads::play(AdKind kind) {
    const float length = kind == AdKind::rewarded ? 5 : 2;
    return device()
        .sheet
        .show(
            {.text = templateText("device.ad"), .buttons = {templateText("common.close")}, .countdownSeconds = length})
        .then(owner(), [](int button) { return button == Sheet::timeIsUp; });
}

void Ads::tell(AdNews::What what, AdKind kind, const std::string& adUnitId, std::string message) {
    onNews.raise({what, kind, adUnitId, std::move(message)});
}
